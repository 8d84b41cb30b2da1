#include "ui/binding/ProgressFillReceiver.h"

#include "engine/object/Register.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(ProgressFillReceiver, Component) {
    field("_duration", &ProgressFillReceiver::_duration);
    field("_image", &ProgressFillReceiver::_image);
    field("_sound", &ProgressFillReceiver::_sound);
    method("onProgess", &ProgressFillReceiver::onProgess);
}

void ProgressFillReceiver::process(const Value &data) {
    if (!image() || data.isNone())
        return;
    const float target = convert::toFloat(data.isMap() ? data["_fill"] : data);
    moveTo(target, data["_duration"].isNone() ? _duration : convert::toFloat(data["_duration"]));
    if (!_sound.empty() && std::min(target, 1.0f) > image()->fillAmount())
        SoundPlayer::PlaySound(_sound);
}

void ProgressFillReceiver::onProgess(float progress) {
    if (image())
        moveTo(progress, _duration);
}

Ref<Image> ProgressFillReceiver::image() const {
    return _image ? _image : object().component<Image>();
}

void ProgressFillReceiver::moveTo(float amount, float seconds) {
    _movement.kill();
    if (seconds > 0)
        _movement = fill(image(), amount, seconds);
    else
        image()->setFillAmount(amount);
}
