#pragma once

#include <string>
#include <string_view>
#include <vector>

// Finds the text that was most likely meant.
namespace Helpers {

// How many characters have to be added, removed or replaced to make one text of the other.
int LevenshteinDistance(std::string_view s, std::string_view t);
// Among the candidates that are at least as long; of equally close ones the first, and 0 when there is none.
int FindClosestMatchStringIndex(std::string_view s, const std::vector<std::string> &candidates);
std::string FindClosestMatchString(std::string_view s, const std::vector<std::string> &candidates);

} // namespace Helpers
