/*
 * Checks that readForm splits a form's body into its fields in their order, both from an encoded
 * line and from parts between boundaries.
 */
#include "gameserver/protocol/Form.h"

#include <gtest/gtest.h>

TEST(FormTest, ReadsTextsAndFiles) {
    const auto line = gameserver::readForm("application/x-www-form-urlencoded", "c=SetName&name=Cl%C3%A9+%26+Co");
    ASSERT_EQ(line.size(), 2u);
    EXPECT_EQ(line[1].content, "Clé & Co");

    // The length of 11 takes in the null in the middle and the literal's closing one. The empty
    // line and the beginning of a boundary inside must not end the part.
    const std::string picture("\r\n\0--x\r\n\r\n", 11);
    // The closing boundary and its line break are the last 9 bytes. The loop below stops short of
    // them, so the second part never has its end.
    const std::string body = "--xyz\r\nContent-Disposition: form-data; name=\"c\"\r\n\r\nAvatarUpload\r\n"
                             "--xyz\r\nContent-Disposition: form-data; name=\"avatar\"; filename=\"avatar\"\r\n"
                             "Content-Type: application/octet-stream\r\n\r\n" +
                             picture + "\r\n--xyz--\r\n";
    const auto parts = gameserver::readForm("multipart/form-data; boundary=xyz", body);
    ASSERT_EQ(parts.size(), 2u);
    EXPECT_EQ(parts[0].content, "AvatarUpload");
    EXPECT_FALSE(parts[0].isFile);
    EXPECT_EQ(parts[1].name, "avatar");
    EXPECT_EQ(parts[1].content, picture);
    EXPECT_TRUE(parts[1].isFile);
    // What was cut off on the way is left out.
    for (std::size_t length = 0; length < body.size() - 9; ++length)
        EXPECT_LT(gameserver::readForm("multipart/form-data; boundary=xyz", body.substr(0, length)).size(), 2u);
}
