#pragma once

#include "server/chat/SocketManager.h"

#include <optional>
#include <set>

// How a line of chat reads: its colours and its links. The id of a link is a player's id, or the name of a puzzle piece
// and the id of the player who asks for it, as in "C3|1001".
namespace ChatMarkup {

// The rich text for that reader, who can spare those pieces. Tags in what the sender wrote are shown, not obeyed.
std::string Of(const SocketManager::Quote &line, std::string_view readerId, const std::set<int> &sparePieces);

enum class Voice { Neighbour, Reader, Note };
struct Speech {
    Voice voice;
    std::string text;
};
// Such a rich text as a speech bubble shows it: time and name small and on a line of their own, their brackets faint.
Speech AsSpeech(std::string_view line);

// From 0 for "A1" to 19 for "E4", in either letter case; empty for anything else.
std::optional<int> PieceIndex(std::string_view code);

} // namespace ChatMarkup
