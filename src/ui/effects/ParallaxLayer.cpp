/*
 * Shifts an object sideways by a share of each pan and can keep a pattern rolling through an
 * image. _parallaxSpeed serves both: it is a factor for the pan but the seconds of a round for the
 * pattern, so a higher value slows the pattern.
 */
#include "ui/effects/ParallaxLayer.h"

#include "engine/object/Register.h"
#include "ui/animation/PolishingUvRect.h"

using namespace engine;

REGISTER(ParallaxLayer, Component) {
    field("_parallaxSpeed", &ParallaxLayer::_parallaxSpeed);
    field("_autoLoopPatternImage", &ParallaxLayer::_autoLoopPatternImage);
    method("updatePositionHorizontal", &ParallaxLayer::updatePositionHorizontal);
}

void ParallaxLayer::started() {
    _startingPosition = object().transform().localPosition().x;
    if (_autoLoopPatternImage)
        PolishingUvRect::Scroll(_autoLoopPatternImage, &Rect::y, -1, _parallaxSpeed).loops(-1);
}

// Calls add up: at speed 0.5 a way of 40 moves the layer by 20.
void ParallaxLayer::updatePositionHorizontal(float positionX) {
    Transform &layer = object().transform();
    layer.setLocalPosition(layer.localPosition() + glm::vec3(_parallaxSpeed * positionX, 0, 0));
}
