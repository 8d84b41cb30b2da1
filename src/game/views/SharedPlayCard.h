#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/input/PointerEvent.h"
#include "engine/motion/Sequence.h"
#include "engine/object/Waiting.h"

namespace engine {
class AnimationController;
class HitArea;
} // namespace engine

class MarrowenMLNode;
class MLDisplay;
class NumSuit;
class PlayCard;
class SharedCard;
class SharedXp;
enum class Suit;

// One card of the table as the player sees it. Its `PlayCard` makes it, puts it under the `SharedPlayArea` and drives
// it; the view only tells of taps and never changes the model. Its own states are the two sides; two more machines show
// its coins and its trap:
//
//     view->trapState()->toState<SharedPlayCard::StateKey>();
//
// Every callback may be empty. One that is given comes exactly once, also when the view has gone by then, unless the
// scene has gone too.
class SharedPlayCard : public MonoStateMachine, public engine::IPointerDown, public engine::IPointerClick {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    struct StateBack : MonoState {};
    struct StateFront : MonoState {};

    struct StateCoinNone : MonoState {};
    struct StateCoinSmall : MonoState {};
    struct StateCoinLarge : MonoState {};

    struct StateNoTrap : MonoState {};
    class StateIncrementable;
    class StateIncrementUp;
    class StateIncrementDown;
    struct StateKey : MonoState {};
    struct StateLock : MonoState {};
    struct StateDoublePlay : MonoState {};

    // The card shows no trap until the model sets `trapState`.
    static engine::Ref<SharedPlayCard> Make(int cardNum, Suit suit, glm::vec3 position, bool faceDown,
                                            const engine::Ref<PlayCard> &playCard, int trap = 0);

    // --- On the table ---

    void updateCard(const NumSuit &info);
    // Turns it over, unless it shows that side or is on its way there.
    void flip(bool faceFront);
    void playShakeAnimation();
    void playPocketPowerAnimation();

    void tapCard() { onCardTapped.raise(); }
    void pointerDown(engine::PointerEvent &event) override;
    void pointerClick(engine::PointerEvent &event) override;
    engine::Event<> onCardTapped;

    // --- What lies on it; a face-down card hides coins, chest and double points ---

    void addCoin();
    void addChest();
    void setStampedeMode();
    void setDoubleXpCard(const engine::Ref<SharedXp> &marker) { _animatedXp = marker; }
    void doubleXpReachedCard();
    void setReward(std::shared_ptr<MarrowenMLNode> playReward) { _playReward = std::move(playReward); }

    // --- Traps ---

    // The key turns, `playCallback` runs, a fuse flies to each lock, and then `fuseCallback` runs.
    void playKeyAnimation(const std::vector<Object> &locks, Callback playCallback, Callback fuseCallback);
    void animateUnlock();
    void animateDoublePlay();
    void destroyHorse();
    void resetHorse();
    Object doublePlayTransform() const;

    // --- Leaving the table ---

    // Flies to that point of the screen, calls back and is gone. `coinCallback` comes when its coins have landed.
    void playPlayAnimation(glm::vec3 targetPosition, Callback callback, Callback coinCallback);
    void playShotAnimation(Callback callback, Callback coinCallback);
    // Falls off the table.
    void playClearAnimation(Callback callback);

    const engine::Ref<MonoStateMachine> &trapState() const { return _trapState; }
    const Object &rewardReceiver() const { return _rewardReceiver; }
    Object rectTransform() const { return &object(); }
    glm::vec3 position() const { return _position; } // as given to `Make`

private:
    engine::Ref<MonoStateMachine> _trapState;
    Object _rewardReceiver;
    glm::vec3 _position{0};
    engine::Ref<SharedXp> _animatedXp;
    std::shared_ptr<MarrowenMLNode> _playReward;
};

// A balloon on the card.
class SharedPlayCard::StateIncrementable : public MonoState {
public:
    // The balloon whirls off the screen.
    void wasPlayed();
    // The card's rank has drifted; the balloon itself shows nothing of it.
    void incrementedOccured() {}
};

class SharedPlayCard::StateIncrementUp : public StateIncrementable {};
class SharedPlayCard::StateIncrementDown : public StateIncrementable {};
