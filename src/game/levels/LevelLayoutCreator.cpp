#include "game/levels/LevelLayoutCreator.h"

#include "contract/Levels.h"
#include "engine/value/Json.h"
#include "engine/value/ValueMap.h"
#include "game/cards/PlayCard.h"
#include "game/levels/RandomizedDeckManager.h"

using engine::Value;

namespace {

// Halves go to the even neighbour.
int whole(const Value &card, std::string_view key) {
    return int(card[key].integer());
}

Suit suitOf(const Value &card) {
    const int suit = card["suit"].isNumber() ? whole(card, "suit") : -1;
    return suit >= 0 && suit <= int(Suit::Pocket) ? Suit(suit) : NumSuit::RandomSuit();
}

// Its place in the order of stacking is a card's id and its z.
std::shared_ptr<PlayCard> makeCard(const Value &card, int place) {
    auto made = std::make_shared<PlayCard>(whole(card, "cardNum"), glm::vec3(whole(card, "x"), whole(card, "y"), place),
                                           suitOf(card), whole(card, "rot"), whole(card, "face_down") == 1, place,
                                           card.map().has("chest"), whole(card, "trap"));
    made->setName(card["name"].text());
    return made;
}

} // namespace

int LevelLayoutCreator::init(std::string_view layout) {
    _problem.clear();
    const engine::ValueList rounds = engine::json::decode(layout, &_problem)["rounds"].list();
    if (_problem.empty())
        _problem = mistakeOfRounds(rounds);
    if (_problem.empty() && std::ranges::any_of(rounds, [](const Value &round) { return round.list().empty(); }))
        _problem = "a round has no cards";
    _roundObjects = _problem.empty() ? rounds : engine::ValueList();
    _level = {};
    return int(_roundObjects.size());
}

int LevelLayoutCreator::getCardCount(int round) const {
    return int(Value(_roundObjects)[std::size_t(round)].list().size());
}

void LevelLayoutCreator::setUpCards(int round) {
    const std::vector<Value> sorted = cardsFromBelow(Value(_roundObjects)[std::size_t(round)]);
    _highestZindex = int(sorted.size());

    PlayLevel::Round cards;
    for (const Value &card : sorted)
        cards.push_back(makeCard(card, int(cards.size())));

    // The fixed ranks leave the deck before the open ones are dealt from it.
    RandomizedDeckManager &deck = _game.deck();
    for (const auto &card : cards)
        if (card->rank() != 0)
            deck.getNextCard(card->rank(), true);
    for (const auto &card : cards)
        if (card->rank() == 0)
            card->updateCardNum(deck.getNextCard());
    _level.addRound(std::move(cards));
}

PlayLevel::Round LevelLayoutCreator::createLayout(int round) {
    for (const auto &card : _level.getRound(round))
        card->init(_game);
    return _level.getRound(round);
}
