/*
 * Takes payments through the checkout and reports the completed ones to the game server until it
 * accepts them. Pay turns the ending of the dialog into a result for its caller and, if it was
 * paid, also schedules a report of its own. Start does the same for payments left from before and
 * for deferred ones. Both ways meet in the checkout's undelivered payments: Confirm and an
 * accepted report mark a payment as delivered.
 */
#include "shop/purchases/WebPayments.h"

#include "core/config/Config.h"
#include "core/values/Conversion.h"
#include "engine/services/Checkout.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "server/commands/catalogue/ShopCommands.h"

using namespace engine;

namespace {

constexpr float secondsUntilRetry = 60;
constexpr std::string_view productPage = "/clients/Facebook/iap.php?p=";

Checkout &checkout() {
    return Service<Checkout>::get();
}

// The last part of the endpoint is replaced: one that ends in "/a/b" gives, for row 12, an address
// that ends in "/a/clients/Facebook/iap.php?p=12". tellServer reads the row back from behind the
// same page name.
std::string productAddress(int typeId) {
    const std::string endpoint = Config::ApiEndpoint();
    return endpoint.substr(0, endpoint.rfind('/')) + std::string(productPage) + std::to_string(typeId);
}

ValueMap resultOf(const Checkout::Payment &payment, std::string_view status) {
    return {{"payment_id", payment.id}, {"product", payment.product}, {"quantity", 1}, {"status", status}};
}

void tellServer(const Checkout::Payment &payment) {
    // Asked anew on each call, because Confirm may have settled the payment while a delayed call
    // or a retry was waiting. This also ends the retries.
    if (std::ranges::count(checkout().undelivered(), payment.id, &Checkout::Payment::id) == 0)
        return;
    const std::size_t page = payment.product.find(productPage);
    if (page == std::string::npos)
        return; // paid in a phone's store
    const int typeId = int(convert::parseInteger(payment.product.substr(page + productPage.size())).value_or(0));
    // Holds its own copy of the payment, since the answer and the retry come after the caller's
    // reference may have gone.
    const auto answered = [payment](const ServerRequest::Ref &request) {
        if (request->succeeded())
            checkout().markDelivered(payment.id);
        else
            after(secondsUntilRetry, nobody, [payment] { tellServer(payment); });
    };
    ServerBase::IAPRestoreNative(WebPayments::Proof(resultOf(payment, "completed")), typeId, answered);
}

} // namespace

void WebPayments::Start() {
    checkout().onDeferredPaid.listen(nobody, tellServer);
    for (const Checkout::Payment &payment : checkout().undelivered())
        tellServer(payment);
}

void WebPayments::Pay(int typeId, Owner owner, std::function<void(const ValueMap &)> answer) {
    using enum Checkout::Ending;
    checkout().ask(productAddress(typeId), [=](Checkout::Ending ending, const Checkout::Payment &payment) {
        // Scheduled apart from the owner, so a completed payment is reported even when whoever
        // asked for it no longer exists and gets no answer.
        if (ending == Paid)
            after(1, nobody, [payment] { tellServer(payment); }); // after the game, which shows the payout
        const ValueMap result = ending == Paid ? resultOf(payment, "completed")
                                : ending == Deferred
                                    ? resultOf(payment, "initiated")
                                    : ValueMap{{"error_code", ending == Cancelled ? cancelled : declined}};
        if (const auto held = owner.hold(); owner.exists())
            answer(result);
    });
}

void WebPayments::Confirm(const ValueMap &result) {
    checkout().markDelivered(result["payment_id"].text());
}

std::string WebPayments::Proof(const ValueMap &result) {
    return Helpers::Base64Encode(json::encode(result));
}
