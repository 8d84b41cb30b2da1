/*
 * Shows one referred player and fills a tray with one prize for each goal. `process` has to run
 * before `started`, because it keeps the row from which the prizes are built; without a row the
 * tray stays empty.
 */
#include "social/referrals/ChickletReferredPerson.h"

#include "data/rows/MarrowenRow.h"
#include "engine/object/Register.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/referrals/ChickletReferredPersonPrize.h"
#include "social/referrals/ReferralGoals.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

using namespace engine;

REGISTER(ChickletReferredPerson, MonoChicklet) {
    field("_rewardTray", &ChickletReferredPerson::_rewardTray).required();
    method("tapMe", &ChickletReferredPerson::tapMe);
}

TieInDataSource ChickletReferredPerson::process(TieInDataSource data) {
    _row = data.marrowenRow();
    return data;
}

void ChickletReferredPerson::started() {
    using enum ChickletReferredPersonPrize::Status;
    if (!_row)
        return;
    const auto reached = ReferralGoals::listedIn(*_row, "rewards");
    const auto collected = ReferralGoals::listedIn(*_row, "collected");
    for (const auto &goal : ReferralGoals::all()) {
        const auto isIn = [&](const std::vector<int> &ids) { return std::ranges::count(ids, goal->id()) > 0; };
        // The prize starts from the goal's row, so the prize's cell finds the goal's id,
        // description and payout there beside the two added fields.
        TieInDataSource prize(goal);
        // Collected is tested first, so an id in both lists doesn't show as ready again. With
        // goals 1, 2 and 3, "rewards" of [1,2] and "collected" of [1], the prizes are Collected,
        // Ready and NotReady.
        prize.set("status", int(isIn(collected) ? Collected : isIn(reached) ? Ready : NotReady));
        prize.set("who", _row->getInt("userid"));
        _rewardTray->addDefaultChicklet(prize);
    }
}

void ChickletReferredPerson::tapMe() {
    ModalStack::Show(ModalPlayerCard::Make(_row->getString("userid"), false, false));
}
