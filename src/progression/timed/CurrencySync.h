#pragma once

#include "engine/object/Component.h"

class TickingTimer;

// Asks the game server to credit the currencies that refill over time, whenever a step is due. It looks at least once
// a minute, and asks at most once in ten seconds. On the lobby's context.
class CurrencySync : public engine::Component {
    REGISTERED;

public:
    void started() override { tick(); }
    void destroyed() override;

    // Seconds until the next step of any currency; -1 when none is refilling.
    int timeToNext() const;
    // Of that currency; 0 when it isn't refilling.
    int timeToNext(int currencyId) const;

private:
    void tick();
    void sendSync();
    void afterSync();

    std::shared_ptr<TickingTimer> _timer;
    bool _syncing = false; // a command waits to be sent or answered
    int _lastSync = 0;
};
