#pragma once

#include "shop/purchases/ExplainedPurchase.h"
#include "shop/sales/SalePackages.h"

// One purchase of a sale, for real money or the game's own. What it waits for keeps it until the outcome is told.
class SalePackages::SalePackagePurchase : public ExplainedPurchase,
                                          public std::enable_shared_from_this<SalePackagePurchase> {
public:
    SalePackagePurchase(std::shared_ptr<Sale> sale, Delegate<IBuySalePackageDelegate> buyDelegate)
        : _sale(std::move(sale)), _delegate(std::move(buyDelegate)) {}

    void buyWithIAP(const engine::ValueMap &purchaseData, ServerData processData);
    void buyWithML();

    void onServerSuccess(const ServerRequest::Ref &request, const PublishingIAP::PurchaseEvent &args) override;
    void onServerFailed(const ServerRequest::Ref &request) override;

private:
    void onNotBought() override;

    std::shared_ptr<Sale> _sale;
    Delegate<IBuySalePackageDelegate> _delegate;
};
