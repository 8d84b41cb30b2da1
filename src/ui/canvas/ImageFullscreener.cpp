/*
 * Sizes a picture by the outermost canvas, then shifts it over the margins. It is either scaled
 * evenly until it covers both axes, or given the canvas's size outright. The scale and shift of
 * the last run are kept so that the next one can take them back; refits repeat the work only once
 * a run has found a canvas.
 */
#include "ui/canvas/ImageFullscreener.h"

#include "core/reporting/Logging.h"
#include "engine/draw/Canvas.h"
#include "engine/layout/HorizontalGroup.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasLayer.h"

using namespace engine;

REGISTER(ImageFullscreener, Component) {
    field("_referenceImage", &ImageFullscreener::_referenceImage);
    field("_useOwnRectDimensions", &ImageFullscreener::_useOwnRectDimensions);
    field("_perserveAspect", &ImageFullscreener::_perserveAspect);
    field("_fixOnStart", &ImageFullscreener::_fixOnStart);
    field("_ignoreLayoutGroup", &ImageFullscreener::_ignoreLayoutGroup);
    field("_animationLayer", &ImageFullscreener::_animationLayer);
    method("fixTheSize", &ImageFullscreener::fixTheSize);
}

void ImageFullscreener::started() {
    if (_fixOnStart)
        fixTheSize();
    listen(CanvasManager::OnRefit(), [this] {
        if (_fixed)
            fixTheSize();
    });
}

void ImageFullscreener::fixTheSize() {
    const auto canvas = object().outermostComponent<Canvas>();
    if (!canvas) {
        Helpers::Log("Image Fullscreener found no canvases.");
        return;
    }
    _fixed = true;
    Transform &place = object().transform();
    const auto image = _referenceImage ? _referenceImage : object().component<Image>();
    const bool bySprite = image && image->sprite() && (_perserveAspect || !_useOwnRectDimensions);
    // The rectangle still carries the last scale, so that is divided out. The lower bound of 1
    // keeps an empty size from causing a division by zero below.
    const glm::vec2 natural = glm::max(bySprite ? image->sprite()->size : place.rect().size() / _scale, 1.0f);
    if (_perserveAspect || (image && image->keepsAspect())) {
        const glm::vec2 factors = canvas->size() / natural;
        // The larger factor covers both axes: 1000 × 500 on a canvas of 2000 × 1500 gives 2 and 3,
        // so the picture becomes 3000 × 1500.
        const float scale = std::max(factors.x, factors.y);
        place.setSize(natural * scale);
        // The layer still carries the last scale too, so going from 2 to 3 multiplies it by 1.5.
        if (_animationLayer)
            _animationLayer->transform().setLocalScale(_animationLayer->transform().localScale() * (scale / _scale));
        _scale = scale;
    } else {
        place.setSize(canvas->size());
    }
    escapeMargins();
}

void ImageFullscreener::escapeMargins() {
    const auto margins = CanvasManager::CanvasLayer::MarginsAround(object());
    if (!margins || _ignoreLayoutGroup)
        return;
    Transform &place = object().transform();
    const glm::vec2 pivot = place.pivot();
    const Padding &margin = margins->padding();
    // The pivot weights the margins: at 0 the element moves left by the whole left margin, at 1
    // right by the right one, at 0.5 by half their difference.
    const glm::vec2 shift =
        pivot * glm::vec2(margin.right, margin.top) - (1.0f - pivot) * glm::vec2(margin.left, margin.bottom);
    place.setAnchoredPosition(place.anchoredPosition() + shift - _shift);
    _shift = shift;
}
