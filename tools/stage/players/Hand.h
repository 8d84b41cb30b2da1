#pragma once

#include "engine/object/Ref.h"

#include <functional>
#include <glm/vec2.hpp>
#include <string>
#include <vector>

namespace engine {
class SceneObject;
}

namespace stage {

class Stage;

// A person's hand: the finger comes down a moment after the player has looked, whatever the screen has done meanwhile.
// It is a complaint when such a tap spends or decides something at which nobody has aimed. Points are the engine's:
// pixels, with y up.
class Hand {
public:
    // What a player takes the thing at a point for.
    struct Glance {
        engine::Ref<engine::SceneObject> thing; // that acts on a tap, or fades away; none for anything else
        std::string path;
        std::string row; // the words of the list's cell around it, without numbers, since those may count
        std::string label;

        bool isSameThing(const Glance &other) const { return thing == other.thing && row == other.row; }
        bool operator==(const Glance &other) const { return isSameThing(other) && label == other.label; }
    };

    // `pass` steps so many seconds; `note` writes down a move.
    Hand(Stage &stage, std::function<void(double seconds)> pass, std::function<void(const std::string &move)> note)
        : _stage(stage), _pass(std::move(pass)), _note(std::move(note)) {}

    static Glance look(glm::vec2 point);
    // Once more where the last tap was, for whoever is in a hurry or isn't sure. `aim` is what was seen before that.
    void tapAgain(glm::vec2 point, const Glance &aim);
    // Rests for two seconds, and taps the first of the points at which something then changes by itself.
    void tapWhatChanges(const std::vector<glm::vec2> &points);

private:
    static Glance reach(glm::vec2 point); // what a tap goes to
    void tapChanged(glm::vec2 point, const Glance &before, const Glance &now);
    std::string tap(glm::vec2 point, const std::string &why);
    void complain(const std::string &deeds, const Glance &aim, const Glance &hit);

    Stage &_stage;
    std::function<void(double)> _pass;
    std::function<void(const std::string &)> _note;
};

} // namespace stage
