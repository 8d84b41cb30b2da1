/*
 * Changes a label's text again and again by letting each call of loopText schedule the next one. A
 * negative _loops sets no limit; otherwise the chain ends once _repeatCount reaches it.
 */
#include "ui/text/PolishingTextLoop.h"

#include "core/values/Chance.h"
#include "engine/object/Register.h"
#include "ui/text/RichTextExtensions.h"

using namespace engine;

REGISTER(PolishingTextLoop, Component) {
    field("_text", &PolishingTextLoop::_text);
    field("_randomOrder", &PolishingTextLoop::_randomOrder);
    field("_loops", &PolishingTextLoop::_loops);
    field("_duration", &PolishingTextLoop::_duration);
    field("_textList", &PolishingTextLoop::_textList);
    method("loopText", &PolishingTextLoop::loopText);
}

void PolishingTextLoop::setText(std::vector<std::string> textList, int loops, float duration, bool randomOrder) {
    _textList = std::move(textList);
    _loops = loops;
    _duration = duration;
    _randomOrder = randomOrder;
}

void PolishingTextLoop::loopText() {
    // A call from outside while a change is pending would otherwise leave two chains running.
    _next.cancel();
    if (!_text || _textList.empty() || (_loops >= 0 && _repeatCount >= _loops))
        return;
    ++_repeatCount;
    _currentText = nextText();
    RichTextExtensions::SetTextProperties(_text, _currentText);
    _next = after(_duration, this, [this] { loopText(); });
}

const std::string &PolishingTextLoop::nextText() const {
    // The count has already gone up: with three texts the first call takes index 1, then 2, then
    // 0.
    if (!_randomOrder)
        return _textList[std::size_t(_repeatCount) % _textList.size()];
    // Texts equal to the one on show are left out, so a random change is visible; if none differs,
    // the first is taken.
    std::vector<const std::string *> others;
    for (const std::string &text : _textList)
        if (text != _text->text())
            others.push_back(&text);
    return others.empty() ? _textList[0] : *others[std::size_t(Helpers::Random(0, int(others.size())))];
}
