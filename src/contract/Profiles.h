#pragma once

// How a player's name, picture or contact details were set, as the columns that end in "_method" hold it.
namespace ProfileMethod {

inline constexpr int Never = 0;
inline constexpr int Automatic = 1;
inline constexpr int ByPlayer = 2;

} // namespace ProfileMethod

// The picture that a player uploads, in pixels.
namespace AvatarSize {

inline constexpr int shorterSide = 200;
inline constexpr int longestStrip = 10; // the longer side, as a multiple of the shorter one

} // namespace AvatarSize
