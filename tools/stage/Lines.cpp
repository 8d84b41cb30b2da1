/*
 * Carries out the lines of a script. A table ties each command's name to its usage text and to a
 * function that takes its arguments from the Words and acts on the Stage, mostly through the
 * driver, which moves the game's time on. The first thing that isn't as the script says ends the
 * line with a Failure. Checks that can find several things at once add them to the stage's
 * complaints instead.
 */
#include "tools/stage/Lines.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/audio/AudioSource.h"
#include "engine/device/Screen.h"
#include "engine/object/Resources.h"
#include "engine/object/Scene.h"
#include "engine/services/PushMessages.h"
#include "social/gifts/ModalFacebookGifts.h"
#include "social/network/PretendNetwork.h"
#include "tests/support/Sight.h"
#include "tools/stage/Stage.h"
#include "tools/stage/checks/Audit.h"
#include "tools/stage/checks/Look.h"
#include "tools/stage/players/CardPlayer.h"
#include "tools/stage/players/Following.h"
#include "tools/stage/players/Shooter.h"
#include "tools/stage/players/Wanderer.h"
#include "tools/stage/players/resident/Resident.h"
#include "tools/stage/services/Gallery.h"

#include <SDL_keyboard.h>
#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <utility>

using namespace engine;

namespace stage {

namespace {

// --- The device ---

void options(Stage &stage, Words &words) {
    stage.beginAnew(words);
}

void device(Stage &stage, Words &words) {
    // The name is taken off first, so that pickUp finds only the options in the words.
    const std::string name = words.word();
    stage.town().pickUp(name, words);
}

void restart(Stage &stage, Words &words) {
    stage.restart(words.take("killed"));
}

void open(Stage &stage, Words &words) {
    stage.run().open(words.word());
}

void network(Stage &stage, Words &words) {
    stage.setConnection(connectionNamed(words.word()));
}

void disk(Stage &stage, Words &words) {
    const bool isFull = words.take("full");
    // One of the two words has to be there; a missing or different one is refused before the disk
    // is touched.
    if (!isFull && !words.take("free"))
        throw Failure("a disk is full or free");
    stage.driver().fillDisk(isFull);
}

void ads(Stage &stage, Words &words) {
    // The run is asked for before the setting is made, because its start sets ads, payment and
    // consent from the options and would overwrite an earlier choice.
    stage.run();
    if (Config::HardwarePlatform() == HardwarePlatform::Editor)
        throw Failure("only a phone has an ad network; begin with --platform GooglePlay");
    setAds(adsNamed(words.word()));
}

void store(Stage &stage, Words &words) {
    stage.run();
    if (Config::DistributionPlatform() == DistributionPlatform::Dev)
        throw Failure("a development build has no store; begin with --platform GooglePlay");
    engine::Service<engine::Checkout>::get().ending = paymentNamed(words.word());
}

void consent(Stage &stage, Words &words) {
    stage.run();
    setConsent(consentNamed(words.word()));
}

void gallery(Stage &stage, Words &words) {
    stage.run();
    setGallery(words);
}

void social(Stage &stage, Words &words) {
    stage.run();
    setSocial(words.word());
}

void gifts(Stage &stage, Words &words) {
    stage.run();
    // At least one number is needed. `gifts 3 5` delivers twice, in that order.
    do
        PretendNetwork::Deliver(int(words.number()), ModalFacebookGifts::GiftData);
    while (!words.atEnd());
    stage.driver().step(Driver::frameLength); // the device writes them down
}

void notification(Stage &stage, Words &words) {
    stage.run();
    const std::string key = words.word();
    // Raises the event for an opened message directly, with the one pair of key and value as its
    // data and an empty body.
    Service<PushMessages>::get().onOpened.raise({.data = {{key, words.word()}}, .body = {}});
}

void size(Stage &stage, Words &words) {
    // The safe area depends on both size and notch, so the one that this line doesn't change is
    // passed again from the run's options.
    stage.run().setScreen(words.size(), stage.run().options().notch);
    stage.driver().step(Driver::frameLength);
}

void notch(Stage &stage, Words &words) {
    stage.run().setScreen(stage.run().options().size, Notch::read(words));
    stage.driver().step(Driver::frameLength);
}

// --- Time ---

void wait(Stage &stage, Words &words) {
    stage.driver().step(words.number(1));
}

void skip(Stage &stage, Words &words) {
    stage.run().books(); // no other one shares the game's clock
    // The word has to be taken off before the duration is read. `skip back 3d` moves the clock by
    // minus three days.
    const bool isBack = words.peek() == "back";
    if (isBack)
        words.word();
    stage.driver().skip(isBack ? -words.duration() : words.duration());
}

void setting(Stage &stage, Words &words) {
    stage.run();
    const std::string name = words.word();
    const auto settings = TypeSelect::Select("settings");
    // Overrides go by the row's id, so the name is looked up first. A missing table ends in the
    // same Failure as an unknown name.
    const auto row = settings ? settings->where("name", "=", name)->first() : nullptr;
    if (!row)
        throw Failure("there is no such setting");
    settings->setOverrides(ValueMap{{std::to_string(row->id()), ValueMap{{"value", words.word()}}}});
}

void until(Stage &stage, Words &words) {
    const std::string path = words.word();
    // Waits 10 seconds at most unless the line says otherwise. The Failure tells what keeps the
    // object from being seen.
    if (!stage.driver().until(path, words.number(10)))
        throw Failure(sight::obstacle(path));
}

void hear(Stage &stage, Words &words) {
    const Ref<AudioClip> clip = Resources::load<AudioClip>(words.word());
    if (!clip)
        throw Failure("there is no such sound");
    // Playing isn't enough: the source's own volume times that of its group must be above zero. A
    // source at 0.8 in a group at 0 isn't heard.
    const auto soundsIt = [&](const Ref<AudioSource> &source) {
        return source->isPlaying() && source->clip == clip && source->volume * Mixer::volume(source->group) > 0;
    };
    if (!stage.driver().stepUntil([&] { return std::ranges::any_of(Scene::all<AudioSource>(), soundsIt); },
                                  words.number(0)))
        throw Failure("a player doesn't hear it");
}

void gone(Stage &stage, Words &words) {
    const std::string path = words.word();
    if (!stage.driver().gone(path, words.number(10)))
        throw Failure("it is still there");
    // An object that never existed is gone as well. This check comes after the wait and turns a
    // misspelt name into a Failure instead of a success.
    stage.knownNames().require(path);
}

// --- Fingers and keys ---

glm::vec2 pointOnScreen(Words &words) {
    const glm::vec2 point = words.point(Screen::size());
    // A point on the far edge itself still passes: on a screen 1920 wide, 1920 is accepted and
    // 1921 isn't.
    if (point.x > float(Screen::size().x) || point.y > float(Screen::size().y))
        throw Failure("the point lies outside the screen");
    return point;
}

void tap(Stage &stage, Words &words) {
    Driver &driver = stage.driver();
    // A number at the front means a point on the screen, anything else the path of an object. An
    // object whose name begins like a number therefore can't be reached this way.
    if (words.hasNumber())
        driver.tap(pointOnScreen(words));
    else if (const std::string path = words.word(); !driver.tap(path))
        throw Failure(sight::obstacle(path));
}

void link(Stage &stage, Words &words) {
    if (!stage.driver().tapLink(words.rest()))
        throw Failure("no link with these words can be hit");
}

void browse(Stage &stage, Words &words) {
    constexpr int mostPages = 20;
    const std::string button = words.word(), page = words.word();
    // Each round gives the page a second to appear before it taps the button. After 20 taps there
    // is one more look, the 21st, and then the Failure. A button that can't be tapped ends it
    // sooner, with the same message about the page.
    for (int turned = 0; !stage.driver().until(page, 1); ++turned)
        if (turned == mostPages || !stage.driver().tap(button))
            throw Failure(sight::obstacle(page));
}

glm::vec2 pointOn(Driver &driver, const std::string &path) {
    // Being seen isn't the same as having a point to tap, so both are asked for, and either one
    // missing gives the Failure.
    const auto point = driver.until(path, Driver::patience) ? Driver::tapPoint(path) : std::nullopt;
    if (!point)
        throw Failure(sight::obstacle(path));
    return *point;
}

void drag(Stage &stage, Words &words) {
    Driver &driver = stage.driver();
    // Words are consumed in the order of these statements: start, end, seconds. Only a start given
    // in numbers passes through pointOnScreen; the end doesn't.
    const glm::vec2 from = words.hasNumber() ? pointOnScreen(words) : pointOn(driver, words.word());
    const glm::vec2 to = words.point(Screen::size());
    driver.drag(from, to, words.number(0.3));
}

std::string keyName(Words &words) {
    // The whole rest of the line is the name, since keys such as Left Shift have a space in them.
    const std::string name = words.rest();
    // SDL finds a key whatever the case of its letters, and gives an empty name for an unknown
    // one. Comparing the name it gives back refuses both a wrong name and a wrong spelling:
    // "escape" comes back as "Escape".
    if (SDL_GetKeyName(SDL_GetKeyFromName(name.c_str())) != name)
        throw Failure("there is no such key; they have names like A, Escape, Return, F1 and Left Shift");
    return name;
}

void key(Stage &stage, Words &words) {
    stage.driver().key(keyName(words));
}

void hold(Stage &stage, Words &words) {
    stage.driver().hold(keyName(words));
}

void release(Stage &stage, Words &words) {
    stage.driver().release(keyName(words));
}

void type(Stage &stage, Words &words) {
    stage.driver().type(words.rest());
}

void play(Stage &stage, Words &words) {
    CardPlayer player(stage.driver());
    if (words.take("all"))
        player.playToEnd();
    else
        player.play(int(words.number()));
}

void follow(Stage &stage, Words &words) {
    // Waits up to 30 seconds for a tutorial to point somewhere, then lets another 0.4 seconds pass
    // before the point is used.
    const auto awaitGuide = [&] {
        if (!stage.driver().stepUntil([] { return guidedPoint().has_value(); }, 30))
            throw Failure("no tutorial asks for a tap");
        stage.driver().step(0.4);
    };
    // The first wait stands before the loop, so even `follow 0` fails when no tutorial asks for a
    // tap.
    awaitGuide();
    for (int taps = int(words.number(1)), tap = 0; tap < taps; ++tap) {
        if (tap > 0)
            awaitGuide();
        // The point is asked for again, since it may have moved or gone during those 0.4 seconds.
        // Its y runs the other way from that of a tap: at a height of 1080, 200 becomes 880.
        if (const auto point = guidedPoint())
            stage.driver().tap({point->x, float(Screen::size().y) - point->y});
    }
}

void shoot(Stage &stage, Words &words) {
    constexpr float atTheMiddle = 20;
    Shooter shooter(stage.driver());
    // The first target that the shooter doesn't get ends the line, however many are left.
    for (int left = int(words.number(1)); left > 0; --left)
        if (!shooter.shoot(atTheMiddle, 20))
            throw Failure("no target comes into the sight");
}

void result(Stage &stage, Words &) {
    CardPlayer(stage.driver()).awaitResult();
}

void wander(Stage &stage, Words &words) {
    // Read in a statement of its own, because C++ doesn't fix the order in which the arguments of
    // a call are evaluated, and the words must be taken in order.
    const double seconds = words.number();
    Wanderer(stage).wander(seconds, words.atEnd() ? "" : words.word());
}

void live(Stage &stage, Words &words) {
    const int days = int(words.number());
    Resident(stage, habitNamed(words.word())).live(days);
}

// --- Checks ---

void allow(Stage &stage, Words &words) {
    stage.complaints().allow(words.rest());
}

void expect(Stage &stage, Words &words) {
    const std::string path = words.word(), text = words.rest();
    // In another language the script's words can't match, so a proofreading run passes without
    // looking.
    if (stage.proofreads() || stage.driver().shows(path, text))
        return;
    // Two different failures: the object can't be seen at all, or it is seen with other words. The
    // second shows what is there.
    if (sight::find(path, sight::isSeen).empty())
        throw Failure(sight::obstacle(path));
    throw Failure("a player doesn't see these words in\n" + stage.driver().tree(path));
}

void row(Stage &stage, Words &words) {
    const std::string rowSet = words.word();
    std::string key, column = words.word();
    // The key is optional, so the second word is taken for the column until another one follows.
    // In `row items 7 amount = 3`, "7" is first the column, then moves to the key as "amount"
    // takes its place. Without a key, the key stays empty.
    if (!words.atEnd() && words.peek() != "=")
        key = std::exchange(column, words.word());
    const std::string held = stage.run().books().cell(rowSet, key, column);
    // Without "=" the line only prints what the server holds. With it the value is compared as
    // text, and a difference doesn't count while proofreading.
    if (!words.take("="))
        std::printf("%s\n", held.c_str());
    else if (const std::string wanted = words.word(); held != wanted && !stage.proofreads())
        throw Failure("the server holds " + held);
}

void audit(Stage &stage, Words &) {
    for (const std::string &difference : disagreements(stage.run().books()))
        stage.complaints().add(difference);
}

void own(Stage &stage, Words &words) {
    const std::string rowSet = words.word(), key = words.word();
    const int amount = convert::toInt32(words.word());
    // The player's rows are reached through the game below, so it must have opened its first
    // context.
    if (!stage.driver().stepUntil([] { return bool(Game::Context()); }, 60))
        throw Failure("the game doesn't get through its start");
    // The server's books and the game's own copy are both changed; with only one of them the two
    // would disagree about the amount.
    stage.run().books().setAmount(rowSet, key, amount);
    // As an answer of the server would: whoever follows the row set hears of it.
    const auto rows = (*Game::Me())[rowSet];
    // The update carries all the columns that the row has now, with only the amount replaced.
    // getOrCreate also serves a key of which the player has no row yet.
    ValueMap columns;
    for (const auto [column, value] : rows->getOrCreate({key})->nativeData())
        columns.set(column, value);
    columns.set("amount", amount);
    rows->update({{"key", key}}, columns);
}

void ledger(Stage &stage, Words &) {
    stage.run().checkLedger();
}

void look(Stage &stage, Words &) {
    stage.run();
    // Flaws are gathered rather than thrown, so one look can report them all.
    for (const std::string &flaw : flawsOnScreen())
        stage.complaints().add(flaw);
}

void tree(Stage &stage, Words &words) {
    const std::string path = words.atEnd() ? "" : words.word();
    const std::string lines = stage.driver().tree(path);
    // No lines at all means that nothing was found under the path, which is a Failure and not an
    // empty print.
    if (lines.empty())
        throw Failure(sight::obstacle(path));
    std::printf("%s", lines.c_str());
}

void shot(Stage &stage, Words &words) {
    // An absolute path in the line replaces the pictures folder, as std::filesystem joins paths. A
    // relative one may name subfolders, which are made below.
    const auto file = std::filesystem::absolute(stage.run().options().pictures) / words.rest();
    std::filesystem::create_directories(file.parent_path());
    if (!stage.driver().shot(file))
        throw Failure("the picture can't be written");
    // Each picture of a proofreading run is also the moment to look for texts that are too long
    // for their place.
    if (stage.proofreads())
        for (const std::string &misfit : textsThatDoNotFit())
            stage.complaints().add(misfit);
}

// The usage text lists the rows in this order. The second column is for the reader only: the
// function itself decides which words it takes, so the two have to be changed together.
const Line all[] = {
    {"options", "--OPTION VALUE …", options},
    {"device", "NAME [--OPTION VALUE …]", device},
    {"restart", "[killed]", restart},
    {"open", "TEMPLATE", open},
    {"network", "NAME", network},
    {"disk", "full | free", disk},
    {"ads", "NAME", ads},
    {"store", "NAME", store},
    {"consent", "NAME", consent},
    {"gallery", "NAME | 3000x4000", gallery},
    {"social", "NAME", social},
    {"gifts", "FRIEND …", gifts},
    {"notification", "KEY VALUE", notification},
    {"size", "1920x1080", size},
    {"notch", "LEFT [RIGHT BOTTOM TOP]", notch},
    {"wait", "[SECONDS]", wait},
    {"skip", "[back] 3d | 5h | 90m | 20s", skip},
    {"setting", "NAME VALUE", setting},
    {"until", "NAME [SECONDS]", until},
    {"gone", "NAME [SECONDS]", gone},
    {"hear", "SOUND [SECONDS]", hear},
    {"tap", "NAME | X Y", tap},
    {"link", "TEXT", link},
    {"browse", "BUTTON NAME", browse},
    {"drag", "NAME X Y [SECONDS] | X Y X Y [SECONDS]", drag},
    {"key", "KEY", key},
    {"hold", "KEY", hold},
    {"release", "KEY", release},
    {"type", "TEXT", type},
    {"play", "MOVES | all", play},
    {"follow", "[TAPS]", follow},
    {"shoot", "[TARGETS]", shoot},
    {"result", "", result},
    {"wander", "SECONDS [TEMPLATE]", wander},
    {"live", "DAYS HABIT", live},
    {"allow", "TEXT", allow},
    {"expect", "NAME TEXT", expect},
    {"row", "ROWSET [KEY] COLUMN [= VALUE]", row},
    {"audit", "", audit},
    {"own", "ROWSET KEY AMOUNT", own},
    {"ledger", "", ledger},
    {"look", "", look},
    {"tree", "[NAME]", tree},
    {"shot", "FILE", shot},
};

} // namespace

const Line &lineNamed(const std::string &name) {
    // The first row of that name wins. The reference that is returned stays valid, since the table
    // lives as long as the program.
    const auto line = std::ranges::find(all, name, &Line::name);
    if (line == std::end(all))
        throw Failure("there is no such command");
    return *line;
}

std::string usageOfLines() {
    std::string lines;
    for (const Line &line : all)
        lines += "    " + std::string(line.name) + " " + std::string(line.arguments) + "\n";
    return lines;
}

} // namespace stage
