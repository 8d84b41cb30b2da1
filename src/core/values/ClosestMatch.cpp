/*
 * Measures how many single-character edits lie between two texts and uses that to pick the nearest
 * candidate. Lengths and edits count characters, not bytes, so an accented letter is one edit.
 */
#include "core/values/ClosestMatch.h"

#include "engine/value/Unicode.h"

#include <limits>
#include <numeric>

using engine::unicode::characters;

int Helpers::LevenshteinDistance(std::string_view s, std::string_view t) {
    const auto left = characters(s);
    const auto right = characters(t);
    // From the beginning of the left text to each beginning of the right one.
    std::vector<int> distances(right.size() + 1);
    // Making n characters out of an empty text takes n additions.
    std::iota(distances.begin(), distances.end(), 0);
    for (std::size_t row = 0; row < left.size(); ++row) {
        // One row is enough because this keeps the value up and to the left before it is
        // overwritten. From "ab" to "b" the row goes 0 1, then 1 1, then 2 1, and the answer is 1.
        int diagonal = distances[0];
        distances[0] = int(row) + 1;
        for (std::size_t column = 0; column < right.size(); ++column) {
            const int replaced = diagonal + (left[row] != right[column]);
            diagonal = distances[column + 1];
            distances[column + 1] = std::min({replaced, diagonal + 1, distances[column] + 1});
        }
    }
    return distances.back();
}

int Helpers::FindClosestMatchStringIndex(std::string_view s, const std::vector<std::string> &candidates) {
    const std::size_t length = characters(s).size();
    int closest = 0;
    int least = std::numeric_limits<int>::max();
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        // For "house", "hose" is passed over although it is one edit away; "horse" is compared.
        if (characters(candidates[i]).size() < length)
            continue;
        const int distance = LevenshteinDistance(s, candidates[i]);
        if (distance < least) {
            least = distance;
            closest = int(i);
        }
    }
    return closest;
}

std::string Helpers::FindClosestMatchString(std::string_view s, const std::vector<std::string> &candidates) {
    // The index is 0 even for an empty list, so that case has to be caught before the access. When
    // all candidates are too short, the first one is returned.
    return candidates.empty() ? std::string() : candidates[std::size_t(FindClosestMatchStringIndex(s, candidates))];
}
