/*
 * Lays a card on the play area, shows the stampede's main reward on it, flies the reward off and
 * then calls back. `make` fills the card and starts a one-second timer, and `animateIn` lets it
 * appear out of dust. The timer and a tap both end in `tapCard`, which goes through once. When the
 * last reward has arrived, `animateOut` hides the card behind new dust and runs the callback.
 */
#include "game/stampede/SharedFireModeCard.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/SharedObjectManager.h"
#include "game/views/SharedDeckArea.h"
#include "game/views/SharedPlayArea.h"
#include "postgame/payouts/ChickletMLTokenCardReward.h"
#include "postgame/report/RewardManager.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

// The parts are found by their index, so these three have to stay the first children, in this
// order.
constexpr std::size_t partsOfCard = 3; // its first children: the glow, the face and the rewards
constexpr float secondsInDust = 0.2f;

} // namespace

REGISTER(SharedFireModeCard, Component) {
    field("_rectTransform", &SharedFireModeCard::_rectTransform).required();
    field("_rewardDisplay", &SharedFireModeCard::_rewardDisplay).required();
    field("_dustAnimator", &SharedFireModeCard::_dustAnimator).required();
    method("tapCard", &SharedFireModeCard::tapCard);
}

Ref<SharedFireModeCard> SharedFireModeCard::Make(glm::vec3 position, float rotation, Callback callback) {
    const auto card = Helpers::create<SharedFireModeCard>("shared/sharedFireModeCard");
    card->make(position, rotation, std::move(callback));
    return card;
}

void SharedFireModeCard::make(glm::vec3 position, float rotation, Callback callback) {
    _callback = std::move(callback);
    const auto views = Game::Context<SharedObjectManager>();
    // The parent comes first, since position and angle are meant relative to the play area.
    object().setParent(&views->sharedPlayArea()->object(), false);
    object().toBack();
    object().transform().setLocalPosition(position);
    object().transform().setAngle(rotation);

    const auto rewards = Game::Context<RewardManager>();
    // The reward is fetched and shown before the manager is told that it was collected.
    _rewardDisplay->show(rewards->stampedeModeMainML(), true);
    rewards->collectedMainStampedeML();
    after(1, this, [this] { tapCard(); });

    views->sharedDeckArea()->disableDrawButton();
    views->sharedPowerupUI()->disableInteractables();
}

void SharedFireModeCard::animateIn() {
    object().transform().setLocalPosition({0, 0, 0});
    // The glow, child 0, stays visible while the face and rewards wait for the dust to cover their
    // appearance.
    showParts(1, false);
    raiseDust();
    after(secondsInDust, this, [this] { showParts(1, true); });
}

void SharedFireModeCard::tapCard() {
    // A call while the card isn't playable leaves `_played` false, so a later one still works. The
    // timer fires once, though, and after a refused call the card waits for a tap.
    if (!_playable || std::exchange(_played, true))
        return;
    _rewardDisplay->object().setActive(true);
    const std::vector<MLDisplay::Cell> &cells = _rewardDisplay->chicklets();
    // Counted before the first flight starts, so that an early arrival can't bring the count to 0
    // while others are still to leave. With no cells, no arrival would ever end the card, hence
    // the direct call below.
    _flying = cells.size();
    if (cells.empty())
        animateOut();
    for (const MLDisplay::Cell &cell : cells)
        cell->component<ChickletMLTokenCardReward>()->aToB(
            [card = Ref(this)] {
                // The card may be gone when a reward arrives, so the reference is tested first.
                // With three rewards, the third arrival brings the count to 0.
                if (card && --card->_flying == 0)
                    card->animateOut();
            },
            0.1f);
}

void SharedFireModeCard::playShakeAnimation() {
    SoundPlayer::PlayRandomSound({"Core/streak/bull_annoyed", "Core/streak/bull_disturbed"});
    shakeRotation(_rectTransform, 0.5f, 10, {.vibrato = 15, .randomness = 15, .fadeOut = false});
    shakePosition(_rectTransform, 0.5f, 25, {.vibrato = 25, .randomness = 25});
}

void SharedFireModeCard::animateOut() {
    raiseDust();
    after(secondsInDust, this, [this] {
        showParts(0, false);
        // Taken out of the member before the call, so that it runs at most once.
        if (const Callback callback = std::exchange(_callback, nullptr))
            callback();
    });
}

void SharedFireModeCard::raiseDust() {
    // Switched off first, so that the dust starts over even if it is still active from the last
    // time.
    _dustAnimator->setActive(false);
    _dustAnimator->setActive(true);
}

void SharedFireModeCard::showParts(std::size_t first, bool shown) {
    for (std::size_t part = first; part < partsOfCard; ++part)
        object().child(part)->setActive(shown);
}
