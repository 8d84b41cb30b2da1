#pragma once

#include "contract/CardOutline.h"
#include "contract/Trap.h"
#include "core/states/StateMachine.h"
#include "game/cards/NumSuit.h"
#include "game/table/CardGame.h"

#include <glm/vec3.hpp>

class MarrowenMLNode;
class SharedXp;

// One card of the table: its value, its place, its trap and the rewards that lie on it. The `PlayArea` decides whether
// it is played; its state, one for each kind of trap, decides how (see TrapStates.h). It lives until the game ends, and
// may leave the table and come back by undo any number of times.
class PlayCard : public StateMachine {
public:
    using Callback = std::function<void()>;
    using Object = engine::Ref<engine::SceneObject>;
    using Reward = CardGame::Reward;

    class PlayableState;
    class StateDefault;
    class StateIncrement;
    class StateKey;
    class StateLock;
    class StateDoublePlay;

    // The position's z is the order of stacking. An unknown trap is none.
    PlayCard(int cardNum, glm::vec3 position, Suit suit, int rotation, bool faceDown, int id, bool chest, int trapId);
    ~PlayCard() override;

    // Joins the game: gets its view, off the screen until it is dealt, and arms its trap.
    void init(CardGame &game = CardGame::InPlayContext());

    const std::shared_ptr<NumSuit> &cardInfo() const { return _cardInfo; }
    int rank() const { return _cardInfo->cardNum(); }
    void updateCardNum(int rank) { _cardInfo->update(rank); }
    int id() const { return _id; } // unique within its round
    const std::string &name() const { return _name; }
    void setName(std::string name) { _name = std::move(name); } // for its view, which tutorials look for
    Object cardSceneObject() const;                             // null when it has no view

    // --- Its place ---

    glm::vec2 position() const { return _position; }
    int rotation() const { return _rotation; } // in degrees
    int zIndex() const { return _zIndex; }
    bool covers(const PlayCard &other) const { return _zIndex > other._zIndex && _outline.overlaps(other._outline); }
    bool faceDown() const { return _faceDown; } // was dealt so
    bool showsFace() const { return _showsFace; }
    bool playable() const { return _playable; } // nothing covers it
    void setPlayable(bool playable) { _playable = playable; }
    bool played() const { return _played; } // has left the table
    // The cards that it uncovered by leaving; undo covers them again.
    std::vector<int> &coveredIds() { return _coveredIds; }

    // --- Its trap ---

    Trap trap() const { return _trap; }                             // the one that it was laid out with
    bool isLocked() const { return _trap == Trap::Lock; }           // is a lock, even an open one
    bool hasClosedLock() const { return _locked; }                  // can be neither played nor shot
    bool carriesHorse() const { return _carriesHorse; }             // its next play leaves it on the table
    int drift() const;                                              // of a balloon: +1 or -1; else 0
    int playableNum() const { return Rank::step(rank(), drift()); } // its rank after the next draw

    // --- Playing ---

    // Whether it could now be played onto a top card of that rank.
    bool checkPlayable(int topRank) const { return _playable && !_locked && Rank::goesOn(rank(), topRank); }
    // The player's tap: it is played or shot, or else shakes.
    void cardTapped();
    void playShakeAnimation();

    // For the table and the history.
    void deal(Callback callback);
    void flip(bool faceFront);
    void playCard();
    void playShot();
    bool shouldRemoveCard() const;
    void undo();
    CardShow &show() const { return *_show; }

    // --- Rewards, which are collected when it leaves the table ---

    // Has no trap, chest or coins, and didn't come from the pocket.
    bool checkCardClean() const;
    int coins() const { return _coins; }
    void addCoin(int addCoins);
    bool hasChest() const { return _chest; }
    void addChest();
    // A gift of the fire mode.
    void addReward(const Reward &reward);
    const std::shared_ptr<MarrowenMLNode> &playReward() const { return _stampedeReward; }
    void setStampedeMode();
    // The cells fly onto the card and stay there.
    void addPowerupReward(const Reward &reward, const Object &rewardChicklet);
    void addCollectionItemToPlayArea(const Object &rewardChicklet, Callback finish, float delay);
    // The token of double points is on its way to this card; then it has arrived.
    void setDoubleXPCard(const engine::Ref<SharedXp> &xp);
    void doubleXpReachedCard();
    // Comes in from that slot of the pocket instead of the deck.
    void tossFromPocket(int pocketToggleIndex, float delay, Callback callback);
    void playPocketAnimation();

private:
    void setTrapState();
    PlayableState &trapState() const;
    void watchForMisses();
    void checkMissed(int coveredRank);
    void leaveTable();
    void undoDouble();
    void showRewards();
    void handOverRewards();
    Callback coinsLanding();
    void updateCoins() { _game->collectCoins(_coins); }

    std::shared_ptr<NumSuit> _cardInfo;
    int _id;
    std::string _name;

    glm::vec2 _position;
    int _rotation;
    int _zIndex;
    CardOutline _outline;
    bool _faceDown;
    bool _showsFace = false;
    bool _playable = false;
    bool _played = false;
    std::vector<int> _coveredIds;

    Trap _trap;
    bool _locked = false;
    bool _carriesHorse = false;

    bool _chest;
    int _coins = 0;
    bool _doubleXpCard = false;
    bool _stampedeMode = false;
    std::shared_ptr<MarrowenMLNode> _stampedeReward; // the gift; null without one
    std::shared_ptr<MarrowenMLNode> _buffaloReward;  // what a herd has left; null without

    CardGame *_game = nullptr;
    std::unique_ptr<CardShow> _show;
    engine::Subscription _misses;
};
