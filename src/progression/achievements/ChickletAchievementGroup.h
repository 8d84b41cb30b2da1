#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// The cell of a row of "achievement_groups": its next achievement, and the button that claims it. It adds "achName",
// "achDescription", "achProgress" (a fill), "achProgressText" and "achPayout" for its receivers.
class ChickletAchievementGroup : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource group) override;
    void tapClaim();

private:
    struct StateGroupComplete : MonoState {};
    struct StateInProgress : MonoState {};
    struct StateClaimReady : MonoState {};
    struct StateClaiming;

    int _achId = 0;
};
