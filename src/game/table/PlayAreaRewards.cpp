/*
 * Puts rewards on the cards of the table and deals the extra cards of the pocket power. Fire gifts
 * wait in a queue that `distributeFireRewards` fills and each round's `init` draws on, until the
 * last round takes the rest. The pocket power runs from pause to announcement to deal, and its
 * last card to land ends the pause.
 */
#include "contract/PowerupId.h"
#include "core/values/Chance.h"
#include "game/cards/PlayCard.h"
#include "game/table/FireGifts.h"
#include "game/table/PlayArea.h"
#include "game/table/TableShow.h"

void PlayArea::addCoins(int coins) {
    if (_playCards.empty())
        return;
    Cards takers;
    Card top = _playCards.front();
    for (const Card &card : _playCards) {
        const auto liesBelow = [&](const Card &other) { return card->covers(*other); };
        // Clean cards that cover no other, so the coins lie at the very bottom.
        if (card->checkCardClean() && std::ranges::none_of(_playCards, liesBelow))
            takers.push_back(card);
        // Found on the way as a fallback when no card qualifies. Among equals the later one wins:
        // of z-indices 1, 3, 3 it is the third card.
        if (card->zIndex() >= top->zIndex())
            top = card;
    }
    if (takers.empty())
        takers.push_back(top);

    const std::vector<int> shares = Helpers::distibuteValue(coins, int(takers.size()), 0);
    for (std::size_t i = 0; i < shares.size(); ++i)
        if (shares[i] > 0)
            takers[i]->addCoin(shares[i]);
}

void PlayArea::addChest() {
    if (_playCards.empty())
        return;
    Helpers::Shuffle(_playCards); // in place: the cards are dealt in this order too
    // After the shuffle the first clean card is a random one, and so is the front card that stands
    // in when none is clean.
    const auto clean = std::ranges::find_if(_playCards, &PlayCard::checkCardClean);
    (clean != _playCards.end() ? *clean : _playCards.front())->addChest();
}

PlayArea::Cards PlayArea::getRandomPlayCards(bool cleanOnly) const {
    // Shuffles a copy, so the order on the table stays.
    Cards cards = _playCards;
    std::erase_if(cards, [&](const Card &card) { return card->played() || (cleanOnly && !card->checkCardClean()); });
    Helpers::Shuffle(cards);
    return cards;
}

// --- Fire mode ---

void PlayArea::distributeFireRewards() {
    _stampedeMode = true;
    setPause(true);
    // Split for the cards of all rounds still to come, not just those on the table. Without a
    // payout the stampede still begins, only without new gifts.
    if (const CardGame::Reward payout = _game.fireModeGifts())
        std::ranges::move(splitIntoGifts(*payout, _game.remainingCardCount()), std::back_inserter(_cardGifts));
    putGiftsOnCards();
}

// One each, and the others wait for the next round. In the last one a card may get several, or they would be lost.
void PlayArea::putGiftsOnCards() {
    Cards takers = _playCards;
    std::erase_if(takers, &PlayCard::played);
    const bool isLastRound = _game.remainingCardCount() == playCardCount();
    // With 10 gifts and 4 cards, an earlier round lays 4 and keeps 6. The last goes round again,
    // giving 3, 3, 2 and 2. The check for takers also keeps the remainder below from dividing by
    // zero.
    for (std::size_t i = 0; !_cardGifts.empty() && !takers.empty() && (isLastRound || i < takers.size()); ++i) {
        takers[i % takers.size()]->addReward(_cardGifts.front());
        _cardGifts.pop_front();
    }
}

void PlayArea::animateBullCards(float delayMultipler) {
    // Zero means at once, without timers, which is how `init` dresses the cards before they are
    // dealt.
    if (delayMultipler != 0)
        return sweep(delayMultipler, &PlayCard::setStampedeMode);
    std::ranges::for_each(_playCards, &PlayCard::setStampedeMode);
}

// --- Pocket power ---

void PlayArea::startPocketReward(int cardNum) {
    setPause(true);
    _game.show().announcePocketPower([this, cardNum] { dealPocketReward(cardNum); });
}

void PlayArea::dealPocketReward(int cardNum) {
    constexpr int count = 4;
    // The last pocket rank has none above it to use, so it pairs with the one below.
    const int neighbour = cardNum == PowerupId::LastPocketCard ? cardNum - 1 : cardNum + 1;

    for (int i = 0; i < count; ++i) {
        // Side by side at x = -300, -100, 100 and 300, above the whole layout.
        const glm::vec3 position(i * 200 - 300, 0, _game.highestZindex() + 1);
        // For a rank of 5 that isn't the last, the cards are 6, 5, 6, 5, each next to the one
        // before. `_extraIds` counts on, so a later deal doesn't repeat an id.
        const auto card = std::make_shared<PlayCard>(i % 2 == 0 ? neighbour : cardNum, position, Suit::Pocket,
                                                     Helpers::Random(-30, 30), true, _extraIds++, false, 0);
        card->setName("pocketBoostCard" + std::to_string(i + 1));
        card->init(_game);
        _playCards.push_back(card);
        _pocketCards.push_back(card);

        PlayCard::Callback landed;
        if (i == count - 1)
            landed = [this] { pocketPowerOver(); };
        // They set off at 0.1, 0.3, 0.5 and 0.7 seconds, and only the last reports its landing.
        card->tossFromPocket(i, 0.1f + 0.2f * float(i), landed);
        card->playPocketAnimation();
    }
    _game.show().explainPocketPower();
    // These cards came without `deal`, so they, and whatever they now cover, must be marked here.
    checkAllCards();
}

void PlayArea::pocketPowerOver() {
    setPause(false);
    checkAllCards();
}
