#pragma once

#include "engine/object/SceneObject.h"

class ChickletMLToken;
class MarrowenML;
class MonoTray;
class ServerRequest;

namespace engine {
class CanvasGroup;
class Image;
class Text;
} // namespace engine

// A quieter form of `ModalFillPocket`: a panel without a shade that uses the player's refills, and then offers all
// empty pockets for one price. The game doesn't open it; the page dev/pocket does.
class SharedFillPocketCards : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // The callback runs when it has gone from the screen.
    static engine::Ref<SharedFillPocketCards> Make(Callback callback);

    void tapFill();
    void tapNoFill() { close(); }
    void close();

private:
    void make(Callback callback);
    void resolve();
    void afterResolve(const ServerRequest &answer);
    void afterFill(const ServerRequest &answer);
    void offerOrClose();

    engine::Ref<MonoTray> _pocketTray;
    engine::Ref<ChickletMLToken> _fillAllToken;
    engine::Ref<engine::CanvasGroup> _buttons;
    engine::Ref<engine::SceneObject> _pocketCurrencyArea;
    engine::Ref<engine::Image> _pocketCurrencyImage;
    engine::Ref<engine::Text> _pocketCurrencyText;
    float _delay = 0.5f; // seconds to look at each card that a refill has brought

    std::shared_ptr<MarrowenML> _fillMl;
    bool _closing = false;
    Callback _callback;
};
