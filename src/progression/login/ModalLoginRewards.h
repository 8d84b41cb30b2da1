#pragma once

#include "engine/value/Value.h"
#include "ui/modals/MonoModal.h"

class MarrowenRow;
class MLDisplay;
class MonoTray;
class TypeRow;

// The gifts for coming back, one a day, with today's in gold. One tap claims it; closed without one, the dialog comes
// again with the next visit to the lobby. For groups of the table "login_reward_groups" that name it as their "prefab".
class ModalLoginRewards : public MonoModal {
    REGISTERED;

public:
    // Called by `LoginRewardGroupsSync`, with any reward of the group. Null when none of that group is waiting.
    static engine::Ref<MonoModal> Make(engine::Value reward, engine::Value goOn, engine::Value, engine::Value);

    void tapClaim();
    void processReturnInput() override { tapClaim(); }

private:
    void show(const std::shared_ptr<MarrowenRow> &group, int payoutGroup);
    void flyOut();
    void onDestruction() override;

    engine::Ref<MonoTray> _days;

    std::shared_ptr<MarrowenRow> _group;
    engine::Ref<MLDisplay> _today;
    engine::Subscription _answer;
};
