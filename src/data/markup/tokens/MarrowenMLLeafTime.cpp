/*
 * Judges the server's clock against moments in the leaf's data and asks again when the answer can
 * change. addEventListeners picks the delays by operator and lookAgain keeps them in _listening;
 * when one fires, they are set up anew before progress is sent.
 */
#include "data/markup/tokens/MarrowenMLLeafTime.h"

#include "core/time/ServerTime.h"
#include "data/rows/Reading.h"

using namespace engine;

// An entry that is absent or no whole number counts as 0.
double MarrowenMLLeafTime::moment(std::string_view key) const {
    return double(reading::wholeNumber(data()[key]).value_or(0));
}

bool MarrowenMLLeafTime::canAfford() {
    const int now = ServerTime::get();
    const std::string operation = text("operator");
    if (operation == "between")
        return moment("start_time") < now && now < moment("end_time");
    return operation != "=" && compare(now); // nobody can be asked to come within one second
}

void MarrowenMLLeafTime::addEventListeners() {
    removeEventListeners();
    const int now = ServerTime::get();
    const std::string operation = text("operator");
    if (operation == "between") {
        // Both ends are exclusive. With 100 and 200 at 50, the delays are 51 and 150 seconds: 101
        // is the first second inside, 200 the first outside.
        if (now < moment("start_time"))
            lookAgain(moment("start_time") - now + 1);
        if (now < moment("end_time"))
            lookAgain(moment("end_time") - now);
    } else if (operation == ">" || operation == "<=") {
        // These two change one second after the target, the pair below at the target itself.
        if (now <= target())
            lookAgain(target() - now + 1);
    } else if (operation == ">=" || operation == "<") {
        if (now < target())
            lookAgain(target() - now);
    }
}

void MarrowenMLLeafTime::removeEventListeners() {
    for (Delay &delay : _listening)
        delay.cancel();
    _listening.clear();
}

void MarrowenMLLeafTime::lookAgain(double seconds) {
    const auto look = [this] {
        addEventListeners(); // for a later moment, or for this one when the clock was put back meanwhile
        sendProgress();
    };
    _listening.push_back(after(float(seconds), this, look));
}
