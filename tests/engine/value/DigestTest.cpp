#include "engine/value/Digest.h"
#include "engine/value/Gzip.h"
#include "engine/value/SipHash.h"

using namespace engine;

TEST(Digest, matchesKnownDigests) {
    EXPECT_EQ(digest::md5(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(digest::md5("jk8ssl"), "0000000018e6137ac2caab16074784a6"); // keeps leading zeros
    EXPECT_EQ(digest::sha256("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Digest, readsBase64ThatItWrites) {
    for (const std::string &bytes : {std::string(), std::string("a"), std::string("ab"), std::string("\0\xFF\x80", 3)})
        EXPECT_EQ(digest::base64Decode(digest::base64Encode(bytes)), bytes);
    EXPECT_EQ(digest::base64Encode("ä?"), "w6Q/");
    EXPECT_EQ(digest::base64Decode(" w6\r\nQ/ "), "ä?");
    for (const char *text : {"w", "w6Q", "w===", "====", "w=Q/", "w6Q/=", "w*Q/"})
        EXPECT_EQ(digest::base64Decode(text), std::nullopt) << text;
}

TEST(SipHash, matchesKnownHashesAndKeepsASecret) {
    const std::string_view bytes("\0\1\2\3\4\5\6\7\10\11\12\13\14\15\16", 15);
    const SipHash known(0x0706050403020100, 0x0F0E0D0C0B0A0908);
    EXPECT_EQ(known(""), 0x726FDB47DD0E0E31u);
    EXPECT_EQ(known(bytes.substr(0, 8)), 0x93F5F5799A932462u);
    EXPECT_EQ(known(bytes), 0xA129CA6149BE45E5u);
    EXPECT_NE(SipHash()("key"), SipHash()("key"));
}

TEST(Gzip, unpacksWhatFitsAndIsWhole) {
    const std::string bytes(100'000, 'a');
    const std::string data = gzip::compress(bytes);
    EXPECT_LT(data.size(), 1000u);
    EXPECT_EQ(gzip::decompress(data, bytes.size()), bytes);
    EXPECT_EQ(gzip::decompress(data, bytes.size() - 1), std::nullopt);
    EXPECT_EQ(gzip::decompress(data.substr(0, data.size() - 1), bytes.size()), std::nullopt);
    EXPECT_EQ(gzip::decompress("no gzip at all", 100), std::nullopt);
    EXPECT_EQ(gzip::decompress("", 100), std::nullopt);
    EXPECT_EQ(gzip::decompress(gzip::compress(""), 0), "");
}

TEST(Gzip, packsACommonBeginningOnce) {
    const std::string shared(100'000, 'a');
    const gzip::Beginning beginning(shared);
    for (const std::string rest : {"", "b", "another end"})
        EXPECT_EQ(gzip::decompress(beginning.compressWith(rest), 200'000), shared + rest);
}
