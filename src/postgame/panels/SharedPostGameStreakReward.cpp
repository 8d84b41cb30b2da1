/*
 * Builds the ring of rewards, sends them one by one to its middle and closes itself. `make` shows
 * the cells first, since turning and flying both work on them. The last flight and a tap both lead
 * to `animateOut`, where `_skippable` lets only the first of them through. Shrinking, dust and
 * `close` follow, so the callback comes about 0.9 seconds later.
 */
#include "postgame/panels/SharedPostGameStreakReward.h"

#include "core/creation/Creation.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "postgame/panels/ChickletPostGameStreakReward.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;
using Self = SharedPostGameStreakReward;

REGISTER(SharedPostGameStreakReward, Component) {
    field("_mlDisplay", &Self::_mlDisplay).required();
    field("_container", &Self::_container).required();
    field("_dustExplosion", &Self::_dustExplosion).required();
    method("tapSkip", &Self::tapSkip);
}

Ref<Self> SharedPostGameStreakReward::Make(const MarrowenML::ML &ml, std::function<void()> callback) {
    const auto panel = Helpers::create<Self>("shared/sharedPostGameStreakReward");
    panel->_callback = std::move(callback);
    panel->make(ml);
    return panel;
}

void SharedPostGameStreakReward::make(const MarrowenML::ML &ml) {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    _mlDisplay->show(ml, true);
    setRewardRotations();
    object().transform().setScale(0);
    scale(this, 1, 0.4f);
    animateRewardsIn(4);
    SoundPlayer::PlaySound("Core/powerUps/reveal");
}

void SharedPostGameStreakReward::setRewardRotations() {
    const auto &cells = _mlDisplay->chicklets();
    // The step is in whole degrees: 8 cells stand 45 apart, while 7 stand 51 apart and leave 54
    // between the last and the first. Without cells the division isn't reached.
    for (std::size_t i = 0; i < cells.size(); ++i)
        cells[i]->transform().setAngle(float(i * (360 / cells.size())));
}

void SharedPostGameStreakReward::animateRewardsIn(float delay) {
    // It tests its `Ref`, since a tap may have closed the panel before the last reward lands.
    const std::function<void()> leave = [panel = Ref(this)] {
        if (panel)
            panel->animateOut();
    };
    const auto &cells = _mlDisplay->chicklets();
    // Without cells there is no last flight to start the exit.
    if (cells.empty())
        nextFrame(leave);
    // Three rewards start after 4, 4.25 and 4.5 seconds, and only the third carries `leave`.
    for (std::size_t i = 0; i < cells.size(); ++i)
        cells[i]->component<ChickletPostGameStreakReward>()->animateRewardIn(delay + 0.25f * float(i),
                                                                             i + 1 == cells.size() ? leave : nullptr);
}

void SharedPostGameStreakReward::animateOut() {
    if (std::exchange(_skippable, false))
        scale(_container, 0, 0.4f).onComplete(this, [this] { dustExplosion(); });
}

void SharedPostGameStreakReward::dustExplosion() {
    _dustExplosion->setActive(true);
    after(0.5f, this, [this] { close(); });
}

void SharedPostGameStreakReward::close() {
    object().destroy();
    _callback();
}
