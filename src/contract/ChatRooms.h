#pragma once

#include <cstddef>

// The ids of the rows of "chat_rooms".
namespace ChatRoomId {

enum Id : int { Town = 1, Club = 2 };

} // namespace ChatRoomId

namespace ChatLines {

inline constexpr std::size_t kept = 25; // the newest of each room
inline constexpr int logoFlag = 1;      // in a line's "flags": the sender is one of the makers

} // namespace ChatLines
