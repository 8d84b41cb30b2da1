/*
 * Turns the JSON text of a clip into tracks of timed keys and a list of timed calls. read() checks
 * the outer form, then hands each object's map to readTracks(), which has readKey() judge one key
 * at a time, and lastly lets readCalls() gather the calls. Tracks and calls leave here sorted by
 * time, and no track is without keys; the length worked out at the end, and the playing of the
 * clip, depend on both.
 */
#include "engine/motion/clips/ClipReader.h"

#include "engine/draw/Colour.h"
#include "engine/object/Resources.h"
#include "engine/value/Enum.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

namespace engine {

namespace {

// The numbers behind the time of a key; fewer than that many say nothing.
std::size_t countNumbers(const ValueList &key) {
    // Counting starts behind the time and ends at the first part that is no number: [0.5, 1, 2,
    // "x"] gives 2.
    std::size_t count = 0;
    while (key[count + 1].isNumber())
        ++count;
    return count;
}

float number(const ValueList &key, std::size_t index) {
    return float(key[index].number());
}

} // namespace

Ref<Clip> ClipReader::read() const {
    const Value &text = _file.content();
    if (text.isNone())
        return nullptr;
    _file.allowKeys({}, text, {"loop", "length", "objects", "calls"});
    // A key that is absent is no mistake, so only one that is there in the wrong form is named.
    const auto expect = [&](std::string_view key, bool fits, const char *form) {
        if (!fits && !text[key].isNone())
            _file.complain({key}, std::string(key) + " takes " + form);
    };
    expect("loop", text["loop"].kind() == Value::Kind::Bool, "true or false");
    expect("length", text["length"].isNumber(), "a number");
    expect("objects", text["objects"].isMap(), "a map");
    expect("calls", text["calls"].isList(), "a list");

    auto *clip = new Clip;
    clip->_loops = text["loop"].flag();
    for (const auto &[object, tracks] : text["objects"].map())
        readTracks(*clip, object, tracks.map());
    readCalls(*clip, text["calls"].list());
    // The last key is the latest, because each track is sorted, and back() needs the rule that
    // empty tracks are never added.
    for (const Clip::Track &track : clip->_tracks)
        clip->_length = std::max(clip->_length, track.keys.back().time);
    if (!clip->_calls.empty())
        clip->_length = std::max(clip->_length, clip->_calls.back().time);
    // A length that is written down wins, even over later keys: with keys up to 2 and a length of
    // 1.5 the clip lasts 1.5.
    if (text["length"].isNumber())
        clip->_length = float(text["length"].number());
    return clip;
}

void ClipReader::readTracks(Clip &clip, std::string_view object, const ValueMap &tracks) const {
    for (const auto &[name, keys] : tracks) {
        const auto animated = parseAuthoredEnum<Animated>(name);
        if (!animated) {
            _file.complain({"objects", object, name}, "nothing is called \"" + std::string(name) + "\"");
            continue;
        }
        // No way out is needed here: with no keys to read, the track stays empty and is dropped
        // below.
        if (keys.list().empty())
            _file.complain({"objects", object, name}, std::string(name) + " takes a list of keys");
        Clip::Track track{std::string(object), *animated, {}};
        for (const Value &value : keys.list()) {
            Clip::Key key;
            if (readKey(*animated, value, key))
                track.keys.push_back(std::move(key));
            else
                _file.complain({"objects", object, name}, "\"" + std::string(object) + "\", " + std::string(name) +
                                                              ": no key is " + json::encode(value));
        }
        // Stable, so keys of the same time keep their written order and make a jump: with [1, 0]
        // and [1, 5] the value nears 0 before time 1 and is 5 from then on.
        const auto earlier = [](const Clip::Key &a, const Clip::Key &b) { return a.time < b.time; };
        std::stable_sort(track.keys.begin(), track.keys.end(), earlier);
        if (!track.keys.empty())
            clip._tracks.push_back(std::move(track));
    }
}

// A key is its time, then its value, then perhaps the name of an ease. The switch stores the value
// and sets how many numbers it must have, which also tells where the ease stands. False drops the
// whole key, whatever has been filled in by then.
bool ClipReader::readKey(Animated animated, const Value &value, Clip::Key &key) const {
    const ValueList parts = value.list();
    if (!parts[0].isNumber())
        return false;
    key.time = number(parts, 0);
    const std::size_t count = countNumbers(parts);
    std::size_t used = 1;
    switch (animated) {
    case Animated::Active:
        // On or off is kept as 1 or 0. Like a sprite it is switched and never blended, so the
        // method returns before it looks for an ease.
        key.numbers.x = parts[1].flag();
        return parts[1].kind() == Value::Kind::Bool;
    case Animated::Sprite:
        key.sprite = Resources::load<Sprite>(parts[1].text());
        return key.sprite.exists();
    case Animated::Colour: {
        const auto colour = Colour::parse(parts[1].text());
        if (!colour)
            return false;
        key.numbers = {colour->red, colour->green, colour->blue, colour->alpha};
        break;
    }
    case Animated::Rotation:
        key.numbers.z = number(parts, 1);
        break;
    case Animated::Alpha:
        key.numbers.w = number(parts, 1);
        break;
    // One number counts for all three axes, while two leave the third at 1: [0, 2] gives 2, 2, 2
    // and [0, 2, 3] gives 2, 3, 1.
    case Animated::Scale:
        key.numbers = {number(parts, 1), number(parts, count > 1 ? 2 : 1), count > 1 ? 1 : number(parts, 1), 0};
        used = std::max<std::size_t>(count, 1);
        break;
    default:
        key.numbers = {number(parts, 1), number(parts, 2), 0, 0};
        used = 2;
    }
    // A colour is a text, so there are no numbers to count. Elsewhere [1] alone fails here, with 0
    // numbers instead of 1.
    if (animated != Animated::Colour && count != used)
        return false;
    // In [0, 10, 20, "x"] two numbers are used, so the ease is part 3. Without one the key is
    // linear, but an unknown name makes it fail.
    const Value named = parts[used + 1];
    const auto ease = parseEnum<Ease>(named.text());
    key.ease = ease.value_or(Ease::Linear);
    return ease || named.isNone();
}

void ClipReader::readCalls(Clip &clip, const ValueList &calls) const {
    for (const Value &value : calls) {
        const ValueList parts = value.list();
        if (!parts[0].isNumber() || parts[1].text().empty()) {
            _file.complain({"calls"}, "no call is " + json::encode(value));
            continue;
        }
        // The text checked above is part 1, so there are at least two parts and begin() + 2 stays
        // within the list. What follows becomes the arguments.
        clip._calls.push_back({number(parts, 0), parts[1].text(), {parts.begin() + 2, parts.end()}});
    }
    const auto earlier = [](const Clip::Call &a, const Clip::Call &b) { return a.time < b.time; };
    std::stable_sort(clip._calls.begin(), clip._calls.end(), earlier);
}

} // namespace engine
