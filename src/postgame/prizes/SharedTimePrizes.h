#pragma once

#include "postgame/prizes/FreePrize.h"

class CountdownLabel;

// The prize that is ready a fixed time after it was last collected.
class SharedTimePrizes : public FreePrize {
    REGISTERED;

private:
    bool isReady() const override;
    void showCountdown() override;
    void collect(ServerRequest::Callback answer) override;
    void refused() override;
    void onCreation() override;

    engine::Ref<CountdownLabel> _timeToGo;
};
