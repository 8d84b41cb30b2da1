#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MonoTray;

// A player who came by the referral link, with a `ChickletReferredPersonPrize` for each goal.
class ChickletReferredPerson : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void started() override;
    void tapMe();

private:
    engine::Ref<MonoTray> _rewardTray;
    std::shared_ptr<MarrowenRow> _row; // of "referred_users"
};
