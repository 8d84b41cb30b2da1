/*
 * Plays the player card, the shared avatar, the letter form and the photo import inside a staged
 * game, mostly through script lines handed to perform(). The fixture's constructor starts the
 * game, so each test begins with a signed-in player, and open() puts a screen on the modal stack
 * and lets it settle. Results are checked by expect, until and gone within the script, or by
 * EXPECT lines on values read directly. Work that ends on a later frame needs a wait between the
 * action and its check.
 */
#include "core/time/ServerTime.h"
#include "engine/device/Folder.h"
#include "engine/draw/Texture.h"
#include "engine/object/Scene.h"
#include "social/inbox/ModalMessageCompose.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/OnlineMarker.h"
#include "social/profile/PhotoImporter.h"
#include "social/profile/SharedAvatar.h"
#include "tests/support/Sight.h"
#include "tests/support/StagedGameTest.h"
#include "ui/modals/ModalStack.h"

#include <SDL_image.h>

using namespace engine;

namespace {

class ProfileTest : public StagedGameTest {
protected:
    ProfileTest() {
        // The wait belongs to the start: test bodies use Game::Me() and the modal stack from their
        // first lines.
        perform("options --template contexts/contextMain --player penPal --time 2027-03-01T12:00; wait 2");
    }
    void open(const Ref<StackableModal> &screen) {
        ModalStack::Show(screen);
        perform("wait 1");
    }
    // find() returns only matches that pass the filter, so an object that exists but isn't drawn
    // counts as absent here.
    static bool isDrawn(std::string_view path) { return !sight::find(path, sight::isDrawn).empty(); }
};

TEST_F(ProfileTest, APlayerIsOnlineForFiveMinutes) {
    // The limit itself is the interesting second: seen 299 s ago is online, 301 s ago is not, and
    // exactly 300 s ago depends on AtLimit, whose default says offline.
    const int limit = ServerTime::Now() - 300;
    EXPECT_TRUE(OnlineMarker::isOnline(limit + 1));
    EXPECT_FALSE(OnlineMarker::isOnline(limit));
    EXPECT_TRUE(OnlineMarker::isOnline(limit, OnlineMarker::AtLimit::Online));
    EXPECT_FALSE(OnlineMarker::isOnline(limit - 1, OnlineMarker::AtLimit::Online));
}

TEST_F(ProfileTest, APhotoIsScaledByItsShorterSide) {
    // The shorter side becomes 200 and the longer keeps the proportion, rounded down: 300x400
    // gives 400 * 200 / 300 = 266. Smaller photos are enlarged, as 150x150 shows. A shape of 7 to
    // 1 still passes, while 11 to 1 is turned down with an empty result.
    for (const auto &[width, height, expected] : {std::tuple{300, 400, "200x266"},
                                                  {400, 300, "266x200"},
                                                  {150, 150, "200x200"},
                                                  {4200, 600, "1400x200"},
                                                  {1100, 100, "none"}}) {
        const auto file = Pixels{width, height, 4, std::vector<std::uint8_t>(width * height * 4, 255)}.encodePng();
        Folder::persistent().write("photo.png", std::string(file.begin(), file.end()));
        std::string size;
        // An empty png means the photo was refused and is noted as "none". If the callback never
        // came, size would stay empty and match no case.
        PhotoImporter::LoadImageAtPath(Folder::persistent().path("photo.png"), 200, nobody, [&](const auto &png) {
            const Pixels scaled = png.empty() ? Pixels() : Pixels::decode(png);
            size = png.empty() ? "none" : std::to_string(scaled.width) + "x" + std::to_string(scaled.height);
        });
        // The callback writes to this round's size by reference, so it has to run before the round
        // ends.
        perform("wait 0.1");
        EXPECT_EQ(size, expected);
    }
}

TEST_F(ProfileTest, APhotoIsTurnedTheWayThePhoneWasHeld) {
    using namespace std::string_literals;
    // A new surface is black, so the white square marks one corner of a wide picture. Where it
    // turns up afterwards tells both turns and mirrorings apart.
    SDL_Surface *const surface = SDL_CreateRGBSurfaceWithFormat(0, 32, 16, 24, SDL_PIXELFORMAT_RGB24);
    const SDL_Rect topLeft{0, 0, 8, 8};
    SDL_FillRect(surface, &topLeft, 0xFFFFFF);
    std::string jpeg(4096, '\0');
    IMG_SaveJPG_RW(surface, SDL_RWFromMem(jpeg.data(), int(jpeg.size())), 1, 80);
    SDL_FreeSurface(surface);

    // The s suffix keeps the zero bytes inside the literals; as plain C strings they would end at
    // the first one.
    const auto bigEndian = [](char held) { return "MM\0*\0\0\0\10\0\1\1\22\0\3\0\0\0\1\0"s + held + "\0\0"s; };
    // Values 5 to 8 exchange width and height, so the photo becomes tall. The little-endian block
    // must give the same as its big-endian twin with 6. An unknown value, 9, and a block that
    // breaks off after eight bytes leave the photo unturned.
    const std::pair<std::string, const char *> cases[] = {
        {bigEndian(1), "wide top left"},
        {bigEndian(2), "wide top right"},
        {bigEndian(3), "wide bottom right"},
        {bigEndian(4), "wide bottom left"},
        {bigEndian(5), "tall top left"},
        {bigEndian(6), "tall top right"},
        {bigEndian(7), "tall bottom right"},
        {bigEndian(8), "tall bottom left"},
        {"II*\0\10\0\0\0\1\0\22\1\3\0\1\0\0\0\6\0\0\0"s, "tall top right"},
        {bigEndian(9), "wide top left"},
        {"MM\0*\377\377\377\377"s, "wide top left"},
    };
    for (const auto &[tiff, expected] : cases) {
        // The segment's length counts its own two bytes, the six of the Exif mark and the block:
        // 22 bytes of TIFF give 30. It is written as a single low byte, so blocks here must stay
        // short.
        const std::string exif = "\377\341\0"s + char(8 + tiff.size()) + "Exif\0\0"s + tiff;
        // The segment goes right behind the two bytes that open a JPEG. The insertion works on a
        // copy, so every case starts from the same picture.
        Folder::persistent().write("photo.jpg", std::string(jpeg).insert(2, exif));
        std::string seen;
        PhotoImporter::LoadImageAtPath(Folder::persistent().path("photo.jpg"), 16, nobody, [&](const auto &png) {
            const Pixels photo = Pixels::decode(png);
            seen = photo.width > photo.height ? "wide" : "tall";
            // Each bright corner adds its name, so a second one would spoil the match. The
            // threshold of 128 leaves room for what JPEG compression does to black and white.
            for (const int y : {0, photo.height - 1})
                for (const int x : {0, photo.width - 1})
                    if (photo.bytes[(y * photo.width + x) * photo.channels] > 128)
                        seen += (y ? " bottom"s : " top"s) + (x ? " right" : " left");
        });
        perform("wait 0.1");
        EXPECT_EQ(seen, expected);
    }
}

TEST_F(ProfileTest, TheOwnCardFollowsThePlayerAndOffersNoUploadOnADesktop) {
    setSetting("second_top_bar", 1);
    open(ModalPlayerCard::Make(Game::Me(), false, true));
    EXPECT_FALSE(isDrawn("thisIsYou"));
    // Half a second gives a dialog time to appear; checked at once, its absence would prove
    // nothing.
    perform("tap buttonMe; wait 0.5");
    EXPECT_FALSE(isDrawn("modalConfirm"));
    (*Game::Me())["card_backs"]->create({{"type", 3}, {"owned", 1}}, {3});
    // Changes the player's row while the card is open, so the new level can only get there if the
    // card follows the data.
    const auto reach = [](int level) { (*Game::Me())["users"]->update({{"key", ""}}, {{"level", level}}); };
    reach(12);
    perform("until chickletPlayerCardBack[3]; expect levelNumber 12");
    perform("tap modalPlayerCard/buttonCardBack; until modalCardBacks; tap buttonBack; tap buttonClose; gone "
            "modalPlayerCard");
    // The card is gone by now. This change and the wait after it let anything that still listens
    // for the level run.
    reach(13);
    perform("wait 0.1");
}

TEST_F(ProfileTest, ACardOverADialogWritesInFrontOfItselfAndOneThatIsClosedLeavesItsStack) {
    // This card is not passed to open(), yet the script must reach its buttons, and the letter
    // form must come up in front of it.
    ModalPlayerCard::Make("1", false, true);
    perform("tap buttonWrite; tap modalMessageCompose/buttonClose; gone modalMessageCompose");
    perform("wait 0.5; tap modalPlayerCard/buttonClose; gone modalPlayerCard");
    // Counted after the first card has gone and before the second opens, so an equal count at the
    // end means the second left nothing behind. That one is closed from code, not by a tap.
    const int screens = ModalStack::Current()->stackSize();
    const auto card = ModalPlayerCard::Make("1", false, false);
    open(card);
    perform("tap buttonClub; until modalAllianceCard; tap buttonBack; tap buttonGift; until gifts; key Escape");
    card->close();
    EXPECT_EQ(ModalStack::Current()->stackSize(), screens);
}

TEST_F(ProfileTest, ACardByTheSocialNetworksIdFindsItsPlayerAndTheirFriendship) {
    open(ModalPlayerCard::Make("7001", true, false));
    perform("expect modalPlayerCard/name Maybelle; until buttonGift");
}

TEST_F(ProfileTest, AnAvatarThatShowsSomebodyElseStaysWithThem) {
    const auto avatar = SharedAvatar::Make(Game::Me()->id());
    // The avatar was made for the own player. After changeTo, a change in the own row must not
    // pull it back, so the tap has to open the other player's card.
    avatar->changeTo("2");
    Game::Me()->defaultRow()->set("level", 12);
    avatar->tapMe();
    perform("wait 1; expect modalPlayerCard/name Amos");
}

TEST_F(ProfileTest, ALetterNeedsWordsAndARecipient) {
    setSetting("message_p2p_max_length", 5);
    open(ModalMessageCompose::Make({}, {}, 4711));
    EXPECT_FALSE(isDrawn("quote"));
    // "Howdy there" has eleven characters, and the field keeps the first five.
    perform("tap modalMessageCompose/message; type Howdy there; wait 0.2; expect counter 5/5");
    // The complaint must be dismissed before the form beneath can be tapped again. The text typed
    // earlier is then sent without retyping.
    perform("tap buttonSend; wait 0.5; expect modalMessage choose who gets; tap modalMessage/okay");
    perform("tap buttonSelect; tap player1/select; gone modalFriends; wait 0.5; expect recipient Maybelle");
    perform(
        "tap buttonSend; gone modalMessageCompose; wait 0.5; expect modalMessage on its way; tap modalMessage/okay");

    open(ModalMessageCompose::Make("30"));
    // Typing and deleting leaves a field that was touched but is empty, which must count as no
    // message.
    perform("tap modalMessageCompose/message; type x; key Backspace; tap buttonSend; wait 0.5");
    perform("expect modalMessage write a message first; tap modalMessage/okay; until hasRecipient");
}

} // namespace
