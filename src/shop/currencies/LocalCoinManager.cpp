/*
 * Keeps the coin count of the running game by moving one row, CoinsFound, from two sides. Finds
 * come in through foundCoins and changes of the server's balance through serverRowUpdated, and
 * both end in addToCounter. serverCount is the baseline: the counter less serverCount is what the
 * game itself has brought. Rewards still on their way are tracked apart, as weak pointers that
 * expire with their callbacks.
 */
#include "shop/currencies/LocalCoinManager.h"

#include "contract/Currency.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"

using namespace engine;

namespace {

std::shared_ptr<MarrowenRow> purse(int currency) {
    return (*Game::Me())["currencies"]->getOrCreate({currency});
}

void addToCounter(int coins) {
    const auto counter = purse(Currency::CoinsFound);
    counter->set("amount", counter->getInt("amount") + coins);
}

} // namespace

REGISTER(LocalCoinManager, Component) {}

void LocalCoinManager::started() {
    _maxCoins = Helpers::settingInt("max_game_coins");
    followServer();
}

void LocalCoinManager::addListener() {
    serverRow = purse(Currency::Coins);
    _following = serverRow->onUpdate.add(this, [this](const auto &) { serverRowUpdated(); });
    serverCount = serverRow->getInt("amount");
}

void LocalCoinManager::followServer() {
    addListener();
    purse(Currency::CoinsFound)->set("amount", serverCount);
}

void LocalCoinManager::foundCoins(int coins) {
    // The limit is tested before adding, so the last find may pass it: with a limit of 100 and 95
    // found, 10 more make 105, and the next find is dropped.
    if (_coinCount >= _maxCoins)
        return;
    _coinCount += coins;
    addToCounter(coins);
}

int LocalCoinManager::getFinalCoinCount() const {
    return purse(Currency::CoinsFound)->getInt("amount") - serverCount;
}

void LocalCoinManager::removeListener() {
    _following = {};
    serverRow = nullptr;
}

int LocalCoinManager::ShownCoins() {
    return Game::Context<LocalCoinManager>() ? Currency::CoinsFound : Currency::Coins;
}

bool LocalCoinManager::CanSpare(const std::shared_ptr<MarrowenML> &price) {
    return std::ranges::none_of(Helpers::TokensOf(price), [](const auto &token) {
        return Helpers::IsCurrency(*token, Currency::Coins) && token->target() > purse(ShownCoins())->getInt("amount");
    });
}

LocalCoinManager::Callback LocalCoinManager::Awaited(Callback landing, Find find) {
    const auto manager = Game::Context<LocalCoinManager>();
    if (!manager || !landing)
        return landing;
    const auto flight = std::make_shared<const Find>(find);
    std::erase_if(manager->_flights, [](const auto &ended) { return ended.expired(); });
    manager->_flights.push_back(flight);
    // Copies of the callback share the inner pointer, so one call ends the flight for them all. It
    // is reset before landing runs, or inFlight would still count a find that landing has just
    // added.
    return [flight = std::make_shared<std::shared_ptr<const Find>>(flight), landing = std::move(landing)] {
        flight->reset();
        landing();
    };
}

bool LocalCoinManager::allLanded() const {
    return std::ranges::all_of(_flights, [](const auto &flight) { return flight.expired(); });
}

LocalCoinManager::Find LocalCoinManager::inFlight() const {
    Find sum;
    for (const auto &flight : _flights)
        if (const auto find = flight.lock()) {
            // Same test as in foundCoins: with a limit of 100, 95 found and two flights of 10, the
            // first counts and the second adds 0. Points have no limit.
            sum.coins += _coinCount + sum.coins < _maxCoins ? find->coins : 0;
            sum.points += find->points;
        }
    return sum;
}

void LocalCoinManager::serverRowUpdated() {
    // A balance that goes from 500 to 450 takes a counter of 530 to 480, so the 30 found remain
    // the difference.
    const int before = std::exchange(serverCount, serverRow->getInt("amount"));
    addToCounter(serverCount - before);
}
