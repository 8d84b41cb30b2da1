#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MarrowenML;
class MLDisplay;
namespace engine {
class LayoutElement;
}

// One prize of `SharedPostGameQuickDraw`: a row of "quick_draw_prizes". It grows and shines once it is earned.
class ChickletQuickDrawPrize : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource prize) override;

    bool animated() const { return _animated; }
    void unlockedAnimation(); // only the first call counts
    // Flies to the counters. At the landing its coins or points count for this game, and the callback runs. A game that
    // is killed once the prize is earned brings them too.
    void atoB(float delay, std::function<void()> callback);

private:
    engine::Ref<engine::LayoutElement> _layout;
    engine::Ref<MLDisplay> _display;
    Object _shine;
    std::shared_ptr<MarrowenML> _payoutMl;
    std::function<void()> _landing; // from the moment when it is earned
    bool _animated = false;
};
