/*
 * Runs the medal's show on timers: one second of waiting, 4.3 of `animateIn` and half a second of
 * shrinking, so the callback comes about 5.8 seconds after `Make`. `animateIn` is a single
 * sequence, and its last step starts `animateOut`. Only the circle gets its start from code; the
 * prefab has to supply faces that are still low, a clear burst and a hidden text.
 */
#include "postgame/panels/SharedPostGameWellDone.h"

#include "core/creation/Creation.h"
#include "engine/draw/Image.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;
using Self = SharedPostGameWellDone;

REGISTER(SharedPostGameWellDone, Component) {
    field("_faces", &Self::_faces).required();
    field("_facesAnimator", &Self::_facesAnimator).required();
    field("_circle", &Self::_circle).required();
    field("_text", &Self::_text).required();
    field("_burst", &Self::_burst).required();
}

Ref<SharedPostGameWellDone> SharedPostGameWellDone::Make(std::function<void()> callback) {
    const auto panel = Helpers::create<Self>("shared/sharedPostGameWellDone");
    panel->_callback = std::move(callback);
    TransformExtensions::SetCanvasLayer(panel->object(), CanvasManager::Layer::TopMost);
    // Set here and not in `animateIn`, or the circle would show at the prefab's size during the
    // wait.
    panel->_circle->transform().setScale(0);
    after(1, panel.get(), [panel] { panel->animateIn(); });
    return panel;
}

void SharedPostGameWellDone::animateIn() {
    SoundPlayer::PlaySound("PostGame/task_complete", 0.4f, 1, true);
    Sequence::make()
        .append(scale(_circle, 1, 0.75f).ease(Ease::OutElastic))
        .append(moveAnchoredY(_faces, 180, 0.5f))
        .append(fade(_burst, 1, 0.2f))
        .call(this, [this] { _text->setActive(true); })
        .wait(0.6f)
        .append(fade(_burst, 0, 0.75f))
        .call(this, [this] { _facesAnimator->setTrigger("wink"); })
        .wait(1.5f)
        .call(this, [this] { animateOut(); });
}

void SharedPostGameWellDone::animateOut() {
    scale(_circle, 0, 0.5f).onComplete(this, [this] { done(); });
}

void SharedPostGameWellDone::done() {
    object().destroy();
    _callback();
}
