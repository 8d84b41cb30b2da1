/*
 * Handles the price of a purchase before it is sent and after it is refused. First run compares
 * the price with what the player can spend and leaves a shortfall to ResolveML, while shown writes
 * down the amounts that the player saw. If the answer says that a price has changed, withNewPrices
 * loads the tables again, calls the purchase's own callback and then refreshes the cells that
 * still hold old rows.
 */
#include "server/commands/PriceCheck.h"

#include "contract/AnswerCode.h"
#include "contract/ShownPrice.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/tables/TypeDataLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Scene.h"
#include "engine/value/Convert.h"
#include "platform/analytics/BucketTesting.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/binding/TieInDispatcher.h"

#include <cmath>
#include <set>

using namespace engine;

// A cell shows the row that it got, also when there is a newer one.
static void showNewRows() {
    static const std::set<std::string_view> goods{"card_backs", "shop_categories", "shop_items"};
    for (const auto &cell : Scene::all<TieInDispatcher>()) {
        const auto data = cell ? cell->lastDataSource() : std::nullopt;
        const auto old = data ? data->type() : nullptr;
        if (!old || !goods.contains(old->tableName()))
            continue;
        // A row that is gone from the new tables leaves its cell as it was.
        if (const auto present = TypeSelect::Select(old->tableName(), old->id())) {
            TieInDataSource(*data).setTypeRow(present);
            cell->redispatch();
        }
    }
}

std::shared_ptr<MarrowenMLNode> PriceCheck::priceOf(std::string_view table, int id) {
    const auto row = TypeSelect::Select(table, id);
    return row ? row->getMML("cost") : nullptr;
}

bool PriceCheck::canPay(const std::shared_ptr<MarrowenML> &price) {
    // No price counts as payable, so a null from priceOf makes run send at once.
    return !price || (price->canAfford() && LocalCoinManager::CanSpare(price));
}

void PriceCheck::run(const std::shared_ptr<MarrowenMLNode> &price, bool checkAfford, std::function<void()> send,
                     std::function<void()> fail) {
    // Only ResolveML gets fail; a refusal by the server arrives in the command's callback instead.
    if (!checkAfford || canPay(price))
        send();
    else
        ResolveML(price, std::move(send), std::move(fail));
}

std::string PriceCheck::inWords(MarrowenML &amounts) {
    ShownPrice total;
    // Tokens other than leaf cells don't count. Amounts become whole numbers with halves rounded
    // away from zero, so 2.5 is added as 3.
    for (const auto &token : amounts.tokens())
        if (const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token))
            total.add(cell->rowSet(), cell->rowKey(), cell->column(), std::llround(cell->target()));
    return total.text();
}

ServerData PriceCheck::shown(const std::shared_ptr<MarrowenML> &price, const std::shared_ptr<MarrowenML> &payout) {
    ServerData data;
    // This entry is also what makes ServerCommand::syncRequest wrap the callback in withNewPrices;
    // a payout alone doesn't.
    if (price)
        data.emplace_back(ShownPrice::parameter, inWords(*price));
    if (payout)
        data.emplace_back(ShownPrice::payout, inWords(*payout));
    return data;
}

bool PriceCheck::hasChanged(const ServerRequest &answer) {
    return convert::toText(answer.parsed()["code"]) == std::to_string(AnswerCode::PriceHasChanged);
}

std::string_view PriceCheck::refusalKey(const ServerRequest &answer, std::string_view other) {
    return hasChanged(answer) ? "Source.PRICE_HAS_CHANGED" : other;
}

ServerRequest::Callback PriceCheck::withNewPrices(ServerRequest::Callback answered) {
    return [answered = std::move(answered)](const ServerRequest::Ref &answer) {
        if (!hasChanged(*answer))
            return answered(answer);
        // Copies the callback and the answer, as loading may outlast this call. The callback runs
        // after the load, so prices it looks up come from the new tables.
        const auto renewed = [=] {
            BucketTesting::AfterNewTables();
            guarded([&] { answered(answer); });
            showNewRows();
        };
        TypeDataLoader(renewed, true);
    };
}
