#pragma once

#include "engine/object/Waiting.h"
#include "engine/text/Text.h"

// Takes a label through a list of texts at a fixed pace, in order or at random. It waits for a call of `loopText`.
class PolishingTextLoop : public engine::Component {
    REGISTERED;

public:
    // So many changes in all, or with -1 for ever; the duration is the seconds between two.
    void setText(std::vector<std::string> textList, int loops, float duration, bool randomOrder);
    // Makes one change, and sees to the next.
    void loopText();

private:
    const std::string &nextText() const;

    engine::Ref<engine::Text> _text;
    bool _randomOrder = false;
    int _loops = -1;
    float _duration = 1;
    std::vector<std::string> _textList;

    int _repeatCount = 0;
    std::string _currentText;
    engine::Delay _next;
};
