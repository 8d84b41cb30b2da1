/*
 * Passes an expression's progress to a tweened number and fades the container in or out when that
 * progress crosses 0.
 */
#include "ui/rewards/PolishingMLCounter.h"

#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(PolishingMLCounter, Component) {
    field("mml", &PolishingMLCounter::mml);
    field("_container", &PolishingMLCounter::_container).required();
    field("_text", &PolishingMLCounter::_text).required();
}

void PolishingMLCounter::created() {
    _mml.follow(MarrowenML::Make(mml), this, [this] { refresh(); });
    _text->setValue(0, PolishingTextTween::AnimationMode::Never);
    _container->setAlpha(0);
    refresh();
}

void PolishingMLCounter::refresh() {
    const double progress = _mml->progress();
    _text->setValue(progress);
    // A negative progress leaves the visibility alone, and an unchanged one must not restart the
    // fade.
    if (progress < 0 || _visible == (progress > 0))
        return;
    _visible = progress > 0;
    _fading.kill();
    _fading = fade(_container, _visible ? 1 : 0, 0.25f);
}
