/*
 * Fills the cell of an achievement group and claims the achievement it shows. process() finds the
 * group's next achievement, keeps its id in _achId, adds the texts and the fill to the data, and
 * picks the state from the goal. tapClaim() enters StateClaiming, which sends the claim for that
 * id, so process() must have run before a tap. The answer makes the dispatcher dispatch the row
 * again.
 */
#include "progression/achievements/ChickletAchievementGroup.h"

#include "core/states/WhileIn.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "progression/achievements/AchievementClaimer.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/Asking.h"
#include "ui/rewards/GoalText.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

struct ChickletAchievementGroup::StateClaiming : ParentState<ChickletAchievementGroup> {
    void enter(const ValueMap &) override {
        const auto afterClaim = whileIn(*this, [this](const ServerRequest::Ref &request) {
            if (request->succeeded()) {
                SoundPlayer::PlaySound("Generic/Rise07");
                object().send("doAtoB");
            }
            // Needed after a failed claim as well: only process() picks one of the other states,
            // and without it the cell would stay in StateClaiming.
            dispatcher()->redispatch();
        });
        // Copied, so that the request sent after the question depends neither on this state nor on
        // a later change of _achId.
        const int id = _m->_achId;
        Asking::once("achievement " + std::to_string(id), Asking::orMessage(afterClaim),
                     [id](const Asking::Answer &answered) { ServerBase::AchievementClaim(id, answered); });
    }
};

REGISTER(ChickletAchievementGroup, MonoChicklet) {
    method("tapClaim", &ChickletAchievementGroup::tapClaim);
    state<StateGroupComplete>("StateGroupComplete");
    state<StateInProgress>("StateInProgress");
    state<StateClaimReady>("StateClaimReady");
    state<StateClaiming>("StateClaiming");
}

TieInDataSource ChickletAchievementGroup::process(TieInDataSource group) {
    const auto next = AchievementClaimer::NextAchievementInGroup(group.type()->id());
    const auto goal = next ? next->getMML("requires") : nullptr;
    _achId = next ? next->id() : 0;
    group.set("achName", next ? next->getString("name") : "");
    group.set("achDescription", next ? next->getString("description") : "");
    group.set("achPayout", next ? next->getString("payout") : "[]");
    group.set("achProgress", goal ? goal->progressPercentHuman() : 1.0f);
    group.set("achProgressText", goal ? goalText(*goal) : "");
    // No goal means that nothing is left to reach, which is also why the fill above falls back to
    // 1.
    if (!goal)
        toState<StateGroupComplete>();
    else if (goal->canAfford())
        toState<StateClaimReady>();
    else
        toState<StateInProgress>();
    return group;
}

void ChickletAchievementGroup::tapClaim() {
    toState<StateClaiming>();
}
