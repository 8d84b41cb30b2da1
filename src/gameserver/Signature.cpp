/*
 * Turns a form into its eight-character checksum: the signed fields are sorted by name, joined,
 * and hashed twice with MD5, the suffix inside and the prefix outside.
 */
#include "gameserver/Signature.h"

#include "engine/value/Digest.h"

#include <algorithm>

namespace gameserver {

namespace {

// "_" comes before digits, digits before letters, whatever their case.
int place(char character) {
    // Capitals count as small letters: 'B' gives 98, after '9' with 57 and before 'c' with 99.
    return character == '_' ? 0 : character >= 'A' && character <= 'Z' ? character - 'A' + 'a' : character;
}

bool isBefore(const engine::HttpField *left, const engine::HttpField *right) {
    return std::lexicographical_compare(left->name.begin(), left->name.end(), right->name.begin(), right->name.end(),
                                        [](char one, char other) { return place(one) < place(other); });
}

} // namespace

std::string Signature::of(const std::vector<engine::HttpField> &fields) const {
    std::vector<const engine::HttpField *> signedFields;
    for (const engine::HttpField &field : fields)
        if (field.name != "sig" && !field.isFile)
            signedFields.push_back(&field);
    // Names that differ only in case compare as equal, and keep the form's order.
    std::stable_sort(signedFields.begin(), signedFields.end(), isBefore);
    std::string text;
    for (const engine::HttpField *field : signedFields)
        text.append(field->name).append(field->content);
    return engine::digest::md5(prefix + engine::digest::md5(text + suffix)).substr(0, 8);
}

} // namespace gameserver
