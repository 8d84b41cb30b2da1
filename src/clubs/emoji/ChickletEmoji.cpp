/*
 * Keeps the field from its data and the sprite it is given, and on a tap puts the sprite's
 * character at the end of the field's text.
 */
#include "clubs/emoji/ChickletEmoji.h"

#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/text/TextSprites.h"

using namespace engine;

REGISTER(ChickletEmoji, MonoChicklet) {
    field("_image", &ChickletEmoji::_image).required();
    method("tapEmoji", &ChickletEmoji::tapEmoji);
}

TieInDataSource ChickletEmoji::process(TieInDataSource data) {
    _inputField = data.get<Ref<InputField>>("input");
    return data;
}

void ChickletEmoji::updateSprite(const Ref<Sprite> &sprite) {
    object().setActive(bool(sprite));
    _image->setSprite(sprite);
}

void ChickletEmoji::tapEmoji() {
    // The picker can be opened without a field, and a cell can be without a sprite.
    if (_inputField && _image->sprite())
        _inputField->setText(_inputField->text() + TextSprites::characterOf(*_image->sprite()));
}
