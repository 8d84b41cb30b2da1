#pragma once

#include <memory>
#include <vector>

class PlayCard;

// The cards of the rounds that have been set up so far, each round from the bottom card to the top one. Keeps them
// alive until the game ends.
class PlayLevel {
public:
    using Round = std::vector<std::shared_ptr<PlayCard>>;

    void addRound(Round round) { _rounds.push_back(std::move(round)); }
    const Round &getRound(int round) const { return _rounds.at(std::size_t(round)); }

private:
    std::vector<Round> _rounds;
};
