#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

using namespace engine;

namespace {

std::string nested(std::size_t depth) {
    return std::string(depth, '[') + std::string(depth, ']');
}

} // namespace

TEST(Json, writesWhatItReads) {
    const std::pair<const char *, const char *> cases[] = {
        {R"( { "b" : [ 1 , -2.50 , "x" , null , true , false ] , "a" : { } , "c" : [ ] } )",
         R"({"b":[1,-2.5,"x",null,true,false],"a":{},"c":[]})"},
        {R"({"a":1,"b":2,"a":[3]})", R"({"a":[3],"b":2})"},
        {R"([{"a":1,"b":2},{"a":1},{"a":1,"c":2},{"a":3,"b":4,"c":5},{"b":1,"a":2},{"a":1,"a":2}])",
         R"([{"a":1,"b":2},{"a":1},{"a":1,"c":2},{"a":3,"b":4,"c":5},{"b":1,"a":2},{"a":2}])"},
        {R"([{"a\\b":1},{"a\\b":2},{"a\u005c\u005cb":3}])", R"([{"a\\b":1},{"a\\b":2},{"a\\\\b":3}])"},
        {R"("\"\\\/\b\f\n\r\t\u0001\u00e4\u20ac\ud83e\udd20")", "\"\\\"\\\\/\\b\\f\\n\\r\\t\\u0001ä€🤠\""},
        {R"("half \ud83e, \udd20 and \ud83e\u0041")", "\"half \uFFFD, \uFFFD and \uFFFDA\""},
        {"9223372036854775807", "9223372036854775807"},
        {"-9223372036854775808", "-9223372036854775808"},
        {"9223372036854775808", "9.223372036854776e+18"},
        {"[0,-0,0.1,1e3,1E-7,5e-324,1.7976931348623157e308]", "[0,0,0.1,1000,1e-07,5e-324,1.7976931348623157e+308]"},
        {"100000000000000000000000000000", "1e+29"},
        {"12", "12"},
        {"\"\"", "\"\""},
    };
    for (const auto &[text, expected] : cases) {
        std::string error;
        EXPECT_EQ(json::encode(json::decode(text, &error)), expected);
        EXPECT_EQ(error, "") << text;
    }
}

TEST(Json, tellsNumbersApart) {
    EXPECT_EQ(json::decode("3").kind(), Value::Kind::Long);
    EXPECT_EQ(json::decode("3.0").kind(), Value::Kind::Double);
    EXPECT_EQ(json::encode(ValueList{0.1f, 0.1, 16777216.0f, 1e300 * 1e300, Value::of('x')}),
              "[0.1,0.1,16777216,null,null]");
    EXPECT_EQ(json::encode("a\xFF\xC3 b"), "\"a\uFFFD\uFFFD b\"");
}

TEST(Json, saysWhatIsWrongWhere) {
    const std::pair<std::string, const char *> cases[] = {
        {"", "the text ends too early in line 1"},
        {" \n ", "the text ends too early in line 2"},
        {"{\n\"a\":1\n\"b\":2}", "a key, \":\", \",\" or \"}\" is missing in line 3"},
        {"[1,\n]", "there is no value in line 2"},
        {"{\"a\":1,}", "a key, \":\", \",\" or \"}\" is missing in line 1"},
        {"{1:2}", "a key, \":\", \",\" or \"}\" is missing in line 1"},
        {"{\"a\" 2}", "a key, \":\", \",\" or \"}\" is missing in line 1"},
        {"[1 2]", "\",\" or \"]\" is missing in line 1"},
        {"[1", "the text ends too early in line 1"},
        {"[1,", "the text ends too early in line 1"},
        {"{\"a\":", "the text ends too early in line 1"},
        {"1,2", "something follows the value in line 1"},
        {"1],[2", "something follows the value in line 1"},
        {"[\"a\":1]", "\",\" or \"]\" is missing in line 1"},
        {"[1]]", "something follows the value in line 1"},
        {"\"a\" b", "something follows the value in line 1"},
        {"nul", "there is no value in line 1"},
        {"truefalse", "there is no value in line 1"},
        {"NaN", "there is no value in line 1"},
        {"01", "a number is malformed or out of range in line 1"},
        {"-", "a number is malformed or out of range in line 1"},
        {"1.", "a number is malformed or out of range in line 1"},
        {"1e+", "a number is malformed or out of range in line 1"},
        {"1a", "a number is malformed or out of range in line 1"},
        {"1e999", "a number is malformed or out of range in line 1"},
        {R"("\x")", "an escape is malformed in line 1"},
        {R"("\u12")", "an escape is malformed in line 1"},
        {"[\n\"abc]", "a text isn't closed in line 2"},
        {"[\"abc,\n\"d\"]", "a control character stands in a text, or its closing quote is missing in line 1"},
        {"[\n\n\"\xC0\xAF\"]", "a character isn't UTF-8 in line 3"},
        {std::string("[1]\0", 4), "something follows the value in line 1"},
        {nested(json::deepest + 1), "too many lists and maps inside one another in line 1"},
        {std::string(1'000'000, '['), "too many lists and maps inside one another in line 1"},
    };
    for (const auto &[text, expected] : cases) {
        std::string error;
        EXPECT_TRUE(json::decode(text, &error).isNone());
        EXPECT_EQ(error, expected) << text.substr(0, 40);
    }
    EXPECT_EQ(json::encode(json::decode(nested(json::deepest))), nested(json::deepest));
}

TEST(Json, readsLongTextsWhole) {
    std::string text = "[";
    for (int row = 0; text.size() < 700'000; ++row) {
        const std::string prose(std::size_t(row % 97) * std::size_t(row % 89), row % 2 ? ',' : ' ');
        text += R"({"id":)" + std::to_string(row) + R"(,"text":",\",\",)" + prose + R"(\\","list":[1,",",-2.5]},)";
    }
    text += "\"" + std::string(300'000, ',') + "\"," + std::string(200'000, ' ').replace(0, 1, "1") + "]";
    std::string error;
    const Value value = json::decode(text, &error);
    ASSERT_EQ(error, "");
    text.erase(text.find_last_not_of(" ]") + 1);
    EXPECT_TRUE(json::encode(value) == text + "]");

    text.insert(text.size() / 2, "\n\x01");
    EXPECT_TRUE(json::decode(text, &error).isNone());
    EXPECT_NE(error, "");
}

TEST(Json, sharesKeysButNotChanges) {
    const Value rows = json::decode(R"([{"a":1,"b":2},{"a":3,"b":4},{"a":5,"b":6}])");
    rows[0].map().remove("a");
    rows[1].map().set("c", 7);
    EXPECT_EQ(json::encode(rows), R"([{"b":2},{"a":3,"b":4,"c":7},{"a":5,"b":6}])");
}
