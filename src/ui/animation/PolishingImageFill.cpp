/*
 * Tweens the image's fill or sets it directly, and calls back when that is done.
 */
#include "ui/animation/PolishingImageFill.h"

#include "engine/motion/Tween.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(PolishingImageFill, Component) {
    field("_image", &PolishingImageFill::_image);
    field("_duration", &PolishingImageFill::_duration);
    field("_animMode", &PolishingImageFill::_animMode);
    method("setValue", &PolishingImageFill::fillTo);
}

void PolishingImageFill::setValue(float value, Callback callback) {
    // Any call uses up the first time, even one without an image; resetFill doesn't.
    const bool isFirst = !std::exchange(_started, true);
    if (!_image || (isFirst && _animMode == AnimMode::TweenSkipFirst))
        return showAtOnce(value, callback);
    Tween filling = fill(_image, value, _duration);
    if (callback)
        filling.onComplete(this, std::move(callback));
}

void PolishingImageFill::resetFill(const Callback &callback) {
    showAtOnce(0, callback);
}

void PolishingImageFill::showAtOnce(float value, const Callback &callback) const {
    if (_image)
        _image->setFillAmount(value);
    // Called even without an image, so that a caller who waits for the bar can go on.
    if (callback)
        callback();
}
