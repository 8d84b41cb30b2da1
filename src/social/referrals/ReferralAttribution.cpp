/*
 * Handles both sides of a referral once, when the component starts. It first reports goals that
 * the player has newly met, then counts the prizes from the players brought, and recounts them
 * whenever one of those rows changes.
 */
#include "social/referrals/ReferralAttribution.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/referrals/ReferralGoals.h"

#include <algorithm>

using namespace engine;

REGISTER(ReferralAttribution, Component) {}

void ReferralAttribution::started() {
    const auto referred = Game::Me() ? Game::Me()->getRowSet("referred_users") : nullptr;
    // Also covers a missing player, and so lets `reportGoals` use `Game::Me()` without a test of
    // its own.
    if (!referred)
        return;
    reportGoals();
    countPrizes(*referred);
    listen(referred->onUpdate, [this](const auto &row) { countPrizes(row->rowSet()); });
}

void ReferralAttribution::reportGoals() {
    const auto personal = Game::Me()->personal();
    // Zero means that nobody brought this player, so there is no one to report goals for.
    if (personal->getInt("referred_by") == 0)
        return;
    const std::vector<int> reported = ReferralGoals::listedIn(*personal, "referral_goals");
    // A goal is reported when the server's list doesn't have it yet and the player meets its
    // "req". The list is read once before the loop, and the answers aren't awaited.
    for (const auto &goal : ReferralGoals::all())
        if (!std::ranges::count(reported, goal->id()) && goal->getMML("req")->canAfford())
            ServerBase::ReferralRewardReached(goal->id(), nullptr);
}

void ReferralAttribution::countPrizes(const MarrowenRowSet &referred) {
    int count = 0;
    for (const auto &row : referred)
        count += int(ReferralGoals::listedIn(*row, "rewards").size());
    // Raises the event only when the number differs from the last one. As the count starts at 0, a
    // first result of 0 raises nothing.
    if (std::exchange(_pendingPrizes, count) != count)
        onPendingPrizeCountChange.raise(count);
}
