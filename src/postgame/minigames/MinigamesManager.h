#pragma once

#include "engine/object/Component.h"

#include <memory>
#include <vector>

class MarrowenML;

// Gives the rewards of the streak bar in one game: for phase one a pick among three cards, each of which can be taken
// once; for phase two the stampede, once. A component of the play context; the `StreakManager` says when.
class MinigamesManager : public engine::Component {
    REGISTERED;

public:
    bool phaseOneAvailable() const { return _phaseOneMax >= _phaseOneCount; }
    bool phaseTwoAvailable() const { return _phaseTwoCount <= 0; }

    // Gives the player a pick, and opens the dialog for it unless that is open. The callback comes when it closes.
    void makePhaseOneReward(std::function<void()> callback = nullptr);
    void makePhaseTwoReward();

    // The player takes that prize.
    void getPhaseOneReward(int reward); // a `PhaseOnePrize`
    bool rewardAvailable(int reward) const;
    void useChoice() { --_choices; }
    int choices() const { return _choices; }
    // What the cards have brought, as far as the game server pays it.
    const std::shared_ptr<MarrowenML> &streakOneML() const { return _streakOneMl; }

    void created() override;

private:
    std::vector<int> _phaseOnePrizes; // the cards taken
    int _phaseOneCount = 0;
    int _phaseTwoCount = 0;
    int _phaseOneMax = 3;
    int _choices = 0;
    bool modalActive = false;
    std::shared_ptr<MarrowenML> _streakOneMl;
};
