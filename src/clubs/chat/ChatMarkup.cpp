/*
 * Builds the rich text of a chat line, and takes such a text apart again for speech bubbles. Of()
 * writes a coloured and linked head with time and name, then the sender's words. AsSpeech() finds
 * those parts by searching for the same strings, so the colours and the head's brackets and tags
 * are a format that both must agree on. PieceIndex() decides which codes become links, and also
 * reads them back when a link is tapped.
 */
#include "clubs/chat/ChatMarkup.h"

#include "contract/ChatRooms.h"
#include "contract/Puzzles.h"
#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/text/Markup.h"
#include "engine/value/Convert.h"
#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"
#include "events/puzzles/Puzzle.h"
#include "server/chat/ChatRoom.h"

#include <cctype>

using namespace engine;

namespace {

// AsSpeech() tells the voices apart by the colour that a line starts with, so these three must
// differ.
constexpr std::string_view readerColour = "#a8cff3", neighbourColour = "#FFC373", noteColour = "#FFFF00";
// The end of the head is its last bracket, the tags that linked() and coloured() close, and the
// space that Of() adds. A change to any of these must be made here too.
constexpr std::string_view headMiddle = "][", headEnd = "]</link></color> ";

// Line breaks would let one player fill the panel.
std::string harmless(std::string_view text) {
    static const Pattern breaks(R"(\v+)");
    return Markup::literal(breaks.replaceAll(text, " "));
}

// A note of the game begins with its sender's name, which came here as plain text.
std::string noteOf(const SocketManager::Quote &line) {
    // Message and name get the same treatment, so that the name can still be found after its
    // special characters were changed. An empty name is left out because it would match at
    // position 0.
    std::string note = harmless(line.message());
    const std::string name = harmless(line.from());
    if (const auto at = note.find(name); !name.empty() && at != note.npos)
        note.replace(at, name.size(), unicode::isolated(name));
    return note;
}

std::string coloured(std::string_view colour, const std::string &text) {
    return "<color=" + std::string(colour) + ">" + text + "</color>";
}

std::string linked(const std::string &id, const std::string &text) {
    return "<link=\"" + id + "\">" + text + "</link>";
}

std::string withPieceLinks(std::string_view message, const std::string &sender, const std::set<int> &sparePieces) {
    // A code must stand alone: "B2" is found in "got B2?", but not in "AB2" or "B25". The digits 0
    // and 5 match here and are turned down by PieceIndex().
    static const Pattern codes(R"((?<![a-zA-Z0-9>"])([a-eA-E][0-5])(?![a-zA-Z0-9<"]))");
    std::string text;
    std::size_t done = 0;
    // Matches are positions in the raw message, so the text between them is escaped bit by bit.
    // With piece 6 to spare, "got B2?" becomes "got ", the link for "B2", and "?". A code that
    // isn't spare is not linked and goes into the next bit as plain text.
    for (const Pattern::Match &match : codes.findAll(message))
        if (const auto index = ChatMarkup::PieceIndex(match.text); index && sparePieces.contains(*index)) {
            const std::string code(match.text);
            text += harmless(message.substr(done, match.position - done));
            text += coloured("#00ba2b", linked(code + "|" + sender, "<u>" + code + "</u>"));
            done = match.position + code.size();
        }
    return text + harmless(message.substr(done));
}

} // namespace

std::string ChatMarkup::Of(const SocketManager::Quote &line, std::string_view readerId,
                           const std::set<int> &sparePieces) {
    // Going through a number keeps anything else out of the link's id; an id that can't be parsed
    // becomes "0", and a system note with that id gets no link.
    const std::string sender = std::to_string(convert::parseInteger(line.userId()).value_or(0));
    if (line.messageType() == SocketManager::MessageType::System) {
        const std::string note = noteOf(line);
        return coloured(noteColour, sender == "0" ? note : linked(sender, note)) + " ";
    }
    const bool isMine = sender == readerId;
    const std::string logo =
        convert::toInt64(line.info()["flags"]) & ChatLines::logoFlag ? "<sprite name=\"vostrandLogo\"> " : "";
    const std::string name =
        line.from().empty() ? LocalizationLoader::GetLocalized("Source.CHAT_NAMELESS") : line.from();
    const std::string head =
        "[" + logo + Helpers::getTimeStamp(line.time()) + "][" + unicode::isolated(harmless(name)) + "]";
    // The reader's own words get no piece links.
    return coloured(isMine ? readerColour : neighbourColour, linked(sender, head)) + " " +
           unicode::isolated(isMine ? harmless(line.message()) : withPieceLinks(line.message(), sender, sparePieces));
}

ChatMarkup::Speech ChatMarkup::AsSpeech(std::string_view line) {
    const std::size_t bracket = line.find('['), middle = line.find(headMiddle), end = line.find(headEnd);
    // A line that lacks the expected head is shown whole, as a note. That includes a missing
    // middle, since npos is greater than any found end.
    if (line.starts_with("<color=" + std::string(noteColour)) || end == std::string_view::npos || middle > end)
        return {Voice::Note, "<size=32>" + std::string(line)};
    const bool isReaders = line.starts_with("<color=" + std::string(readerColour));
    // The opacity is two hex digits after the colour: "#a8cff3" and "60" give "#a8cff360".
    const auto faint = [&](std::string_view words, std::string_view opacity) {
        return coloured(std::string(isReaders ? readerColour : neighbourColour) + std::string(opacity),
                        std::string(words));
    };
    const std::size_t time = bracket + 1, name = middle + headMiddle.size();
    // The tags before the first bracket are copied as they are, so time and name remain a link.
    // Their closing tags are written again after the name, because the text behind headEnd is what
    // follows.
    std::string text = "<size=28>" + std::string(line.substr(0, bracket)) + faint("[", "60");
    text += faint(line.substr(time, middle - time), "C8") + faint(headMiddle, "60");
    text += std::string(line.substr(name, end - name)) + faint("]", "60") + "</link></color></size> <br>";
    return {isReaders ? Voice::Reader : Voice::Neighbour, text += line.substr(end + headEnd.size())};
}

std::optional<int> ChatMarkup::PieceIndex(std::string_view code) {
    if (code.size() != 2)
        return std::nullopt;
    // Rows count from 1 in the code and from 0 here: "c3" is column 2 and row 2, so 2 * 5 + 2 =
    // 12. "A0" gives row -1 and is refused. The cast matters because toupper() is undefined for
    // negative characters.
    const int column = std::toupper(static_cast<unsigned char>(code[0])) - 'A', row = code[1] - '1';
    if (column < 0 || column >= PuzzleGrid::columns || row < 0 || row >= PuzzleGrid::rows)
        return std::nullopt;
    return row * PuzzleGrid::columns + column;
}
