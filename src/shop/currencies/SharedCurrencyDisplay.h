#pragma once

#include "data/markup/MarrowenML.h"
#include "engine/draw/Image.h"

class PolishingTextTween;

// How much the player has of a currency: its icon, and a number that counts to every new amount. Code makes one with
// `Make`; a template names the currency, or binds a price, whose first currency it then shows:
//
//     <use template="shared/sharedCurrencyDisplay" currency="2" receiver="receiverCoins"/>
class SharedCurrencyDisplay : public engine::Component {
    REGISTERED;

public:
    // The caller gives it its parent.
    static engine::Ref<SharedCurrencyDisplay> Make(int currencyId);

    void make(int currencyId);
    // Follows the expression's progress, with the icon of its first token.
    void setMML(const MarrowenML::ML &source);

    void created() override;

private:
    engine::Ref<engine::Image> _glintIcon; // may be missing, like the next
    engine::Ref<engine::Image> _glintMask;
    engine::Ref<engine::Image> _image;
    engine::Ref<PolishingTextTween> _text;
    int _currencyId = -1; // none
};
