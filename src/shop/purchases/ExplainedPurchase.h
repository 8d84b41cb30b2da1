#pragma once

#include "shop/purchases/PublishingIAP.h"

// The base of whoever buys with real money for a player. Of the many ways in which that can come to nothing it makes
// one: a message box says what happened and whether anything was charged, and `onNotBought` runs. So a subclass has
// two functions, of which exactly one is called: that one and `onServerSuccess`.
class ExplainedPurchase : public PublishingIAP::IIAPDelegate {
public:
    void onFailedToInitialize() final { fail("Source.STORE_CLOSED"); }
    void onNotInitialized() final { fail("Source.STORE_CLOSED"); }
    void onInvalidProduct() final { fail("Source.STORE_LACKS_PRODUCT"); }
    void onProductNotAvailable() final { fail("Source.STORE_LACKS_PRODUCT"); }
    void onTransactionFailed(const std::string &reason) final;
    void onTranscationAlreadyInProgress() final { explain("Source.PURCHASE_IN_PROGRESS"); }
    void onTransactionPending() final { explain("Source.PURCHASE_PENDING"); }
    void onServerFailed(const ServerRequest::Ref &) override { explain("Source.PURCHASE_COMES_LATER"); }

protected:
    virtual void onNotBought() = 0;
    void explain(std::string_view key); // why not

private:
    void fail(std::string_view key);
};
