/*
 * Tries the checker on a small game and its server, which must agree on commands, parameters,
 * tables, row sets and settings. sound() gives the project as texts by path, and slips lists
 * misspellings with the complaints that each must bring. The test hands both to expectNamed, which
 * first wants silence for the sound project, then puts one slip at a time into a fresh copy of it.
 * Complaints are compared as a list, so their order and wording count. The texts and the slips
 * depend on each other: slips search the texts for passages, and complaints name lines in them.
 */
#include "tests/checker/SlipsTest.h"
#include "tools/checker/Checks.h"

namespace {

// A game with a server, where everything fits.
std::map<std::string, std::string> sound() {
    return {
        {"src/server/commands/catalogue/Gifts.h", R"(
using GiftTake = Standard<"GiftTake", Int<"giftId">>;
using GiftSend = Standard<"GiftSend", Int<"giftId">, Text<"friend">>;
)"},
        {"src/server/commands/catalogue/Gifts.cpp", R"(
static ServerData wish(int gift) {
    return {{"gift", encode(gift)}};
}
ServerBase::GiftWish::GiftWish(int gift, Callback callback) {
    syncRequest("GiftWish", std::move(callback), wish(gift)); // never "sent"
    Game::Me()->getInt("last_gift");
    request->parsed()["friend"];
}
)"},
        {"src/gameserver/commands/gifts.cpp", R"(
namespace {
Value giftOf(const Command &command, std::string_view parameter) {
    return command.offer("gifts", parameter);
}
void take(Command &command) {
    command.pay(readAmounts(giftOf(command, "giftId")["payout"]));
    command.personal().set("last_gift", command.now);
    command.row("friends").number("gifts");
    command.secret("taken").set("gifts", command.secret("taken").number("gifts"));
}
void send(Command &command) {
    giftOf(command, "giftId");
    command.text("friend");
    command.setting("gifts_of_day");
}
}
static const Handlers handlers{
    {"GiftTake", take},
    {"GiftSend", send, Effect::Notes},
    {"GiftWish", [](Command &command) { command.number("gift"); }},
};
)"},
        {"src/server/commands/catalogue/Wishes.cpp", R"(
static constexpr const char *person = "who";
ServerBase::Wish::Wish(bool isLoud, std::string_view name, Callback callback) : ServerCommand{}, _isLoud{isLoud} {
    syncRequest(isLoud ? "WishShout" : "WishWhisper", std::move(callback), {{person, encode(name)}});
}
)"},
        {"src/social/Wishes.cpp", R"(
using Loud = Named<"loud">;
void wish(Post &post) {
    post.upload("parcel"), Post::Send("letter", 1);
}
)"},
        {"src/gameserver/commands/wishes.cpp", R"(
class Wish {
public:
    explicit Wish(const Command &command) : _command{command}, _who(command.text("who")) {}
    void grant() { _command.row("friends"); }
};
bool operator<(const Wish &one, const Wish &other) {
    return one.size < other.size;
}
void shout(Command &command) {
    Wish wish(command);
    wish.grant();
}
static const Handlers wishes = {
    {.command = "WishShout", .run = &shout},
    {"WishWhisper", [](Command &command) { Wish{command}.grant(); }},
};
)"},
        {"assets/gameserver/objects.json", R"({"user": {"friends": ["userid"]}})"},
        {"assets/gameserver/tables/gifts.tsv", "id\tpayout\n1\t[]\n"},
        {"assets/gameserver/tables/settings.tsv", "id\tname\tvalue\n1\tgifts_of_day\t3\n"},
    };
}

const Slip slips[] = {
    {"commands/gifts.cpp",
     "    {\"GiftSend\"",
     "    {\"GiftTake\", take}, {\"GiftSend\"",
     {"gifts.cpp:20: the command GiftTake has a handler already: see gifts.cpp:19"}},
    {"catalogue/Gifts.h",
     "\"GiftTake\"",
     "\"GiftTaek\"",
     {"Gifts.h:2: the game server has no handler for the command GiftTaek",
      "gifts.cpp:19: the game never sends the command GiftTake"}},
    {"catalogue/Gifts.cpp",
     "\"GiftWish\"",
     "\"GiftWsih\"",
     {"Gifts.cpp:6: the game server has no handler for the command GiftWsih",
      "gifts.cpp:21: the game never sends the command GiftWish"}},
    {"commands/gifts.cpp",
     "{\"GiftSend\"",
     "{\"GiftSned\"",
     {"Gifts.h:3: the game server has no handler for the command GiftSend",
      "gifts.cpp:20: the game never sends the command GiftSned"}},
    {"catalogue/Gifts.h",
     "Int<\"giftId\">>",
     "Int<\"giftID\">>",
     {"gifts.cpp:7: GiftTake comes without the parameter giftId: see Gifts.h:2"}},
    {"catalogue/Gifts.cpp",
     "{{\"gift\"",
     "{{\"gfit\"",
     {"gifts.cpp:21: GiftWish comes without the parameter gift: see Gifts.cpp:6"}},
    {"commands/gifts.cpp",
     "command, \"giftId\")[",
     "command, \"gift\")[",
     {"gifts.cpp:7: GiftTake comes without the parameter gift: see Gifts.h:2"}},
    {"catalogue/Wishes.cpp",
     "\"who\"",
     "\"whom\"",
     {"wishes.cpp:4: WishShout comes without the parameter who: see Wishes.cpp:4",
      "wishes.cpp:4: WishWhisper comes without the parameter who: see Wishes.cpp:4"}},
    {"commands/gifts.cpp", "offer(\"gifts\"", "offer(\"gift\"", {"gifts.cpp:4: there is no table gift; is it gifts?"}},
    {"commands/gifts.cpp",
     "[\"payout\"]",
     "[\"payuot\"]",
     {"gifts.cpp:7: nothing writes \"payuot\", and no table has it"}},
    {"commands/gifts.cpp", "set(\"last_gift\"", "set(\"last_gfit\"", {"gifts.cpp:8: nothing reads \"last_gfit\""}},
    {"commands/gifts.cpp",
     "row(\"friends\"",
     "row(\"friend\"",
     {"gifts.cpp:9: gameserver/objects.json has no row set friend"}},
    {"commands/gifts.cpp",
     "secret(\"taken\")",
     "secret(\"takne\")",
     {"gifts.cpp:10: the server keeps both taken and takne; one is probably misspelt"}},
    {"commands/gifts.cpp", "\"gifts_of_day\"", "\"gift_of_day\"", {"gifts.cpp:15: there is no setting gift_of_day"}},
    {"catalogue/Gifts.cpp", "[\"friend\"]", "[\"frined\"]", {"Gifts.cpp:8: the game server never answers \"frined\""}},
};

using CommandChecksTest = SlipsTest;

} // namespace

// The fixture takes a single check, so the lambda joins two. Both leave their complaints in one
// list, which is emptied after each run, so nothing from one slip shows up with the next.
TEST_F(CommandChecksTest, NameEachSlipBetweenGameAndServer) {
    expectNamed(sound(), slips, [](const std::vector<SourceFile> &sources) {
        checkCommands(sources);
        checkColumns(sources);
    });
}
