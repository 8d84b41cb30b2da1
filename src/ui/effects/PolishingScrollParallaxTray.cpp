/*
 * Sizes a strip of repeated cells to suit a scrolling list and shifts it as the list moves. init
 * measures the content and the cell, fills the tray and subscribes to the view, and from then on
 * follow turns each change of the content's place into a smaller or larger one of the strip.
 */
#include "ui/effects/PolishingScrollParallaxTray.h"

#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/ui/ScrollView.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(PolishingScrollParallaxTray, Component) {
    field("_followRect", &PolishingScrollParallaxTray::_followRect).required();
    field("targetWidth", &PolishingScrollParallaxTray::targetWidth).required();
    field("_tray", &PolishingScrollParallaxTray::_tray).required();
    field("_rect", &PolishingScrollParallaxTray::_rect);
    field("_parallaxSpeed", &PolishingScrollParallaxTray::_parallaxSpeed);
    field("_startOnCreate", &PolishingScrollParallaxTray::_startOnCreate);
    method("init", &PolishingScrollParallaxTray::init);
}

void PolishingScrollParallaxTray::created() {
    if (_startOnCreate)
        init();
}

void PolishingScrollParallaxTray::init() {
    const float cellWidth = _tray->ChickletTemplateDefault->prototype()->transform().sizeDelta().x;
    const float way = targetWidth->transform().rect().width * _parallaxSpeed;
    // Content 2400 wide at speed 0.5 needs 1200, which with cells of 500 is 2.4 and rounds to 2.
    // There is at least one cell, also when the cell has no width to divide by.
    const int loops = cellWidth > 0 ? int(std::nearbyint(std::max(1.0f, way / cellWidth))) : 1;
    _lastPosition = targetWidth->transform().localPosition().x;

    if (_rect)
        _rect->object().transform().setSize(_followRect->object().transform().rect().size());
    Transform &strip = object().transform();
    strip.setSize({cellWidth * float(loops), strip.rect().height});
    strip.setLocalPosition({_lastPosition, strip.localPosition().y, strip.localPosition().z});
    // _cells keeps its count between calls, so a second init adds just the cells still lacking.
    for (; _cells < loops; ++_cells)
        _tray->addDefaultChicklet();
    _scrolled = _followRect->change.add(this, [this] { follow(); });
}

// Works with the difference since the last call: at speed 0.5, content that goes from 0 to -100
// takes the strip 50 to the left. init must have set _lastPosition, or the first move would be a
// jump.
void PolishingScrollParallaxTray::follow() {
    const float position = targetWidth->transform().localPosition().x;
    const float way = position - std::exchange(_lastPosition, position);
    Transform &strip = object().transform();
    strip.setLocalPosition(strip.localPosition() + glm::vec3(_parallaxSpeed * way, 0, 0));
}
