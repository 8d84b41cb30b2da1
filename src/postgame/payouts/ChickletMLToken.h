#pragma once

#include "ui/lists/MonoChicklet.h"
#include "ui/rewards/MLDisplay.h"

class MonoModal;
class TypeRow;

// The cell that shows one amount of a price or reward, and flies its icons to where such things are counted: to the
// object that the item's row names as "atob_receiver". Its receivers get that row's columns, and
//
//     sprite, glintMask   the icon            name      "Coin"
//     amount              "1,500"             caption   "Coins": the name that suits the amount
//     canAfford           a flag
//
// The kit has "ui/rewardCell" and "ui/priceTag". As a rule an `MLDisplay` makes them.
class ChickletMLToken : public MonoChicklet, public MLDisplay::IMLDisplayChicklet {
    REGISTERED;

public:
    using Callback = MLDisplay::Callback;

    void setToken(const std::shared_ptr<MarrowenMLLeaf> &token) override; // null is ignored
    double amount() const { return _amount; }
    double target() const override;
    bool atobed() const override { return _atobed; }

    // Flies up to ten icons; then the callback runs and the cell goes. With `resetAtob` it doesn't count as flown
    // meanwhile. The other arguments but the duration mean nothing to this cell.
    void atob(Callback callback, Callback flowCompletedCallback, bool skipAnimation, std::string_view customImage,
              float duration, bool disableOrigin, int maxIcons, bool resetAtob) override;
    virtual void aToB(Callback callback = nullptr, float speed = 1);
    void doAtoB(); // what a closing dialog sends to its cells

    void setCallback(Callback callback); // for taps on the cell's button
    void tapMe();                        // tells what the item is
    void playSound();

protected:
    // Of the token's map.
    std::string entry(std::string_view key) const;

    Object _aToBFrom; // the icon
    double _amount = 0;
    std::shared_ptr<TypeRow> _type; // null for an item that no table knows
    std::string _sprite;
    std::shared_ptr<MarrowenMLLeaf> _token;

private:
    void setTokenDetermineData();
    void setTokenDetermineOrientation();
    void setTokenDetermineName();
    void setTokenDispatch();
    void flyIcons(Callback callback, float duration);
    void keepInFront(MonoModal &dialog) const;

    std::string _name;
    bool _atobed = false;
    bool _isPuzzlePiece = false;
    int _collectionType = 0; // of a puzzle piece, like the next two
    int _index = 0;
    std::string _coord; // "C2"
};
