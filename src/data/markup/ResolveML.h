#pragma once

#include "contract/Currency.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class MarrowenML;
class ServerRequest;

// Helps the player to afford a price: by a quick purchase, by topping up a currency, or not at all. Constructing one
// begins. Copies are the same attempt, so the dialogs and commands that it waits for keep it until it has ended. Only
// one top-up is under way at a time.
class ResolveML {
public:
    // What a top-up buys: the shortfall alone, or the whole price.
    enum class TopUpRules { FillGap, BuyAll };
    static TopUpRules &topUpRules();

    // Either callback may be none.
    ResolveML(std::shared_ptr<MarrowenML> ml, std::function<void()> success, std::function<void()> fail);

    // The tests, in their order, and what follows from each.
    bool isCoins() const { return isOnly(Currency::Coins); }
    bool hasFoundEnough() const; // coins, in the running game
    bool isPremium() const { return isOnly(Currency::Gems); }
    bool canDoTopUp() const;
    void waitForGame() const;
    void doCoins() const { buy("quick_buy_coins", 3); }
    void doPremium() const { buy("quick_buy_premium", 4); }
    void doTopUp() const;
    void noResolution() const;

    void quickBuy() const;     // the player has left the shop
    void topUpConfirm() const; // the player agrees to the price of the top-up
    void afterTopUp(const ServerRequest &request) const;
    void success() const;
    void fail() const;

private:
    struct Attempt;

    bool isOnly(int currency) const;
    void buy(std::string_view target, int category) const;
    std::string nameOfCost() const;

    std::shared_ptr<Attempt> _attempt;
};
