/*
 * Recolours a text letter by letter, in two colours by turns. The beat tells update how many
 * letters are due, and paintNext paints one and moves on, starting the next pass with the other
 * colour after the last letter.
 */
#include "ui/effects/CustomVertexColorizer.h"

#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

REGISTER(CustomVertexColorizer, Component) {
    field("_fromColor", &CustomVertexColorizer::_fromColor);
    field("_toColor", &CustomVertexColorizer::_toColor);
}

static constexpr float letterSeconds = 0.05f;

void CustomVertexColorizer::created() {
    _textComponent = object().component<Text>();
}

void CustomVertexColorizer::update() {
    for (int letters = _beat.due(letterSeconds); letters > 0; --letters)
        paintNext();
}

void CustomVertexColorizer::paintNext() {
    const std::size_t count = _textComponent ? _textComponent->characterCount() : 0;
    if (count == 0)
        return;
    const Colour &colour = _cycleCount % 2 == 0 ? _fromColor : _toColor;
    // If the text shrinks from 9 letters to 5 while the next is 7, nothing is painted and the next
    // pass begins. Invisible characters still take their turn.
    if (_character < count && _textComponent->isVisible(_character)) // the text may have become shorter
        _textComponent->setCharacterColours(_character, {colour, colour, colour, colour});
    if (++_character >= count) {
        _character = 0;
        ++_cycleCount;
    }
}
