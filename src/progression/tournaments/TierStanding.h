#pragma once

#include "engine/value/Value.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

class TypeRow;

// Where the player stands among the tiers of the solo tournament, read from what the server tells:
//
//     const TierStanding standing(request->parsed()["result"]); // of "EventTierInfo"; a game's report has "tierInfo"
//     _bar->setFillAmount(standing.progress());
//
// Whatever the answer lacks, also when the command failed, reads as 0 or as no tier.
class TierStanding {
public:
    struct Tier {
        int id = 0;
        std::int64_t enterScore = 0;
        std::int64_t exitScore = 0;
        std::vector<std::string> friends = {}; // the ids of those who are in it, when they were asked for

        std::shared_ptr<TypeRow> type() const; // its row of "tiered_rewards"; null when there is none
        std::string name() const;              // empty without the row, like the next
        std::string sprite() const;
    };
    // Which records count as tiers: those with the ids 1 to 9, or those whose row has the category "Solo".
    enum class Pick { ById, ByCategory };

    TierStanding() = default;
    explicit TierStanding(const engine::Value &tierInfo, Pick pick = Pick::ById);

    std::int64_t score() const { return _score; }
    int rank() const { return _rank; }
    const std::optional<Tier> &current() const { return _current; }
    const std::optional<Tier> &next() const { return _next; }
    // The next tier, or else whatever lies ahead, such as the lead of the whole tournament.
    std::optional<Tier> nextGoal() const;
    std::optional<Tier> find(int id) const; // any record of the answer

    // How far the score has come through the current tier, or without one towards the next: 0 to 1.
    float progress() const;
    // From the start of the current tier to that of a higher one: 0 to 1, and 1 for any other.
    float progressTowards(const Tier &tier) const;
    std::int64_t pointsNeeded() const; // for the next tier; 0 without one

private:
    float share(std::int64_t from, std::int64_t to) const;

    std::vector<Tier> _ahead;
    std::vector<Tier> _in;
    std::vector<Tier> _behind;
    std::optional<Tier> _current;
    std::optional<Tier> _next;
    std::int64_t _score = 0;
    int _rank = 0;
};
