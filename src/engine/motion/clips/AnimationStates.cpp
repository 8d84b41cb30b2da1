/*
 * Turns a JSON text into the parameters, states and ways that a controller follows. parse makes
 * all states first and links them afterwards, because a way holds its goal's index and may lead to
 * a state further down. A way with an unknown goal or parameter is logged and dropped, while a
 * state whose clip isn't found stays without one.
 */
#include "engine/motion/clips/AnimationStates.h"

#include "engine/device/MappedFile.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/reading/JsonFile.h"

namespace engine {

REGISTER(AnimationStates, Object) {}

static Ref<Object> read(const std::string &file, const std::string &) {
    return AnimationStates::parse(MappedFile(file).content(), file);
}
static const Resources::Registration kind(ClassInfo::of<AnimationStates>(), {"controllers", {".json"}, read});

Ref<AnimationStates> AnimationStates::load(std::string_view path) {
    return Resources::load<AnimationStates>(path);
}

// Flags become 0 or 1, so that a controller can compare all parameters as whole numbers.
static int asNumber(const Value &value) {
    return value.kind() == Value::Kind::Bool ? int(value.flag()) : int(value.integer());
}

Ref<AnimationStates> AnimationStates::parse(std::string_view json, std::string_view fileName) {
    const JsonFile file(fileName, json);
    const Value &text = file.content();
    const ValueMap states = text["states"].map();
    if (states.empty()) {
        if (text.isMap())
            file.complain({"states"}, "there are no states");
        return nullptr;
    }
    file.allowKeys({}, text, {"parameters", "states", "always"});
    auto *read = new AnimationStates;
    // Any text as the value makes the parameter a trigger, whatever the text says.
    for (const auto &[name, value] : text["parameters"].map())
        read->_parameters[std::string(name)] = {asNumber(value), value.isText()};
    for (const auto &[name, value] : states) {
        file.allowKeys({"states", name}, value, {"clip", "speed", "next"});
        State state{std::string(name), Clip::load(value["clip"].text()), 1, {}};
        if (!state.clip && !value["clip"].isNone())
            file.complain({"states", name, "clip"}, "there is no clip \"" + value["clip"].text() + "\"");
        if (value["speed"].isNumber())
            state.speed = float(value["speed"].number());
        read->_states.push_back(std::move(state));
    }
    const std::vector<Way> always = read->readWays(text["always"], file, {"always"});
    for (State &state : read->_states) {
        state.ways = read->readWays(states[state.name]["next"], file, {"states", state.name, "next"});
        // They go in front because the controller takes the first open way. Each state gets a
        // copy, even of a way that leads to itself.
        state.ways.insert(state.ways.begin(), always.begin(), always.end());
    }
    return read;
}

std::vector<AnimationStates::Way> AnimationStates::readWays(const Value &ways, const JsonFile &file,
                                                            const JsonFile::Path &path) const {
    std::vector<Way> out;
    for (const Value &value : ways.list()) {
        file.allowKeys(path, value, {"to", "when", "atEnd"});
        Way way;
        const std::string to = value["to"].text();
        // Without a match the index ends at the number of states, such as 4 for four states, which
        // marks the goal as unknown below.
        while (way.to < _states.size() && _states[way.to].name != to)
            ++way.to;
        const Value when = value["when"];
        if (when.isText())
            way.conditions.emplace_back(when.text(), 1);
        for (const auto &[name, wanted] : when.map())
            way.conditions.emplace_back(std::string(name), asNumber(wanted));
        // A way without conditions would be open at every moment, so it waits for the clip's end
        // even if "atEnd" is false.
        way.atEnd = way.conditions.empty() || value["atEnd"].flag();

        bool known = way.to < _states.size();
        if (!known)
            file.complain(path, "there is no state \"" + to + "\"");
        // Goes on after a miss so that each unknown name is logged. If such a way were kept, a
        // condition that wants 0 would hold for ever, as the controller reads unknown names as 0.
        for (const auto &[name, wanted] : way.conditions)
            if (!_parameters.contains(name)) {
                file.complain(path, "there is no parameter \"" + name + "\"");
                known = false;
            }
        if (known)
            out.push_back(std::move(way));
    }
    return out;
}

void AnimationStates::destroy() {
    retire();
    delete this;
}

} // namespace engine
