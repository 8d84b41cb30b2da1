/*
 * Shows the amount of a currency or the progress of a price, as a number with an icon. The number
 * is handed to the text as a markup expression, so the text itself follows the player's row and
 * nothing here listens for changes. make binds it to a currency and setMML to a given expression;
 * the later call replaces the earlier source.
 */
#include "shop/currencies/SharedCurrencyDisplay.h"

#include "contract/Currency.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "ui/text/PolishingTextTween.h"

using namespace engine;

REGISTER(SharedCurrencyDisplay, Component) {
    field("_glintIcon", &SharedCurrencyDisplay::_glintIcon);
    field("_glintMask", &SharedCurrencyDisplay::_glintMask);
    field("_image", &SharedCurrencyDisplay::_image);
    field("_text", &SharedCurrencyDisplay::_text).required();
    field("_currencyId", &SharedCurrencyDisplay::_currencyId);
}

Ref<SharedCurrencyDisplay> SharedCurrencyDisplay::Make(int currencyId) {
    const auto display = Helpers::create<SharedCurrencyDisplay>("shared/sharedCurrencyDisplay");
    display->make(currencyId);
    return display;
}

void SharedCurrencyDisplay::created() {
    // A display made in code arrives here with -1 and waits for Make to name its currency; one
    // named by a template is set up at once.
    if (_currencyId >= 0)
        make(_currencyId);
}

void SharedCurrencyDisplay::make(int currencyId) {
    _currencyId = currencyId;
    _text->setMml(MarrowenML::Make(R"([{"type":"cell","rowSet":"currencies","rowKey":")" + std::to_string(currencyId) +
                                   R"(","column":"amount","operator":">=","target":"1"}])"));
    // The counter of found coins borrows the sprite of the real coins, while the number above
    // still reads its own row.
    const int looksLike = currencyId == Currency::CoinsFound ? Currency::Coins : currencyId;
    if (const auto currency = TypeSelect::Select("currencies", looksLike))
        for (const Ref<Image> &image : {_image, _glintMask})
            if (image)
                Helpers::SetContent(image, currency->getString("sprite"));
}

void SharedCurrencyDisplay::setMML(const MarrowenML::ML &source) {
    _text->setMml(source);
    // An expression without a token leaves the icon as it was.
    if (const auto first = Helpers::FirstToken(source))
        for (const Ref<Image> &image : {_image, _glintIcon})
            if (image)
                Helpers::SetContent(image, Helpers::GetSprite(*first));
}
