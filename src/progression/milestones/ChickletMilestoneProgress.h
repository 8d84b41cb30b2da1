#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MarrowenRow;

namespace engine {
class Image;
class Text;
} // namespace engine

// One target on the ladder of `SharedSingleItemPanel`: what it takes, what it pays, and the button that claims it once
// "current" has reached "goal". It gets its check mark when the player's row of the track says that it is claimed.
class ChickletMilestoneProgress : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;
    void tapClaim();
    static void reportPrizeClaim(int rewardLevel);

private:
    struct StateReady : MonoState {};
    struct StateLoading : MonoState {};
    struct StateDisplay : MonoState {}; // still ahead, or claimed

    void afterFailedClaim();
    void rewardMilestoneUpdate(const MarrowenRow &row);
    void setToDisplay();

    engine::Ref<engine::Text> _amountRequired;
    engine::Ref<engine::Image> _collectible;
    engine::Ref<engine::Image> _checkMark;

    int _type = 0; // the track
    int _target = 0;
    engine::Subscription _rowUpdates;
};
