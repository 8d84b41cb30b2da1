#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MarrowenML;
namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

// The cell of one of the player's rows of "missions": a bar while the goal is open, then the button that claims the
// reward. The bar shows the moment at which the cell was filled.
class ChickletMissions : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource mission) override;
    void tapClaim();

    engine::Event<std::shared_ptr<MarrowenML>> onClaim; // with the reward, once the server has paid it

private:
    struct StateInProgress;
    struct StateReady;
    struct StateClaiming;
    struct StateClaimed : MonoState {};

    void detectState();

    std::shared_ptr<MarrowenRow> _row;
    std::shared_ptr<MarrowenML> _requires;
    std::shared_ptr<MarrowenML> _payout;
    engine::Ref<engine::Image> _barForeground;
    engine::Ref<engine::Text> _barText;
    engine::Ref<engine::Button> _buttonClaim;
    engine::Subscription _rowUpdates;
};
