// Buying with real money, and sales. What can be refused is refused before the player pays; what was paid is granted,
// once for each payment.
#include "contract/ShownPrice.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/town/Sale.h"

namespace gameserver {

using engine::Value;
using engine::convert::toText;

namespace {

void listSales(Command &command) {
    engine::ValueList definitions;
    for (const Sale &sale : Sale::offered(command))
        definitions.add(sale.definition());
    command.answer("sales", definitions);
}

Sale availableSale(const Command &command, std::int64_t id) {
    const auto sale = Sale::find(command, id);
    Command::require(sale.has_value(), "no such offer");
    sale->requireAvailable();
    return *sale;
}

void grant(Command &command, const Value &payout) {
    command.pay(readAmounts(payout));
    command.answer("payout", payout);
}

void buySale(Command &command) {
    const Sale sale = availableSale(command, command.number("salePackageId"));
    Command::require(!sale.product(), "not for the game's money");
    Command::requireShown(command.told(ShownPrice::payout), readAmounts(sale.payout()));
    command.charge(readAmounts(sale.cost()));
    sale.countPurchase();
    grant(command, sale.payout());
}

// Exists from the announcement of a purchase until it is granted or called off; one for each product.
Row &openPurchase(const Command &command) {
    return command.secret("open_purchases", toText(command.offer("iaps", "typeId")["id"]));
}

// Counts the payments of this hour. Each is remembered for ever, so there may only be so many; the store keeps one that
// is refused, and brings it again.
Row &requireFewPayments(const Command &command) {
    Row &payments = command.secret("payments_of_hour");
    Command::require(payments.countedInHour(command.now) < limits::paymentsOfPlayerAndHour,
                     "too many payments in this hour");
    return payments;
}

void announcePurchase(Command &command) {
    const Value product = command.offer("iaps", "typeId");
    Command::require(product["active"].integer() == 1, "not on sale");
    requireFewPayments(command);
    const Value data = command.has("params") ? readJson(command.text("params")) : Value();
    const std::int64_t sale = data["salePackageId"].integer();
    if (sale || product["sale_package"].integer() == 1)
        Command::require(availableSale(command, sale).product() == product["id"].integer(), "not what is on sale");
    Command::requireShown(data[ShownPrice::payout], readAmounts(product["payout"]));
    const std::int64_t log = command.secret("purchases").add("count", 1).number("count");
    openPurchase(command).set("log", log).set("sale", sale);
    command.answer("logId", log);
}

void abortPurchase(Command &command) {
    if (Row &open = openPurchase(command); open.exists() && open.number("log") == command.number("logId"))
        command.rows.remove(open);
}

// The name of the payment that a proof tells of. Refuses unless it is one for that product. Nobody is asked whether it
// is genuine: all stores of this server take play money.
std::string paymentOf(std::string_view proof, const Value &product) {
    static const std::map<std::string, std::string_view> columns{
        {"GooglePlay", "play_package"}, {"AppleAppStore", "itunes_package"}, {"AmazonApps", "amazon_package"}};
    const Value receipt = readJson(proof);
    if (const auto store = columns.find(receipt["Store"].text()); store != columns.end()) {
        const std::string storeId = toText(product[store->second]), id = receipt["TransactionID"].text();
        Command::require(!id.empty() && !storeId.empty() && receipt["Payload"]["productId"].text() == storeId,
                         "not paid");
        return store->first + " " + id;
    }
    const Value result = readJson(engine::digest::base64Decode(proof).value_or(""));
    const std::string id = toText(result["payment_id"]);
    Command::require(!id.empty() && result["status"].text() == "completed" &&
                         result["product"].text().ends_with("?p=" + toText(product["id"])),
                     "not paid");
    return "web " + id;
}

// Stores deliver a purchase again until the game has confirmed it: also in a later run, which knows of no announcement,
// and to whoever plays on the device by then. So the payments of all players are kept together.
void completePurchase(Command &command) {
    const Value product = command.offer("iaps", "typeId");
    const std::int64_t log = command.has("logId") ? command.number("logId") : 0;
    Command::require(log <= command.secret("purchases").number("count"), "no such purchase");
    // A development build pays nothing, and its receipts tell only the time: the announcement stands for the payment.
    const bool isFake = readJson(command.text("payload"))["Store"].text() == "fake";
    const std::string name = isFake ? "fake " + std::to_string(command.player) + " " + std::to_string(log)
                                    : paymentOf(command.text("payload"), product);
    Row &payment = command.rows.at({"server", 0, "payments", engine::digest::sha256(name)});
    if (payment.exists())
        return;
    Row &open = openPurchase(command);
    Command::require(!isFake || (open.exists() && open.number("log") == log), "no such purchase");
    requireFewPayments(command).countInHour(command.now);
    payment.set("player", command.player).set("product", product["id"]).set("time", command.now);

    if (const auto sale = open.number("sale") ? Sale::find(command, open.number("sale"))
                                              : Sale::latestOf(command, product["id"].integer()))
        sale->countPurchase();
    if (open.exists() && (log == 0 || log == open.number("log")))
        command.rows.remove(open);
    command.row("iaps", toText(product["id"])).add("buys", 1).add("uses", 1);
    grant(command, product["payout"]);
}

// One package for each command: what was bought and never handed out.
void recoverPackage(Command &command) {
    for (Row *product : command.rows.all("user", command.player, "iaps"))
        if (product->number("uses") < product->number("buys")) {
            product->add("uses", 1);
            return grant(command, command.tables.rows("iaps")[product->place().key]["payout"]);
        }
}

} // namespace

static const Handlers handlers{
    {"SalePackagesGet", listSales, Effect::Reads},
    {"SalePackageBuy", buySale},
    {"SalePackagesRecover", recoverPackage},
    {"IAPInitiate", announcePurchase},
    {"IAPAbort", abortPurchase},
    {"IAPProcess2", completePurchase},
    {"IAPRestore", completePurchase},
    {"IAPRestoreNative", completePurchase},
};

} // namespace gameserver
