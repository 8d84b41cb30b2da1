#pragma once

#include "ui/modals/MonoModal.h"

#include <array>

class MinigamesManager;
class PhaseOneCard;
namespace engine {
class Mask;
class Text;
} // namespace engine

// The reward for the first phase of a streak: three cards are tossed up and come to rest above the table, where the
// player picks one whenever it suits; the game goes on meanwhile. A picked card shows itself in the middle and flies
// off. The dialog closes when the picks are used up, and ends with the game. `MinigamesManager` opens it.
class ModalPhaseOneReward : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalPhaseOneReward> Make();

    void tapReward(int reward); // a `PhaseOnePrize`
    void playCardSound();
    // It isn't in the player's way, so the back key means the game.
    void processInput() override;

protected:
    void onDestruction() override;

private:
    struct StateClub : MonoState {};
    struct StateNoClub : MonoState {};
    struct StateLoading : MonoState {};
    struct StatePuzzleReward : MonoState {};
    struct StateCoinReward : MonoState {};
    using Card = engine::Ref<PhaseOneCard>;

    std::array<Card, 3> cards() const { return {_deckCard, _clubCard, _gunCard}; }
    const Card &card(int reward) const;
    void setUp();
    void addListeners();
    void giveWay();
    void coverButtons(float seconds);
    void tossCards();
    void tossCardsToSlots();
    void refreshCards();

    std::string rewardWords(int reward) const;
    void present(int reward);
    void sendOff(int reward);
    void cardHasLeft(int reward);
    void payCoinBonus();
    bool hasPickLeft() const;
    void putCardsAway();
    void quit();

    engine::Ref<MinigamesManager> _minigameManager;
    engine::Ref<engine::Text> _rewardText;
    Object _rewardArea; // the banner that names the reward
    Object _animateOutArea;
    Card _deckCard; // a puzzle piece, or coins
    Card _clubCard;
    Card _gunCard;
    Object _clubCardFloatingSecondary; // where any picked card shows itself
    Object _chooseText;
    Object _cardHidden; // behind the edge of the mask
    Object _burst;
    engine::Ref<engine::Mask> _mask;
    engine::Ref<MonoStateMachine> _puzzleStateMachine;

    bool _waitsForPick = false; // the cards lie in their slots
    bool _blocked = false;      // the table is being shot at
    bool _puzzleClaimed = false;
    bool _owesCoins = false; // the coin card is on its way
    std::vector<engine::Subscription> _listeners;
};
