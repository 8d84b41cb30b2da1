#include "ui/input/ModalBlocker.h"

#include "engine/base/Static.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/ui/Button.h"
#include "ui/input/BlockerListeners.h"
#include "ui/modals/Afterimage.h"
#include "ui/modals/MonoModal.h"
#include "ui/sound/SoundPlayer.h"

#include <algorithm>

using namespace engine;

static Static<std::vector<Ref<ModalBlocker>>> blockers;
static Static<Event<>> shadeUp;

REGISTER(ModalBlocker, Component) {
    field("_blockerTemplate", &ModalBlocker::_blockerTemplate);
    field("_fadeBlocker", &ModalBlocker::_fadeBlocker);
    field("_objectAnimation", &ModalBlocker::_objectAnimation);
    field("_closeOnBlockerTap", &ModalBlocker::_closeOnBlockerTap);
    field("_topLayer", &ModalBlocker::_topLayer);
    method("clearOut", &ModalBlocker::clearOut);
    method("tap", &ModalBlocker::tap);
}

bool ModalBlocker::IsAnyShadeUp() {
    return std::ranges::any_of(*blockers, [](const auto &one) { return one && one->_blocker && one->isActive(); });
}

Event<> &ModalBlocker::OnShadeUp() {
    return *shadeUp;
}

void ModalBlocker::created() {
    std::erase_if(*blockers, [](const auto &one) { return !one; });
    blockers->emplace_back(this);
    _modal = object().component<MonoModal>();
    if (_modal)
        listen(_modal->onClosing, [this] { modalClosed(); });
}

// Also when a retained dialog comes back.
void ModalBlocker::enabled() {
    if (_blocker)
        return;
    if (_blockerTemplate)
        makeBlocker();
    _entering = true;
    shadeUp->raise();
}

void ModalBlocker::makeBlocker() {
    using enum CanvasManager::Layer;
    _blocker = _blockerTemplate->make(CanvasManager::GetLayer(_topLayer ? TopMost : Modal));
    _listeners = _blocker->component<BlockerListeners>();
    if (const auto button = _blocker->component<Button>(); button && _closeOnBlockerTap) {
        button->setInteractable(true);
        listen(button->click, [this] { tap(); });
    }
    _blockerImage = _blocker->component<Image>();
    if (_blockerImage && _fadeBlocker)
        fade(_blockerImage, 0, 0.25f).from();
}

// By now the dialog has its place and its scale, and it wasn't drawn yet.
void ModalBlocker::lateUpdate() {
    if (_blocker && object().parent() && (_entering || _blocker->parent() != object().parent()))
        stayBehindModal();
    if (std::exchange(_entering, false) && _objectAnimation == Animation::PopIn)
        popIn();
}

void ModalBlocker::stayBehindModal() {
    _blocker->setParent(object().parent(), false);
    _blocker->toFront();
    _blocker->setSiblingIndex(object().siblingIndex());
}

void ModalBlocker::popIn() {
    const float rest = _modal ? _modal->restingScale() : 1;
    object().transform().setLocalScale({0.01f, 0.01f, 1});
    scale(this, glm::vec3(rest, rest, 1), 0.25f).ease(Ease::OutBack);
    SoundPlayer::PlaySound("Generic/window_popup_v2");
}

void ModalBlocker::popOut() {
    if (const auto picture = Afterimage::Make(object(), 0.16f)) {
        scale(picture, picture->transform().localScale() * 0.85f, 0.16f).ease(Ease::InQuad);
        SoundPlayer::PlaySound("Meta/woosh", 0.5f);
    }
}

void ModalBlocker::clearOut() {
    if (!_blockerImage)
        return;
    motion::kill(_blockerImage);
    _blockerImage->setAlpha(0);
}

void ModalBlocker::tap() {
    if (!_modal || _modal->isPaused())
        return;
    if (const auto button = _blocker ? _blocker->component<Button>() : nullptr)
        button->setInteractable(false); // the dialog may take its time to close
    _modal->close();
}

void ModalBlocker::ignoreTaps() {
    if (const auto button = _blocker ? _blocker->component<Button>() : nullptr)
        button->setEnabled(false); // a second tap on the shade means nothing behind it
}

void ModalBlocker::letTapsThrough() {
    if (_blockerImage)
        _blockerImage->setTakesTaps(false);
    ignoreTaps();
}

void ModalBlocker::modalClosed() {
    if (_objectAnimation == Animation::PopIn && !_entering)
        popOut();
    letTapsThrough();
    const Ref<SceneObject> blocker = std::exchange(_blocker, nullptr); // it ends by itself from here on
    if (!blocker)
        return;
    if (_listeners)
        _listeners->animateOut();
    if (!_fadeBlocker || !_blockerImage) {
        blocker->destroy();
        return;
    }
    motion::kill(_blockerImage);
    fade(_blockerImage, 0, 0.4f).onComplete(blocker.get(), [blocker] { blocker->destroy(); });
}

void ModalBlocker::destroyed() {
    if (_blocker)
        _blocker->destroy();
}
