#pragma once

#include <string>
#include <string_view>

namespace gameserver {

// What the server has to know of a level's layout, the JSON with its rounds of cards.
class Layout {
public:
    explicit Layout(std::string_view text);

    // Why the game couldn't read it; empty when it can. A round without cards is only unfinished work.
    const std::string &mistake() const { return _mistake; }
    bool isPlayable() const { return _mistake.empty() && !_hasEmptyRound; }
    // On one line, as a table holds it.
    const std::string &text() const { return _text; }

private:
    std::string _text;
    std::string _mistake;
    bool _hasEmptyRound = false;
};

} // namespace gameserver
