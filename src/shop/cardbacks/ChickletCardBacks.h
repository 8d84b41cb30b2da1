#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
class Text;
} // namespace engine
class CardBack;
class MarrowenMLNode;
class MLDisplay;

// One card back in its list: shows how far it is earned, sells it, or puts it to use. Its data is a row of
// "card_backs", to which it adds "requirement", the words of its achievement.
class ChickletCardBacks : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void tapUse();
    void tapBuy();

private:
    struct StateActive; // in use
    struct StateOwned : MonoState {};
    struct StateBuyable;
    struct StateInProgress; // not earned yet
    struct StateSelecting;
    struct StateBuying;

    CardBack cardBack() const;
    void buy();

    Object _newArea;
    engine::Ref<engine::Image> _progressBar;
    engine::Ref<engine::Text> _progressText;
    engine::Ref<MLDisplay> _priceDisplay;

    int _typeId = 0;
    std::shared_ptr<MarrowenMLNode> _cost;
};
