/*
 * Tweens single sides of an image's window, with one tween kept for each axis. playX() and playY()
 * scale the offset and pass it to play(), which sets it at once or stores the tween that pausing
 * and resuming then reach.
 */
#include "ui/animation/PolishingUvRect.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(PolishingUvRect, Component) {
    field("_image", &PolishingUvRect::_image).required();
    field("_scaleX", &PolishingUvRect::_scaleX);
    field("_scaleY", &PolishingUvRect::_scaleY);
    method("playActiveTweens", &PolishingUvRect::playActiveTweens);
    method("pauseActiveTweens", &PolishingUvRect::pauseActiveTweens);
}

static void setSide(RawImage &image, float Rect::*side, float value) {
    // Reads the whole window afresh each time, so tweens of x and y can run together without
    // undoing each other.
    Rect window = image.window();
    window.*side = value;
    image.setWindow(window);
}

Tween PolishingUvRect::Scroll(const Ref<RawImage> &image, float Rect::*side, float to, float duration) {
    // The start is the value at this call, not at the first step.
    const auto read = [from = image->window().*side] { return double(from); };
    const auto write = [image, side](double value) { setSide(*image, side, float(value)); };
    return tween(image.get(), read, write, to, duration).ease(Ease::Linear);
}

void PolishingUvRect::play(Tween &last, float Rect::*side, float to, float duration) const {
    if (duration == 0)
        setSide(*_image, side, to);
    else
        last = Scroll(_image, side, to, duration);
}

void PolishingUvRect::playX(float xOffset, float duration, const std::function<void()> &) {
    // The goal is a place, not a distance: an offset of 0.5 with a scale of 2 ends at x = 1,
    // wherever it began.
    play(_tweenX, &Rect::x, xOffset * _scaleX, duration);
}

void PolishingUvRect::playY(float yOffset, float duration, const std::function<void()> &) {
    play(_tweenY, &Rect::y, yOffset * _scaleY, duration);
}

void PolishingUvRect::playActiveTweens() {
    _tweenX.play();
    _tweenY.play();
}

void PolishingUvRect::pauseActiveTweens() {
    _tweenX.pause();
    _tweenY.pause();
}
