/*
 * Tests how the pieces that the server allots to a game are laid on its cards, and which events
 * lay them. The fixture wraps the server's handler and edits its answers, so that the game reads
 * the pieces and a running event through its usual requests. What is left in existingCollectionIDs
 * then tells how many were laid. The last test hands a piece to a card directly and follows its
 * landing.
 */
#include "core/config/Config.h"
#include "engine/net/Network.h"
#include "events/schedule/EventSync.h"
#include "game/cards/PlayCard.h"
#include "game/table/PlayArea.h"
#include "game/views/SharedPlayCard.h"
#include "tests/support/StagedGameTest.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

namespace {

constexpr int oneRound = 901, threeRounds = 902;

// Changes the first match alone and leaves the text as it is when there is none, so answers
// without these keys pass through.
void replace(std::string &text, const std::string &before, const std::string &after) {
    if (const auto at = text.find(before); at != std::string::npos)
        text.replace(at, before.size(), after);
}

class CollectionPiecesTest : public StagedGameTest {
protected:
    // A game of three rounds of three cards, to which the server allots these pieces.
    void begin(const std::string &pieces, const std::string &eventType) {
        enterLobby(threeRounds);
        Network::serve(Config::HostName, [pieces, server = *Network::server(Config::HostName)](const auto &request) {
            HttpAnswer answer = server(request);
            replace(answer.content, R"("collectionPieces":[])", R"("collectionPieces":)" + pieces);
            // The old value of "events" has to go somewhere for the JSON to stay valid, so it ends
            // up under the key "others".
            replace(answer.content, R"("events":)", R"("events":[{"id":900,"phase":1,"theme":900}],"others":)");
            return answer;
        });
        TypeSelect::append("event_themes", {{"900", ValueMap{{"id", 900}, {"event_type", eventType}}}});
        Game::Context<EventSync>()->updateEvents();
        perform("wait 1; tap buttonPlay; play 0");
    }
    static std::size_t left() { return game()->existingCollectionIDs.size(); }
};

TEST_F(CollectionPiecesTest, TheLastRoundGetsWhatIsLeftAsFarAsItHasCards) {
    begin("[[1,11],[0,12],[1,0],[1,13]]", "Single Player Collection");
    EXPECT_GE(left(), 1u) << "an earlier round never gets all";
    perform("play 6; play 0");
    EXPECT_EQ(left(), 0u);

    begin("[[1,1],[1,2],[1,3],[1,4],[1,5],[1,6],[1,7],[1,8],[1,9],[1,10]]", "Single Item Collection");
    perform("play 3; play 0");
    const std::size_t beforeLast = left();
    perform("play 3; play 0");
    // Seven pieces or more may be left here, but the last round has three cards and so takes
    // three.
    EXPECT_EQ(left(), beforeLast - 3);
}

TEST_F(CollectionPiecesTest, NoneIsLaidUnlessACollectionRuns) {
    begin("[[1,11],[0,12],[1,0],[1,13]]", "Puzzle");
    perform("play 6; play 0");
    // Of the four pairs, the two with a zero do not count, which leaves 11 and 13.
    EXPECT_EQ(left(), 2u);
}

TEST_F(CollectionPiecesTest, APieceLandsOnItsCardUnlessThatWasPlayedMeanwhile) {
    for (const bool playedMeanwhile : {false, true}) {
        deal(oneRound);
        const auto card = *std::ranges::find(game()->playArea()->playCards(), "card2", &PlayCard::name);
        const auto piece = SceneObject::make("piece", CanvasManager::GetLayer(CanvasManager::Layer::UI));
        piece->transform().setScale(3);
        int landings = 0;
        card->addCollectionItemToPlayArea(
            piece, [&] { ++landings; }, 0.2f);
        perform(playedMeanwhile ? "wait 0.3; tap card2; wait 0.45" : "wait 0.8");
        // The callback is due once even if the card has been played, as whoever waits for the
        // landing must go on.
        EXPECT_EQ(landings, 1);
        perform("wait 2.5");
        // The reference turns false once its object is gone, hence the check before the piece is
        // used.
        ASSERT_EQ(bool(piece), !playedMeanwhile);
        if (piece) {
            EXPECT_EQ(&piece->componentAbove<SharedPlayCard>()->object(), card->cardSceneObject().get());
            EXPECT_FLOAT_EQ(piece->transform().localScale().x, 1);
        }
    }
}

} // namespace
