#include "tools/stage/players/Wanderer.h"

#include "core/contexts/Game.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Image.h"
#include "engine/input/Input.h"
#include "engine/object/Resources.h"
#include "engine/object/Scene.h"
#include "engine/text/InputField.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "game/round/PlayState.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/Sight.h"
#include "tools/stage/Stage.h"
#include "tools/stage/players/CardPlayer.h"
#include "tools/stage/players/Following.h"
#include "tools/stage/services/Connection.h"
#include "ui/modals/MonoModal.h"

#include <array>
#include <cstdio>

using namespace engine;

namespace stage {

namespace {

constexpr double frame = Driver::frameLength;
constexpr double longestHelpless = 75; // seconds; a silent server is given up after 65
constexpr double longestAway = 120;    // from the page; whoever tests a level comes back to the editor
constexpr double betweenRests = 60;
constexpr double longestRest = 20;
constexpr std::size_t movesKept = 20;

// Between two moves: mostly too short for an animation to end.
constexpr std::array pauses{0.0, frame, 0.05, 0.1, 0.2, 0.4, 0.8, 1.5};
constexpr std::array frameLengths{frame, 2 * frame, 4 * frame}; // a slow phone draws fewer
constexpr std::array keys{"Escape", "Escape", "Escape", "Return", "Backspace", "Left", "Right", "Space"};
constexpr std::array editorKeys{"Delete", "F1", "F2", "Tab", "F", "A", "D", "Z", "X", "C", "V", "R", "O"};
constexpr std::array modifiers{"Left Shift", "Left Ctrl"};
constexpr std::array typings{"7", "Rosie", "<b>{0}@", "🌵 مرحبا", "a rather long line, with 'quotes' and \"more\""};

bool canBeHit(const SceneObject &object) {
    return sight::handlesTaps(object) || sight::handlesDrags(object) || object.activeComponent<SharedLevelEditorCard>();
}

// A page has one green button, for what most players come for. Without a liking for it, nobody gets through a row of
// pages that open one another.
bool leadsOn(const SceneObject &object) {
    const auto *picture = object.activeComponent<Image>();
    return picture && picture->sprite() == Resources::load<Sprite>("ui/buttonGreen") && sight::handlesTaps(object);
}

} // namespace

Wanderer::Wanderer(Stage &stage)
    : _stage(stage),
      _losses(stage),
      _hand(
          stage, [this](double seconds) { pass(seconds); }, [this](const std::string &move) { note(move); }) {}

void Wanderer::wander(double seconds, const std::string &page) {
    _stage.run();
    _stage.complaints().allow("Failed to get data privacy page URL"); // the stage has none, and the player is told
    double lastAble = Time::unscaled(), lastRest = Time::unscaled(), away = 0;
    while (seconds > 0 && !_stage.complaints().hasAny()) {
        const double before = Time::unscaled();
        if (const auto target = choose()) {
            move(*target);
            lastAble = Time::unscaled();
        } else if (Time::unscaled() - lastAble >= longestHelpless) {
            report(true);
            throw Failure("nothing could be hit for more than a minute");
        }
        pass(_stage.chance().pick(pauses));
        if (Time::unscaled() - lastRest >= betweenRests) {
            rest();
            lastRest = Time::unscaled();
        }
        const double passed = Time::unscaled() - before;
        if (page.empty() || Run::isOpen(page)) {
            seconds -= passed;
            away = 0;
        } else if ((away += passed) > longestAway) {
            note("open " + page);
            _losses.leaveGame([&] { _stage.run().open(page); });
        }
    }
    if (!_stage.complaints().hasAny())
        rest();
    report(_stage.complaints().hasAny());
    if (_moveCount == 0 && !_stage.complaints().hasAny())
        throw Failure("nothing could be hit");
}

// Any of the kinds of things that could be hit, each with the same chance: a table's many cards are one.
std::optional<Wanderer::Target> Wanderer::find(Question counts) {
    std::map<std::string, std::vector<const SceneObject *>> byPath;
    sight::visit([&](const SceneObject &object) {
        if (counts(object))
            byPath[sight::pathOf(object)].push_back(&object);
    });
    std::vector<std::string> kinds;
    for (const auto &[path, objects] : byPath)
        kinds.push_back(path);
    _stage.chance().shuffle(kinds);
    for (const std::string &kind : kinds) {
        std::vector<const SceneObject *> &objects = byPath[kind];
        _stage.chance().shuffle(objects);
        for (const SceneObject *object : objects)
            if (const auto point = sight::tapPoint(*object); point && sight::isDrawn(*object)) {
                // Nobody finds the names and links in a text by tapping on its middle.
                const std::vector<sight::Link> links = sight::links(*object);
                return Target{kind, links.empty() ? *point : _stage.chance().pick(links).point,
                              bool(object->activeComponent<InputField>())};
            }
    }
    return std::nullopt;
}

// Of two, the less familiar: otherwise the bars, which are always there, get most of the taps.
std::optional<Wanderer::Target> Wanderer::choose() {
    Random &chance = _stage.chance();
    if (const auto point = guidedPoint(); point && chance.whole(0, 3) == 0)
        return Target{"where the tutorial points", *point};
    if (Game::Context<LevelEditorManager>() && !Scene::first<MonoModal>() && chance.whole(0, 20) == 0)
        return Target{"the editor's table", glm::vec2(Screen::size()) * glm::vec2(0.02f, 0.8f)};
    if (chance.whole(0, 5) == 0)
        if (const auto button = find(leadsOn))
            return button;
    const auto one = find(canBeHit);
    if (!one)
        return std::nullopt;
    const Target other = find(canBeHit).value_or(*one);
    // Whoever leaves each game at once learns nothing of its end.
    if (one->path.ends_with("/buttonLeave") && chance.whole(0, 4) != 0)
        return other;
    const Target &chosen = _timesChosen[other.path] < _timesChosen[one->path] ? other : *one;
    ++_timesChosen[chosen.path];
    return chosen;
}

void Wanderer::move(const Target &target) {
    const std::int64_t percent = _stage.chance().whole(0, 100);
    if (percent < 15) {
        tapLikeAPerson(target);
    } else if (percent < 55) {
        tap(target);
        if (target.isField && _stage.chance().whole(0, 2) == 0) {
            type();
            _stage.driver().key("Return");
        }
    } else if (percent < 65) {
        tap(target);
        tap(target);
    } else if (percent < 75) {
        tapBoth(target, find(canBeHit).value_or(target));
    } else if (percent < 84) {
        drag(target);
    } else if (percent < 88) {
        playOn();
    } else if (percent < 94) {
        pressKey();
    } else if (percent < 97) {
        watch();
    } else {
        goBackToLobby();
    }
}

void Wanderer::tapLikeAPerson(const Target &target) {
    const Hand::Glance aim = Hand::look(target.point);
    tap(target);
    _hand.tapAgain(target.point, aim);
}

void Wanderer::watch() {
    std::vector<glm::vec2> points;
    for (const Question counts : {leadsOn, canBeHit, canBeHit, canBeHit, canBeHit, canBeHit})
        if (const auto found = find(counts))
            points.push_back(found->point);
    _hand.tapWhatChanges(points);
}

// Chance alone seldom begins a game, and never wins one.
void Wanderer::playOn() {
    note("play on");
    CardPlayer(_stage.driver()).playOn();
    const auto play = sight::find("buttonPlay", sight::isWithinReach);
    if (const auto point = play.empty() ? std::nullopt : sight::tapPoint(*play.front()))
        tap({sight::pathOf(*play.front()), *point});
}

// Many buttons open a page and only one closes it, so chance alone would never find the way back.
void Wanderer::goBackToLobby() {
    constexpr int mostPages = 20;
    for (int page = 0; page < mostPages; ++page) {
        const auto found = sight::find("buttonBack", sight::isWithinReach);
        const auto point = found.empty() ? std::nullopt : sight::tapPoint(*found.front());
        if (!point)
            return;
        tap({sight::pathOf(*found.front()), *point});
        pass(0.4);
    }
}

void Wanderer::tap(const Target &target) {
    note("tap " + target.path);
    Input::pointerPressed(0, target.point);
    pass(frame);
    Input::pointerReleased(0, target.point);
    pass(frame);
}

void Wanderer::tapBoth(const Target &first, const Target &second) {
    note("tap " + first.path + " and " + second.path + " at once");
    Input::pointerPressed(0, first.point);
    Input::pointerPressed(1, second.point);
    pass(frame);
    Input::pointerReleased(0, first.point);
    Input::pointerReleased(1, second.point);
    pass(frame);
}

void Wanderer::drag(const Target &target) {
    note("drag " + target.path);
    Random &chance = _stage.chance();
    const glm::vec2 to{chance.decimal(0, Screen::size().x), chance.decimal(0, Screen::size().y)};
    const std::int64_t frames = chance.whole(2, 30);
    Input::pointerPressed(0, target.point);
    for (std::int64_t i = 1; i <= frames; ++i) {
        pass(frame);
        Input::pointerMoved(0, glm::mix(target.point, to, float(i) / float(frames)));
    }
    Input::pointerReleased(0, to);
    pass(frame);
}

void Wanderer::pressKey() {
    Random &chance = _stage.chance();
    if (chance.whole(0, 4) == 0) {
        type();
    } else if (Game::Context<LevelEditorManager>() && chance.whole(0, 4) != 0) {
        pressEditorKey();
    } else {
        const std::string key = chance.pick(keys);
        note("key " + key);
        _stage.driver().key(key);
    }
}

void Wanderer::type() {
    const std::string text = _stage.chance().pick(typings);
    note("type " + text);
    _stage.driver().type(text);
}

// A modifier stays down until it is picked again.
void Wanderer::pressEditorKey() {
    Random &chance = _stage.chance();
    const std::string modifier = chance.pick(modifiers), key = chance.pick(editorKeys);
    if (Input::isKeyHeld(modifier)) {
        note("release " + modifier);
        _stage.driver().release(modifier);
    } else if (chance.whole(0, 4) == 0) {
        note("hold " + modifier);
        _stage.driver().hold(modifier);
    }
    note("key " + key);
    _stage.driver().key(key);
}

void Wanderer::rest() {
    bool isHeldBack = true; // all the time
    for (double waited = 0; waited < longestRest && !_losses.isAtRest(); waited += frame) {
        pass(frame);
        isHeldBack &= ServerRequest::ProcessResponsesPaused();
    }
    if (_losses.isAtRest())
        _losses.audit();
    else if (isHeldBack)
        _stage.complaints().add("the server's answers are held back, and nothing lets them through");
    awaitResult();
}

// Sooner or later every player is patient, and closes what lies in the way.
void Wanderer::awaitResult() {
    const auto game = Game::Context<PlayState>();
    if (!game || !game->isDecided() || connection() != Connection::Good)
        return;
    note("wait for the result");
    CardPlayer player(_stage.driver());
    player.onOccasion = [this, &player, halfSeconds = 0]() mutable {
        if (++halfSeconds % 8 != 0)
            return false;
        goBackToLobby();
        player.closeDialog();
        return true;
    };
    try {
        player.awaitResult();
    } catch (const Failure &) {
        report(true);
        throw;
    }
}

void Wanderer::pass(double seconds) {
    const double length = _stage.chance().pick(frameLengths);
    for (; seconds > 1e-9; seconds -= length) {
        _stage.driver().frame(std::min(seconds, length));
        _losses.look();
        for (const Ref<MonoModal> &dialog : Scene::all<MonoModal>())
            _dialogs.emplace(dialog->object().name());
        if (Game::Context())
            _dialogs.emplace(Game::Context()->name());
    }
}

void Wanderer::note(const std::string &move) {
    ++_moveCount;
    _lastMoves.push_back(convert::decimals(Time::unscaled(), 2) + " s  " + move);
    if (_lastMoves.size() > movesKept)
        _lastMoves.pop_front();
}

void Wanderer::report(bool withMoves) const {
    if (withMoves)
        for (const std::string &move : _lastMoves)
            std::printf("%s\n", move.c_str());
    std::string names;
    for (const std::string &dialog : _dialogs)
        names += (names.empty() ? "" : ", ") + dialog;
    std::printf("%d moves met these dialogs: %s\n", _moveCount, names.empty() ? "none" : names.c_str());
}

} // namespace stage
