#pragma once

#include "postgame/prizes/FreePrize.h"

namespace engine {
class Text;
}

// The prize that is ready after a fixed number of won games.
class SharedPeriodicPrizes : public FreePrize {
    REGISTERED;

private:
    bool isReady() const override;
    void showCountdown() override;
    void collect(ServerRequest::Callback answer) override;

    engine::Ref<engine::Text> _winsToGo;
};
