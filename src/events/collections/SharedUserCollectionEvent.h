#pragma once

#include "engine/motion/Sequence.h"
#include "events/collections/Collection.h"
#include "events/panels/EventPanel.h"

namespace engine {
class Button;
class CanvasGroup;
class ParticleSystem;
} // namespace engine
class ChickletCollectionItem;
class MonoTray;
class Teletype;

// The panel of an event in which the player gathers the items of one collection, and turns them in for its payout. A
// turn-in is celebrated in six steps in front of the dialog's child "dimScreen"; without one it happens in the panel.
// The payout is presented at their end, or as soon as the dialog closes.
class SharedUserCollectionEvent : public EventPanel {
    REGISTERED;

public:
    void tapTurnIn();
    void close() override;

protected:
    void showEvent() override;

private:
    // Where a piece belongs while it stands in front of the dimmer.
    struct Lifted {
        Object piece;
        Object parent;
        std::size_t index = 0;
        glm::vec2 place{0};
    };

    static void PresentPayout(const Collection &collection);
    void offerTurnIn(bool offered);
    void showCompleted();

    // SharedUserCollectionEventCelebration.cpp
    void animateCollection();
    void dim();
    void lift(const Object &piece);
    void putBack();
    std::vector<engine::Ref<ChickletCollectionItem>> cells() const;
    engine::Sequence flyToPromo(const engine::Ref<ChickletCollectionItem> &cell, float delay);
    glm::vec3 middle() const;
    void stepOne();   // the event's picture moves to the middle, and the items fly into it
    void stepTwo();   // a sparkle grows over it
    void stepThree(); // and leaves the finished collection
    void stepFour();  // the rewards drop in
    void stepFive();  // all gives way to the payout
    void stepSix();   // behind which the panel is back, with what is left

    engine::Ref<engine::ParticleSystem> _particles;
    Object _burst_light;
    engine::Ref<engine::CanvasGroup> _rewardsArea;
    Object _completedBurst;
    Object _completedArea;
    engine::Ref<engine::Image> _collectionItem;
    Object _buttonPreGame;
    engine::Ref<engine::Button> _buttonTurnIn;
    engine::Ref<MonoTray> _collectionPiecesGrid;
    Object _collectionArea;
    engine::Ref<engine::CanvasGroup> _buttonsArea;
    engine::Ref<engine::Image> _dimArea;
    engine::Ref<engine::Image> _giantSparkle;
    engine::Ref<engine::CanvasGroup> _completedAreaAnimations;
    engine::Ref<Teletype> _completedLabel;
    Object _rewardsDrawn;
    engine::Ref<engine::Image> _collectionItemAnimPiece;
    engine::Ref<engine::ParticleSystem> _sparkles;

    Collection _collection;
    std::vector<Lifted> _lifted;
    bool _celebrating = false; // the payout is paid, and still to be presented
};
