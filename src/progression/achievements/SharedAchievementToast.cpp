/*
 * Shows a toast for one achievement and tells its caller when it is over. make() must come before
 * started(): it stores the callback and the type id and dispatches the name and icon. started()
 * then slides the toast up, goDown() slides it back, and afterDelay() destroys it and calls back.
 * If the object goes away earlier, destroyed() hands the callback on.
 */
#include "progression/achievements/SharedAchievementToast.h"

#include "core/contexts/Game.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/input/ModalBlocker.h"
#include "ui/modals/MonoModal.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr int welcomeAchievement = 1; // everybody has it from the start
constexpr float shownY = 72, hiddenY = -10;
constexpr float slideSeconds = 1, fadeSeconds = 0.25f, longestStay = 5;

} // namespace

REGISTER(SharedAchievementToast, Component) {
    field("_group", &SharedAchievementToast::_group).required();
    field("_standAloneIcon", &SharedAchievementToast::_standAloneIcon);
}

Ref<Component> SharedAchievementToast::make(int typeId, std::function<void()> afterAnimationCallback) {
    _callback = std::move(afterAnimationCallback);
    _typeId = typeId;
    const auto achievement = TypeSelect::Select("achievements", typeId);
    const auto group = TypeSelect::Select("achievement_groups", achievement->getInt("group"));
    object().component<TieInDispatcher>()->dispatch(ValueMap{
        {"name", achievement->getString("name")}, {"icon", group ? group->getString("flat") : _standAloneIcon}});
    return this;
}

void SharedAchievementToast::started() {
    // This one is not shown at all, but its caller still waits for the callback, so the toast ends
    // through afterDelay() like the others.
    if (_typeId == welcomeAchievement) {
        after(0, this, [this] { afterDelay(); });
        return;
    }
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
    SoundPlayer::PlaySound("sfxToastSound");
    // A limit in case the motion doesn't finish: the usual way takes 1 + 1 = 2 seconds, well below
    // 5.
    after(longestStay, this, [this] { afterDelay(); });
    listen(MonoModal::OnModalOpen(), [this](const auto &) { stepAside(); });
    listen(ModalBlocker::OnShadeUp(), [this] { stepAside(); });
    fade(_group, 1, fadeSeconds);
    moveAnchoredY(this, shownY, slideSeconds).onComplete(this, [this] { goDown(); });
}

void SharedAchievementToast::goDown() {
    // The fade starts at 1 - 0.25 = 0.75 seconds, so it ends together with the slide.
    after(slideSeconds - fadeSeconds, this, [this] { stepAside(); });
    moveAnchoredY(this, hiddenY, slideSeconds).onComplete(this, [this] { afterDelay(); });
}

// For a dialog or page that opens: it would lie behind the toast.
void SharedAchievementToast::stepAside() {
    // Stops a fade that is still running, so that two don't pull the group both ways. The slide
    // belongs to another target and goes on to its end, where afterDelay() follows.
    motion::kill(_group);
    fade(_group, 0, fadeSeconds);
}

void SharedAchievementToast::afterDelay() {
    // Taken out before the object is destroyed, so that destroyed() finds nothing left to call and
    // the callback runs once.
    const auto callback = std::exchange(_callback, nullptr);
    object().destroy();
    if (callback)
        callback();
}

// Taken away with its scene: whoever waits goes on in the next one.
void SharedAchievementToast::destroyed() {
    if (_callback)
        Game::WaitOneFrame(std::exchange(_callback, nullptr));
}
