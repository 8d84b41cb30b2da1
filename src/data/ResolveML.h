#pragma once

#include <functional>
#include <memory>

class MarrowenML;

// Helps the player to afford a price: by a quick purchase, by topping up a currency, or not at all. Constructing one
// begins; it keeps itself until it has called one of the two.
class ResolveML {
public:
    // What a top-up buys: the shortfall alone, or the whole price.
    enum class TopUpRules { FillGap, BuyAll };
    static TopUpRules &topUpRules();

    ResolveML(std::shared_ptr<MarrowenML> ml, std::function<void()> success, std::function<void()> fail);

private:
    class Resolution;
};
