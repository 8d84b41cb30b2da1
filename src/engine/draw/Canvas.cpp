/*
 * Keeps the active canvases in a list sorted by order and works out how many pixels a unit has.
 * `enabled` and `disabled` put a canvas into the list and take it out; `fit` computes the scale
 * and lays an outermost canvas over the screen. It runs again whenever a setting, a written field
 * or the screen's size changes.
 */
#include "engine/draw/Canvas.h"

#include "engine/base/Static.h"
#include "engine/device/Screen.h"
#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"

namespace engine {

REGISTER(Canvas, Component) {
    field("order", &Canvas::_order);
    field("referenceResolution", &Canvas::_referenceResolution);
    field("match", &Canvas::_match);
}

static Static<std::vector<Ref<Canvas>>> canvases;

const std::vector<Ref<Canvas>> &Canvas::all() {
    return *canvases;
}

void Canvas::fitAll() {
    for (const Ref<Canvas> &canvas : *canvases)
        if (canvas)
            canvas->fit();
}

void Canvas::created() {
    // `fit` sets anchors and a size, so the rectangle has to be there first.
    object().transform().makeRect();
    fit();
}

void Canvas::enabled() {
    // The search below reads the order of the canvases in the list, so no empty reference may be
    // left.
    std::erase(*canvases, nullptr); // destroyed in this frame
    const auto behind = [](int order, const Ref<Canvas> &other) { return order < other->_order; };
    // Inserted behind the last one of equal order: into 0, 1, 1, 2 a new 1 goes before the 2.
    canvases->insert(std::upper_bound(canvases->begin(), canvases->end(), _order, behind), this);
    fit();
}

void Canvas::disabled() {
    std::erase_if(*canvases, [this](const Ref<Canvas> &canvas) { return canvas.handle() == handle(); });
}

void Canvas::setOrder(int order) {
    _order = order;
    // The list is sorted at insertion alone, so a listed canvas is taken out and put in again. An
    // inactive one finds its place when it is enabled.
    if (isActive()) {
        disabled();
        enabled();
    }
}

void Canvas::setReferenceResolution(glm::vec2 size) {
    _referenceResolution = size;
    fit();
}

void Canvas::setMatch(float match) {
    _match = match;
    fit();
}

void Canvas::fieldsWritten() {
    fit();
}

glm::vec2 Canvas::size() const {
    return glm::vec2(Screen::size()) / _scaleFactor;
}

// Between width and height the factors are blended by their logarithms, so that half and double size lie equally far
// from the middle.
void Canvas::fit() {
    if (const SceneObject *parent = object().rawParent())
        if (const Ref<Canvas> around = parent->componentAbove<Canvas>()) {
            // The outer canvas is fitted first, as its factor may be out of date. This one then
            // takes the factor over and leaves its own rectangle, reference resolution and match
            // aside.
            around->fit();
            _scaleFactor = around->_scaleFactor;
            return;
        }
    const glm::vec2 screen(Screen::size());
    const glm::vec2 factors = screen / glm::max(_referenceResolution, 1.0f);
    // Factors 2 and 0.5 with match 0.5 give the logarithms 1 and -1, so 0 between them and a scale
    // of 1; a plain average would be 1.25.
    _scaleFactor = std::exp2(glm::mix(std::log2(factors.x), std::log2(factors.y), _match));

    Transform &transform = object().transform();
    transform.setAnchors({0, 0}, {0, 0});
    transform.setPivot({0.5f, 0.5f});
    // Size times scale is the screen again: 2400 by 1080 pixels at factor 1.25 are 1920 by 864
    // units, with the middle at 1200, 540.
    transform.setSizeDelta(screen / _scaleFactor);
    transform.setLocalScale(glm::vec3(_scaleFactor));
    transform.setAnchoredPosition(screen / 2.0f);
}

} // namespace engine
