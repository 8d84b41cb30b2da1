/*
 * Keeps a pender on each achievement that is open to the player now, and replaces those that get
 * claimed. `startListening` builds a listener for each group and single penders for the
 * achievements without one; `_startListening` decides when it runs. A pender tells its owner of a
 * claim through a callback. The owner drops it, and a group listener then scans for the next step
 * once the present one is done. The callbacks hold plain pointers to their owners, so `destroyed`
 * disposes of all penders.
 */
#include "progression/achievements/AchievementClaimer.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "progression/achievements/AchievementPender.h"
#include "social/lobby/MainQueue.h"

using namespace engine;

namespace {

constexpr int standAlone = 0; // in place of a group

// In the order of the table.
std::vector<std::shared_ptr<TypeRow>> unclaimedIn(int groupId) {
    auto achievements = TypeSelect::Select("achievements")->where("group", "=", groupId)->rows();
    std::erase_if(achievements, [](const auto &achievement) {
        // A player who has no row for the achievement hasn't claimed it, so it stays in the list.
        const auto own = (*Game::Me())["achievements"]->get({achievement->id()});
        return own && own->getBool("claimed");
    });
    return achievements;
}

int stepOf(const std::shared_ptr<TypeRow> &achievement) {
    return achievement->getInt("group_sequence");
}

template <class Penders, class Pender> void drop(Penders &penders, Pender &pender) {
    // Disposed of first, while the list still owns it.
    pender.dispose();
    std::erase(penders, pender.shared_from_this());
}

} // namespace

// Watches all achievements of a group's present step, and moves on to the next step when they are claimed.
class AchievementClaimer::AchievementGroupListener {
public:
    AchievementGroupListener(AchievementClaimer &claimer, int groupId) : _claimer(&claimer), _groupId(groupId) {
        scan();
    }

    void dispose() {
        for (const auto &pender : std::exchange(_penders, {}))
            pender->dispose();
    }

private:
    void scan() {
        // This is null once all are claimed, but then the loop has no rows either, and `stepOf`
        // never gets the null. With steps 1 (claimed), 2, 2 and 3, both of step 2 get a pender and
        // the last has to wait.
        const auto next = NextAchievementInGroup(_groupId);
        const auto onClaimed = [this](AchievementPender &pender) { onPenderClaimed(pender); };
        for (const auto &achievement : unclaimedIn(_groupId))
            if (stepOf(achievement) == stepOf(next))
                _penders.emplace_back(std::make_shared<AchievementPender>(*_claimer, *achievement, onClaimed))->start();
    }

    void onPenderClaimed(AchievementPender &pender) {
        // The row is already marked as claimed, so the scan can't pick it up again. After the last
        // step it finds nothing, and the group stays without penders.
        drop(_penders, pender);
        if (_penders.empty())
            scan();
    }

    Ref<AchievementClaimer> _claimer;
    int _groupId;
    Penders _penders;
};

REGISTER(AchievementClaimer, Component) {
    field("_onClaimTemplate", &AchievementClaimer::_onClaimTemplate);
    field("_scanFrequency", &AchievementClaimer::_scanFrequency);
    field("_claimMode", &AchievementClaimer::_claimMode);
    field("_startListening", &AchievementClaimer::_startListening);
    method("startListening", &AchievementClaimer::startListening);
}

std::shared_ptr<TypeRow> AchievementClaimer::NextAchievementInGroup(int groupId) {
    const auto open = unclaimedIn(groupId);
    // Among equal steps, the first in the order of the table wins.
    return open.empty() ? nullptr : *std::ranges::min_element(open, {}, stepOf);
}

void AchievementClaimer::created() {
    const auto queue = object().component<MainQueue>();
    if (_startListening != StartListening::PostMainQueue || !queue)
        return;
    // When the queue is already through, the start doesn't rely on its event but follows a frame
    // later. The claimer may be destroyed within that frame, hence the check of the reference.
    if (queue->completed())
        Game::WaitOneFrame([claimer = Ref(this)] {
            if (claimer)
                claimer->startListening();
        });
    else
        queue->onQueueComplete.listen(this, [this] { onQueueComplete(); });
}

void AchievementClaimer::started() {
    if (_startListening == StartListening::AtStart)
        startListening();
}

void AchievementClaimer::destroyed() {
    // Turns that wait in the claim queue hold their penders themselves, and outlive this.
    for (const auto &group : std::exchange(_groupListeners, {}))
        group->dispose();
    for (const auto &pender : std::exchange(_zeroGroup, {}))
        pender->dispose();
}

void AchievementClaimer::startListening() {
    // A second run would watch each goal twice and count it twice.
    if (std::exchange(_started, true))
        return;
    for (const auto &group : TypeSelect::Select("achievement_groups")->rows())
        _groupListeners.push_back(std::make_shared<AchievementGroupListener>(*this, group->id()));
    const auto onClaimed = [this](AchievementPender &pender) { onZeroClaimed(pender); };
    for (const auto &achievement : unclaimedIn(standAlone))
        _zeroGroup.emplace_back(std::make_shared<AchievementPender>(*this, *achievement, onClaimed))->start();
}

void AchievementClaimer::onZeroClaimed(AchievementPender &pender) {
    // No scan follows, since achievements without a group have no next step.
    drop(_zeroGroup, pender);
}
