/*
 * Reveals a text by raising the number of characters its label shows. Both play and the automatic
 * start go through typeAfter, which hides the letters and waits; then the typing state counts up
 * frame by frame until the text is complete and the machine is idle again.
 */
#include "ui/text/Teletype.h"

#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/value/Unicode.h"
#include "ui/text/RichTextExtensions.h"

using namespace engine;

struct Teletype::StateIdle : MonoState {};
struct Teletype::StateWaiting : MonoState {};

struct Teletype::StateTyping : ParentState<Teletype> {
    void onFrame() override {
        _delta += Time::frame();
        // After 0.5 seconds at 50 characters per second, 25 are shown. A speed of 0 or less ends
        // the typing in its first frame.
        const double typed = _delta * _m->charactersPerSecond;
        if (_m->charactersPerSecond > 0 && typed < double(_m->_length))
            return _m->showCharacters(std::size_t(typed));
        // Taken out first because endNow clears it, and run last so that it can call play for a
        // next text without that being undone.
        const auto callback = std::exchange(_m->_callback, nullptr);
        _m->endNow();
        if (callback)
            callback();
    }

    double _delta = 0; // seconds typed
};

REGISTER(Teletype, MonoStateMachine) {
    field("charactersPerSecond", &Teletype::charactersPerSecond);
    field("autoPlay", &Teletype::autoPlay);
    field("autoPlayDelay", &Teletype::autoPlayDelay);
    field("regularPlayDelay", &Teletype::regularPlayDelay);
    method("endNow", &Teletype::endNow);
    state<StateIdle>("StateIdle");
    state<StateWaiting>("StateWaiting");
    state<StateTyping>("StateTyping");
}

void Teletype::onCreation() {
    MonoStateMachine::onCreation();
    if (state()) // it was given a text while it was still hidden
        return;
    toState<StateIdle>();
    _text = object().component<Text>();
    if (autoPlay && _text)
        typeAfter(autoPlayDelay + regularPlayDelay);
}

void Teletype::play(std::string_view text, std::function<void()> callback) {
    _callback = std::move(callback);
    _text = object().component<Text>();
    if (_text) {
        _text->setMarkup(true);
        RichTextExtensions::SetTextProperties(_text, text);
    } else {
        // Without a label the length of the string still sets the time until the callback.
        _length = unicode::characters(text).size();
    }
    typeAfter(regularPlayDelay);
}

void Teletype::typeAfter(float seconds) {
    if (_text)
        _length = _text->characterCount();
    showCharacters(0);
    toState<StateWaiting>();
    // The wait of an earlier start would otherwise begin the typing too soon.
    _start.cancel();
    _start = after(seconds, this, [this] { toState<StateTyping>(); });
}

bool Teletype::isTyping() const {
    return isIn<StateTyping>();
}

void Teletype::endNow() {
    if (!isTyping())
        return;
    _callback = nullptr;
    showCharacters(Text::allCharacters);
    toState<StateIdle>();
}

void Teletype::showCharacters(std::size_t count) {
    if (_text)
        _text->setShownCharacters(count);
}
