#pragma once

#include "engine/draw/Image.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/text/Text.h"
#include "ui/binding/ITieInReceiver.h"

// Shows a line of chat (see ChatMarkup.h) as something that somebody says: in a bubble, with who and when in a small
// line above the words. What the reader said stands on the right, and a note of the town in the middle.
class ChatBubble : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    void process(const engine::Value &line) override;

private:
    engine::Ref<engine::Text> _text;
    engine::Ref<engine::Image> _bubble;
    engine::Ref<engine::LayoutGroup> _row;
    engine::Ref<engine::Sprite> _neighbour;
    engine::Ref<engine::Sprite> _reader;
    engine::Ref<engine::Sprite> _note;
};
