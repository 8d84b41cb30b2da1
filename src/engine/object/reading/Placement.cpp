/*
 * Turns placement attributes into settings of an object's transform. read stores the values one at
 * a time as optionals, so that an unwritten attribute can be told from a written 0. overrideWith
 * lays the values of a use over those of the used template, misfit checks the combination and
 * applyTo writes it to the object. Overriding has to come before the last two, since whether an
 * axis stretches depends on the final anchors.
 */
#include "engine/object/reading/Placement.h"

#include "engine/object/FieldType.h"
#include "engine/object/SceneObject.h"

namespace engine {

namespace {

struct Preset {
    std::string_view name;
    glm::vec2 min;
    glm::vec2 max;
};

// Where an object hangs in its parent.
constexpr Preset presets[] = {
    {"topLeft", {0, 1}, {0, 1}},
    {"top", {0.5f, 1}, {0.5f, 1}},
    {"topRight", {1, 1}, {1, 1}},
    {"left", {0, 0.5f}, {0, 0.5f}},
    {"centre", {0.5f, 0.5f}, {0.5f, 0.5f}},
    {"right", {1, 0.5f}, {1, 0.5f}},
    {"bottomLeft", {0, 0}, {0, 0}},
    {"bottom", {0.5f, 0}, {0.5f, 0}},
    {"bottomRight", {1, 0}, {1, 0}},
    {"fill", {0, 0}, {1, 1}},
    {"fillTop", {0, 1}, {1, 1}},
    {"fillBottom", {0, 0}, {1, 0}},
    {"fillLeft", {0, 0}, {0, 1}},
    {"fillRight", {1, 0}, {1, 1}},
    {"fillWidth", {0, 0.5f}, {1, 0.5f}},
    {"fillHeight", {0.5f, 0}, {0.5f, 1}},
};

constexpr std::string_view formOfAnchors = "a place such as topLeft, centre, fill or fillTop, or 4 numbers";

// The attributes, and what each takes.
const std::map<std::string_view, std::string_view> forms = {
    {"at", formOfAnchors}, {"anchors", formOfAnchors},  {"pivot", "2 numbers"}, {"offsets", "4 numbers"},
    {"size", "2 numbers"}, {"width", "a number"},       {"height", "a number"}, {"x", "a number"},
    {"y", "a number"},     {"scale", "1 or 2 numbers"}, {"angle", "a number"},  {"hidden", "true or false"},
};

// Treats T as a row of floats: one for float, two for vec2, four for vec4. On failure out keeps
// what it had, which lets readValue try one shape after another.
template <class T> bool readInto(std::optional<T> &out, std::string_view text) {
    T numbers{};
    if (!readNumbers(text, {reinterpret_cast<float *>(&numbers), sizeof(T) / sizeof(float)}))
        return false;
    out = numbers;
    return true;
}

template <class T> void take(std::optional<T> &own, const std::optional<T> &other) {
    if (other)
        own = other;
}

} // namespace

bool Placement::hasAttribute(std::string_view name) {
    return forms.contains(name);
}

std::string Placement::read(std::string_view name, std::string_view text) {
    // Both write _anchors, so the second would silently replace the first. Likewise size fills
    // both entries of _size; a width after it is refused and the first value stays.
    if ((name == "at" || name == "anchors") && _anchors)
        return "at and anchors exclude each other";
    if (((name == "size" || name == "width") && _size[0]) || ((name == "size" || name == "height") && _size[1]))
        return "size excludes width and height";
    if (readValue(name, text))
        return {};
    return std::string(name) + " can't be \"" + std::string(text) + "\": it takes " + std::string(forms.at(name));
}

// A name handled here must stand in forms too, since read gets its message there with at, which
// throws for a missing key.
bool Placement::readValue(std::string_view name, std::string_view text) {
    if (name == "at" || name == "anchors")
        return readAnchors(text, name == "at");
    if (name == "pivot")
        return readInto(_pivot, text);
    if (name == "offsets")
        return readInto(_offsets, text);
    if (name == "width" || name == "height")
        return readInto(_size[name == "height"], text);
    if (name == "x" || name == "y")
        return readInto(_position[name == "y"], text);
    if (name == "angle")
        return readInto(_angle, text);
    if (name == "hidden") {
        _hidden = text == "true";
        return text == "true" || text == "false";
    }
    std::optional<glm::vec2> pair;
    std::optional<float> number;
    if (name == "size" && readInto(pair, text)) {
        _size[0] = pair->x;
        _size[1] = pair->y;
    } else if (name == "scale" && (readInto(pair, text) || readInto(number, text))) {
        // One number scales evenly: "2" gives (2, 2, 2), while "2 3" gives (2, 3, 1).
        _scale = pair ? glm::vec3(*pair, 1) : glm::vec3(*number);
    }
    return pair || number;
}

bool Placement::readAnchors(std::string_view text, bool movesPivot) {
    const Preset *preset = std::ranges::find(presets, text, &Preset::name);
    if (preset != std::end(presets))
        _anchors = glm::vec4(preset->min, preset->max);
    else if (!readInto(_anchors, text))
        return false;
    // The pivot goes to the middle of the anchors: topRight gives (1, 1), fillTop gives (0.5, 1).
    // It is kept apart from _pivot, so that a written pivot wins in either order.
    if (movesPivot)
        _anchorPivot = glm::vec2(_anchors->x + _anchors->z, _anchors->y + _anchors->w) / 2.0f;
    return true;
}

bool Placement::stretches(int axis) const {
    return _anchors && (*_anchors)[axis] != (*_anchors)[axis + 2];
}

void Placement::overrideWith(const Placement &use) {
    if (use._anchors) {
        _anchors = use._anchors;
        _offsets.reset();
    }
    // A new at brings its own pivot, and the template's written one would otherwise win over it in
    // applyTo.
    if (use._anchorPivot)
        _pivot.reset();
    for (const int axis : {0, 1}) {
        // Hung up anew, it keeps only its size, and that only where it doesn't stretch.
        if (use._anchors || use._offsets) {
            // The new anchors are already in place, so stretches judges by them. A template with
            // width 200 and height 50 that is used with at="fillTop" loses the width and keeps the
            // height.
            _position[axis].reset();
            if (stretches(axis))
                _size[axis].reset();
        }
        take(_size[axis], use._size[axis]);
        take(_position[axis], use._position[axis]);
    }
    take(_anchorPivot, use._anchorPivot);
    take(_pivot, use._pivot);
    take(_offsets, use._offsets);
    take(_scale, use._scale);
    take(_angle, use._angle);
    take(_hidden, use._hidden);
}

std::string Placement::misfit() const {
    if (_anchors && (_anchors->x > _anchors->z || _anchors->y > _anchors->w))
        return "the anchors are the wrong way round: they are left, bottom, right, top";
    if (_offsets && !stretches(0) && !stretches(1))
        return "offsets are for an object that stretches, such as one at=\"fill\"";
    for (const int axis : {0, 1})
        if (!stretches(axis) && _size[axis].value_or(0) < 0)
            return "a size can be below 0 only where the object stretches";
    return {};
}

void Placement::applyTo(SceneObject &object) const {
    Transform &transform = object.transform();
    transform.makeRect();
    if (_anchors)
        transform.setAnchors({_anchors->x, _anchors->y}, {_anchors->z, _anchors->w});
    transform.setPivot(_pivot.value_or(_anchorPivot.value_or(transform.pivot())));
    // The offsets point inwards, so the right and top numbers change sign: "10 20 30 40" becomes
    // (10, 20) and (-30, -40).
    if (_offsets)
        transform.setOffsets({_offsets->x, _offsets->y}, {-_offsets->z, -_offsets->w});

    // Read after anchors, pivot and offsets are set, so that what those calls leave here stays
    // where no size or position was written.
    glm::vec2 size = transform.sizeDelta();
    glm::vec2 position = transform.anchoredPosition();
    for (const int axis : {0, 1}) {
        // A stretching axis with neither size nor offsets gets 0 instead of the size the transform
        // had before.
        size[axis] = _size[axis].value_or(stretches(axis) && !_offsets ? 0 : size[axis]);
        position[axis] = _position[axis].value_or(position[axis]);
    }
    transform.setSizeDelta(size);
    transform.setAnchoredPosition(position);
    transform.setLocalScale(_scale.value_or(glm::vec3(1)));
    transform.setAngle(_angle.value_or(0));
    object.setActive(!_hidden.value_or(false));
}

} // namespace engine
