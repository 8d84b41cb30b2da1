/*
 * Reads the goals from the "referral_rewards" table, adds up what they pay, and decodes the lists
 * of goal ids kept in rows. A missing table gives no goals and an empty payout.
 */
#include "social/referrals/ReferralGoals.h"

#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Json.h"

using namespace engine;

std::vector<std::shared_ptr<TypeRow>> ReferralGoals::all() {
    std::vector<std::shared_ptr<TypeRow>> goals;
    if (const auto table = TypeSelect::Select("referral_rewards"))
        for (const auto &goal : *table)
            goals.push_back(goal);
    return goals;
}

MarrowenML::Node ReferralGoals::totalPayout() {
    const MarrowenML::Node sum = MarrowenML::Make("[]");
    // Each goal counts once, so the sum is what a single friend brings who reaches them all. Goals
    // without a payout are passed over.
    for (const auto &goal : all())
        if (const auto payout = goal->getMML("payout"))
            sum->merge(payout);
    return sum;
}

std::vector<int> ReferralGoals::listedIn(const MarrowenRow &row, std::string_view column) {
    std::vector<int> ids;
    // The column holds a JSON list as text: "[1,3]" gives the ids 1 and 3, in that order and with
    // any duplicates kept.
    for (const Value &id : json::decode(row.getString(column)).list())
        ids.push_back(int(id.integer()));
    return ids;
}
