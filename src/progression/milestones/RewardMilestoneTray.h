#pragma once

#include "engine/object/Component.h"
#include "ui/binding/ITieInReceiver.h"

class MonoTray;
class RewardMilestones;

// Lists the target rows of a reward track, behind the cells that its tray has. A receiver hands it the track's id, or a
// map such as {"_reward_milestone": 500, "_min_target": 10, "_max_target": 30}; the range includes both ends.
class RewardMilestoneTray : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    void process(const engine::Value &data) override;
    void fillWith(int id);
    void fill();
    void setClamp(int targetMin, int targetMax); // for the next fill; -1 is no maximum
    // Moves the range that is shown: cells come and go at the ends, and the others stay.
    void updateTargets(int targetMin, int targetMax);

    const engine::Ref<MonoTray> &tray() const { return _tray; }
    const std::shared_ptr<RewardMilestones> &rewardMilestone() const { return _rm; }

    engine::Event<> onTargetsPopulated;

private:
    void afterFill() { onTargetsPopulated.raise(); }
    void removeCells(std::size_t count, bool fromTheStart);

    engine::Ref<MonoTray> _tray;
    std::shared_ptr<RewardMilestones> _rm;
    int _maxTarget = -1;
    int _minTarget = 0;
};
