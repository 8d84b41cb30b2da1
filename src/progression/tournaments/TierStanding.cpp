/*
 * Turns the server's answer into three lists of records, ahead of, at and behind the player, and
 * picks the current and the next tier from them once, in the constructor. Everything else is
 * worked out from these and the score on demand, without asking again.
 */
#include "progression/tournaments/TierStanding.h"

#include "contract/TierId.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"

#include <algorithm>

using namespace engine;
using Tier = TierStanding::Tier;

namespace {

std::vector<Tier> tiersOf(const Value &records) {
    std::vector<Tier> tiers;
    for (const Value &record : records.list()) {
        Tier &tier = tiers.emplace_back();
        tier.id = convert::toInt32(record["id"]);
        tier.enterScore = convert::toInt64(record["enter_score"]);
        tier.exitScore = convert::toInt64(record["exit_score"]);
        for (const Value &id : record["friends"].list())
            tier.friends.push_back(convert::toText(id));
    }
    return tiers;
}

std::string cellOf(const Tier &tier, std::string_view column) {
    const auto row = tier.type();
    return row ? row->getString(column) : std::string();
}

// Takes the first match, so the server's order decides. By category, a record without a row never
// matches, as its category reads as empty.
std::optional<Tier> firstOf(const std::vector<Tier> &tiers, TierStanding::Pick pick) {
    for (const Tier &tier : tiers)
        if (pick == TierStanding::Pick::ById ? tier.id <= TierId::Lowest : cellOf(tier, "category") == "Solo")
            return tier;
    return std::nullopt;
}

} // namespace

std::shared_ptr<TypeRow> Tier::type() const {
    return TypeSelect::Select("tiered_rewards", id);
}

std::string Tier::name() const {
    return cellOf(*this, "name");
}

std::string Tier::sprite() const {
    return cellOf(*this, "sprite");
}

// The members are initialised in the order of their declaration: the lists must stay declared
// before the two tiers that are picked from them.
TierStanding::TierStanding(const Value &tierInfo, Pick pick)
    : _ahead(tiersOf(tierInfo["tiers"]["ahead"])),
      _in(tiersOf(tierInfo["tiers"]["in"])),
      _behind(tiersOf(tierInfo["tiers"]["behind"])),
      _current(firstOf(_in, pick)),
      _next(firstOf(_ahead, pick)),
      _score(convert::toInt64(tierInfo["status"]["score"])),
      _rank(convert::toInt32(tierInfo["status"]["rank"])) {}

std::optional<Tier> TierStanding::nextGoal() const {
    // When nothing lies ahead, `_next` is empty too and is returned as such, so `front()` is never
    // called on an empty list.
    return _next || _ahead.empty() ? _next : _ahead.front();
}

std::optional<Tier> TierStanding::find(int id) const {
    for (const auto *tiers : {&_behind, &_in, &_ahead})
        if (const auto found = std::ranges::find(*tiers, id, &Tier::id); found != tiers->end())
            return *found;
    return std::nullopt;
}

float TierStanding::progress() const {
    // With a current tier from 1000 to 3000, a score of 1500 gives 0.25. Without one, a score of
    // 100 towards a next tier at 400 gives the same.
    return _current ? share(_current->enterScore, _current->exitScore) : share(0, _next ? _next->enterScore : 1);
}

float TierStanding::progressTowards(const Tier &tier) const {
    return share(_current ? _current->enterScore : 0, tier.enterScore);
}

std::int64_t TierStanding::pointsNeeded() const {
    return _next ? std::max<std::int64_t>(0, _next->enterScore - _score) : 0;
}

// The highest tier has no way out, so there is nothing left of it to go.
float TierStanding::share(std::int64_t from, std::int64_t to) const {
    // The comparison also prevents a division by zero. An exit score of 0 above an entry of 5000
    // gives 1.
    return to > from ? std::clamp(float(_score - from) / float(to - from), 0.f, 1.f) : 1;
}
