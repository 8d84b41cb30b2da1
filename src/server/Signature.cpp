/*
 * Makes a short checksum from a form's fields. They are sorted by name and joined without
 * separators, then hashed twice, with one text added behind the fields and the other before the
 * inner digest.
 */
#include "server/Signature.h"

#include "engine/value/Digest.h"

#include <algorithm>

using namespace engine;

namespace {

// "_" stands before digits, digits before letters, and letters count without their case.
int rank(char character) {
    // By its character code "_" would fall between digits and small letters.
    if (character == '_')
        return 0;
    return character >= 'A' && character <= 'Z' ? character - 'A' + 'a' : static_cast<unsigned char>(character);
}

bool comesBefore(const std::string &left, const std::string &right) {
    return std::lexicographical_compare(left.begin(), left.end(), right.begin(), right.end(),
                                        [](char a, char b) { return rank(a) < rank(b); });
}

} // namespace

std::string Signature::of(const std::vector<std::pair<std::string, std::string>> &fields, const std::string &before,
                          const std::string &after) {
    std::vector<const std::pair<std::string, std::string> *> sorted;
    for (const auto &field : fields)
        if (field.first != "sig")
            sorted.push_back(&field);
    // Names that differ only in case rank equal and keep their given order.
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto *left, const auto *right) { return comesBefore(left->first, right->first); });
    std::string text;
    // The fields b=2, A=1 and _c=3 become "_c3A1b2".
    for (const auto *field : sorted)
        text += field->first + field->second;
    return digest::md5(before + digest::md5(text + after)).substr(0, 8);
}
