#pragma once

#include "core/states/AnimationQueue.h"
#include "engine/object/Ref.h"

class SharedObjectManager;

// The entrance of the views before the first deal: the power-up panel, then the deck.
class PreGameAnimations : public AnimationQueue {
private:
    void init() override;
    void animateUI();
    void animateDeck();

    engine::Ref<SharedObjectManager> _sharedObjectManager; // which keeps this queue
};
