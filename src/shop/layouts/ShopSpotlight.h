#pragma once

#include "shop/layouts/ShopDisplay.h"

// What `ShopQueue` and `ShopCarousel` share: one entry is in front, and when that is an offer that ceases to be
// available, another takes its place in the next frame.
class ShopSpotlight : public ShopDisplay {
    REGISTERED;

public:
    void checkItem();

protected:
    virtual void moveOn() = 0;
    // Puts the entry at that place in front, and gives its cell, which is shown. With `follow` its availability is
    // watched until the next entry comes.
    Cell bringForward(int index, bool follow);

    int _index = 0; // in `_display`
    Entry _active;
    bool _updating = false; // `moveOn` is due

private:
    engine::Subscription _following;
};
