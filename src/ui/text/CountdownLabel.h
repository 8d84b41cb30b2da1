#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/text/Text.h"
#include "ui/binding/ITieInReceiver.h"

#include <optional>

// Shows the time that is left until a moment of the server's clock, as "2d 5h", and tells when it has come. The moment
// comes from code or from a receiver; the template "ui/countdown" is one on a pill:
//
//     <use template="ui/countdown" name="end_time"><TieInReceiver _applyTo="ITieInReceiver"/></use>
//     _timeLeft->setEnd(event->getInt("end_time"));
class CountdownLabel : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    void setEnd(double unixTime);
    void process(const engine::Value &unixTime) override;

    void update() override;

    // Once for each end that was set, in the first frame from then on in which the label is shown.
    engine::BoundEvent<> onEnded;

private:
    int secondsLeft() const;
    void show(int seconds);

    engine::Ref<engine::Text> _text;
    int _parts = 2;        // of days, hours, minutes and seconds
    std::string _key;      // of a text with "{0}" for the time, such as "Ends in {0}"; may be empty
    std::string _endedKey; // of the text in place of "0s"; may be empty

    std::optional<double> _end; // until it has been told
    int _shown = 0;
};
