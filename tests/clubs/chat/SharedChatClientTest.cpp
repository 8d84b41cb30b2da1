// The chat panel in the lobby, with the game's own server.
#include "clubs/chat/SharedChatClient.h"

#include "clubs/chat/ChatInvoker.h"
#include "clubs/chat/ChatMarkup.h"
#include "clubs/chat/ChickletChatMessage.h"
#include "clubs/emoji/ChickletEmoji.h"
#include "clubs/emoji/ModalPickEmoji.h"
#include "contract/ChatRooms.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "engine/device/Screen.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Scene.h"
#include "engine/text/InputField.h"
#include "engine/text/Markup.h"
#include "engine/text/TextSprites.h"
#include "server/chat/ChatRoom.h"
#include "social/profile/ModalPlayerCard.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/dialogs/ModalSetField.h"

using namespace engine;

namespace {

// Script lines given to perform() do most of the work, and a number after until or gone is the
// time the step may take, so 0 asks about that very moment. Script indices count from 1:
// chickletChatClientRoom[1] is the town's tab, whose room hear() knows as 0, and [2] is the
// club's.
class SharedChatClientTest : public StagedGameTest {
protected:
    // The options are pasted in the middle of a script line, so they have to be plain flags
    // without a semicolon.
    void enter(const std::string &options) {
        perform("options --template contexts/contextMain --time 2027-03-01T12:00 " + options + "; wait 1");
    }
    // The handle is a toggle: a second tap on it slides the panel out again, which later tests
    // rely on.
    void enterAndOpen(const std::string &options) {
        enter(options);
        perform("tap chatHandle; wait 0.5");
    }
    // Dereferences the singleton unchecked, so the panel must exist before a test calls this.
    static SharedChatClient &chat() { return *SharedChatClient::Singleton(); }
    // As if the server had sent it.
    void hear(const std::string &message, int room = 0, const std::string &sender = "7") {
        // Room 0 is the town and 1 the club's. at() throws when the player hasn't joined that many
        // rooms, which ends the test instead of reading past the list.
        const auto joined = SocketManager::ChatRooms().at(std::size_t(room));
        const ValueMap line{{"user_id", sender}, {"from", "Bo"}, {"message", message}, {"time", ServerTime::Now()}};
        joined->addToBuffer(std::make_shared<SocketManager::Quote>(joined, line), true);
        perform("wait 0.1");
    }
    // Callers count on the oldest line coming first: tapCharacter() takes back() as the newest.
    static std::vector<Ref<ChickletChatMessage>> lines() {
        return chat().object().componentsBelow<ChickletChatMessage>(true);
    }
    // Counted from the end of the newest line.
    void tapCharacter(std::size_t fromEnd) {
        const auto text = lines().back()->object().componentBelow<Text>();
        // A fromEnd of 1 is the last character; 0 would be one past the end. After "plain", 2 hits
        // the "i", while 8 reaches back over the five letters and the gap into the linked name.
        const Rect place = text->characterOnScreen(text->characterCount() - fromEnd);
        // The character's rectangle is measured from the bottom of the screen and a tap from the
        // top, so the height is turned round. On a screen 1000 high, a character at y 100 that is
        // 20 tall is tapped at 1000 - 100 - 10 = 890.
        stage.driver().tap({place.x + place.width / 2, float(Screen::size().y) - place.y - place.height / 2});
        perform("wait 1");
    }
    bool shows(const std::string &words) { return stage.driver().shows("SharedChatClient/lines", words); }
};

} // namespace

TEST_F(SharedChatClientTest, MarksLinesUp) {
    enter("--player regular");
    const int now = ServerTime::Now();
    // Takes the extra fields by value, so what one case adds can't leak into the next. The reader
    // is always 1001, which makes sender 7 a neighbour and sender 1001 the reader's own voice.
    const auto of = [&](const std::string &sender, const std::string &message, ValueMap line = {}) {
        line.set("user_id", sender);
        // Filled in only when the case hasn't named a sender itself, as the last one does.
        if (!line.find("from"))
            line.set("from", "Bo");
        line.set("message", message);
        line.set("time", now);
        return ChatMarkup::Of(SocketManager::Quote(nullptr, line), "1001", {12});
    };
    // Begins behind the opening bracket, because a flagged line has its sprite between that
    // bracket and the time.
    const std::string head = Helpers::getTimeStamp(now) + "][Bo]</link></color> ";
    const std::string his = "<color=#FFC373><link=\"7\">[" + head;
    // The link carries both the piece and the one who asks for it, as in "C3|7", so that a tap
    // knows whom to give to. The code keeps the case in which it was written.
    const auto piece = [](const std::string &code) {
        return "<color=#00ba2b><link=\"" + code + "|7\"><u>" + code + "</u></link></color>";
    };
    EXPECT_EQ(of("7", "C3, c3?"), his + piece("C3") + ", " + piece("c3") + "?");
    // A code has to be a whole word: AC3 and C33 both contain C3 and still stay plain. Letters or
    // digits that name no offered piece stay plain too.
    EXPECT_EQ(of("7", "F1 A5 A0 AC3 C33 B1"), his + "F1 A5 A0 AC3 C33 B1");
    // A run of line breaks becomes a single space, so nobody can stretch a line over the panel.
    EXPECT_EQ(of("7", "up\n\n\ndown"), his + "up down");
    // In the reader's own line the colour differs and C3 is no link. Flag 1 brings the sprite.
    EXPECT_EQ(of("1001", "C3", {{"flags", 1}}),
              "<color=#a8cff3><link=\"1001\">[<sprite name=\"vostrandLogo\"> " + head + "C3");
    // Bit 40 doesn't fit into 32 bits. The number must be read whole and, as its lowest bit is 0,
    // bring no sprite.
    EXPECT_EQ(of("7", "big", {{"flags", std::int64_t(1) << 40}}), his + "big");
    // U+2068 and U+2069 isolate the right-to-left message, so that its exclamation mark stays on
    // the proper side and the head before it keeps its order.
    EXPECT_EQ(of("7", "שלום!"), his + "\u2068שלום!\u2069");
    // A system note has neither time nor name. With a sender its whole text becomes the link, and
    // piece codes in it are left alone; with sender 0 there is no link at all.
    EXPECT_EQ(of("7", "C3", {{"send_type", "System"}}), "<color=#FFFF00><link=\"7\">C3</link></color> ");
    EXPECT_EQ(of("0", "Hi", {{"send_type", "System"}}), "<color=#FFFF00>Hi</color> ");
    // Only the name is isolated here, because the words after it run from left to right.
    EXPECT_EQ(of("0", "דוד came!", {{"send_type", "System"}, {"from", "דוד"}}),
              "<color=#FFFF00>\u2068דוד\u2069 came!</color> ");
}

TEST_F(SharedChatClientTest, ShowsLinesAsSpeech) {
    enter("--player regular");
    using ChatMarkup::Voice;
    // Reduces markup to the characters a reader sees. Both sides of the comparison go through it,
    // so the test doesn't depend on which tags AsSpeech() puts in.
    const auto words = [](const std::string &text) {
        Markup marked;
        marked.read(text, true, false);
        return marked.text;
    };
    // The lines below carry no time, which reads as 0.
    const std::string time = "[" + Helpers::getTimeStamp(0) + "]";
    // The brackets in the name and the message try to pass for the end of the head: AsSpeech()
    // must split behind the real one, so "B][o" shows as [B][o] and "[a][b]" stays whole. The note
    // has no head to split off, and keeps the space at its end.
    for (const auto &[sender, kind, name, voice, shown] : {
             std::tuple("7", "User", "B][o", Voice::Neighbour, time + "[B][o] <br>[a][b]"),
             std::tuple("1001", "User", "Al", Voice::Reader, time + "[Al] <br>[a][b]"),
             std::tuple("7", "System", "Al", Voice::Note, std::string("[a][b] ")),
         }) {
        const ValueMap line{{"user_id", sender}, {"from", name}, {"message", "[a][b]"}, {"send_type", kind}};
        const auto speech = ChatMarkup::AsSpeech(ChatMarkup::Of(SocketManager::Quote(nullptr, line), "1001", {}));
        EXPECT_EQ(speech.voice, voice);
        EXPECT_EQ(words(speech.text), words(shown));
    }
}

TEST_F(SharedChatClientTest, ShowsWhatStrangersWriteAsItStands) {
    enterAndOpen("--player regular");
    // Tags, an object in braces, a backslash followed by an n, and right-to-left words: text that
    // some layer between the server and the screen could take for something other than text.
    for (const std::string line : {"<size=900><link=\"1\">big", R"({"en": "object"})", "a\\nb", "שלום עולם"}) {
        hear(line);
        // Either form will do: the words themselves, or the same words escaped so that the markup
        // reader leaves them alone.
        EXPECT_TRUE(shows(line) || shows(Markup::literal(line))) << stage.driver().tree("SharedChatClient/lines");
    }
    // The bytes ff and fe never occur in UTF-8. Nothing is compared afterwards: the test asks only
    // that the panel gets through the layout and the drawing of such a line.
    hear(std::string(10'000, 'W') + "\xff\xfe");
    perform("look");
}

TEST_F(SharedChatClientTest, KeepsOnlyTheNewestLines) {
    enterAndOpen("--player regular");
    perform("setting chat_message_max 3");
    ChatInvoker::showChat();
    for (const char *line : {"one", "two", "three", "four"})
        hear(line);
    // With a limit of 3, the arrival of "four" pushes "one" out, and whatever the room held before
    // has gone already.
    EXPECT_EQ(lines().size(), 3u);
    EXPECT_TRUE(shows("two") && shows("four") && !shows("one"));
}

TEST_F(SharedChatClientTest, AReaderWhoScrolledUpKeepsThePlace) {
    enterAndOpen("--player regular");
    for (int i = 0; i < 100; ++i) // full, so that each further line takes the oldest away
        hear("line " + std::to_string(i));
    perform("drag 400 400 400 700 1; wait 3");
    // Held by reference, not by index: two more lines each take the oldest away, so the same line
    // then stands at 83.
    const auto read = lines().at(85);
    const float place = sight::bounds(read->object()).y;
    hear("short");
    // Wraps over several rows, unlike the one before, so the place holds only if the scroll
    // follows the real height of what was added and removed.
    hear(std::string(100, 'W'));
    perform("wait 1");
    EXPECT_NEAR(sight::bounds(read->object()).y, place, 1);
    // A line of the reader's own has to come into view even from up here.
    perform("tap chatInput; type mine; key Return; wait 0.5; expect SharedChatClient/lines mine");
}

TEST_F(SharedChatClientTest, TheHandleKeepsToTheMarginOfAPage) {
    enter("--player regular");
    const auto handle = Scene::find("chatHandle");
    // The right edge of the handle, measured anew at each call. In the lobby it stands out to 96;
    // on a page it must stay within the margin of 48.
    const auto reach = [&] { return sight::bounds(*handle).right(); };
    EXPECT_NEAR(reach(), 96, 1);
    perform("tap buttonEvents; wait 1");
    EXPECT_LE(reach(), 48);
    // Among the events the handle is also faint, while in the shop below it is narrow but fully
    // opaque.
    EXPECT_LT(handle->component<CanvasGroup>()->alpha(), 1);
    perform("tap modalEvents/close; wait 1; tap buttonShop; wait 1; look");
    EXPECT_LE(reach(), 48);
    EXPECT_EQ(handle->component<CanvasGroup>()->alpha(), 1);
    // Opening and closing the panel on a page must not make the handle forget which screen it
    // belongs to: back in the lobby it reaches 96 again.
    perform("tap chatHandle; until chatInput 1; wait 1; tap chatHandle; tap buttonBack; wait 1");
    EXPECT_NEAR(reach(), 96, 1);
}

// Blocking works in both directions of time: the line already on the panel goes, and the next one
// never comes up.
TEST_F(SharedChatClientTest, DropsTheLinesOfABlockedPlayer) {
    enterAndOpen("--player regular");
    hear("rude");
    (*Game::Me())["friends"]->update({{"key", "7"}}, {{"userid", "7"}, {"state", "Blocked"}});
    hear("ruder");
    EXPECT_FALSE(shows("rude") || shows("ruder"));
    perform("tap chatHandle");
    // Now with the panel closed, where a line from anyone else would light the indicator on the
    // handle.
    hear("rudest");
    perform("gone globalIndicator 0");
}

TEST_F(SharedChatClientTest, RemembersWhatWasRead) {
    enterAndOpen("--player member");
    perform("tap chickletChatClientRoom[2]/StateInactive; gone clubCounter 0");
    // Arrives while the club's tab is open, so the town's tab has to count it. The handle's own
    // indicator stays dark, since the panel is in view.
    hear("in town", 0);
    perform("until chickletChatClientRoom[1]/counter 0; gone globalIndicator 0; tap chatHandle; wait 1");
    EXPECT_FALSE(shows("in town"));
    // The server has no more than its neighbours' lines, all of which were seen.
    perform("restart; wait 2; gone globalIndicator 0; gone allianceIndicator 0");
    // After the restart a new club line lights the club's indicator and leaves the town's dark:
    // the two are kept apart.
    hear("in the club", 1);
    perform("until allianceIndicator 0; gone globalIndicator 0");
}

TEST_F(SharedChatClientTest, OpensAtANoteAndFollowsOutOfTheClub) {
    // The last argument of InjectMessage() makes the panel slide in by itself at the room of the
    // note, which is why no tap on the handle follows.
    enter("--player member");
    SharedChatClient::InjectMessage(SharedChatClient::MessageType::System, ChatRoomId::Club, "Hurrah", true);
    perform("wait 0.5; expect SharedChatClient/lines Hurrah; tap chatInput; type Nobody tell the town");
    // Puts the player out on the server's side only, while an unsent draft for the club stands in
    // the input.
    stage.run().server().setCell("users", "", "alliance", 0);
    // The news of it isn't covered, and what was meant for the club is said nowhere else.
    perform("until modalMessage; gone chatInput 1; tap modalMessage/okay; tap chatHandle");
    perform("wait 2; gone chickletChatClientRoom[2] 0; expect chickletChatClientRoom/StateActive Town");
    EXPECT_FALSE(shows("Hurrah"));
    // The draft has to vanish with the room. If it stayed, the next Return would send it to the
    // town.
    EXPECT_EQ(chat().object().componentBelow<InputField>()->text(), "");
}

// After a reconnection the club's room can come later than the town's. Until it is known whether
// the player is still a member, the panel must neither fall back to the town nor lose the draft.
TEST_F(SharedChatClientTest, WaitsForTheClubsRoomOverASlowLine) {
    enterAndOpen("--player member");
    perform("tap chickletChatClientRoom[2]/StateInactive; tap chatInput; type Nobody tell the town");
    // Noted before the cell is set to 0, so that the very same club can be given back.
    const int club = Game::Me()->getInt("alliance");
    perform("network gone; until SharedChatClient/StateNotConnected");
    stage.run().server().setCell("users", "", "alliance", 0); // until then the server keeps its room back
    perform("network good; gone SharedChatClient/StateNotConnected; wait 2");
    stage.run().server().setCell("users", "", "alliance", club);
    // Return is pressed only once the club's tab is back; the draft typed before the break must
    // then arrive in the club.
    perform("until chickletChatClientRoom[2]; key Return; wait 0.5");
    perform("expect chickletChatClientRoom[2]/StateActive Club; expect SharedChatClient/lines Nobody tell the town");
}

// The counterpart of the test before: here the membership isn't given back, so the draft must be
// dropped.
TEST_F(SharedChatClientTest, WhatWasMeantForAClubThatSentThePlayerAwayMeanwhileIsSaidNowhere) {
    enterAndOpen("--player member");
    perform("tap chickletChatClientRoom[2]/StateInactive; tap chatInput; type Nobody tell the town");
    perform("network gone; until SharedChatClient/StateNotConnected");
    stage.run().server().setCell("users", "", "alliance", 0);
    perform("network good; gone SharedChatClient/StateNotConnected");
    // Return goes down every tenth of a second for at least six seconds, so that a moment between
    // the two rooms, in which the draft could slip into the town, would be hit.
    for (int i = 0; i < 60; ++i)
        perform("wait 0.1; key Return");
    // The input must work again afterwards: a fresh line goes to the town as usual.
    perform("expect chickletChatClientRoom/StateActive Town; tap chatInput; type Howdy; key Return; wait 0.5");
    EXPECT_FALSE(shows("Nobody tell the town"));
    EXPECT_TRUE(shows("Howdy"));
}

TEST_F(SharedChatClientTest, WhatIsWrittenAfterLeavingTheClubIsSaidInTown) {
    enterAndOpen("--player member");
    perform("tap chickletChatClientRoom[2]/StateInactive; tap chatHandle; wait 1; tap sharedLobbyClub; wait 2");
    // This time the player leaves by choice, with the panel closed and the club's tab still the
    // chosen one.
    perform("tap buttonMembers; wait 1; tap StateInfo/leave; tap callbackOkay; gone modalClub; wait 0.3");
    // Typed while the panel is still between rooms. Unlike a draft from before the departure,
    // these words are meant for the town and must survive the change.
    perform("tap chatHandle; wait 0.3; expect SharedChatClient StateNotConnected; tap chatInput; type Howdy");
    perform("wait 1.5; key Return; wait 0.5; expect SharedChatClient/lines Howdy");
}

TEST_F(SharedChatClientTest, SlidesInOnceTheDialogsHaveGone) {
    enter("--player member");
    // Has to stand before the note is injected, since the case is a panel that is asked to open
    // under a dialog.
    ModalMessage::Make("Look at that!");
    SharedChatClient::InjectMessage(SharedChatClient::MessageType::System, ChatRoomId::Club, "Hurrah", true);
    perform("wait 1");
    // The wish to open isn't lost, only put off: once the dialog is closed the panel comes without
    // another call.
    EXPECT_FALSE(chat().isOpen());
    perform("tap modalMessage/okay; until chatInput 1; wait 0.5; expect SharedChatClient/lines Hurrah");
}

TEST_F(SharedChatClientTest, SendsTrimmedLinesAndNoBlankOnes) {
    enterAndOpen("--player regular");
    const auto room = SocketManager::ChatRooms().front();
    // Counts the room's buffer, not the lines in view, so a blank line that was sent but not shown
    // would be noticed.
    const std::size_t before = room->buffer().size();
    for (const char *text : {"   ", "  howdy "}) {
        // Three spaces trim to nothing and are not sent; "  howdy " goes out as "howdy". The two
        // taps together add exactly one line.
        chat().object().componentBelow<InputField>()->setText(text);
        perform("tap send; wait 0.3");
    }
    // An ASSERT, because back() below would otherwise look at some other line, or at none.
    ASSERT_EQ(room->buffer().size(), before + 1);
    EXPECT_EQ(room->buffer().back()->message(), "howdy");
}

TEST_F(SharedChatClientTest, OnAPhoneTheBackKeySlidesItOut) {
    enterAndOpen("--player regular --platform GooglePlay");
    // Escape stands for the back key on Android. It must close the panel alone: the play button
    // right after it shows that the lobby hasn't been left.
    perform("gone emojiButton 0; key Escape; gone chatInput 1; until buttonPlay 0");
}

TEST_F(SharedChatClientTest, ComesBackFromBeingOff) {
    enterAndOpen("--player regular");
    ChatInvoker::hideChat();
    perform("wait 0.1");
    // Called a tenth of a second into the slide. The later call has to win, and the handle comes
    // back with the panel closed.
    ChatInvoker::showChat(); // half-way
    perform("wait 1; until chatHandle 0; gone chatInput 0");
    ChatInvoker::hideChat();
    // Hidden chat stays hidden until a context is opened. The same holds for a tutorial below:
    // opening the lobby ends its hold on the panel.
    perform("wait 1; gone chatHandle 0; open contexts/contextMain; until chatHandle 1");
    ChatInvoker::beginTutorial();
    perform("open contexts/contextMain; wait 0.5; tap chatHandle; until chatInput 1");
}

TEST_F(SharedChatClientTest, ANameOpensTheCardAndThePanelComesBack) {
    enterAndOpen("--player regular");
    hear("plain");
    // Lands on the message itself, which is no link, so the panel stays.
    tapCharacter(2);
    EXPECT_TRUE(chat().isOpen());
    tapCharacter(8);
    // The panel gives way to the card and returns once the card has been closed.
    perform("until modalPlayerCard 1; gone chatInput 0; tap buttonBack; until chatInput 2");
}

TEST_F(SharedChatClientTest, OnceThePlayerHasClosedThePanelANameNeitherOpensTheCardNorBringsThePanelBack) {
    enterAndOpen("--player regular");
    hear("plain");
    const auto isCardOpen = [] { return !Scene::all<ModalPlayerCard>().empty(); };
    // Called directly instead of through a script line, so that no time passes and the tap below
    // meets the panel on its way out.
    chat().tapTab();
    tapCharacter(16); // while it slides out
    EXPECT_FALSE(isCardOpen());
    perform("tap chatHandle; until chatInput 1; wait 0.5");

    const auto bar = Scene::first<SharedTopBar>();
    // Splits the request from its fulfilment: the name is tapped now, but the card can't open
    // until unlockUI().
    bar->lockUI(); // as while a prize flies: the card waits
    tapCharacter(8);
    EXPECT_FALSE(isCardOpen());
    // The player closes the panel while the card still waits. That cancels the return of the
    // panel, not the card, which was asked for earlier.
    perform("tap chatHandle; wait 1");
    bar->unlockUI();
    perform("until modalPlayerCard 1; wait 1; tap buttonBack; wait 2; gone chatInput 0");
}

TEST_F(SharedChatClientTest, ASparePieceOpensTheGift) {
    enterAndOpen("--player puzzler");
    hear("who has a1");
    // The 1 of "a1" is the last character, so this hits the link. With no piece to spare the tap
    // does nothing; from two on, one can be given away, and the gift opens.
    tapCharacter(1);
    EXPECT_TRUE(chat().isOpen());
    perform("own collection_pieces 306|0|0 2; wait 0.2");
    tapCharacter(1);
    perform("until modalGiftQuickPick 1; gone chatInput 0");
}

TEST_F(SharedChatClientTest, TheEmojiPickerServesOtherInputsToo) {
    enter("--player regular");
    ModalSetField::Make("", "Motto", nullptr);
    perform("tap emojiButton; wait 0.5");
    const auto picker = Scene::first<ModalPickEmoji>();
    // Counts the emoji now standing in the picker, that is those of the current page.
    const auto shown = [&] { return picker->object().componentsBelow<ChickletEmoji>().size(); };
    // Each emoji of the sheet stands on a page.
    std::size_t offered = 0;
    // Runs backwards so that the picker ends on its first page, from which the leafing below
    // starts.
    for (int page = 4; page >= 0; --page) {
        picker->setPage(page);
        offered += shown();
    }
    const std::size_t sheet = TextSprites::allEmoji().size();
    EXPECT_EQ(offered, sheet);
    for (int leaf = 0; leaf < 9; ++leaf)
        picker->tapPage(1);
    // A worked case: of 240 emoji, 240 % 50 = 40 are expected where the taps end. Of 210, the
    // remainder 10 is below 28 and a full 50 is expected.
    EXPECT_EQ(shown(), sheet % 50 < 28 ? 50 : sheet % 50);

    // The emoji must land in the dialog whose button opened the picker, and the chat must not open
    // for it.
    perform("tap chickletEmojiPageButton[2]; tap chickletEmoji[21]; tap done; wait 0.5; expect inputSingle ❤");
    EXPECT_FALSE(chat().isOpen());
}
