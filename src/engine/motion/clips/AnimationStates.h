#pragma once

#include "engine/motion/clips/Clip.h"

#include <map>
#include <string>
#include <vector>

namespace engine {

class JsonFile;

// What an animation controller can be in, and what leads from one to the other, authored in `assets/controllers`:
//
//     {
//         "parameters": { "colour": 0, "lit": false, "open": "trigger", "leave": "trigger" },
//         "states": {
//             "closed": { "clip": "chest/closed", "next": [{ "to": "opening", "when": "open" }] },
//             "opening": { "clip": "chest/opening", "speed": 1.5, "next": [{ "to": "opened" }] },
//             "opened": { "clip": "chest/opened", "next": [{ "to": "golden", "when": { "colour": 2, "lit": true } }] },
//             "golden": {}
//         },
//         "always": [{ "to": "closed", "when": "leave" }]
//     }
//
// The first state is the one to begin with. "next" is tried in its order, and "always" before it in every state;
// without "when" a way is taken at the end of the clip, and with "atEnd": true not before it.
class AnimationStates : public Object {
    REGISTERED;

public:
    static Ref<AnimationStates> load(std::string_view path);
    // None when the text describes no states. Problems are logged with the file's name.
    static Ref<AnimationStates> parse(std::string_view json, std::string_view file);

    void destroy();

    // Whole numbers; flags and triggers are 0 or 1.
    struct Parameter {
        int value = 0;
        bool isTrigger = false;
    };
    using Parameters = std::map<std::string, Parameter, std::less<>>;
    struct Way {
        std::size_t to = 0;
        std::vector<std::pair<std::string, int>> conditions; // all of them
        bool atEnd = false;
    };
    struct State {
        std::string name;
        Ref<Clip> clip; // or none
        float speed = 1;
        std::vector<Way> ways; // by what is tried first
    };

    const Parameters &parameters() const { return _parameters; }
    const std::vector<State> &states() const { return _states; }

private:
    std::vector<Way> readWays(const Value &ways, const JsonFile &file, const std::vector<std::string_view> &path) const;

    Parameters _parameters;
    std::vector<State> _states;
};

} // namespace engine
