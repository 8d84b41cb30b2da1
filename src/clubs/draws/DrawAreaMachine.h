#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Text;
}

// Where the player spends club cards on the club's screen. It first replays what club mates have drawn for the player,
// then draws one card a tap, and offers to turn the four stacks in once they are full. Its template is
// "clubs/drawArea"; it shows nothing until `init`.
class DrawAreaMachine : public MonoStateMachine {
    REGISTERED;

public:
    // May be called again. The callback runs whenever the area has come to rest, ready to draw or to turn in.
    void init(std::function<void()> pendingDrawCallback);
    // Enters the state that fits the player's rows.
    void detectState();

    static bool pendingCalls();   // friendly draws wait to be replayed
    static bool stacksComplete(); // a King lies on all four

    void tapDraw();
    void tapTurnInStacks();
    void tapFriendAccept();

    // Always in pairs, around a draw or a turn-in.
    engine::Event<> onDrawStart;
    engine::Event<> onDrawComplete;

private:
    struct StateLocking;
    struct StatePending;
    struct StateAccepting;
    struct StateDrawIncomplete;
    struct StateDrawComplete;
    struct StateDrawTurningIn;

    void updateDrawCount();
    void turnInStacks();
    void afterReq(const engine::Value &itemType);
    void doneAnim();

    engine::Ref<engine::Text> _drawsAvailable;
    std::function<void()> _pendingDrawCallback;
    engine::Subscription _drawCount;
    bool _isUnconfirmed = false; // the friendly draws were replayed, and come again only after the next `init`
};
