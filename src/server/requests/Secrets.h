#pragma once

#include <string>
#include <string_view>

// What gives access to a player's account must stand in no log and no report.
namespace Secrets {

// The beginning of an answer or report, with the value of every secret entry blanked.
std::string blank(std::string_view text, std::size_t longest = std::string_view::npos);

} // namespace Secrets
