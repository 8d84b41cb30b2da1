#pragma once

// How a player's name, picture or contact details were set, as the columns that end in "_method" hold it.
namespace ProfileMethod {

inline constexpr int Never = 0;
inline constexpr int Automatic = 1;
inline constexpr int ByPlayer = 2;

} // namespace ProfileMethod
