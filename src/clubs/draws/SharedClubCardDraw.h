#pragma once

#include "engine/object/SceneObject.h"

class ServerRequest;
class SharedCard;

// One draw of a club card. A card slides in face down while the server is asked, turns over, and goes onto its stack;
// the club mates whom it matches pop up over the members' button. The top bar is locked until it has landed.
//
// The caller has taken the card off the player's count. After a refusal it slides back and is counted again.
class SharedClubCardDraw : public engine::Component {
    REGISTERED;

public:
    // The callback runs once, as soon as the next card may be drawn.
    static engine::Ref<SharedClubCardDraw> Make(std::function<void()> callback);

    bool matchesMe() const;

    void started() override;

private:
    void make(std::function<void()> callback);
    void ask();
    void endThread();
    void slideBack();
    void flip();
    void showFront();
    void celebrateMatches() const;
    void moveToStack();
    void land();

    engine::Ref<engine::SceneObject> _card; // face down
    engine::Ref<engine::SceneObject> _cardFront;
    float _revealTime = 0.15f;
    float _flipTime = 0.5f;
    float _slideTime = 1.2f; // of what celebrates a match
    float _stackTime = 0.5f;

    std::function<void()> _callback;
    int _threads = 2; // the slide and the answer
    std::shared_ptr<ServerRequest> _req;
    engine::Ref<SharedCard> _art;
};
