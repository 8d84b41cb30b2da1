/*
 * Declares the requests for buying, selling and earning. A command whose arguments go out as they
 * come is an alias of a template such as Standard, which lists the request's name and then its
 * keys in the order of the arguments. Classes with a constructor of their own serve cases such as
 * a price check, an optional parameter or a nested map. The quoted name is the one for the server
 * and may differ from the C++ name: IAPShopBuy stands for ShopIAPRedeem.
 */
#pragma once

#include "server/commands/Command.h"

// Used here only inside a shared_ptr, so the declaration is enough; the source file includes the
// full type to read the ids.
class MarrowenRow;

// Buying and earning. A purchase gets `PriceCheck::shown` among its additional parameters.
namespace ServerBase {
using namespace command;

// With `checkAfford`, a price that the player can't pay is resolved first, and without success nothing is sent.
class ShopBuy : public ServerCommand {
public:
    // `fail` goes to the price check alone; the request itself knows only `callback`.
    ShopBuy(int id, Callback callback, bool checkAfford = false, std::function<void()> fail = nullptr,
            ServerData additionalParameters = {});
};

using IAPShopBuy = Standard<"ShopIAPRedeem", Int<"shopId">>;
class IAPInitiate : public ServerCommand {
public:
    IAPInitiate(int typeId, const engine::Value &parameters, Callback callback); // a map or none
};
class IAPProcess2 : public ServerCommand {
public:
    // typeId and iapLogId are both int: swapped, they still compile and arrive under each other's
    // key.
    IAPProcess2(std::string_view payload, int typeId, int iapLogId, Callback callback,
                ServerData additionalParameters = {});
};
using IAPAbort = Alone<"IAPAbort", Int<"typeId">, Int<"logId">>;
// Needs no log id, unlike IAPProcess2, and sends logOnly as 0.
class IAPRestore : public ServerCommand {
public:
    IAPRestore(std::string_view payload, int typeId, Callback callback);
};
class IAPRestoreNative : public ServerCommand {
public:
    IAPRestoreNative(std::string_view payload, int typeId, Callback callback);
};

using SalePackageBuy = Extended<"SalePackageBuy", "salePackageId">;
using SalePackageClaim = Alone<"SalePackageClaim", Int<"salePackageId">>;
using SalePackagesGet = Standard<"SalePackagesGet">;
using SalePackagesRecover = Standard<"SalePackagesRecover">;
using SalesOpen = Standard<"SalesOpen", Flag<"afterGame">>;

using VideoAdPermission = Standard<"VideoAdPermission", Flag<"optedOut">>;
using VideoAdWatched = Extended<"VideoAdWatched", "placementId">;
using VideoAdPlayed = Standard<"VideoAdPlayed", Int<"placementId">>;
using VideoAdReward = Standard<"VideoAdReward", Int<"placementId">>;
class VideoAdViewLog : public ServerCommand {
public:
    // The distribution platform is added by the constructor.
    VideoAdViewLog(std::string_view provider, Callback callback);
};

using CurrencySync = Standard<"CurrencySync">;
class CurrencyTopUp : public ServerCommand {
public:
    using Amounts = std::vector<std::pair<int, int>>; // currency and amount
    // An empty list is not held back: the request then carries an empty map.
    CurrencyTopUp(const Amounts &map, Callback callback, ServerData additionalParameters = {});
};

using CommodityMarketGet = Standard<"CommodityMarketGet">;
using CommodityMarketGetFor = Standard<"CommodityMarketGetFor", Int<"commodityMarketType">>;
using CommodityMarketListings = Standard<"CommodityMarketListings">;
// For goods that are counted; CommodityMarketListRow names single rows instead.
class CommodityMarketListAmount : public ServerCommand {
public:
    CommodityMarketListAmount(int typeId, int price, int amount, Callback callback);
};
class CommodityMarketListRow : public ServerCommand {
public:
    // One price goes with the whole list. The ids are read during the call, so later changes to
    // the list don't matter.
    CommodityMarketListRow(int typeId, int price, const std::vector<std::shared_ptr<MarrowenRow>> &toSell,
                           Callback callback);
};
using CommodityMarketDelist = Standard<"CommodityMarketDelist", Int<"marketId">, Int<"amount">>;
using CommodityMarketBuy = Standard<"CommodityMarketBuy", Int<"typeId">, Int<"amount">, Int<"price">>;

using CustomizationUnlock = Standard<"CustomizationUnlock", Int<"customizationId">>;
using CustomizationEquip = Standard<"CustomizationEquip", Int<"customizationId">, Int<"customizationSlotId">>;
using CustomizationSetValue = Standard<"CustomizationSetValue", Int<"customizationId">, Text<"key">, Text<"value">>;

using ConvertItems = Standard<"ConvertItems", Int<"conversionId">>;
class ItemConversionsRunGroup : public ServerCommand {
public:
    ItemConversionsRunGroup(int conversionGroupId, Callback callback, bool getGroupInfo = false,
                            ServerData additionalParameters = {});
};
using CraftItem = Standard<"CraftItem", Int<"craftingRecipeId">>;

using BonusCode = Standard<"BonusCode", Text<"code">>;
using ClaimMobileBonus = Standard<"ClaimMobileBonus">;
using IOSNotifBonus = Standard<"IOSNotifBonus">;
using MarrowenBank = Standard<"MarrowenBank", Text<"bank">>;

} // namespace ServerBase
