#include "social/inbox/MessageCounter.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

#include <algorithm>

using namespace engine;

REGISTER(MessageCounter, Component) {
    field("_counter", &MessageCounter::_counter).required();
    field("_folders", &MessageCounter::_folders);
}

void MessageCounter::created() {
    _text = _counter->componentBelow<Text>();
    _counter->setActive(false);
    _messages = Game::Me() ? Game::Me()->getRowSet("messages") : nullptr;
    if (!_messages)
        return;
    // Once a frame: a sync updates every letter.
    listen(_messages->OnFrameAfterChange, [this] { count(); });
    count();
}

void MessageCounter::count() {
    const bool countsAll = _folders.empty() || _folders == std::vector{-1};
    const auto unread = std::ranges::count_if(_messages->rows(), [&](const auto &letter) {
        return letter->getInt("read_time") == 0 &&
               (countsAll || std::ranges::count(_folders, letter->getInt("folder")));
    });
    _text->setText(std::to_string(unread));
    _counter->setActive(unread > 0);
}
