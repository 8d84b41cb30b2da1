#pragma once

#include <array>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace engine {

class SceneObject;

// A rectangle by its lower left corner.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    float right() const { return x + width; }
    float top() const { return y + height; }
    glm::vec2 centre() const { return {x + width / 2, y + height / 2}; }
    glm::vec2 size() const { return {width, height}; }
    bool contains(glm::vec2 point) const {
        return point.x >= x && point.x < right() && point.y >= y && point.y < top();
    }
    friend bool operator==(const Rect &, const Rect &) = default;
};

// Where a scene object is, how it is turned and how large it is. Interface elements have a rectangle on top, which
// hangs on anchors in the parent's rectangle. Lengths inside a canvas are units of the reference resolution; world
// lengths are pixels, with y up. Setting one stored value leaves all the others as they are.
class Transform {
public:
    explicit Transform(SceneObject &object) : _object(object) {}
    Transform(const Transform &) = delete;
    Transform &operator=(const Transform &) = delete;

    // Relative to the parent's pivot. For a rectangle, writing it moves the anchored position.
    glm::vec3 localPosition() const;
    void setLocalPosition(glm::vec3 position);
    glm::vec3 localAngles() const { return _angles; } // degrees, 0 to 360
    void setLocalAngles(glm::vec3 degrees);
    float angle() const { return _angles.z; }
    void setAngle(float degrees) { setLocalAngles({_angles.x, _angles.y, degrees}); }
    glm::vec3 localScale() const { return _scale; }
    void setLocalScale(glm::vec3 scale);
    void setScale(float scale) { setLocalScale({scale, scale, scale}); }

    glm::vec3 worldPosition() const;
    void setWorldPosition(glm::vec3 position);
    // As it looks on the screen: below a mirrored object everything turns the other way round.
    glm::vec3 worldAngles() const;
    void setWorldAngles(glm::vec3 degrees);
    glm::vec3 worldScale() const;

    // Whether this is an interface element.
    bool isRect() const { return _isRect; }
    void makeRect();

    glm::vec2 anchorMin() const { return _anchorMin; }
    glm::vec2 anchorMax() const { return _anchorMax; }
    glm::vec2 pivot() const { return _pivot; }
    glm::vec2 anchoredPosition() const { return _anchoredPosition; }
    glm::vec2 sizeDelta() const { return _sizeDelta; } // the size beyond the anchors' distance
    void setAnchors(glm::vec2 min, glm::vec2 max);
    void setPivot(glm::vec2 pivot);
    void setAnchoredPosition(glm::vec2 position);
    void setSizeDelta(glm::vec2 size);

    // The distances from the anchors to the rectangle's lower left and upper right corner.
    glm::vec2 offsetMin() const;
    glm::vec2 offsetMax() const;
    void setOffsets(glm::vec2 min, glm::vec2 max);
    // Writes the size delta that gives this size within the present parent.
    void setSize(glm::vec2 size);

    // For the layout: writes what it decides on, and asks for no new layout above.
    void layOut(glm::vec2 anchorMin, glm::vec2 anchorMax, glm::vec2 anchoredPosition, glm::vec2 sizeDelta);

    // The rectangle around the own pivot, in own units. Layout that is still due is done first.
    Rect rect() const;
    // Bottom left, top left, top right, bottom right, in pixels.
    std::array<glm::vec3, 4> worldCorners() const;

    const glm::mat4 &toWorld() const;
    glm::vec3 toWorld(glm::vec3 local) const;
    // What is scaled to nothing has all points at its pivot.
    glm::vec3 toLocal(glm::vec3 world) const;
    // The same for the way from one point to another.
    glm::vec3 directionToWorld(glm::vec3 local) const;
    glm::vec3 directionToLocal(glm::vec3 world) const;
    // The point of this object's own plane that is seen at a point of the screen.
    glm::vec2 screenToLocal(glm::vec2 point) const;
    bool containsScreenPoint(glm::vec2 point) const;

    // Grows with every change of the place on the screen, the parents' included.
    std::uint32_t version() const;

private:
    friend class SceneObject;

    const Transform *parent() const;
    void moved();   // the place has changed, for everything below too
    void resized(); // the size too
    void sizeFollows();
    glm::mat3 turnOnScreen() const;
    glm::mat4 fromWorld() const;
    void refresh() const;
    void copyFrom(const Transform &other);

    SceneObject &_object;

    glm::vec3 _position{0}; // of a rectangle only z counts; the rest follows from the anchors
    glm::vec3 _angles{0};
    glm::vec3 _scale{1};
    glm::vec2 _anchorMin{0.5f};
    glm::vec2 _anchorMax{0.5f};
    glm::vec2 _pivot{0.5f};
    glm::vec2 _anchoredPosition{0};
    glm::vec2 _sizeDelta{100};
    bool _isRect = false;

    // Derived, and refreshed when somebody asks. A stale transform has only stale ones below it.
    mutable bool _stale = true;
    // The size may be another one. Groups that it concerns, also those in children that stretch with it, know already.
    mutable bool _sizeStale = true;
    mutable std::uint32_t _version = 0;
    mutable glm::vec2 _size{0};
    mutable glm::vec2 _place{0};
    mutable glm::mat4 _toWorld{1};
};

} // namespace engine
