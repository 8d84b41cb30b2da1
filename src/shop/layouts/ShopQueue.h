#pragma once

#include "shop/layouts/ShopSpotlight.h"

// Shows one usable entry. With `_cycle`, or "_cycle": 1 in the plan, each opening shows the next one; the
// device remembers the place under the plan's "_row_id".
class ShopQueue : public ShopSpotlight {
    REGISTERED;

public:
    bool cycle() const { return _cycle; }

    engine::Event<> onItemUpdated; // an entry was shown

protected:
    void fill() override;
    void moveOn() override;

private:
    bool _cycle = false;
    bool _listenForItems = false; // an offer that ceases to be available makes way
};
