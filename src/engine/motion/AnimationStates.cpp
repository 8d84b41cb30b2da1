/*
 * Reads state machines for animation from JSON and registers them as a resource kind. Parsing goes
 * in two passes: first the parameters and states with their clips, then the ways between states,
 * which refer to their goal by its index. Mistakes in the text are logged with the file name; a
 * bad way is dropped and the rest stays usable.
 */
#include "engine/motion/AnimationStates.h"

#include "engine/base/Log.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/value/Json.h"

#include <fstream>
#include <sstream>

namespace engine {

REGISTER(AnimationStates, Object) {}

// Static initialisation puts the kind into Resources, so that load can find .json files under
// "controllers".
static const Resources::Registration kind(ClassInfo::of<AnimationStates>(),
                                          {"controllers", {".json"}, [](const std::string &file, const std::string &) {
                                               // A file that can't be opened leaves the text empty,
                                               // and parse then decides what becomes of it.
                                               std::ostringstream text;
                                               text << std::ifstream(file).rdbuf();
                                               return Ref<Object>(AnimationStates::parse(text.str(), file));
                                           }});

Ref<AnimationStates> AnimationStates::load(std::string_view path) {
    return Resources::load<AnimationStates>(path);
}

static void complain(std::string_view file, const std::string &problem) {
    log::error(std::string(file) + ": " + problem);
}

// Flags become 0 or 1, so parameters and the values wanted of them are integers alike.
static int asNumber(const Value &value) {
    return value.kind() == Value::Kind::Bool ? int(value.flag()) : int(value.integer());
}

// Returns null, after logging the reason, when there isn't a single state; a decoding error is
// named in preference to the general message.
Ref<AnimationStates> AnimationStates::parse(std::string_view json, std::string_view file) {
    std::string error;
    const Value text = json::decode(json, &error);
    const ValueMap states = text["states"].map();
    if (states.empty()) {
        complain(file, error.empty() ? "there are no states" : error);
        return nullptr;
    }
    auto *read = new AnimationStates;
    // Whether the value was given as text is kept beside the number.
    for (const auto &[name, value] : text["parameters"].map())
        read->_parameters[std::string(name)] = {asNumber(value), value.isText()};
    for (const auto &[name, value] : states) {
        State state{std::string(name), Clip::load(value["clip"].text()), 1, {}};
        // A state may do without a clip; only a name that leads to none is reported.
        if (!state.clip && !value["clip"].isNone())
            complain(file, "there is no clip \"" + value["clip"].text() + "\"");
        if (value["speed"].isNumber())
            state.speed = float(value["speed"].number());
        read->_states.push_back(std::move(state));
    }
    // This has to wait until all states are in the list, because readWays searches it for the
    // goal. The ways under "always" are copied into every state, ahead of its own.
    for (State &state : read->_states) {
        read->readWays(text["always"], file, state.ways);
        read->readWays(states[state.name]["next"], file, state.ways);
    }
    return read;
}

void AnimationStates::readWays(const Value &ways, std::string_view file, std::vector<Way> &out) const {
    for (const Value &value : ways.list()) {
        Way way;
        const std::string to = value["to"].text();
        // Ends at _states.size() when no state has that name, which is what the check below looks
        // for.
        while (way.to < _states.size() && _states[way.to].name != to)
            ++way.to;
        const Value when = value["when"];
        // Short form: "when": "jump" means the same as "when": {"jump": 1}.
        if (when.isText())
            way.conditions.emplace_back(when.text(), 1);
        for (const auto &[name, wanted] : when.map())
            way.conditions.emplace_back(std::string(name), asNumber(wanted));
        // Without a condition the way would be open at once, so it is made to wait for the end.
        way.atEnd = way.conditions.empty() || value["atEnd"].flag();

        bool known = way.to < _states.size();
        if (!known)
            complain(file, "there is no state \"" + to + "\"");
        // Goes through all conditions even after a failure, so that every unknown parameter is
        // named in the log.
        for (const auto &[name, wanted] : way.conditions)
            if (!_parameters.contains(name)) {
                complain(file, "there is no parameter \"" + name + "\"");
                known = false;
            }
        if (known)
            out.push_back(std::move(way));
    }
}

// The object deletes itself, so it must come from new, as in parse, and must not be touched
// afterwards.
void AnimationStates::destroy() {
    retire();
    delete this;
}

} // namespace engine
