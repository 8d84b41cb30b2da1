/*
 * Puts shop purchases, top-ups, market listings and item conversions into named requests to the
 * server. Each constructor does the whole job: it encodes its arguments as pairs of key and text
 * and hands them on with the callback, so creating the object is what asks for the request.
 * ShopBuy differs in that its request waits inside PriceCheck::run. Where a caller passes
 * additional parameters, the command's own are joined to them with extended.
 */
#include "server/commands/catalogue/ShopCommands.h"

#include "core/config/Config.h"
#include "data/rows/MarrowenRow.h"
#include "engine/value/Enum.h"
#include "server/commands/CommandRegister.h"
#include "server/commands/PriceCheck.h"

using namespace engine;
using command::encode;

// These are the commands of the header that carry no parameters of their own, only a callback.
REGISTER_COMMAND(ServerBase::SalePackagesGet);
REGISTER_COMMAND(ServerBase::SalePackagesRecover);
REGISTER_COMMAND(ServerBase::CurrencySync);
REGISTER_COMMAND(ServerBase::CommodityMarketGet);
REGISTER_COMMAND(ServerBase::CommodityMarketListings);
REGISTER_COMMAND(ServerBase::ClaimMobileBonus);
REGISTER_COMMAND(ServerBase::IOSNotifBonus);

static std::string distribution() {
    return std::string(enumName(Config::DistributionPlatform()));
}

ServerBase::ShopBuy::ShopBuy(int id, Callback callback, bool checkAfford, std::function<void()> fail,
                             ServerData additionalParameters) {
    // The price is looked up by the same id that is sent, so the check and the purchase speak of
    // the same item.
    const auto price = PriceCheck::priceOf("shop_items", id);
    const ServerData data = extended(std::move(additionalParameters), {{"id", encode(id)}});
    // Callback and data are captured by copy, so the request still has them should the check end
    // only after the constructor has returned.
    PriceCheck::run(
        price, checkAfford, [=] { syncRequest("ShopBuy", callback, data); }, std::move(fail));
}

ServerBase::IAPInitiate::IAPInitiate(int typeId, const Value &parameters, Callback callback) {
    // The key params is present in either case: a value that isn't a map goes as the text null.
    syncRequest("IAPInitiate", PriceCheck::withNewPrices(std::move(callback)),
                {{"typeId", encode(typeId)}, {"params", parameters.isMap() ? encode(parameters.map()) : "null"}});
}

ServerBase::IAPProcess2::IAPProcess2(std::string_view payload, int typeId, int iapLogId, Callback callback,
                                     ServerData additionalParameters) {
    send(Sending::Alone, "IAPProcess2", std::move(callback),
         extended(std::move(additionalParameters), {{"payload", encode(payload)},
                                                    {"logId", encode(iapLogId)},
                                                    {"typeId", encode(typeId)},
                                                    {"distro", distribution()}}));
}

// Shared by both restoring commands, which therefore differ only in the name of their request.
static ServerData restoring(std::string_view payload, int typeId) {
    return {{"payload", encode(payload)}, {"typeId", encode(typeId)}, {"distro", distribution()}, {"logOnly", "0"}};
}
ServerBase::IAPRestore::IAPRestore(std::string_view payload, int typeId, Callback callback) {
    syncRequest("IAPRestore", std::move(callback), restoring(payload, typeId));
}
ServerBase::IAPRestoreNative::IAPRestoreNative(std::string_view payload, int typeId, Callback callback) {
    syncRequest("IAPRestoreNative", std::move(callback), restoring(payload, typeId));
}

ServerBase::VideoAdViewLog::VideoAdViewLog(std::string_view provider, Callback callback) {
    send(Sending::Batchable, "VideoAdViewLog", std::move(callback),
         {{"provider", encode(provider)}, {"distro", distribution()}});
}

ServerBase::CurrencyTopUp::CurrencyTopUp(const Amounts &map, Callback callback, ServerData additionalParameters) {
    ValueMap amounts;
    // Amounts of a currency listed twice aren't added up: (1, 50) and (1, 20) are set one after
    // the other under the same key.
    for (const auto &[currency, amount] : map)
        amounts.set(encode(currency), encode(amount));
    syncRequest("CurrencyTopUp", std::move(callback),
                extended(std::move(additionalParameters), {{"map", encode(amounts)}}));
}

ServerBase::CommodityMarketListAmount::CommodityMarketListAmount(int typeId, int price, int amount, Callback callback) {
    syncRequest("CommodityMarketListAmount", std::move(callback),
                {{"price", encode(price)}, {"commodityMarketType", encode(typeId)}, {"amount", encode(amount)}});
}

ServerBase::CommodityMarketListRow::CommodityMarketListRow(int typeId, int price,
                                                           const std::vector<std::shared_ptr<MarrowenRow>> &toSell,
                                                           Callback callback) {
    // Rows travel as their ids alone. Each pointer is followed without a check, so the list must
    // hold no null.
    std::vector<std::string> keys;
    for (const auto &row : toSell)
        keys.push_back(row->getString("id"));
    syncRequest(
        "CommodityMarketListRow", std::move(callback),
        {{"price", encode(price)}, {"commodityMarketType", encode(typeId)}, {"rowKeys", command::joined(keys)}});
}

ServerBase::ItemConversionsRunGroup::ItemConversionsRunGroup(int conversionGroupId, Callback callback,
                                                             bool getGroupInfo, ServerData additionalParameters) {
    ServerData own = {{"conversionGroupId", encode(conversionGroupId)}};
    // Without the wish for it the key is left out, not sent as 0.
    if (getGroupInfo)
        own.emplace_back("groupInfo", "1");
    syncRequest("ItemConversionsRunGroup", std::move(callback), extended(std::move(additionalParameters), own));
}
