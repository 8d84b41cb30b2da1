/*
 * Each catch enlarges the icon to 1.3 and eases it back to 1, with particles if there are any.
 */
#include "ui/rewards/RewardCatcher.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(RewardCatcher, Component) {
    field("_target", &RewardCatcher::_target);
    method("catchIcon", &RewardCatcher::catchIcon);
}

void RewardCatcher::catchIcon() {
    // Rewards may land quickly; two bounces must not drive one scale.
    _bounce.kill();
    const Ref<SceneObject> icon = _target ? _target : &object();
    icon->transform().setScale(1.3f);
    _bounce = scale(icon, 1, 0.25f).ease(Ease::OutBack);
    if (const auto sparks = object().componentBelow<ParticleSystem>())
        sparks->play();
}
