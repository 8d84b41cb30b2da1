#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Text;
}

// One gift in `ModalFacebookGifts`. The game server picks what is inside, and the cell shows it.
class ChickletFacebookGifts : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;

    void tapAcceptNC() { tapAccept(nullptr); }
    // The callback runs when the answer is shown; at once for a gift that isn't waiting any more.
    void tapAccept(std::function<void()> callback);
    void tapName();

private:
    struct StateAccept : MonoState {};
    struct StateAccepting : MonoState {};
    struct StateAccepted;
    struct StateFailed : MonoState {};

    void showAnswer(const engine::Value &answer);

    engine::Ref<engine::Text> _failedText;
    std::string fbId; // the sender's
};
