/*
 * Checks the helpers that turn numbers, durations, times, colours, lists and versions into text
 * and back, mostly through lists of input and expected output. Unit names, suffixes and
 * translations come from type tables, which a test registers when it needs them. Unreadable input
 * makes the converters throw convert::Failure, while a text with unfillable placeholders or
 * without a translation comes back as it was.
 */
#include "core/values/Formatting.h"
#include "core/config/Config.h"
#include "core/time/Dates.h"
#include "core/time/ServerTime.h"
#include "core/values/Compression.h"
#include "core/values/Conversion.h"
#include "core/values/Placeholders.h"
#include "core/values/VectorLists.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Time.h"
#include "engine/value/Pattern.h"
#include "tests/support/EngineTest.h"

using namespace engine;

class FormattingTest : public EngineTest {
protected:
    // The rows are a JSON object with the row ids as keys.
    static void table(const std::string &name, std::string_view rows) {
        TypeSelect::registerTable(std::make_shared<TypeTable>(name, json::decode(rows).map()));
    }
};

TEST_F(FormattingTest, DurationsShowTheirLargestParts) {
    struct Case {
        int seconds, parts;
        bool shortNames;
        const char *text;
    };
    // 93,784 seconds are 86,400 + 2 * 3,600 + 3 * 60 + 4, so 1d 2h 3m 4s. Parts that are zero are
    // left out and don't use up the limit: 18,007 with two parts gives 5h 7s.
    for (const Case &c :
         {Case{93784, 2, true, "1d 2h"}, Case{93784, 9, true, "1d 2h 3m 4s"}, Case{86400, 3, true, "1d"},
          Case{18007, 2, true, "5h 7s"}, Case{18007, 2, false, "5 hours 7 seconds"}, Case{0, 2, true, "0s"},
          Case{0, 2, true, "0s"}, Case{-5, 2, false, "0s"}})
        EXPECT_EQ(Helpers::TimeToHuman(c.seconds, c.parts, c.shortNames), c.text) << c.seconds;
    // In the player's language from the moment on at which its texts are there.
    EXPECT_EQ(Helpers::TimeToHuman(60, 2, true), "1m");
    table("localizations", R"({"1": {"key": "Source.MINUTES", "translations": "λεπτά"}})");
    EXPECT_EQ(Helpers::TimeToHuman(60, 2, false), "1 λεπτά");
    // The short form is the first character of the translated word, not its first byte.
    EXPECT_EQ(Helpers::TimeToHuman(60, 2, true), "1λ");
}

TEST_F(FormattingTest, NumbersAreShortened) {
    using enum Helpers::NumberToHumanFormat;
    table("number_groups", R"({"1": {"name": "K"}, "2": {"name": "M"}})");
    const std::pair<const char *, const char *> numbers[] = {
        {"7", "7"},         {"999", "999"},      {"1000", "1.0K"},     {"1234", "1.2K"},
        {"12345", "12.3K"}, {"99999", "100.0K"}, {"123456", "123.5K"}, {"1234567", "1.2M"}};
    for (const auto &[digits, text] : numbers)
        EXPECT_EQ(Helpers::NumberToHuman(digits, Condensed), text);
    EXPECT_EQ(Helpers::NumberToHuman("12345", Condensed, 60, 5), "12,345");
    EXPECT_EQ(Helpers::NumberToHuman("1234", TwoLine, 30), "1.2\n<size=30>K</size>");

    // KiloFormat cuts off instead of rounding, so 99,999 is 99K. It keeps up to four digits before
    // it takes the next suffix: 1,234,567 is 1,234K, but 12,345,678 is 12M. The negative number
    // isn't shortened.
    const std::pair<int, const char *> kilos[] = {{-12345, "-12,345"}, {1234, "1,234"},       {12345, "12K"},
                                                  {99999, "99K"},      {100000, "100K"},      {1234567, "1,234K"},
                                                  {12345678, "12M"},   {1234567890, "1,234M"}};
    for (const auto &[number, text] : kilos)
        EXPECT_EQ(Helpers::KiloFormat(number), text);

    // Three significant digits. Rounding doesn't lead on to the next suffix, so 999,999 is 1000K.
    const std::pair<float, const char *> figures[] = {{999, "999"},     {1060, "1.06K"},  {1234, "1.23K"},
                                                      {12345, "12.3K"}, {123456, "123K"}, {999999, "1000K"},
                                                      {-1060, "-1.06K"}};
    for (const auto &[number, text] : figures)
        EXPECT_EQ(Helpers::SigFigs(number).ToString(), text);
    EXPECT_EQ(Helpers::SigFigs(1200).ToStringPadded(), "1.20K");
}

TEST_F(FormattingTest, TimesOfDayLookAlikeOnEveryDevice) {
    EXPECT_TRUE(Pattern(R"(^\d\d:\d\d$)").matches(Helpers::getTimeStamp(Time::utc(), "")));
    EXPECT_EQ(Helpers::getTimeStamp(Time::utc() - 3.5 * 86400, ""), "3d");
    // Age goes by the server's clock, set 20 days back here; by the device's clock the time below
    // would be 22 days old and not 2.
    ServerTime::set(std::int64_t(Time::utc()) - 20 * 86400); // the device's clock is far ahead
    EXPECT_EQ(Helpers::getTimeStamp(ServerTime::Now() - 2 * 86400), "2d");
}

TEST_F(FormattingTest, PlaceholdersAreFilledOrLeftAlone) {
    const std::vector<Value> values{3, "coins", 1234.5};
    const auto fill = [&](std::string_view text) { return fillPlaceholders(text, values).value_or("wrong"); };
    EXPECT_EQ(fill("{0} {1}, {{0}}"), "3 coins, {0}");
    // A width of 3 pads on the left and -6 on the right. N1 groups thousands and keeps one
    // decimal, F0 rounds 1234.5 to 1235, and a number format leaves the text "coins" alone.
    EXPECT_EQ(fill("{0,3}|{1,-6}|{2:N1}|{2:F0}|{1:N0}"), "  3|coins |1,234.5|1235|coins");
    // An index without a value, a stray or open brace, a huge precision and an index too large for
    // 32 bits all give no result rather than a throw.
    for (const char *wrong : {"{3}", "{", "}", "{x}", "{0", "{0:N99}", "{99999999999}"})
        EXPECT_EQ(fill(wrong), "wrong") << wrong;
    // In this raw string the JSON holds a backslash and an "n", which Localize turns into a line
    // break.
    table("stringuistics",
          R"({"1": {"name": "found", "text": "{0} found\\nNice!"}, "2": {"name": "bad", "text": "{9}"}})");
    EXPECT_EQ(Helpers::Localize("found", {3}), "3 found\nNice!");
    EXPECT_EQ(Helpers::Localize("bad"), "{9}");
    EXPECT_EQ(Helpers::Localize("absent"), "absent");
}

TEST_F(FormattingTest, ColoursAndListsAreRead) {
    // A colour without alpha is opaque. The comma form takes fractions: 127.6 becomes 128, which
    // is 80 in hex.
    EXPECT_EQ(Helpers::colorToString(Helpers::stringToColor("#FF8000")), "#FF8000FF");
    EXPECT_EQ(Helpers::colorToString(Helpers::stringToColor("FF800010")), "#FF800010");
    EXPECT_EQ(Helpers::colorToString(Helpers::stringToColor("255,128,0")), "#FF8000FF");
    EXPECT_EQ(Helpers::colorToString(Helpers::stringToColor("255, 127.6, 0")), "#FF8000FF");
    EXPECT_THROW(Helpers::stringToColor("255,128"), convert::Failure);
    EXPECT_EQ(Helpers::intFromCommaList("3|5", 1, '|'), 5);
    EXPECT_TRUE(Helpers::jsonArray(json::decode(R"({"a": {}})"), "a").isNone());
    const glm::quat turn(1, 2, 3, 4); // w comes first here, but last in a list
    EXPECT_EQ(json::encode(Helpers::quaternionToList(turn)), "[2,3,4,1]");
    EXPECT_EQ(Helpers::listToQuaternion(Helpers::quaternionToList(turn)), turn);
    // Numbers may be texts and surplus entries are ignored, but a list that is too short throws.
    EXPECT_EQ(Helpers::listToVector3({1, "2.5", 3.0, 4}), glm::vec3(1, 2.5f, 3));
    EXPECT_EQ(Helpers::listToVector2(Helpers::vector3toList({1, 2.5f, 3})), glm::vec2(1, 2.5f));
    EXPECT_EQ(json::encode(Helpers::vector2toList({0.5f, -1})) + json::encode(Helpers::vector4toList({1, 2, 3, 4})),
              "[0.5,-1][1,2,3,4]");
    EXPECT_THROW(Helpers::listToVector3({1, 2}), convert::Failure);
    EXPECT_EQ(Helpers::ParseEnum<LogLevel>("Plain"), LogLevel::Plain);
    EXPECT_EQ(Helpers::ParseEnum<LogLevel>(3), LogLevel::Plain);
    EXPECT_THROW(Helpers::ParseEnum<LogLevel>("plain"), convert::Failure);
    EXPECT_TRUE(Helpers::isEmailValid("rosie@ranch.example"));
    EXPECT_FALSE(Helpers::isEmailValid("rosie@ranch example.com"));
    EXPECT_EQ(Helpers::ToUpperFirstLetter("ñandú"), "Ñandú");
    for (const char *nothing : {"", "0", "[]"})
        EXPECT_FALSE(Helpers::IsStringClean(nothing)) << nothing;
    EXPECT_TRUE(Helpers::IsStringClean("00"));
}

TEST_F(FormattingTest, TextsSurviveTheirCompression) {
    std::string bytes;
    for (int i = 0; i < 5000; ++i)
        bytes += char(i * i % 251); // hardly shrinks, so that all kinds of bytes travel
    for (const std::string &text : {std::string(), std::string("Rosie \"Ñandú\" 🤠"), bytes})
        EXPECT_EQ(Helpers::DecompressString(Helpers::CompressString(text)), text);
    const std::string data = Helpers::CompressString("Howdy");
    for (const std::string &damaged : {std::string(), std::string("?"), data.substr(0, 20), "AAAA" + data})
        EXPECT_THROW(Helpers::DecompressString(damaged), convert::Failure) << damaged;
}

TEST_F(FormattingTest, DatesAreThoseOfThePlayersClock) {
    // The zone belongs to the whole process. Its text is copied, since setenv may invalidate what
    // getenv returned, and put back before the checks.
    const char *const before = std::getenv("TZ");
    const std::string old = before ? before : "";
    // POSIX counts offsets westward, so this zone is 5.5 hours ahead of UTC. 951,762,600 is 18:30
    // UTC on 28 February 2000 and midnight of the 29th here.
    setenv("TZ", "XYZ-5:30", 1);
    tzset();
    const std::tm date = Helpers::unixTimeStampToDateTime(951'762'600.9);
    before ? setenv("TZ", old.c_str(), 1) : unsetenv("TZ");
    tzset();
    EXPECT_EQ(date.tm_mon, 1) << "the leap day begins here while it is still the 28th elsewhere";
    EXPECT_EQ(date.tm_mday, 29);
    EXPECT_EQ(date.tm_hour, 0);
    // The date's fields are read back as UTC, which gives 5.5 hours, or 19,800 seconds, more than
    // went in; the fraction is lost.
    EXPECT_EQ(Helpers::convertDateToUnixTimestamp(date), 951'762'600 + 19'800);
}

TEST_F(FormattingTest, VersionsAreCompared) {
    for (const char *version : {"1.7", "1.7.1", "0.9.9", "1.6.8", "1.7.1.5", "1"})
        EXPECT_TRUE(Helpers::IsAtLeastVersion(version)) << version;
    // A version that isn't made of numbers counts as not reached.
    for (const char *version : {"1.7.2", "1.8", "2", "1.x", ""})
        EXPECT_FALSE(Helpers::IsAtLeastVersion(version)) << version;
}
