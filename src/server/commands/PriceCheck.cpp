#include "server/commands/PriceCheck.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/tables/TypeSelect.h"
#include "shop/currencies/LocalCoinManager.h"

std::shared_ptr<MarrowenMLNode> PriceCheck::priceOf(std::string_view table, int id) {
    const auto row = TypeSelect::Select(table, id);
    return row ? row->getMML("cost") : nullptr;
}

bool PriceCheck::canPay(const std::shared_ptr<MarrowenML> &price) {
    return !price || (price->canAfford() && LocalCoinManager::CanSpare(price));
}

void PriceCheck::run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
                     std::function<void()> fail) {
    if (!checkAfford || canPay(price))
        send();
    else
        ResolveML(price, std::move(send), std::move(fail));
}
