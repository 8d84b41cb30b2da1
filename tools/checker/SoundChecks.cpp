/*
 * Finds sounds and play lists that components and table cells name but that can't be loaded. The
 * two functions at the end walk through the fields of a component and the cells of all tables;
 * both hand the text on together with a callback that knows where it stands, so that the checks in
 * between needn't know the source. Empty paths are accepted as no sound.
 */
#include "core/actions/CallStaticMethod.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "tools/checker/Checks.h"
#include "ui/sound/MusicPlayListDefinition.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

using Complain = std::function<void(const std::string &problem)>;

void checkSound(std::string_view path, const Complain &complain) {
    if (!path.empty() && !Resources::load<AudioClip>(path))
        complain("there is no sound " + std::string(path));
}

void checkPlayList(std::string_view path, const Complain &complain) {
    if (!path.empty() && !Resources::load<MusicPlayListDefinition>(path))
        complain("there is no play list " + std::string(path));
}

// A field or column tells by the end of its name what its text is: a sound, a JSON list of sounds, or a play list.
void checkByName(std::string_view field, std::string_view text, const Complain &complain) {
    // Lowered, so that "clickSound" and "click_sound" are treated alike. Names with none of these
    // endings are ignored.
    const std::string name = unicode::lowerAscii(field);
    if (name.ends_with("music"))
        return checkPlayList(text, complain);
    if (!name.ends_with("sound") && !name.ends_with("audio") && !name.ends_with("clippath"))
        return;
    // A leading "[" marks a JSON list, whose items are checked one by one; other text is a single
    // path.
    if (!text.starts_with('['))
        return checkSound(text, complain);
    const Value sounds = json::decode(text);
    if (!sounds.isList())
        complain("this is no list of sounds: " + std::string(text));
    for (const Value &sound : sounds.list())
        checkSound(sound.text(), complain);
}

// What is in a bundle may only come with a download.
void checkSoundEffect(const std::string &cell, const Complain &complain) {
    const SoundPlayer::Place place = SoundPlayer::placeOf(cell);
    if (place.path.empty())
        complain("this names no sound: " + cell);
    else if (place.bundle.empty())
        checkSound(place.path, complain);
}

} // namespace

void checkSounds(const AuthoredComponent &authored) {
    Component &component = authored.component();
    forEachValue(component, [&](const std::string &field, const Value &value) {
        checkByName(field, value.text(), [&](const std::string &problem) { authored.complain(field, problem); });
    });
    // The path of a sound can also be an argument of a method call. The field is named "args",
    // which checkByName() passes over, so it is looked at separately.
    if (!castComponent<CallStaticMethod>(component))
        return;
    // The index picks the chosen method from the list of choices; only for PlaySound is the first
    // argument a sound.
    if (fieldOf(component, "_choices")[std::size_t(fieldOf(component, "_choiceIndex").integer())].text() == "PlaySound")
        checkSound(fieldOf(component, "args")[0].text(),
                   [&](const std::string &problem) { authored.complain("args", problem); });
}

void checkSoundsOfTables() {
    forEachCell([](const TableCell &cell) {
        const Complain complain = [&](const std::string &problem) { cell.complain(problem); };
        // This column has to come first: its cells may name a bundle beside the path, and "path"
        // is no ending that checkByName() knows. A cell with a map is searched for its
        // "_modal_music" only, whatever its column is called.
        if (cell.table == "sound_effects" && cell.column == "path")
            checkSoundEffect(cell.text, complain);
        else if (cell.text.starts_with('{'))
            checkPlayList(json::decode(cell.text)["_modal_music"].text(), complain);
        else
            checkByName(cell.column, cell.text, complain);
    });
}
