/*
 * Counts down to `_end`, which `setEnd` fills and shows at once; `update` then redraws only when
 * the whole second changes, and raises `onEnded` at zero.
 */
#include "ui/text/CountdownLabel.h"

#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "engine/object/Register.h"

#include <cmath>

using namespace engine;

REGISTER(CountdownLabel, Component) {
    field("_text", &CountdownLabel::_text).required();
    field("_parts", &CountdownLabel::_parts);
    field("_key", &CountdownLabel::_key);
    field("_endedKey", &CountdownLabel::_endedKey);
    field("onEnded", &CountdownLabel::onEnded);
}

void CountdownLabel::setEnd(double unixTime) {
    _end = unixTime;
    show(secondsLeft());
}

void CountdownLabel::process(const Value &unixTime) {
    setEnd(convert::toDouble(unixTime));
}

void CountdownLabel::update() {
    if (!_end)
        return;
    if (const int seconds = secondsLeft(); seconds != _shown)
        show(seconds);
    if (_shown == 0) {
        // Cleared before the event, so that a listener may set a new end and have it kept.
        _end.reset();
        onEnded.raise();
    }
}

int CountdownLabel::secondsLeft() const {
    // Rounded up, so that 0.2 seconds left show as 1, and 0 means that the moment has come. Needs
    // an `_end`.
    return std::max(0, convert::toInt32(std::ceil(*_end - ServerTime::NowAccurate())));
}

void CountdownLabel::show(int seconds) {
    _shown = seconds;
    if (seconds == 0 && !_endedKey.empty())
        return _text->setKey(_endedKey);
    const std::string time = Helpers::TimeToHuman(seconds, _parts, true);
    _key.empty() ? _text->setText(time) : _text->setKey(_key, {time});
}
