/*
 * Checks what the townspeople say in the rooms by playing whole days through SmallTalk. The
 * fixture asks nextAfter() for the next moment and between() for what was said up to it, and
 * gathers this into one list for a day. The tests then compare such lists between days, rooms and
 * languages, or against a small table of their own. Dates count from a fixed Monday in local time.
 */
#include "gameserver/people/SmallTalk.h"

#include "engine/device/Device.h"
#include "tests/gameserver/TablesFixture.h"

using gameserver::SmallTalk;

class SmallTalkTest : public TablesFixture {
protected:
    static constexpr std::int64_t day = 24 * 60 * 60;

    SmallTalkTest() { start(); }

    // All that is said in a room on the so manieth day from Monday, 1 March 2027 on, as somebody hears it who is there
    // all day.
    std::vector<SmallTalk> heardOn(std::int64_t date, std::int64_t club = 0, const std::string &language = "en") {
        std::vector<SmallTalk> heard;
        server->withPlayer(1001, [&](gameserver::Rows &rows, std::int64_t) {
            // Runs from one second before midnight to one second before the next, so days follow
            // each other without a gap or an overlap.
            std::int64_t now = monday + date * day - 1;
            while (now < monday + (date + 1) * day - 1) {
                // Cut at the end of the day, so that no line of the next one slips in. The loop
                // ends only because nextAfter() gives a later time than now.
                const std::int64_t next = std::min(SmallTalk::nextAfter(club, now), monday + (date + 1) * day - 1);
                for (const SmallTalk &said : SmallTalk::between(server->tables(), rows, club, language, now, next))
                    heard.push_back(said);
                now = next;
            }
        });
        return heard;
    }
    static std::vector<std::string> textsOf(const std::vector<SmallTalk> &heard) {
        std::vector<std::string> texts;
        for (const SmallTalk &said : heard)
            texts.push_back(said.text);
        return texts;
    }

    // Midnight UTC of that Monday, less the hours the device is ahead, gives local midnight: one
    // hour ahead means 3600 seconds less.
    const std::int64_t monday = 1'803'859'200 - std::int64_t(engine::Device::hoursAheadOfUtc() * 60 * 60);
};

TEST_F(SmallTalkTest, NoLineComesTwiceInADay) {
    for (const std::int64_t club : {0, 1, 5}) {
        std::vector<std::string> texts = textsOf(heardOn(0, club));
        EXPECT_GT(texts.size(), club ? 40u : 110u);
        // Has to come before the sorting, since the order of the lines is part of the comparison.
        EXPECT_NE(texts, textsOf(heardOn(1, club)));
        std::ranges::sort(texts);
        // After sorting, equal texts stand side by side. The message is built only on failure, so
        // the end of the list isn't read.
        EXPECT_TRUE(std::ranges::adjacent_find(texts) == texts.end()) << *std::ranges::adjacent_find(texts);
    }
}

TEST_F(SmallTalkTest, EverybodyHearsTheSameInTheirOwnLanguage) {
    const std::vector<SmallTalk> english = heardOn(2), german = heardOn(2, 0, "de");
    // Stops the test if the lengths differ, because the loop reads both lists by the same index.
    ASSERT_EQ(english.size(), german.size());
    for (std::size_t i = 0; i < english.size(); ++i) {
        EXPECT_EQ(english[i].speaker, german[i].speaker);
        EXPECT_EQ(english[i].time, german[i].time);
        EXPECT_NE(english[i].text, german[i].text);
    }
}

TEST_F(SmallTalkTest, LinesFitTheDayTheHourAndTheSpeaker) {
    std::ofstream(assets + "/private/small_talk.tsv") << "id\troom\twho\tanswers\tday\thours\ten\n"
                                                         "1\ttown\t\t\tTue\t\tTuesday\n2\ttown\t\t\t\t22-"
                                                         "2\tnight\n3\ttown\t7\t\t\t\tpie\n4\ttown\t32\t3\t\t\tnoted\n";
    // The constructor has already started a server with the usual table, so a second start is
    // needed to read this one.
    start();
    // Day 0 is a Monday, which leaves out the line for Tuesday; day 1 has all four.
    EXPECT_EQ(heardOn(0).size(), 3u);
    EXPECT_EQ(heardOn(1).size(), 4u);
    for (std::int64_t date = 0; date < 5; ++date) {
        const std::vector<SmallTalk> heard = heardOn(date);
        for (std::size_t i = 0; i < heard.size(); ++i) {
            const std::int64_t hour = (heard[i].time - monday) % day / (60 * 60);
            // The hours 22-2 reach across midnight, so either side counts. Lines without hours of
            // their own aren't said before five.
            if (heard[i].text == "night")
                EXPECT_TRUE(hour >= 22 || hour < 2) << hour;
            else
                EXPECT_GE(hour, 5);
            if (heard[i].text == "pie") {
                EXPECT_EQ(heard[i].name, "Aunt Birdie");
                // The answer must be the very next line and come within a minute. at() throws if
                // there is none, where plain indexing would read past the end.
                EXPECT_EQ(heard.at(i + 1).name, "Judge Abner");
                EXPECT_LT(heard.at(i + 1).time - heard[i].time, 60);
            }
        }
    }
}
