#pragma once

#include "engine/object/Ref.h"

#include <functional>

namespace engine {
class SceneObject;
}

class NumSuit;

// What the player sees and hears of the table and the two piles. This base shows nothing, and calls back at once.
class TableShow {
public:
    using Callback = std::function<void()>;
    using Object = engine::Ref<engine::SceneObject>;

    virtual ~TableShow() = default;

    // --- The piles ---

    virtual void shakeDeck() {}
    virtual void shakePocket(int /*rank*/) {}
    virtual void shakeWild() {}
    virtual void refusePocketCard(int /*rank*/) {}
    virtual void returnToDeck(const NumSuit & /*card*/, Callback landed) { landed(); }
    virtual void announceExtraCards(bool /*deckWasEmpty*/) {}
    virtual void flyExtraCard(const Object & /*origin*/, Callback landed) { landed(); }

    // --- The table ---

    // Between these two, only the table's cards can be tapped.
    virtual void blockUI() {}
    virtual void unblockUI() {}
    virtual void forbidLeaving() {}
    virtual void showFireModeCard(Callback played) { played(); }
    virtual void announcePocketPower(Callback announced) { announced(); }
    virtual void explainPocketPower() {}
};
