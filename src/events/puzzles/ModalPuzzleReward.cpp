/*
 * Plays a fixed chain of animations around one claim. `make` fills in the texts and shrinks what
 * is to appear later; then the dialog zooms in, the puzzles pop up, and the icon flies out and
 * back while the rewards grow. Each step starts the next from its completion callback, until the
 * chain halts at the claim button. A tap sends the rewards off, and once they have landed the
 * pictures are tossed away and the dialog shrinks and closes. `_mayClaim` is true only during that
 * halt.
 */
#include "events/puzzles/ModalPuzzleReward.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "events/puzzles/Puzzle.h"
#include "ui/animation/ABAnimation.h"
#include "ui/effects/SharedConfetti.h"
#include "ui/lists/MonoTray.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/text/Localization.h"

using namespace engine;

static constexpr float tiny = 0.001f;
static constexpr float zoomSeconds = 0.25f, popSeconds = 0.75f, flightSeconds = 0.5f, betweenPuzzles = 0.25f;
static constexpr float firstLeg = 0.66f; // of the icon's flight

REGISTER(ModalPuzzleReward, MonoModal) {
    field("_payout", &ModalPuzzleReward::_payout).required();
    field("_puzzleTray", &ModalPuzzleReward::_puzzleTray).required();
    field("_burstImage", &ModalPuzzleReward::_burstImage).required();
    field("_confettiHolder", &ModalPuzzleReward::_confettiHolder).required();
    field("_puzzleIcon", &ModalPuzzleReward::_puzzleIcon).required();
    field("_puzzleAnimTarget", &ModalPuzzleReward::_puzzleAnimTarget).required();
    field("_puzzleIconHolder", &ModalPuzzleReward::_puzzleIconHolder).required();
    field("_rewardsText", &ModalPuzzleReward::_rewardsText).required();
    field("_claimButton", &ModalPuzzleReward::_claimButton).required();
    field("_puzzleTarget", &ModalPuzzleReward::_puzzleTarget).required();
    // Not required: with an empty list the loop in `make` has nothing to switch.
    field("_groupFireworks", &ModalPuzzleReward::_groupFireworks);
    method("tapClaim", &ModalPuzzleReward::tapClaim);
}

Ref<ModalPuzzleReward> ModalPuzzleReward::Make(int puzzleId, const MarrowenML::ML &payout, bool group) {
    const auto dialog = open<ModalPuzzleReward>("modal/modalPuzzleReward");
    dialog->make(puzzleId, payout, group);
    return dialog;
}

void ModalPuzzleReward::make(int puzzleId, const MarrowenML::ML &payout, bool group) {
    _group = group;
    const auto subject = TypeSelect::Select(group ? "collection_groups" : "collections", puzzleId);
    // A page brings all its puzzles, a single puzzle only itself; the later steps work on the list
    // and need not tell the two apart.
    _puzzles = group ? PuzzlePage::puzzles(puzzleId) : std::vector{subject};
    for (const Object &firework : _groupFireworks)
        firework->setActive(group);

    TieInDataSource data;
    data.set("description", LocalizationLoader::GetLocalized(group ? Localization::PUZZLE_GROUP_COMPLETED
                                                                   : Localization::PUZZLE_COMPLETED,
                                                             {subject->getString("name")}));
    data.set("payout", payout);
    processAndDispatch(data);

    _claimButton->setInteractable(false);
    _rewardsText->transform().setScale(tiny);
    _puzzleIcon->transform().setScale(0);
    // The data has to be dispatched before this, since it brings the payout whose chicklets are
    // shrunk here.
    for (const Object &reward : _payout->chicklets())
        reward->transform().setScale(0);
    object().transform().setScale(tiny);
    scale(this, 1.0f, zoomSeconds).onComplete(this, [this] { afterAnimateIn(); });
}

void ModalPuzzleReward::afterAnimateIn() {
    if (_group)
        SharedConfetti::Make(_confettiHolder, {"sprites/confetti/confetti_star", "sprites/confetti/confetti_puzzle"},
                             0.5f, 4, 8, 4, -1, -1);
    // The icon leaves the dialog's layer for its flight, so that it passes over everything else.
    // `afterPuzzleIconAnim` puts it under its holder at the end.
    TransformExtensions::SetCanvasLayer(*_puzzleIcon, CanvasManager::Layer::TopMost, true);
    Transform &icon = _puzzleIcon->transform();
    icon.setPivot({0, 0.5f});
    icon.setAnchoredPosition(icon.anchoredPosition() + glm::vec2(0, 80));
    // It was at scale 0 during the zoom and now appears at once, 80 units above its place.
    icon.setScale(1);

    Sequence arrival = Sequence::make();
    for (const auto &puzzle : _puzzles) {
        const Object cell = _puzzleTray->addDefaultChicklet(TieInDataSource(puzzle));
        cell->transform().setScale(tiny);
        // `_cells` still has the size from before this cell, which makes it the cell's index.
        // Three puzzles start at 0, 0.25 and 0.5 seconds, so they overlap and the last has popped
        // up after 1.25.
        arrival.insert(float(_cells.size()) * betweenPuzzles, scale(cell, 1.0f, popSeconds).ease(Ease::OutElastic));
        _cells.push_back(cell);
    }
    arrival.call(this, [this] { afterPuzzlesIn(); });
}

void ModalPuzzleReward::afterPuzzlesIn() {
    // 0.5 * 0.66 = 0.33 seconds for the way out.
    const float out = flightSeconds * firstLeg;
    // Moving evenly in x but with easing in y bends the path into an arc. The rewards are started
    // at 0.33 seconds, together with the way back, which ends at 0.83; the text then takes until
    // 1.33, and only after that can the player claim.
    Sequence::make()
        .append(ABAnimation::FlyX(_puzzleIcon, _puzzleAnimTarget, out).ease(Ease::Linear))
        .join(ABAnimation::FlyY(_puzzleIcon, _puzzleAnimTarget, out).ease(Ease::OutQuad))
        .join(movePivotX(_puzzleIcon, 1, out))
        .call(this, [this] { easeInRewards(flightSeconds); })
        .append(ABAnimation::FlyX(_puzzleIcon, _puzzleIconHolder, flightSeconds).ease(Ease::Linear))
        .join(ABAnimation::FlyY(_puzzleIcon, _puzzleIconHolder, flightSeconds).ease(Ease::InQuad))
        .join(resize(_puzzleIcon, {128, 128}, flightSeconds).ease(Ease::InQuad))
        .append(scale(_rewardsText, 1.0f, flightSeconds).ease(Ease::OutElastic))
        .call(this, [this] { afterPuzzleIconAnim(); });
}

// The last one first, as the icon passes them on its way back.
void ModalPuzzleReward::easeInRewards(float duration) {
    const std::vector<Object> &rewards = _payout->chicklets();
    const float count = float(rewards.size());
    // With three rewards and a duration of 0.5 the delays are 0.33, 0.22 and 0.11 seconds, from
    // the first to the last. The division is never by zero, because an empty list does not enter
    // the loop.
    for (std::size_t i = 0; i < rewards.size(); ++i)
        scale(rewards[i], 1.0f, popSeconds).ease(Ease::OutElastic).delay(duration * firstLeg * (1 - float(i) / count));
}

void ModalPuzzleReward::afterPuzzleIconAnim() {
    // The flag is needed besides the button's own state, because `processInput` calls `tapClaim`
    // without going through the button.
    _mayClaim = true;
    _claimButton->setInteractable(true);
    scale(_claimButton, 1.1f, popSeconds).ease(Ease::InOutQuad).loops(-1, LoopKind::BackAndForth);
    _puzzleIcon->setParent(_puzzleIconHolder);
}

void ModalPuzzleReward::tapClaim() {
    // Reading and clearing the flag in one step lets the claim run once, however often the player
    // taps.
    if (!std::exchange(_mayClaim, false))
        return;
    _claimButton->setInteractable(false);
    // This must come before the new scale below, which runs on the same button and would otherwise
    // be stopped too.
    motion::kill(&_claimButton->object()); // or it would go on inviting
    scale(_claimButton, 1.0f, popSeconds).ease(Ease::OutElastic);
    // The rewards are still flying when this function returns, so the callback checks that the
    // dialog still exists.
    const auto landed = [dialog = Ref(this)] {
        if (dialog)
            dialog->afterRewardOut();
    };
    // The flight is started while the display still holds the rewards; only then is it emptied.
    _payout->aToB(landed, 0.6f);
    _payout->clear();
}

void ModalPuzzleReward::afterRewardOut() {
    fade(_burstImage, 0, flightSeconds);
    Sequence departure = Sequence::make();
    for (std::size_t i = 0; i < _cells.size(); ++i) {
        const Object picture = _cells[i]->child(0);
        // The picture gets the cell's size explicitly, so that shrinking to 96 starts from the
        // size it is seen at.
        picture->transform().setSize(_cells[i]->transform().rect().size());
        Sequence toss = ABAnimation::Anim_TossUp(Sequence::make(), picture, _puzzleTarget, flightSeconds);
        // 1080 degrees are three full turns, made during the toss, as is the shrinking.
        toss.insert(0, spin(picture, 1080, flightSeconds).ease(Ease::Linear));
        toss.insert(0, resize(picture, {96, 96}, flightSeconds));
        // The tosses overlap: each starts 0.25 seconds after the one before, though it lasts
        // longer than that.
        departure.insert(float(i) * betweenPuzzles, toss);
    }
    departure.call(this, [this] { done(); });
}

void ModalPuzzleReward::done() {
    scale(this, 0.01f, zoomSeconds).onComplete(this, [this] { close(); });
}

void ModalPuzzleReward::onDestruction() {
    MonoModal::onDestruction();
    if (_puzzleIcon) // in mid-flight it lies on another layer
        _puzzleIcon->destroy();
}
