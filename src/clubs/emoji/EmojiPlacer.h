#pragma once

#include "engine/object/Component.h"

namespace engine {
class InputField;
}

// The button beside an input field that opens the emoji picker. On a phone it hides itself: its keyboard has them.
//
//     <use template="ui/emojiButton" input="#inputSingle"/>
class EmojiPlacer : public engine::Component {
    REGISTERED;

public:
    void tapEmoji();

    void started() override;

private:
    engine::Ref<engine::InputField> _input;
    bool _chat = false; // the input is the chat panel's
};
