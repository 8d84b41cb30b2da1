#pragma once

#include <glm/vec2.hpp>

enum class TouchType { Tap, Drag };

// One press of the level editor's pointer, in screen pixels. It is a tap until it has moved, and a drag from then on.
// The engine has a `Touch` too: write `::Touch` where its names are in use.
class Touch {
public:
    explicit Touch(glm::vec2 pos) : _touchOrigin(pos), _touchPos(pos) {}

    void UpdateTouch(float increment, glm::vec2 pos);

    float touchTime() const { return _touchTime; } // seconds; 0 in its first frame
    glm::vec2 touchOrigin() const { return _touchOrigin; }
    glm::vec2 touchPos() const { return _touchPos; }
    TouchType touchType() const { return _touchType; }

private:
    float _touchTime = 0;
    glm::vec2 _touchOrigin;
    glm::vec2 _touchPos;
    TouchType _touchType = TouchType::Tap;
};
