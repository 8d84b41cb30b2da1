#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Text;
}
class MarrowenRow;
class SharedJoinClubRollout;

// The lobby's board for the club. It shows the player's club cards, those that club mates have drawn for the player,
// and the week's time left. A tap lifts the cards and opens the club's screen, which takes them over (see
// LiftedCards.h). Without a club it leads to the search for one.
class SharedLobbyClub : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedLobbyClub> Make();

    void tapClub();
    void destoryPendingCards() { keepPendingCards(0); }

protected:
    void onFrame() override;
    void onDestruction() override;

private:
    struct StateNoCard : MonoState {};
    struct StatePendingCard;
    struct StateCooldown; // the card has just left

    void make();
    void keepPendingCards(int count);
    void inviteIfClubless();
    void updateCounter();
    void detectState();

    void handOver(const std::string &name, const Object &card);
    void liftPendingDraw(std::size_t place);
    void endThread();
    void discardLifted();

    std::vector<Object> _pendingDraws;
    Object _pendingClubCard; // hidden; the board shows copies
    Object _clubActionCounter;
    engine::Ref<engine::Text> _clubActionsText;
    engine::Ref<engine::Text> _clubTimeLeft;
    Object _joinClubRolloutArea;

    std::shared_ptr<MarrowenRow> _draws;
    engine::Ref<SharedJoinClubRollout> _invitation;
    std::map<std::string, Object> _lifted;
    std::function<void()> _unlockLobby;
    int _threads = 0; // the movements of a tap that have yet to end
    int _shownSeconds = -1;
};
