#define GLM_ENABLE_EXPERIMENTAL
#include "engine/object/Transform.h"

#include "engine/layout/Layout.h"
#include "engine/object/SceneObject.h"

#include <glm/gtx/euler_angles.hpp>

namespace engine {

namespace {

float wrapAngle(float degrees) {
    const float wrapped = std::fmod(degrees, 360.0f);
    return wrapped < 0 && wrapped + 360 < 360 ? wrapped + 360 : std::max(wrapped, 0.0f);
}

glm::vec3 wrapAngles(glm::vec3 degrees) {
    return {wrapAngle(degrees.x), wrapAngle(degrees.y), wrapAngle(degrees.z)};
}

glm::mat4 rotation(glm::vec3 degrees) {
    const glm::vec3 angles = glm::radians(degrees);
    return glm::eulerAngleYXZ(angles.y, angles.x, angles.z);
}

glm::mat3 mirroring(glm::vec3 scale) {
    glm::mat3 mirror(1);
    for (int axis = 0; axis < 3; ++axis)
        mirror[axis][axis] = scale[axis] < 0 ? -1.0f : 1.0f;
    return mirror;
}

// Rounded, so that what was turned and turned back is not a hair below 360 degrees.
glm::vec3 anglesOf(const glm::mat3 &rotation) {
    constexpr float steps = 10'000;
    glm::vec3 angles;
    glm::extractEulerAngleYXZ(glm::mat4(rotation), angles.y, angles.x, angles.z);
    return wrapAngles(glm::round(glm::degrees(angles) * steps) / steps);
}

} // namespace

const Transform *Transform::parent() const {
    const SceneObject *parent = _object.rawParent();
    return parent ? &parent->transform() : nullptr;
}

void Transform::copyFrom(const Transform &other) {
    _position = other._position;
    _angles = other._angles;
    _scale = other._scale;
    _anchorMin = other._anchorMin;
    _anchorMax = other._anchorMax;
    _pivot = other._pivot;
    _anchoredPosition = other._anchoredPosition;
    _sizeDelta = other._sizeDelta;
    _isRect = other._isRect;
}

void Transform::moved() {
    if (_stale)
        return;
    _stale = true;
    for (SceneObject *child : _object.rawChildren())
        child->transform().moved();
}

void Transform::resized() {
    moved();
    _object.layoutChanged();
    sizeFollows();
}

void Transform::sizeFollows() {
    if (_sizeStale)
        return;
    _sizeStale = true;
    Layout::sizeFollowed(_object);
    for (SceneObject *child : _object.rawChildren()) {
        Transform &transform = child->transform();
        if (transform._isRect && transform._anchorMin != transform._anchorMax)
            transform.sizeFollows();
    }
}

void Transform::refresh() const {
    if (!_stale)
        return;
    const Transform *const above = parent();
    if (above)
        above->refresh();
    if (_isRect) {
        const glm::vec2 room = above && above->_isRect ? above->_size : glm::vec2(0);
        const glm::vec2 origin = above && above->_isRect ? above->_pivot : glm::vec2(0);
        _size = room * (_anchorMax - _anchorMin) + _sizeDelta;
        _place = room * (glm::mix(_anchorMin, _anchorMax, _pivot) - origin) + _anchoredPosition;
    } else {
        _place = glm::vec2(_position);
    }

    glm::mat4 local(1);
    if (_angles.x != 0 || _angles.y != 0) {
        local = rotation(_angles);
    } else if (_angles.z != 0) {
        const float angle = glm::radians(_angles.z);
        const float sine = std::sin(angle), cosine = std::cos(angle);
        local[0] = {cosine, sine, 0, 0};
        local[1] = {-sine, cosine, 0, 0};
    }
    local[0] *= _scale.x;
    local[1] *= _scale.y;
    local[2] *= _scale.z;
    local[3] = {_place, _position.z, 1};
    _toWorld = above ? above->_toWorld * local : local;
    _stale = false;
    _sizeStale = false;
    ++_version;
}

std::uint32_t Transform::version() const {
    refresh();
    return _version;
}

const glm::mat4 &Transform::toWorld() const {
    Layout::settle(_object);
    refresh();
    return _toWorld;
}

// --- Local values ---

glm::vec3 Transform::localPosition() const {
    if (!_isRect)
        return _position;
    Layout::settle(_object);
    refresh();
    return {_place, _position.z};
}

void Transform::setLocalPosition(glm::vec3 position) {
    if (_isRect) {
        Layout::settle(_object);
        refresh();
        _anchoredPosition += glm::vec2(position) - _place;
        _position.z = position.z;
    } else {
        _position = position;
    }
    moved();
}

void Transform::setLocalAngles(glm::vec3 degrees) {
    _angles = wrapAngles(degrees);
    moved();
}

void Transform::setLocalScale(glm::vec3 scale) {
    _scale = scale;
    moved();
}

// --- The place on the screen ---

glm::vec3 Transform::worldPosition() const {
    return glm::vec3(toWorld()[3]);
}

void Transform::setWorldPosition(glm::vec3 position) {
    const Transform *const above = parent();
    setLocalPosition(above ? above->toLocal(position) : position);
}

// How the object and everything above it together turn and mirror it.
glm::mat3 Transform::turnOnScreen() const {
    glm::mat3 turn(1);
    for (const Transform *transform = this; transform; transform = transform->parent())
        turn = glm::mat3(rotation(transform->_angles)) * mirroring(transform->_scale) * turn;
    return turn;
}

glm::vec3 Transform::worldAngles() const {
    return anglesOf(turnOnScreen() * mirroring(worldScale()));
}

void Transform::setWorldAngles(glm::vec3 degrees) {
    const Transform *const above = parent();
    if (!above)
        return setLocalAngles(degrees);
    setLocalAngles(anglesOf(glm::transpose(above->turnOnScreen()) * glm::mat3(rotation(degrees)) *
                            mirroring(above->worldScale())));
}

glm::vec3 Transform::worldScale() const {
    glm::vec3 scale = _scale;
    for (const Transform *above = parent(); above; above = above->parent())
        scale *= above->_scale;
    return scale;
}

glm::vec3 Transform::toWorld(glm::vec3 local) const {
    return glm::vec3(toWorld() * glm::vec4(local, 1));
}

glm::mat4 Transform::fromWorld() const {
    const glm::mat4 &place = toWorld();
    return glm::determinant(place) == 0 ? glm::mat4(0) : glm::inverse(place);
}

glm::vec3 Transform::toLocal(glm::vec3 world) const {
    return glm::vec3(fromWorld() * glm::vec4(world, 1));
}

glm::vec3 Transform::directionToWorld(glm::vec3 local) const {
    return glm::mat3(toWorld()) * local;
}

glm::vec3 Transform::directionToLocal(glm::vec3 world) const {
    return glm::mat3(fromWorld()) * world;
}

glm::vec2 Transform::screenToLocal(glm::vec2 point) const {
    const glm::mat2 axes(toWorld());
    return glm::determinant(axes) == 0 ? glm::vec2(0) : glm::inverse(axes) * (point - glm::vec2(toWorld()[3]));
}

// --- Rectangles ---

void Transform::makeRect() {
    if (_isRect)
        return;
    _isRect = true;
    resized();
}

void Transform::setAnchors(glm::vec2 min, glm::vec2 max) {
    _anchorMin = min;
    _anchorMax = max;
    resized();
}

void Transform::setPivot(glm::vec2 pivot) {
    _pivot = pivot;
    moved();
}

void Transform::setAnchoredPosition(glm::vec2 position) {
    _anchoredPosition = position;
    moved();
}

void Transform::setSizeDelta(glm::vec2 size) {
    if (size == _sizeDelta)
        return;
    _sizeDelta = size;
    resized();
}

glm::vec2 Transform::offsetMin() const {
    return _anchoredPosition - _sizeDelta * _pivot;
}

glm::vec2 Transform::offsetMax() const {
    return _anchoredPosition + _sizeDelta * (glm::vec2(1) - _pivot);
}

void Transform::setOffsets(glm::vec2 min, glm::vec2 max) {
    _sizeDelta = max - min;
    _anchoredPosition = glm::mix(min, max, _pivot);
    resized();
}

void Transform::setSize(glm::vec2 size) {
    const Transform *const above = parent();
    const glm::vec2 room = above && above->_isRect ? above->rect().size() : glm::vec2(0);
    setSizeDelta(size - room * (_anchorMax - _anchorMin));
}

void Transform::layOut(glm::vec2 anchorMin, glm::vec2 anchorMax, glm::vec2 anchoredPosition, glm::vec2 sizeDelta) {
    const bool resizes = sizeDelta != _sizeDelta || anchorMin != _anchorMin || anchorMax != _anchorMax;
    _anchorMin = anchorMin;
    _anchorMax = anchorMax;
    _anchoredPosition = anchoredPosition;
    _sizeDelta = sizeDelta;
    moved();
    if (resizes)
        sizeFollows();
}

Rect Transform::rect() const {
    Layout::settle(_object);
    refresh();
    const glm::vec2 corner = -_pivot * _size;
    return {corner.x, corner.y, _size.x, _size.y};
}

std::array<glm::vec3, 4> Transform::worldCorners() const {
    const Rect area = rect();
    return {toWorld({area.x, area.y, 0}), toWorld({area.x, area.top(), 0}), toWorld({area.right(), area.top(), 0}),
            toWorld({area.right(), area.y, 0})};
}

// However the rectangle is turned and mirrored, its own two axes lie somewhere on the screen. One that is scaled to
// nothing, or stands on its edge, holds no point.
bool Transform::containsScreenPoint(glm::vec2 point) const {
    const Rect area = rect();
    const glm::mat2 axes(toWorld());
    return glm::determinant(axes) != 0 && area.contains(glm::inverse(axes) * (point - glm::vec2(toWorld()[3])));
}

} // namespace engine
