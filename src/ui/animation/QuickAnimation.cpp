#include "ui/animation/QuickAnimation.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/animation/AnimationMediator.h"

using namespace engine;

REGISTER(QuickAnimation, Component) {
    field("_anim", &QuickAnimation::_anim);
    field("_duration", &QuickAnimation::_duration);
    field("_delay", &QuickAnimation::_delay);
    field("_syncronizationGroup", &QuickAnimation::_syncronizationGroup);
}

void QuickAnimation::started() {
    _seq = build();
    if (!_syncronizationGroup.empty())
        listen(AnimationMediator::OnSyncronizeAnimations(), [this](const std::string &group) {
            if (group == _syncronizationGroup)
                _seq.restart();
        });
}

static Sequence forEver(LoopKind kind = LoopKind::Restart) {
    return Sequence::make().loops(-1, kind);
}

Sequence QuickAnimation::build() const {
    SceneObject &target = object();
    // Evenly, or a wheel would come to a halt at every tenth turn.
    const auto tenTurns = [&](float way) { return spin(target, way * 3600, 10 * _duration).ease(Ease::Linear); };
    switch (_anim) {
    case AnimType::InfiniteRotate:
        return forEver().append(tenTurns(-1));
    case AnimType::InfiniteRotateReverse:
        return forEver(LoopKind::AddUp).append(tenTurns(1));
    case AnimType::FadeInOut:
        return fadeInOut();
    case AnimType::Pulse:
        return forEver(LoopKind::BackAndForth).append(scale(target, 1.1f, _duration).ease(Ease::Linear));
    case AnimType::ScaleInOut:
        target.transform().setScale(0);
        return forEver().wait(_delay).append(scale(target, 1, _duration / 2)).append(scale(target, 0, _duration / 2));
    case AnimType::Bob:
        return forEver(LoopKind::BackAndForth).append(rotate(target, {0, 0, -25}, _duration));
    }
    return {};
}

Sequence QuickAnimation::fadeInOut() const {
    const auto inAndOut = [this](const auto &faded) {
        faded->setAlpha(0);
        return forEver().wait(_delay).append(fade(faded, 1, _duration / 2)).append(fade(faded, 0, _duration / 2));
    };
    const auto image = object().component<Image>();
    const auto group = object().component<CanvasGroup>();
    if (image.exists() != group.exists())
        return image ? inAndOut(image) : inAndOut(group);
    log::error("\"" + std::string(object().name()) +
               (image ? "\" can't have both an image and a canvas group for FadeInOut: pick one"
                      : "\" needs an image or a canvas group for FadeInOut"));
    return {};
}
