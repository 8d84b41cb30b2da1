#pragma once

#include "engine/object/SceneObject.h"

#include <span>

// The table: the parent of all table cards, whose local positions are those of the level's layout. It moves and scales
// itself so that the cards are as large as they can be between the top bar and the piles, on every screen.
class SharedPlayArea : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedPlayArea> Make();

    // These points of the layout are in view from now on, as its own rectangle always is. It draws back at once, so
    // call it before the cards are dealt.
    void makeRoomFor(std::span<const glm::vec2> points);
    // For the level editor, whose cards come and go: makes room for these points alone.
    void fitTo(std::span<const glm::vec2> points);
    // Whether it can stay as it is: the points are in view, and could not be shown much larger.
    bool suits(std::span<const glm::vec2> points) const;

private:
    void fit();
    glm::vec2 room() const;
    float scaleFor(glm::vec2 size) const;

    float _spaceAbove = 0; // what it leaves free of the screen
    float _spaceBelow = 0;
    float _spaceBeside = 0;
    float _largestScale = 1;

    glm::vec2 _low{0}; // the corners of what must be in view
    glm::vec2 _high{0};
};
