#pragma once

#include "game/table/TableShow.h"

namespace engine {
class Component;
}

class SharedBlocker;
class SharedBlockingText;
class SharedObjectManager;

// Shows what happens to the table and the piles with the views of the play context.
class TableOnScreen : public TableShow {
public:
    // `owner` is a component of the play context; no callback comes after it has gone.
    explicit TableOnScreen(engine::Component &owner) : _owner(owner) {}

    void shakeDeck() override;
    void shakePocket(int rank) override;
    void shakeWild() override;
    void refusePocketCard(int rank) override;
    void returnToDeck(const NumSuit &card, Callback landed) override;
    void announceExtraCards(bool deckWasEmpty) override;
    void flyExtraCard(const Object &origin, Callback landed) override;

    void blockUI() override;
    void unblockUI() override;
    void forbidLeaving() override;
    void showFireModeCard(Callback played) override;
    void announcePocketPower(Callback announced) override;
    void explainPocketPower() override;

private:
    SharedObjectManager &views() const;
    Callback owned(Callback callback) const;
    void holdPile(bool held);
    void popUpDeleted() { _pocketCardPopUpMessage = false; }

    engine::Component &_owner;
    bool _pocketCardPopUpMessage = false; // the mark over a refused pocket card is up
    engine::Ref<SharedBlockingText> _blockingText;
    engine::Ref<SharedBlocker> _sharedBlocker;
};
