#pragma once

#include <cstddef>

// The paths at which the game server answers.
namespace ServerPath {

inline constexpr const char *commands = "/index.php";
inline constexpr const char *signIn = "/authPE.php";
inline constexpr const char *crossPromotion = "/crosspromo/fetch/1";
inline constexpr const char *art = "/clients/art/";
inline constexpr const char *avatars = "avatars/"; // below the art: pictures that players have uploaded

} // namespace ServerPath

namespace Requests {

inline constexpr const char *idHeader = "X-Request-Id";          // by it the server knows a command that is sent again
inline constexpr const char *versionHeader = "X-Tables-Version"; // the game's `tablesVersion`; older games send none
inline constexpr std::ptrdiff_t largestBatch = 50;               // commands that travel together
inline constexpr std::size_t longestErrorDetails = 20480;
inline constexpr int cantKeep = 507; // the HTTP status when the server's disk doesn't take what was asked for

} // namespace Requests
