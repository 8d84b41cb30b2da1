/*
 * Checks that a signature depends neither on the order of the fields nor on whether they are given
 * as sent or as received.
 */
#include "engine/net/Signature.h"
#include "engine/value/Digest.h"

#include <gtest/gtest.h>

using namespace engine;

using Fields = std::vector<std::pair<std::string, std::string>>;

TEST(SignatureTest, IsTheSameOnBothSides) {
    const Fields sent{{"groupId", "7"}, {"c", "AdventPayout"}, {"auth", "abc"},         {"v", "1.7"},
                      {"b", "1"},       {"_t", "1700000000"},  {"sig", "of an attempt"}};
    // The upload exists only on the receiving side and must leave the signature unchanged.
    std::vector<HttpField> received{{"avatar", "bytes", true}};
    for (const auto &[name, text] : sent)
        received.push_back({name, text});
    const Signature signature{"PRE", "SUF"};
    EXPECT_EQ(signature.of(sent), "f4def764");
    EXPECT_EQ(signature.of(received), "f4def764");
}

// "_" stands before digits, digits before letters whatever their case, and the shorter name first.
TEST(SignatureTest, OrdersTheFieldsItself) {
    const Fields sorted{{"_stats", ""}, {"_t", ""}, {"a1", ""}, {"aB", ""}, {"ac", ""}, {"group", ""}, {"groupId", ""}};
    std::string text;
    for (const auto &[name, value] : sorted)
        text += name;
    const Signature plain{"", ""};
    // The fields are handed over in reverse, so this matches only if Signature sorts them. The
    // result is the first eight characters of an MD5 of an MD5.
    EXPECT_EQ(plain.of(Fields(sorted.rbegin(), sorted.rend())), digest::md5(digest::md5(text)).substr(0, 8));
}
