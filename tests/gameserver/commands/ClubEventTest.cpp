/*
 * Plays the weekly club event through the requests of a game: members draw cards onto stacks, turn
 * full stacks into items, and five different items into a collection that pays and scores for the
 * club. The test's client founds the club or joins a neighbours' one, and further clients join by
 * id. Time is moved with skip, also backwards, to end a week once or twice. What no request can
 * set up, such as a rival's score, is written into the server's rows directly.
 */
#include "gameserver/rules/Ids.h"
#include "gameserver/store/Rows.h"
#include "tests/gameserver/town/TownFixture.h"

#include <list>

using engine::Value;

namespace {

// The shipped club week, which has just begun. Players start with 300 club cards.
class ClubEventTest : public TownFixture {
protected:
    // start() comes last because it reads the tables and newPlayer.json. The 900 coins are there
    // to pay for founding a club.
    ClubEventTest() {
        table("calendar", "id|type|subtype|from|every|lasts\n10|1|1|2020-01-03|1 week|1 week");
        table("club_collections", "id|payout\n1|gives 100 gems, 1 clubCash");
        std::ofstream(assets + "/newPlayer.json")
            << R"({"users": {"": {"name": "Kit", "level": 9, "alliance": 0}}, "stats": {"wins": {"c": 50}},
            "personal": {"": {"pending_draws": "[]"}}, "currencies": {"2": {"amount": 900}, "9": {"amount": 300}}})";
        start();
    }

    std::string foundClub() {
        EXPECT_EQ(refusal("AllianceCreate", {{"name", "Aces"}, {"joinRules", "0"}, {"news", ""}, {"description", ""}}),
                  "");
        return std::to_string(client->number("users", "", "alliance"));
    }
    static void join(Client &player, const std::string &club) {
        EXPECT_EQ(player.ask("AllianceJoin", {{"allianceId", club}, {"passcode", ""}})["refused"].text(), "");
    }
    std::int64_t owned(int currency) { return client->number("currencies", std::to_string(currency), "amount"); }
    // A stack without a drawn card has the value 1, so a value of 4 counts as 3 cards.
    static std::int64_t cardsOnStacks(Client &player) {
        std::int64_t cards = 0;
        for (const auto &[id, stack] : player.rows("club_stacks"))
            cards += stack["value"].integer() - 1;
        return cards;
    }
    // Counts different items, not pieces: an item held three times counts once.
    std::int64_t itemsHeld() {
        return std::ranges::count_if(client->rows("club_collection_items"),
                                     [](const auto &item) { return item.second["amount"].integer() > 0; });
    }
    // Not all letters: the draws are random, so the games that pay for them may complete a mission, which writes too.
    static std::int64_t prizesOfPlace(Client &player) {
        return std::ranges::count_if(player.rows("messages"), [](const auto &letter) {
            return letter.second["body"].text() == gameserver::keyOf(gameserver::LetterText::Place);
        });
    }
    // Draws the 48 cards that fill the stacks and trades them for one item. When the cards run
    // out, a won game brings more. The stacks have to be empty before, as a draw onto full ones is
    // refused.
    void winItem() {
        for (int drawn = 0; drawn < 48; ++drawn) {
            if (owned(clubCards) == 0)
                win(*client);
            ASSERT_EQ(refusal("ClubCollectionDraw"), "");
        }
        ASSERT_EQ(refusal("ClubCollectionComplete"), "");
    }
    // Items may come twice, so this can take more than five rounds. An ASSERT in winItem() leaves
    // just that method; without HasFatalFailure() the loop would go on forever after a failure.
    void gatherCollection() {
        while (itemsHeld() < 5 && !HasFatalFailure())
            winItem();
    }

    // Writes the entry straight into the week's run. Clubs get the same room so that they are
    // ranked against each other.
    void setScore(const std::string &week, const std::string &club, int score) {
        server->withPlayer(std::stoll(client->id()), [&](gameserver::Rows &rows, std::int64_t) {
            rows.at({"run", std::stoll(week), "entries", club}).set("room", 1).set("score", score);
        });
    }

    static constexpr int gems = 1, clubCash = 8, clubCards = 9;
};

} // namespace

TEST_F(ClubEventTest, IsForMembersAlone) {
    for (const char *command :
         {"ClubInfo", "ClubCollectionDraw", "ClubCollectionComplete", "ClubCollectionCompleteAll"})
        EXPECT_EQ(refusal(command), "not in a club") << command;
    win(*client);
    EXPECT_EQ(owned(clubCards), 300);
    foundClub();
    win(*client);
    EXPECT_EQ(owned(clubCards), 306);
}

TEST_F(ClubEventTest, FortyEightDrawsMakeAnItem) {
    foundClub();
    for (int drawn = 0; drawn < 48; ++drawn) {
        EXPECT_EQ(refusal("ClubCollectionComplete"), "the stacks aren't full");
        const Value card = client->ask("ClubCollectionDraw");
        EXPECT_EQ(client->number("club_stacks", std::to_string(card["stack"].integer()), "value"),
                  card["value"].integer());
    }
    EXPECT_EQ(refusal("ClubCollectionDraw"), "the stacks are full");
    EXPECT_EQ(owned(clubCards), 252);
    EXPECT_EQ(client->number("stats", "cards_drawn", "c"), 48);

    const std::string item = std::to_string(client->ask("ClubCollectionComplete")["item_type"].integer());
    // The same request sent again must not make a second item.
    client->askAgain();
    EXPECT_EQ(client->number("club_collection_items", item + "|" + eventId(1), "amount"), 1);
    EXPECT_EQ(cardsOnStacks(*client), 0);
    EXPECT_EQ(refusal("ClubCollectionCompleteAll"), "items are missing");

    for (int item = 0; item < 5; ++item)
        winItem();
    // Six items have taken 288 of the 300 cards, so 12 more draws go through and the 13th finds
    // none.
    for (int drawn = 6 * 48; drawn < 300; ++drawn)
        EXPECT_EQ(refusal("ClubCollectionDraw"), "");
    EXPECT_EQ(refusal("ClubCollectionDraw"), "none left");
}

TEST_F(ClubEventTest, ADrawHelpsUpToThreeMatesWhoNeedThatCardAndPaysForEach) {
    const std::string club = foundClub();
    std::list<Client> mates;
    for (const char *device : {"a", "b", "c", "d"}) {
        mates.emplace_back(*server, device).start();
        join(mates.back(), club);
    }
    // Four mates could use the card but three get it, and the drawer earns 1 clubCash for each of
    // them.
    const Value card = client->ask("ClubCollectionDraw");
    EXPECT_EQ(card["matches"].list().size(), 3);
    EXPECT_EQ(owned(clubCash), 3);
    EXPECT_EQ(client->number("personal", "", "pending_draw_count"), 0);

    int helped = 0;
    for (Client &mate : mates) {
        // A mate hears of the card with its own next request. The first card on a stack has the
        // value 2, and the entry names stack, value and giver. Confirming clears the notice, while
        // the card stays on the stack.
        mate.ask("ClubInfo");
        if (cardsOnStacks(mate) == 0)
            continue;
        ++helped;
        EXPECT_EQ(mate.rows("personal").at("")["pending_draws"].text(),
                  "[[" + std::to_string(card["stack"].integer()) + ",2," + client->id() + "]]");
        mate.ask("ClubCollectionConfirm");
        EXPECT_EQ(mate.number("personal", "", "pending_draw_count"), 0);
        EXPECT_EQ(cardsOnStacks(mate), 1);
    }
    EXPECT_EQ(helped, 3);
}

TEST_F(ClubEventTest, AMateWhoHasFilledTheOwnRowsHoldsUpNobodysDraws) {
    const std::string club = foundClub();
    Client mate(*server, "mate");
    mate.start();
    join(mate, club);
    // Long names fill the rows until one is refused, then short ones take up what room is left.
    // The draws below must go through although this mate can't store another entry.
    for (const int length : {50, 1})
        for (int i = 0; mate.ask("TutorialSeen2",
                                 {{"tutorial", "seen_" + std::string(length, 'x') + std::to_string(i)}})["refused"]
                            .isNone();
             ++i)
            ;
    for (int drawn = 0; drawn < 48; ++drawn)
        EXPECT_EQ(refusal("ClubCollectionDraw"), "");
}

TEST_F(ClubEventTest, NeighboursDrawForAMateByTheClockButNeverPastTheKing) {
    join(*client, "1");
    client->ask("ClubInfo");
    skip(hour + 60);
    client->ask("GetMe");
    client->ask("ClubInfo");
    // Two draws wait after the first hour. A whole day brings no more than 8, and they come with a
    // won game just as with ClubInfo.
    EXPECT_EQ(client->number("personal", "", "pending_draw_count"), 2);
    skip(day);
    win(*client);
    EXPECT_EQ(client->number("personal", "", "pending_draw_count"), 8);
    EXPECT_EQ(cardsOnStacks(*client), 8);
    // Were 8 cards to come on each visit, 72 would lie there; the stacks end at the 48 that fill
    // them.
    for (int visit = 0; visit < 8; ++visit) {
        client->ask("ClubCollectionConfirm");
        skip(5 * hour);
        client->ask("ClubInfo");
    }
    EXPECT_EQ(cardsOnStacks(*client), 48);
}

TEST_F(ClubEventTest, ACollectionScoresByDayAndCountAndTheWeekPaysItsBestOnce) {
    // A table with nothing but its header leaves no neighbours to compete with, so the player's
    // club comes first. It takes another start() to load it.
    table("neighbours", "id|name|image|level|zeal");
    start();
    foundClub();
    EXPECT_EQ(client->ask("ClubInfo")["leader"][0]["score"].integer(), 0);
    gatherCollection();
    EXPECT_EQ(client->ask("ClubCollectionCompleteAll")["paid"].list().size(), 2);
    EXPECT_EQ(client->ask("ClubInfo")["rank"]["score"].integer(), 160);
    skip(2 * day);
    gatherCollection();
    client->ask("ClubCollectionCompleteAll");
    const Value info = client->ask("ClubInfo");
    // One collection on the first day and a second two days later bring 160 points each; together
    // they paid 2 times 100 gems.
    EXPECT_EQ(info["rank"]["score"].integer(), 160 + 160);
    EXPECT_EQ(info["rank"]["rank"].integer(), 1);
    EXPECT_EQ(info["leader"][0]["name"].text(), "Aces");
    EXPECT_EQ(owned(gems), 200);

    skip(5 * day);
    const std::string cups = engine::json::encode(client->ask("ClubInfo"));
    EXPECT_NE(cups.find(R"("row_set":"trophies","key":"1"},"data":{"id":1,"type":1,"amount":1})"), std::string::npos);
    skip(-day); // a wrong clock ends the week a second time
    client->ask("ClubInfo");
    skip(day);
    EXPECT_EQ(client->ask("ClubInfo")["rank"]["score"].integer(), 0);
    EXPECT_EQ(client->number("trophies", "4", "amount"), 1);
    EXPECT_EQ(prizesOfPlace(*client), 1);
}

TEST_F(ClubEventTest, AWeekThatAWrongClockHasEndedBringsTheRestOfItsPrizeAndItsMedal) {
    table("neighbours", "id|name|image|level|zeal");
    start();
    const std::string club = foundClub(), week = eventId(1);
    gatherCollection();
    client->ask("ClubCollectionCompleteAll");
    // Three rivals with 1000 each push the club with its 160 to fourth place, which brings a
    // letter but no medal.
    for (const char *rival : {"501", "502", "503"})
        setScore(week, rival, 1000);

    skip(7 * day);
    win(*client); // brings the card for the draw
    EXPECT_EQ(refusal("ClubCollectionDraw"), "");
    EXPECT_EQ(prizesOfPlace(*client), 1);
    EXPECT_EQ(client->number("trophies", "4", "amount"), 0);
    // Back in the running week the club gets 2000 points, so the second end makes it first.
    skip(-7 * day);
    client->ask("ClubInfo");
    setScore(week, club, 2000);
    skip(7 * day);
    client->ask("ClubInfo");
    EXPECT_EQ(client->number("trophies", "4", "amount"), 1);
    server->withPlayer(std::stoll(client->id()), [&](gameserver::Rows &rows, std::int64_t) {
        EXPECT_EQ(rows.at({"alliance", std::stoll(club), "trophies", "1"}).number("amount"), 1);
    });
    const std::int64_t before = owned(clubCash);
    // The loop runs over a copy, because opening a letter may change the client's rows. Together
    // the letters hold 60: 10 for the fourth place and the remaining 50 for the first.
    for (const auto &[id, letter] : std::map(client->rows("messages")))
        if (letter["body"].text() == gameserver::keyOf(gameserver::LetterText::Place))
            client->ask("MessageOpenAttachment", {{"messageId", id}});
    EXPECT_EQ(owned(clubCash), before + 60) << "the first place's, of which the fourth had brought 10";
}

TEST_F(ClubEventTest, AClubKeepsTheBestCupOfAWeekThatAWrongClockHasEnded) {
    table("neighbours", "id|name|image|level|zeal");
    start();
    const std::string club = foundClub(), week = eventId(1);
    // The key of a cup is its place, so "2:1 " is one cup for a second place.
    const auto cupsOf = [&](const std::string &owner) {
        std::string cups;
        server->withPlayer(std::stoll(client->id()), [&](gameserver::Rows &rows, std::int64_t) {
            for (const gameserver::Row *cup : rows.all("alliance", std::stoll(owner), "trophies"))
                cups += cup->place().key + ":" + cup->text("amount") + " ";
        });
        return cups;
    };
    setScore(week, "501", 1000);
    setScore(week, "502", 2000);
    // With 500 the club is third. With 1500 it is second and pushes 501 down to third, which still
    // keeps its cup for the second place. With 3000 it is first, and the last run with 1500 can't
    // take that cup away.
    for (const auto &[score, cup, cupOfRival] :
         {std::tuple{500, "3:1 ", "2:1 "}, {1500, "2:1 ", "2:1 "}, {3000, "1:1 ", "2:1 "}, {1500, "1:1 ", "2:1 "}}) {
        setScore(week, club, score);
        skip(7 * day);
        client->ask("ClubInfo");
        EXPECT_EQ(cupsOf(club), cup) << score;
        EXPECT_EQ(cupsOf("501"), cupOfRival) << score;
        EXPECT_EQ(cupsOf("502"), "1:1 ") << score;
        skip(-7 * day);
        client->ask("ClubInfo");
    }
}

TEST_F(ClubEventTest, WhoIsSentAwayAfterTheWeeksEndKeepsItsPrize) {
    table("neighbours", "id|name|image|level|zeal");
    start();
    const std::string club = foundClub();
    Client boss(*server, "boss"), early(*server, "early");
    for (Client *player : {&boss, &early}) {
        player->start();
        join(*player, club);
    }
    // A rank rises one step at a time. With 4 the boss takes over the lead from the founder and
    // can then send the founder away.
    for (const char *rank : {"2", "3", "4"})
        client->ask("AllianceSetRank", {{"userid", boss.id()}, {"allianceRank", rank}});
    gatherCollection();
    client->ask("ClubCollectionCompleteAll");
    // This player leaves while the week still runs and gets no prize; the founder goes after its
    // end, before having asked for anything.
    boss.ask("AllianceKick", {{"userid", early.id()}});
    skip(7 * day);
    boss.ask("AllianceKick", {{"userid", client->id()}});

    client->ask("GetMe");
    EXPECT_EQ(client->number("users", "", "alliance"), 0);
    EXPECT_EQ(prizesOfPlace(*client), 1);
    EXPECT_EQ(client->number("trophies", "4", "amount"), 1);
    early.ask("GetMe");
    EXPECT_EQ(prizesOfPlace(early), 0);
}

TEST_F(ClubEventTest, ItemsOfAnEndedWeekAreTradedInAndWholeCollectionsKeepTheirPrize) {
    foundClub();
    gatherCollection();
    winItem();
    // Whatever was collected beyond the five different items is a duplicate; the extra winItem()
    // above ensures at least one.
    const std::int64_t spare = client->number("stats", "items_collected", "c") - 5;
    for (const int wrong : {0, -365 * day}) {
        skip(wrong);
        EXPECT_TRUE(client->ask("ClubCollectionScrap")["paid"].list().empty());
        skip(-wrong);
    }
    EXPECT_EQ(itemsHeld(), 5);
    server->withPlayer(std::stoll(client->id()), [](gameserver::Rows &rows, std::int64_t player) {
        for (gameserver::Row *item : rows.all("user", player, "club_collection_items"))
            item->add("amount", 2); // three collections in all
    });

    skip(7 * day);
    EXPECT_EQ(refusal("ClubCollectionCompleteAll"), "items are missing");
    EXPECT_EQ(client->ask("ClubCollectionScrap")["paid"].list().size(), 2);
    client->ask("ClubCollectionScrap");
    // Three collections give 3 times 100 gems and 3 clubCash, and each duplicate 8 more: one
    // duplicate makes 11. The second request found nothing left to pay.
    EXPECT_EQ(owned(gems), 300);
    EXPECT_EQ(owned(clubCash), 3 + 8 * spare);
    EXPECT_EQ(itemsHeld(), 0);
}
