#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class Graphic;
}

class NumSuit;
class PlayPile;
class SharedCard;

// Shows the top card of the play pile. Cards are on the pile before their pictures have flown there, so whoever flies
// one calls `updatePlayPile` when it lands.
class SharedPlayPile : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedPlayPile> Make();

    void addListeners();
    void removeListeners() { _undos.end(); }

    // A card has landed. It is shown unless it has left the pile meanwhile, or one above it has landed first.
    void updatePlayPile(const NumSuit &card);
    // Slides off the screen; the callback may be empty.
    void animateOut(std::function<void()> callback = {});

    // Where cards land.
    const engine::Ref<engine::SceneObject> &faceUpTransform() const { return _faceUpTransform; }

    engine::Event<const NumSuit &> onUpdatePlayPile; // the card that is shown from now on

private:
    void show(const NumSuit &card);
    void checkActive(int current);

    engine::Ref<engine::Graphic> _holder; // the empty place
    engine::Ref<engine::SceneObject> _faceUpTransform;

    engine::Ref<SharedCard> _card;
    std::weak_ptr<PlayPile> _playPile;
    std::size_t _landed = 0; // how many cards of the pile reach up to the one that is shown
    engine::Subscription _undos;
};
