#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/object/Waiting.h"

namespace engine {
class Text;
}

// Lets the text on its object appear letter by letter. The whole text has its room from the start, so lines never
// move, and mark-up works while it is typed.
class Teletype : public MonoStateMachine {
    REGISTERED;

public:
    // Starts over with this text or text object. The callback runs when the last letter is there, unless another `play`
    // or `endNow` comes first.
    void play(std::string_view text, std::function<void()> callback = nullptr);
    bool isTyping() const;
    // Shows the whole text, without the callback. Nothing before the typing has begun.
    void endNow();

    float charactersPerSecond = 50;
    bool autoPlay = false; // types the authored text
    float autoPlayDelay = 0;
    float regularPlayDelay = 0;

protected:
    void onCreation() override;

private:
    struct StateIdle;
    struct StateWaiting;
    struct StateTyping;

    void typeAfter(float seconds);
    void showCharacters(std::size_t count);

    engine::Ref<engine::Text> _text;
    std::size_t _length = 0; // in characters
    std::function<void()> _callback;
    engine::Delay _start;
};
