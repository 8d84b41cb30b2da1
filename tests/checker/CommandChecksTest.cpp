#include "engine/object/Resources.h"
#include "engine/value/Pattern.h"
#include "tests/support/EngineTest.h"
#include "tools/checker/Checks.h"
#include "tools/checker/SourceFile.h"

#include <filesystem>
#include <fstream>

using namespace engine;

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
        {"assets/gameserver/objects.json", R"({"user": {"friends": ["userid"]}})"},
        {"assets/gameserver/tables/gifts.tsv", "id\tpayout\n1\t[]\n"},
        {"assets/gameserver/tables/settings.tsv", "id\tname\tvalue\n1\tgifts_of_day\t3\n"},
    };
}

struct Slip {
    const char *file, *right, *wrong;
    std::vector<std::string> complaints;
};

const Slip slips[] = {
    {"commands/gifts.cpp",
     "    {\"GiftSend\"",
     "    {\"GiftTake\", take}, {\"GiftSend\"",
     {"gifts.cpp:19: the command GiftTake has a handler already: see gifts.cpp:18"}},
    {"catalogue/Gifts.h",
     "\"GiftTake\"",
     "\"GiftTaek\"",
     {"Gifts.h:2: the game server has no handler for the command GiftTaek",
      "gifts.cpp:18: the game never sends the command GiftTake"}},
    {"catalogue/Gifts.cpp",
     "\"GiftWish\"",
     "\"GiftWsih\"",
     {"Gifts.cpp:6: the game server has no handler for the command GiftWsih",
      "gifts.cpp:20: the game never sends the command GiftWish"}},
    {"commands/gifts.cpp",
     "{\"GiftSend\"",
     "{\"GiftSned\"",
     {"Gifts.h:3: the game server has no handler for the command GiftSend",
      "gifts.cpp:19: the game never sends the command GiftSned"}},
    {"catalogue/Gifts.h",
     "Int<\"giftId\">>",
     "Int<\"giftID\">>",
     {"gifts.cpp:7: GiftTake comes without the parameter giftId: see Gifts.h:2"}},
    {"catalogue/Gifts.cpp",
     "{{\"gift\"",
     "{{\"gfit\"",
     {"gifts.cpp:20: GiftWish comes without the parameter gift: see Gifts.cpp:6"}},
    {"commands/gifts.cpp",
     "command, \"giftId\")[",
     "command, \"gift\")[",
     {"gifts.cpp:7: GiftTake comes without the parameter gift: see Gifts.h:2"}},
    {"commands/gifts.cpp",
     "[\"payout\"]",
     "[\"payuot\"]",
     {"gifts.cpp:7: nothing writes \"payuot\", and no table has it"}},
    {"commands/gifts.cpp", "set(\"last_gift\"", "set(\"last_gfit\"", {"gifts.cpp:8: nothing reads \"last_gfit\""}},
    {"commands/gifts.cpp",
     "row(\"friends\"",
     "row(\"friend\"",
     {"gifts.cpp:9: gameserver/objects.json has no row set friend"}},
    {"commands/gifts.cpp", "\"gifts_of_day\"", "\"gift_of_day\"", {"gifts.cpp:14: there is no setting gift_of_day"}},
};

class CommandChecksTest : public EngineTest {
protected:
    ~CommandChecksTest() override { std::filesystem::remove_all(_folder); }

    // What the checks say, without the folders of the file names.
    std::vector<std::string> check(const std::map<std::string, std::string> &files) {
        for (const auto &[name, text] : files) {
            const std::filesystem::path path = _folder + "/" + name;
            std::filesystem::create_directories(path.parent_path());
            std::ofstream(path) << text;
        }
        Resources::setFolders({_folder + "/assets"});
        const std::vector<SourceFile> sources = SourceFile::below(_folder + "/src");
        checkCommands(sources);
        checkColumns(sources);
        const engine::Pattern folders(_folder + "/([a-z]+/)*");
        std::vector<std::string> said = std::exchange(complaints, {});
        for (std::string &complaint : said)
            complaint = folders.replaceAll(complaint, "");
        return said;
    }

private:
    std::string _folder = testing::TempDir() + "commands" + std::to_string(getpid());
};

} // namespace

TEST_F(CommandChecksTest, NameEachSlipBetweenGameAndServer) {
    EXPECT_EQ(check(sound()), std::vector<std::string>());
    for (const Slip &slip : slips) {
        auto files = sound();
        const auto file = std::ranges::find_if(files, [&](const auto &one) { return one.first.ends_with(slip.file); });
        const std::size_t at = file->second.find(slip.right);
        ASSERT_NE(at, std::string::npos) << slip.right;
        file->second.replace(at, std::string_view(slip.right).size(), slip.wrong);
        EXPECT_EQ(check(files), slip.complaints) << slip.wrong;
    }
}
