/*
 * Checks what is shown for a token: its sprite, its name and its plural, found through type tables
 * that the test loads first. The second half hands GetMML the forms in which an expression may
 * arrive, from JSON text to a finished expression or a single token.
 */
#include "data/markup/Expressions.h"

#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "tests/data/DataTest.h"

using namespace engine;

TEST_F(DataTest, ShowsWhatTokensAreAbout) {
    apply(R"({"ins": [
        {"0": "TypeSet", "table": "collection_items", "data": {
            "12": {"sprite": "items/boot", "name": "boot", "name_plural": "boots"}}},
        {"0": "TypeSet", "table": "naming_service", "data": {"1": {"name": "hat", "value": "Stetson"}}}
    ]})");
    struct Case {
        const char *token;
        const char *sprite;
        const char *name;
        const char *names;
    };
    // In order: the part of the key before "|" picks the row; typeRow goes before rowKey, and the
    // singular serves where no plural is given; an unknown row gives empty texts; a name may
    // itself be looked up in another table.
    const Case cases[] = {
        {R"("rowSet": "collection_items", "rowKey": "12|3")", "items/boot", "boot", "boots"},
        {R"("rowSet": "currencies", "typeRow": 2, "rowKey": "9", "sprite": "ui/coin")", "ui/coin", "coins", "coins"},
        {R"("rowSet": "currencies", "rowKey": "77")", "", "", ""},
        {R"("name": {"lookup_type": "naming_service", "name": "hat"})", "", "Stetson", "Stetson"},
    };
    for (const Case &expected : cases) {
        const auto ml = Helpers::GetMML(json::decode(R"({"type": "cell", )" + std::string(expected.token) + "}"));
        ASSERT_EQ(ml->tokens().size(), 1u) << expected.token;
        const auto token = std::dynamic_pointer_cast<MarrowenMLLeaf>(ml->tokens()[0]);
        EXPECT_EQ(Helpers::GetSprite(*token), expected.sprite);
        EXPECT_EQ(Helpers::GetName(*token), expected.name);
        EXPECT_EQ(Helpers::GetName(*token, true), expected.names);
    }
    EXPECT_EQ(Helpers::NamingService("hat", "naming_service"), Value("Stetson"));
    EXPECT_FALSE(Helpers::GetMML(nullptr) || Helpers::GetMML(5));

    const auto all = Helpers::GetMML(R"([{"type": "cell", "rowSet": "currencies", "rowKey": "2", "display": 0},
                                         {"type": "cell", "rowSet": "currencies", "rowKey": "1"}])");
    // The token whose display is 0 is left out.
    EXPECT_EQ(Helpers::MMlHuman(all)->tokens().size(), 1u);
    // A finished expression comes back as the same object, whereas a single token gets an
    // expression of its own.
    EXPECT_EQ(Helpers::GetMML(Value::of(all)), all);
    EXPECT_EQ(Helpers::GetMML(Value::of<MarrowenML::ML>(all)), all);
    EXPECT_EQ(Helpers::GetMML(Value::of(all->tokens()[1]))->tokens().size(), 1u);
}
