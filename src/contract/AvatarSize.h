#pragma once

// Of the picture that a player uploads, in pixels.
namespace AvatarSize {

inline constexpr int shorterSide = 200;
inline constexpr int longestStrip = 10; // times the shorter side

} // namespace AvatarSize
