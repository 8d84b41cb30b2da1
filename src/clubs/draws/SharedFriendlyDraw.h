#pragma once

#include "clubs/draws/ClubDraws.h"
#include "engine/object/SceneObject.h"

#include <deque>

class SharedAvatar;
class SharedCard;
namespace engine {
class Text;
}

// Replays the cards that club mates have drawn for the player, one after another: who played what, and the card flying
// onto its stack. It takes over the face-down cards that the lobby's club tile has lifted. It sends nothing.
class SharedFriendlyDraw : public engine::Component {
    REGISTERED;

public:
    // Of the player's friendly draws as they are now. The callback runs once, at the end.
    static engine::Ref<SharedFriendlyDraw> Make(std::function<void()> callback);

    // What is under way keeps its pace; the rest goes ten times as fast.
    void tapSkip();
    float timescale() const { return _skipped ? 0.1f : 1; }

    void started() override;
    void destroyed() override;

private:
    void make(std::function<void()> callback);
    void nextEntry();
    void showWhoPlayed();
    void pullCard();
    void makeCard();
    void moveCard();

    engine::Ref<engine::SceneObject> _buttonSkip;
    engine::Ref<engine::SceneObject> _avatar; // with a SharedItemSwapper
    engine::Ref<engine::SceneObject> _cardReceiver;
    engine::Ref<engine::Text> _drawText;

    std::deque<ClubDraws::FriendlyDraw> _accepts; // the first is being shown
    std::function<void()> _callback;
    engine::Ref<SharedCard> _card;
    engine::Ref<SharedAvatar> _sharedAvatar;
    bool _skipped = false;
};
