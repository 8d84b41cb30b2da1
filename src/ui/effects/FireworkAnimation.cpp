/*
 * Sends an object from below up to its authored place, triggers its burst there and destroys it.
 * Each stage starts the next: started waits for the delay, launch moves the object, and the end of
 * the upward move calls burst. Without an animation controller it still flies and goes.
 */
#include "ui/effects/FireworkAnimation.h"

#include "core/values/Chance.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(FireworkAnimation, Component) {
    field("_delay", &FireworkAnimation::_delay);
    field("_xOffset", &FireworkAnimation::_xOffset);
    field("_colour", &FireworkAnimation::_colour);
    method("fireFirework", &FireworkAnimation::fireFirework);
    method("randomizeOffset", &FireworkAnimation::randomizeOffset);
}

static constexpr float launchDepth = 1500;
static constexpr float flightSeconds = 0.75f;
static constexpr float burstSeconds = 1.5f;

void FireworkAnimation::started() {
    // These numbers are the controller's and differ from the order of the enum, so the value can't
    // simply be cast.
    if (const auto animator = object().component<AnimationController>())
        animator->setInteger("colour", _colour == FireworkColour::Blue ? 0 : _colour == FireworkColour::Green ? 1 : 2);
    // Has to be read before the next line moves the object away from it.
    _landingPos = object().transform().anchoredPosition();
    object().transform().setAnchoredPosition(_landingPos + glm::vec2(_xOffset, -launchDepth));
    fireFirework(_delay);
}

// Changes the delay, not _xOffset. started passes the delay on once, so a later call doesn't move
// that launch.
void FireworkAnimation::randomizeOffset() {
    _delay += Helpers::RandomFloat(-1, 1);
}

void FireworkAnimation::fireFirework(float delay) {
    after(delay, this, [this] { launch(); });
}

void FireworkAnimation::launch() {
    SoundPlayer::PlaySound("PostGame/firework", 0.5f);
    // The two easings bend the path: halfway in time the rocket has half its height but a quarter
    // of its way sideways.
    moveAnchoredX(this, _landingPos.x, flightSeconds).ease(Ease::InQuad);
    moveAnchoredY(this, _landingPos.y, flightSeconds).ease(Ease::Linear).onComplete(this, [this] { burst(); });
}

void FireworkAnimation::burst() {
    if (const auto animator = object().component<AnimationController>())
        animator->setTrigger("firework");
    after(burstSeconds, this, [this] { object().destroy(); });
}
