/*
 * Compresses short answers whole, and long ones as a beginning kept from an earlier answer plus a
 * freshly packed end.
 */
#include "gameserver/hosting/AnswerPacker.h"

namespace gameserver {

std::string AnswerPacker::pack(std::string_view answer) {
    constexpr std::size_t longSize = 100'000, lastWords = 100, mostKnown = 4;
    if (answer.size() < longSize)
        return engine::gzip::compress(answer);
    // A beginning is kept without the last 100 bytes of its answer, so it also serves answers that
    // go on for up to 199 bytes after it.
    for (const auto &known : _known)
        if (answer.starts_with(known.text()) && answer.size() < known.text().size() + 2 * lastWords)
            return known.compressWith(answer.substr(known.text().size()));
    if (_known.size() == mostKnown)
        _known.pop_back();
    _known.emplace_front(std::string(answer.substr(0, answer.size() - lastWords)));
    return _known.front().compressWith(answer.substr(answer.size() - lastWords));
}

} // namespace gameserver
