/*
 * Turns one bound line into a speech bubble. ChatMarkup::AsSpeech() names the voice and rewrites
 * the text, and the voice then picks the sprite, the side of the row and the alignment of the
 * words. Each call sets all of these, so nothing of an earlier line stays behind when process()
 * runs again.
 */
#include "clubs/chat/ChatBubble.h"

#include "clubs/chat/ChatMarkup.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChatBubble, Component) {
    field("_text", &ChatBubble::_text).required();
    field("_bubble", &ChatBubble::_bubble).required();
    field("_row", &ChatBubble::_row).required();
    field("_neighbour", &ChatBubble::_neighbour).required();
    field("_reader", &ChatBubble::_reader).required();
    field("_note", &ChatBubble::_note).required();
}

void ChatBubble::process(const Value &line) {
    const ChatMarkup::Speech speech = ChatMarkup::AsSpeech(line.text());
    const auto [sprite, side] = speech.voice == ChatMarkup::Voice::Note     ? std::pair(_note, Alignment::Top)
                                : speech.voice == ChatMarkup::Voice::Reader ? std::pair(_reader, Alignment::TopRight)
                                                                            : std::pair(_neighbour, Alignment::TopLeft);
    _bubble->setSprite(sprite);
    _row->setAlignment(side);
    // Only a note is centred inside its bubble; the reader's words start at the left although
    // their bubble stands on the right.
    _text->setAlignment(speech.voice == ChatMarkup::Voice::Note ? TextAlignment::Top : TextAlignment::TopLeft);
    _text->setText(speech.text);
}
