/*
 * Checks whose name a popcorn shows: that of the player asked for, letter by letter even with a
 * tag in it, or else that of the one who plays.
 */
#include "ui/effects/SharedPopcorn.h"

#include "engine/text/Text.h"
#include "tests/support/ServerTest.h"

class SharedPopcornTest : public ServerTest {
protected:
    void name(const std::string &id, const std::string &name) {
        user(id)->getRowSet("users")->create({{"name", name}}, {""});
    }
    static std::string shownFor(const std::string &id) {
        return SharedPopcorn::Make(id)->object().componentBelow<engine::Text>()->inWords();
    }
};

TEST_F(SharedPopcornTest, ShowsThePlayerAskedForOrElseTheOneWhoPlays) {
    name("7", "Dusty");
    name("8", "<b>Belle");
    EXPECT_EQ(shownFor("8"), "<b>Belle");
    // User 9 has no name here, so the playing user's is shown.
    EXPECT_EQ(shownFor("9"), "Dusty");
}
