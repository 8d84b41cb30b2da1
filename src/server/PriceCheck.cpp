#include "server/PriceCheck.h"

#include "data/MarrowenMLNode.h"
#include "data/ResolveML.h"

void PriceCheck::run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
                     std::function<void()> fail) {
    if (!checkAfford || price->canAfford())
        send();
    else
        ResolveML(price, std::move(send), std::move(fail));
}
