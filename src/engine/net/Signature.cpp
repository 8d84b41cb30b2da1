/*
 * Computes an eight-character checksum of form fields. Both overloads turn their fields into views
 * of the caller's strings, and sign drops "sig", sorts by name, joins everything and hashes twice,
 * with the suffix inside and the prefix outside.
 */
#include "engine/net/Signature.h"

#include "engine/value/Digest.h"

#include <algorithm>

namespace engine {

namespace {

// "_" stands before digits, digits before letters, and letters count without their case.
int rank(char character) {
    // In ASCII "_" is 95, between the digits and "a" at 97, so it needs a rank of its own to come
    // first.
    if (character == '_')
        return 0;
    return character >= 'A' && character <= 'Z' ? character - 'A' + 'a' : static_cast<unsigned char>(character);
}

bool comesBefore(std::string_view left, std::string_view right) {
    return std::lexicographical_compare(left.begin(), left.end(), right.begin(), right.end(),
                                        [](char a, char b) { return rank(a) < rank(b); });
}

} // namespace

std::string Signature::of(const std::vector<std::pair<std::string, std::string>> &fields) const {
    return sign({fields.begin(), fields.end()});
}

std::string Signature::of(const std::vector<HttpField> &fields) const {
    std::vector<Field> texts;
    for (const HttpField &field : fields)
        if (!field.isFile)
            texts.emplace_back(field.name, field.content);
    return sign(std::move(texts));
}

std::string Signature::sign(std::vector<Field> fields) const {
    std::erase_if(fields, [](const Field &field) { return field.first == "sig"; });
    // Names that compare equal, such as "A" and "a", keep the order they were given in.
    std::stable_sort(fields.begin(), fields.end(),
                     [](const Field &left, const Field &right) { return comesBefore(left.first, right.first); });
    std::string text;
    // No separators: the fields b=2 and a=1 become "a1b2".
    for (const auto &[name, content] : fields)
        text.append(name).append(content);
    return digest::md5(prefix + digest::md5(text + suffix)).substr(0, 8);
}

} // namespace engine
