#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class Button;
class Image;
} // namespace engine
class MarrowenML;
class MLDisplay;
class MonoTray;

// Celebrates a completed puzzle, or a whole page of the book, and shows the reward that the server has paid. It closes
// only by its button, which sends the reward to its counters and the picture into the book.
class ModalPuzzleReward : public MonoModal {
    REGISTERED;

public:
    // With `group` the id is a page's.
    static engine::Ref<ModalPuzzleReward> Make(int puzzleId, const std::shared_ptr<MarrowenML> &payout, bool group);

    void tapClaim();
    void processInput() override { tapClaim(); }

protected:
    void onDestruction() override;

private:
    // The steps, in their order; each begins when the one before has ended.
    void make(int puzzleId, const std::shared_ptr<MarrowenML> &payout, bool group);
    void afterAnimateIn();
    void afterPuzzlesIn();
    void easeInRewards(float duration);
    void afterPuzzleIconAnim();
    void afterRewardOut();
    void done();

    engine::Ref<MLDisplay> _payout;
    engine::Ref<MonoTray> _puzzleTray;
    engine::Ref<engine::Image> _burstImage;
    Object _confettiHolder;
    Object _puzzleIcon; // flies by way of the target into the holder
    Object _puzzleAnimTarget;
    Object _puzzleIconHolder;
    Object _rewardsText;
    engine::Ref<engine::Button> _claimButton;
    Object _puzzleTarget; // where the pictures are tossed
    std::vector<Object> _groupFireworks;

    bool _group = false;
    bool _mayClaim = false;
    std::vector<std::shared_ptr<TypeRow>> _puzzles;
    std::vector<Object> _cells;
};
