#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/object/Component.h"

namespace engine {
class Text;
}

// Follows the links in a line of chat (see ChatMarkup.h): a name opens that player's card, and a puzzle piece offers to
// give it to the one who asked. It stands on the line's text.
class ChatLinkListener : public engine::Component, public engine::IPointerClick {
    REGISTERED;

public:
    void pointerClick(engine::PointerEvent &event) override;

private:
    engine::Ref<engine::Text> _chatText;
};
