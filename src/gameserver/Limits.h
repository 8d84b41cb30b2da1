#pragma once

#include "contract/Letters.h"
#include "contract/Profiles.h"
#include "contract/Requests.h"

#include <cstddef>
#include <cstdint>

// All that keeps one client from filling the server's memory or disk, or from troubling other players. The game itself
// stays below each of them. Sizes are bytes, times are seconds, and the lengths of texts are characters.
namespace gameserver::limits {

// Whom a connection counts for, by the first bits of its IPv6 address: providers give a home all addresses that begin
// with the same 56, some even with the same 48. Each limit is one household's. Where households compete, for places,
// memory or the server's time, their districts are compared first, and a stranger's many households count as one. An
// IPv4 address is both, whole.
constexpr int bitsOfHousehold = 56;
constexpr int bitsOfDistrict = 48;

// Connections. One that goes beyond these is closed. When places run out, the fullest district makes room, within it
// the fullest household, and there the connection that has been silent longest; those of signed-in players go last, and
// their chats after all others.
constexpr std::size_t connections = 500;
constexpr std::size_t connectionsOfHousehold = 128; // a school: sixty players, each with a chat
constexpr int patience = 30;                 // for a whole request, for taking its answer, for signing in to the chat
constexpr double slowestLine = 1000;         // bytes a second: what is long may take so much longer
constexpr std::size_t headerSize = 8 << 10;  // of a request, or of one chunk of it
constexpr std::size_t requestSize = 4 << 20; // a picture of the player fits, or a batch of error reports
constexpr std::size_t fieldsOfForm = 500;    // one for each game table, and some
constexpr std::size_t heldSize = 64 << 20;   // unfinished requests and unread answers of all connections

// The server's time. A district that takes more waits until nobody else does.
constexpr int workPeriod = 10;
constexpr double workOfDistrict = 0.1; // in each period; who plays takes a tenth of it

// Commands. One that goes beyond these is refused.
constexpr std::size_t valuesOfJson = 5000; // in one field; a full batch has about a thousand
constexpr std::size_t wordLength = 64;     // of what a client names: a request, a row, a mark, a language
constexpr std::size_t pictureAddressLength = 500;
constexpr std::size_t avatarSize = 2 << 20;
constexpr int avatarPixels = AvatarSize::shorterSide * AvatarSize::shorterSide * AvatarSize::longestStrip;
constexpr std::size_t layoutSize = 128 << 10;           // of a level: some six hundred cards
constexpr std::size_t rowSize = 32 << 10;               // of a player's row
constexpr std::int64_t rowsOfRowSet = 1000;             // of one player
constexpr std::int64_t rowsOfOthers = rowsOfRowSet / 2; // of these, what other players add
constexpr std::int64_t rowsForBlocks = 500;             // beyond these: who has all friends can still block somebody
constexpr std::int64_t unreadLettersOfOneSender = 10;
constexpr std::int64_t lettersOfPlayerAndHour = 200;  // about a megabyte
constexpr std::int64_t passcodesOfPlayerAndHour = 30; // of clubs; later ones count as wrong, a search for names goes on
constexpr std::int64_t paymentsOfPlayerAndHour = 100; // their rows stay for ever
constexpr std::size_t letters = 200;                  // from players, or about gifts; the oldest read makes room
constexpr std::int64_t pastLeaderboards = 7;          // how many runs a player can page back

// Letters to support from before the sign-in, of all together: no flood pushes out the others for two days.
constexpr std::int64_t ticketsOfNewcomersAndHour = 20;
constexpr int ticketsOfHouseholdAndHour = 3; // of these, so that nobody uses them up

// New players. Beyond this a sign-in is refused; inside a game there is no limit.
constexpr int newPlayersOfHouseholdAndHour = 70; // a school's first lesson: a class of sixty, a teacher, a few more

// Texts and lists. What is longer is cut.
constexpr std::int64_t linesOfLeaderboard = 100;
constexpr std::int64_t clubsOfSearch = 30;
constexpr std::size_t nameLength = 100;
constexpr std::size_t lineLength = longestLetter; // also in the chat
constexpr std::size_t ticketLength = 4000;        // the message to support, with what the game adds about the session
constexpr std::size_t errorReportLength = Requests::longestErrorDetails + 520; // with what went wrong

// What the server keeps. The oldest goes first.
constexpr std::int64_t answersSize = 256 << 10;  // for each player: about five hundred
constexpr std::size_t keptAnswerSize = 64 << 10; // of one with its rows; a repeat gets those of a longer one anew
constexpr std::int64_t keysOfPlayer = 10;        // every start of the game gets a new one
constexpr std::int64_t ticketsOfPlayer = 20;
constexpr std::int64_t ticketsOfNewcomers = 1000; // of all who write before the sign-in
constexpr std::int64_t reportsOfPlayer = 20;      // about letters
constexpr std::int64_t keyLife = 30 * 24 * 60 * 60;
constexpr std::int64_t errorReportsOfHour = 100; // of all players; the others aren't logged
constexpr int writeAheadPages = 4000;            // of 4 kB; from there on commands wait for the disk

// The chat. A connection that goes beyond these is closed.
constexpr std::size_t chatMessageSize = 16 << 10; // with all its recipients
constexpr std::size_t peerMessageSize = 4 << 10;  // what reaches one of them; a larger one is only dropped
constexpr std::size_t peerSizeOfPeriod = 1 << 20; // of one player, a copy for each recipient; more is only dropped
constexpr std::size_t chatFramesSize = 32 << 10;  // all that comes from one message to the next, empty frames too
constexpr int chatMessagesOfPeriod = 100;         // of one player
constexpr int townLinesOfPeriod = 10;             // of these, in the town's room; further ones are only dropped
constexpr int chatPeriod = 10;
constexpr std::size_t unsentChatSize = 1 << 20; // for a client that doesn't read

} // namespace gameserver::limits
