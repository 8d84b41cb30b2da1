#include "game/autoplay/SensiblePlayer.h"

#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/table/PlayArea.h"

namespace {

// What a run is worth.
constexpr int perPlay = 10;
constexpr int perKey = 6;
constexpr int perCardTurnedUp = 4;
constexpr int perCardBelow = 1;

// How many plays are thought through after each possible first one.
constexpr int patience = 300;

// The table as the player sees it, on which runs are tried out in thought.
class Lookahead {
public:
    explicit Lookahead(const PlayArea::Cards &table);

    // The worth of the best run that begins with that card.
    int worthOf(std::size_t first) {
        _patience = patience;
        return tryOut(_cards[first], 0);
    }

private:
    struct SeenCard {
        const PlayCard *card;
        int playsLeft; // two under a horse
        int coveredBy = 0;
        std::vector<SeenCard *> below = {};

        bool isOpen() const { return playsLeft > 0 && coveredBy == 0 && card->showsFace() && !card->hasClosedLock(); }
        int rankAfter(int plays) const {
            int rank = card->rank();
            for (; card->drift() != 0 && plays > 0; --plays)
                rank = Rank::step(rank, card->drift());
            return rank;
        }
    };

    int tryOut(SeenCard &seen, int playsBefore);
    static int lift(SeenCard &seen);
    static void putBack(SeenCard &seen);

    std::vector<SeenCard> _cards;
    int _patience = 0;
};

Lookahead::Lookahead(const PlayArea::Cards &table) {
    for (const auto &card : table)
        _cards.push_back({card.get(), card->carriesHorse() ? 2 : 1});
    for (SeenCard &upper : _cards)
        for (SeenCard &lower : _cards)
            if (upper.card->covers(*lower.card)) {
                upper.below.push_back(&lower);
                ++lower.coveredBy;
            }
}

int Lookahead::tryOut(SeenCard &seen, int playsBefore) {
    const int top = seen.rankAfter(playsBefore), plays = playsBefore + 1;
    const int worth = lift(seen);
    int bestSequel = 0;
    for (SeenCard &next : _cards)
        if (next.isOpen() && Rank::goesOn(next.rankAfter(plays), top) && _patience-- > 0)
            bestSequel = std::max(bestSequel, tryOut(next, plays));
    putBack(seen);
    return worth + bestSequel;
}

// Plays the card, and tells what that alone is worth.
int Lookahead::lift(SeenCard &seen) {
    int worth = perPlay + (seen.card->trap() == Trap::Key ? perKey : 0);
    if (--seen.playsLeft == 0)
        for (SeenCard *lower : seen.below)
            worth += --lower->coveredBy == 0 && !lower->card->showsFace() ? perCardTurnedUp : perCardBelow;
    return worth;
}

void Lookahead::putBack(SeenCard &seen) {
    if (seen.playsLeft++ == 0)
        for (SeenCard *lower : seen.below)
            ++lower->coveredBy;
}

std::vector<std::size_t> fittingCards(const PlayArea::Cards &cards, int top) {
    std::vector<std::size_t> fitting;
    for (std::size_t i = 0; i < cards.size(); ++i)
        if (cards[i]->checkPlayable(top))
            fitting.push_back(i);
    return fitting;
}

// Null when no card goes on that rank.
PlayArea::Card bestCard(const PlayArea::Cards &cards, int top) {
    const std::vector<std::size_t> choices = fittingCards(cards, top);
    if (choices.size() <= 1)
        return choices.empty() ? nullptr : cards[choices.front()];

    Lookahead thought(cards);
    return cards[std::ranges::max(choices, {}, [&](std::size_t i) { return thought.worthOf(i); })];
}

} // namespace

SensiblePlayer::Move SensiblePlayer::choose(const PlayArea &table, const PlayPile &pile, const DrawPile &deck) {
    if (!table.takesTaps() || table.playCardCount() == 0 || table.areLocksOpening() || !pile.activeCard())
        return {Move::Wait};
    // A shot takes any open card, as a wild card does.
    if (const auto card = bestCard(table.playCards(), table.pendingShots() > 0 ? Rank::Wild : pile.topRank()))
        return {Move::Tap, card};
    return {deck.pileSize() > 0 ? Move::Draw : Move::GiveUp};
}

int SensiblePlayer::worthOfTop(const PlayArea &table, int rank) {
    Lookahead thought(table.playCards());
    int best = 0;
    for (const std::size_t card : fittingCards(table.playCards(), rank))
        best = std::max(best, thought.worthOf(card));
    return best;
}
