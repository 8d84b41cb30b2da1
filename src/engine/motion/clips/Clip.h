#pragma once

#include "engine/draw/Sprite.h"
#include "engine/motion/Ease.h"
#include "engine/motion/clips/Animated.h"
#include "engine/value/Value.h"

#include <string>
#include <vector>

namespace engine {

// A movement of an object and what lies below it, authored as key frames in `assets/clips`:
//
//     {
//         "loop": false,
//         "objects": {
//             "": { "scale": [[0, 1], [0.2, 1.3, "OutBack"], [0.5, 1]] },
//             "lid": { "rotation": [[0, 0], [0.3, -110, "OutQuad"]] },
//             "lid/gem": { "sprite": [[0, "icons/gem"], [0.3, "icons/coin"]], "active": [[0, false], [0.1, true]] }
//         },
//         "calls": [[0.3, "playCreak"], [0.5, "setCount", 3]]
//     }
//
// A key is a time in seconds, the value, and the ease that leads to it from the key before, Linear when none is named.
// Positions and sizes have two numbers, scales one or two, rotations are degrees; a colour is a text. Calls go to the
// components of the object that plays the clip. The last key ends the clip, unless "length" says otherwise.
class Clip : public Object {
    REGISTERED;

public:
    static Ref<Clip> load(std::string_view path);
    // None when the text is no clip. Problems are logged with the file's name.
    static Ref<Clip> parse(std::string_view json, std::string_view file);

    void destroy();

    struct Key {
        float time = 0;
        Ease ease = Ease::Linear;
        glm::vec4 numbers{0}; // of an active flag: x is 0 or 1
        Ref<Sprite> sprite;
    };
    struct Track {
        std::string object; // a path below the one that plays the clip
        Animated animated = Animated::Position;
        std::vector<Key> keys; // by time, at least one
    };
    struct Call {
        float time = 0;
        std::string method;
        std::vector<Value> arguments;
    };

    float length() const { return _length; }
    bool isLooping() const { return _loops; }
    const std::vector<Track> &tracks() const { return _tracks; }
    const std::vector<Call> &calls() const { return _calls; }

private:
    friend class ClipReader;

    float _length = 0;
    bool _loops = false;
    std::vector<Track> _tracks;
    std::vector<Call> _calls;
};

} // namespace engine
