// What a resident does in the lobby between and after his games.
#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Scene.h"
#include "game/powerups/PowerupCatalogue.h"
#include "shop/cells/ChickletShopTile.h"
#include "tests/support/Driver.h"
#include "tests/support/Sight.h"
#include "tools/stage/players/Following.h"
#include "tools/stage/players/resident/Resident.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

namespace stage {

namespace {

// From this many on he looks at the card backs even when no new one is announced.
constexpr int plentyOfCoins = 3000;
constexpr int keptForCards = 1500; // which save more games than anything else

// A currency without a row counts as 0.
int owns(int currency) {
    const auto purse = (*Game::Me())["currencies"]->get({currency});
    return purse ? purse->getInt("amount") : 0;
}

} // namespace

// What can be claimed comes before the shopping, so that it can be spent on the same visit. Each
// errand books its own gains before the next begins.
void Resident::runErrands() {
    collectPrizes();
    takeOnPage("missionsSign/waiting", "missionsSign", "modalMissions/claim", "missions");
    takeOnPage("sharedPuzzleLobby/ready", "sharedPuzzleLobby/ready", "modalPuzzle/claim", "puzzle");
    takeOnPage("toHang", "sharedAdventPromo", "decorate", "calendar");
    // A mission counts only from when its page was open.
    takeOnPage("sharedCupidPromo", "sharedCupidPromo", "chickletMissionsCupid/claim", "rescue");
    askForPuzzlePieces();
    takeOnPage("lettersWaiting", "buttonMessages", "buttonOpen", "letters");
    claimAtEvents();
    seeTheClub();
    claimAchievements();
    if (_habit.shops)
        goShopping();
    lookAround();
}

// Each prize is taken at most once in a call, and the lobby has to settle before the next, since a
// dialog may cover it. Also called before games.
void Resident::collectPrizes() {
    for (const char *prize :
         {"sharedTimePrizes/collect", "sharedPeriodicPrizes/collect", "sharedLevelArcNodeFinal/gift"})
        if (tapIfSeen(prize)) {
            _tally.meet(prize);
            driver().step(1);
            settleIn();
            _diary.book("prizes");
        }
}

// The sign tells that something waits, and the way is what gets tapped; they may be the same. If
// either is missing nothing is booked, and the purse is left for the next source.
void Resident::takeOnPage(std::string_view sign, std::string_view way, std::string_view takes,
                          const std::string &source) {
    if (!sees(sign) || !tapIfSeen(way))
        return;
    takeAll(takes);
    settleIn();
    _diary.book(source);
}

// Each claim may open a dialog with what it pays.
void Resident::takeAll(std::string_view path) {
    // The limit ends the loop if a button can still be tapped after its claim. The first pause
    // gives the page time to open.
    constexpr int most = 20;
    driver().step(0.7);
    for (int taken = 0; taken < most && tapIfSeen(path); ++taken) {
        // The dialog needs a moment to appear, and must be gone before the next claim can be
        // reached.
        driver().step(1.5);
        takeInHand();
    }
}

// Several dialogs may follow one another, so it goes on until none of the three buttons can be
// tapped.
void Resident::takeInHand() {
    while (tapIfSeen("modalItemReceived/claim") || tapIfSeen("modalPuzzleReward/claim") ||
           tapIfSeen("modalMessage/okay"))
        driver().step(1.5);
}

// A member can ask the club for what is missing.
void Resident::askForPuzzlePieces() {
    // An alliance of 0 means that he is in no club. Nothing is booked here, as asking brings no
    // pieces by itself.
    if (!Game::Me()->getInt("alliance") || !tapIfSeen("sharedPuzzleLobby"))
        return;
    driver().step(1.5);
    if (tapIfSeen("modalPuzzle/ask")) {
        driver().step(1);
        tapIfSeen("callbackOkay");
        driver().step(1);
    }
    settleIn();
}

void Resident::claimAtEvents() {
    constexpr int mostPanels = 8;
    if (!tapIfSeen("buttonEvents"))
        return;
    driver().step(1.5);
    // Takes what one panel offers before turning to the next, and stops where there is no next
    // one. The limit keeps panels that go round in a circle from holding him.
    for (int panel = 0; panel < mostPanels; ++panel) {
        takeAll("ladder/StateReady");
        takeAll("turnIn");
        if (!tapIfSeen("modalEvents/next"))
            break;
        driver().step(0.7);
    }
    settleIn();
    _diary.book("events");
}

void Resident::claimAchievements() {
    // The button lies in a menu that takes a moment to open, hence the wait of up to 3. If it
    // doesn't come, settling in still closes what has opened.
    if (!tapIfSeen("buttonHamburger") || !driver().until("buttonAchievements", 3) || !tapIfSeen("buttonAchievements"))
        return settleIn();
    takeAll("modalAchievements/claim");
    settleIn();
    _diary.book("achievements");
}

// He keeps his power-ups in stock, pays with what he has most of, and spends the rest on card backs.
void Resident::goShopping() {
    constexpr int handOfPacks = 602, crateOfPacks = 603, undos = 605, wildCards = 606,
                  extraCards = 613; // rows of "shop_items"
    constexpr int clubCards = 503, wildsOfClub = 505, packsOfClub = 506;
    // Adds up the stock of several kinds, so that a few of any of them are enough.
    const auto owned = [](std::initializer_list<int> powerUps) {
        int sum = 0;
        for (const int each : powerUps)
            sum += PowerupCatalogue::owned(each);
        return sum;
    };
    // Buys until he owns three, or until a purchase fails, as it does when the coins run out.
    while (owned({PowerupId::ExtraCards}) <= 2 && buy(extraCards, Currency::Coins, 0)) {
    }
    // The seven kinds count together. Of the three offers the first that works is bought and the
    // rest are skipped: coins if 1500 remain, then club cash, then gems if 50 remain.
    if (owned({PowerupId::Reveal, PowerupId::DoublePoints, PowerupId::Shot, PowerupId::DoubleShot,
               PowerupId::HandfulOfCards, PowerupId::RewardHerd, PowerupId::EventHerd}) <= 5)
        buy(handOfPacks, Currency::Coins, keptForCards) || buy(packsOfClub, Currency::ClubCash, 0) ||
            buy(crateOfPacks, Currency::Gems, 50);
    // Club cash goes before gems, which are dipped into only while 20 remain.
    if (owned({PowerupId::WildCard}) <= 1)
        buy(wildsOfClub, Currency::ClubCash, 0) || buy(wildCards, Currency::Gems, 20);
    if (owned({PowerupId::Undo}) <= 1)
        buy(undos, Currency::Coins, 100);
    // Doesn't depend on the stock: one purchase per visit as long as 10 of the club cash remain.
    buy(clubCards, Currency::ClubCash, 10);
    settleIn();
    _diary.book("shop");
    // Checked after the shop has closed and been booked, so the coins are what the other purchases
    // have left.
    if (sees("cardBack/newCardBack") || owns(Currency::Coins) >= plentyOfCoins)
        buyCardBacks();
}

void Resident::buyCardBacks() {
    if (!tapIfSeen("cardBack"))
        return;
    driver().step(1);
    // The owned ones lie first, so the list may have to be pulled up.
    for (int pull = 0; pull < 3; ++pull) {
        // Skips what he can't afford: the number goes up when a tap opens the quick purchase,
        // which he closes, and stays after a purchase. With one too dear, he goes on with the
        // second button. After each pull he starts again from the first.
        for (int tooDear = 0; tapIfSeen("backs/buy[" + std::to_string(tooDear + 1) + "]");) {
            driver().step(1.5);
            tooDear += tapIfSeen("modalQuickBuy/close");
            driver().step(0.5);
        }
        driver().drag({1200, 850}, {1200, 450}, 0.4);
        driver().step(0.7);
    }
    settleIn();
    _diary.book("card back");
}

// Says whether he did: not if less than so much of that currency would be left.
bool Resident::buy(int item, int currency, int kept) {
    // With 1600 coins, a price of 200 and 1500 to keep, 1400 would be left and he doesn't buy.
    // This is settled before the shop is opened.
    if (owns(currency) - int(TypeSelect::Select("shop_items", item)->getMML("cost")->target()) < kept)
        return false;
    // The shop stays open between purchases, and goShopping() closes it after the last. If it
    // doesn't open, no tile is found and the answer is false.
    if (!sees("modalShop")) {
        tapIfSeen("buttonShop");
        driver().step(1.5);
    }
    for (const auto &tile : Scene::all<ChickletShopTile>()) {
        // A tile is known by the row that it shows, so its place in the shop doesn't matter.
        const auto offer = tile->object().component<TieInDispatcher>()->lastDataSource();
        if (!offer || !offer->type() || offer->type()->id() != item)
            continue;
        const auto button = tile->find("buy");
        // A tile further down exists before it can be reached, so the list is pulled up until its
        // button has a point, at most 12 times.
        for (int pull = 0; pull < 12 && !sight::tapPoint(*button); ++pull) {
            driver().drag({1200, 800}, {1200, 500}, 0.4);
            driver().step(0.7);
        }
        const bool isBought = driver().tapObject(button);
        driver().step(2);
        // What was bought may be handed over in a dialog, which would cover the tiles for the next
        // purchase.
        takeInHand();
        return isBought;
    }
    return false;
}

void Resident::seeTheClub() {
    if (!sees("placeClub"))
        return;
    // Someone without a club joins one now, and leaves its page for a later errand.
    if (!Game::Me()->getInt("alliance"))
        return joinClub();
    if (!sees("sharedLobbyClub/counter") || !tapIfSeen("sharedLobbyClub"))
        return;
    driver().step(2);
    // The counter can be seen at 0 too, so its text is checked as well.
    const auto canDraw = [this] { return sees("drawsAvailable") && !driver().shows("drawsAvailable", "0"); };
    // Counts the rounds in which nothing could be done. A tap sets it to 0 and the loop makes it
    // 1, so he leaves after seven idle half seconds, or eight if there was nothing from the start.
    // Drawing comes last, after guidance, rewards and cards to turn in.
    for (int idle = 0; idle < 8; ++idle)
        if ((guidedPoint() && answer()) || tapIfSeen("modalItemReceived/claim") || tapIfSeen("buttonSkip") ||
            tapIfSeen("buttonAccept") || tapIfSeen("buttonTurnInCollection") || tapIfSeen("buttonTurnInStacks") ||
            (canDraw() && tapIfSeen("buttonDraw")))
            idle = 0;
        else
            driver().step(0.5);
    settleIn();
    _diary.book("club");
}

void Resident::joinClub() {
    if (!tapIfSeen("sharedLobbyClub"))
        return;
    driver().step(2);
    // If there is no club to join, the tap does nothing, and the page is closed like any other.
    tapIfSeen("chickletAllianceSearch/join");
    driver().step(2);
    settleIn();
    _diary.book("club");
}

} // namespace stage
