#pragma once

#include "engine/object/Ref.h"
#include "engine/value/Value.h"

namespace engine {
class Text;
}

// Writes texts into text elements. Who wrote the text decides which call is right:
//
//     SetPlainText(_name, player->name());                 // players: names, chat lines, letters, club texts
//     SetTextProperties(_title, row->getString("title"));  // game tables and the server itself
namespace RichTextExtensions {

// Shows the value's text letter for letter, and switches the element's mark-up off.
void SetPlainText(const engine::Ref<engine::Text> &element, const engine::Value &value);

// Shows a text with mark-up, or a text object (a map, or the JSON of one) in the player's language and with its style:
//
//     {"en": "Play", "de": "Spielen", "style": {"font_size": 40, "alignment": "Center"}}
//
// Without that language or "en" the object's first text is shown; a style that can't be read is left out.
void SetTextProperties(const engine::Ref<engine::Text> &element, const engine::Value &raw);

// A player's text made harmless, to be joined with a text that has mark-up. It looks the same, but is never read as
// tags, as a text object or as a lookup cell. `GetLocalized` does this to its arguments by itself.
std::string Literal(std::string_view text);

} // namespace RichTextExtensions
