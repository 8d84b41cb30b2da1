/*
 * Finds what a table row costs and either sends a command directly or hands it to ResolveML.
 */
#include "server/PriceCheck.h"

#include "data/MarrowenMLNode.h"
#include "data/ResolveML.h"
#include "data/TypeSelect.h"

std::shared_ptr<MarrowenMLNode> PriceCheck::priceOf(std::string_view table, int id) {
    const auto row = TypeSelect::Select(table, id);
    return row ? row->getMML("cost") : nullptr;
}

void PriceCheck::run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
                     std::function<void()> fail) {
    // No price counts as affordable, so a row that priceOf didn't find is sent unchecked.
    if (!checkAfford || !price || price->canAfford())
        send();
    else
        ResolveML(price, std::move(send), std::move(fail));
}
