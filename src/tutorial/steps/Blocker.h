#pragma once

#include "tutorial/playback/TutorialStep.h"
#include "ui/canvas/CanvasManager.h"

namespace Vostrand::Tutorial {

// Puts up or takes away the one block that catches every tap between steps. It goes with its tutorial at the latest.
class Blocker : public TutorialStep {
    REGISTERED;

public:
    enum class BlockAction { SetBlock, ClearBlock };

    // Hide and show the block, if there is one: for guides, which let a tap through.
    static void Suspend();
    static void Unsuspend();
    // Whether there is one, and it isn't hidden.
    static bool IsBlocking();

    std::string getTypeName() const override { return "Blocker"; }
    void play(Callback callback, int step) override;
    void tutorialEnded() override;

private:
    CanvasManager::Layer _layer = CanvasManager::Layer::DoNotDestroy;
    BlockAction _blockAction = BlockAction::SetBlock;
    engine::Ref<engine::SceneObject> _block;
};

} // namespace Vostrand::Tutorial
