#include "ui/animation/SimpleSpriteAnimatorUI.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SimpleSpriteAnimatorUI, Component) {
    field("_time", &SimpleSpriteAnimatorUI::_time);
    field("_sprites", &SimpleSpriteAnimatorUI::_sprites);
    method("startAnimation", &SimpleSpriteAnimatorUI::startAnimation);
    method("stopAnimation", &SimpleSpriteAnimatorUI::stopAnimation);
}

void SimpleSpriteAnimatorUI::created() {
    _image = object().component<Image>();
}

void SimpleSpriteAnimatorUI::startAnimation() {
    if (std::exchange(_running, true))
        return;
    _beat = {};
    showNext();
}

void SimpleSpriteAnimatorUI::update() {
    for (int steps = _running ? _beat.due(_time) : 0; steps > 0; --steps)
        showNext();
}

void SimpleSpriteAnimatorUI::showNext() {
    if (_image && !_sprites.empty())
        _image->setSprite(_sprites[_spriteIndex++ % _sprites.size()]);
}
