#pragma once

#include "engine/draw/Colour.h"
#include "ui/modals/MonoModal.h"

class ChickletMLToken;
class ChickletPocketCardSlot;
class MarrowenML;
class MonoTray;
class ServerRequest;

namespace engine {
class Button;
class Text;
} // namespace engine

// Offers to fill the empty pockets before a game; the power-up panel opens it. First the server turns the player's
// pocket refills into cards, then the pockets that are still empty are for sale, singly or all at once. When all are
// full, or the player has had enough, the eight cards fly to the panel.
//
// The server's answers are held back until their cards have started to fly, so that a pocket isn't full before its card
// is on the way. Until `release`, the player's rows therefore tell the state before the command.
//
// When the server is slow, the player may play on without its answer, or go back to town.
class ModalFillPocket : public MonoModal {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // The callback runs when it closes, whichever way.
    static engine::Ref<ModalFillPocket> Make(Callback callback);

    void buyIndividual(int pocket);
    void tapFill();
    void fillMax(); // as many pockets as the player can afford, from the lowest
    void tapClose();
    void tapToTown();
    void close() override;

private:
    using Slot = engine::Ref<ChickletPocketCardSlot>;
    using Answer = std::function<void(const ServerRequest &)>;
    using Answered = std::function<void(const std::shared_ptr<ServerRequest> &)>;

    void make(Callback callback);
    void onDestruction() override;
    void updatePocketCost();
    void animateBuyable();
    Slot slotOf(int pocket) const;

    void hold();
    void release();
    // The callback for a command, one at a time. `resume` runs when the answer is there, or late.
    Answered beginAsking(Answer answered, Callback resume);
    void showWaiting(bool waits);
    void showLine(const Object &line);
    void resolve();
    void afterResolve(const ServerRequest &answer);
    void animateResolver();

    bool mayBuy(const std::shared_ptr<MarrowenML> &price, Callback retry);
    Answered beginPurchase(Answer bought);
    void flyWaitingSlots();
    void findNextAndBuy();
    void checkAnimateOut();

    void animateBuy(int pocket, float delay, bool updateCurrency, Callback callback);
    void showPocketCurrency(int amount);
    void animateOut();
    void flyToPanel(const Slot &slot);

    engine::Ref<MonoTray> _pocketTray;
    engine::Ref<ChickletMLToken> _fillAllToken;
    engine::Ref<engine::Button> _pocketFillButton;
    engine::Ref<engine::Button> _closeButton;
    Object _pocketCurrencyArea; // where new cards come from
    engine::Ref<engine::Text> _pocketCurrencyText;
    Object _pitch;
    Object _refusal; // takes its place after a purchase that the server has refused
    Object _waiting; // takes it while the server is slow
    Object _toTown;  // and this one that of the button that fills all
    engine::Colour _dimCards{1, 1, 1, 0.5f};

    std::vector<Slot> _pocketCardChicklets;
    std::shared_ptr<MarrowenML> _fillMl; // the price of all empty pockets
    int _pocketCurrencyAmount = 0;       // as shown
    std::vector<int> _converted;
    int _flying = 0;       // cards on their way into a slot
    bool _maxOut = false;  // it goes on buying by itself
    bool _leaving = false; // the cards fly to the panel
    bool _asking = false;  // the server hasn't answered yet
    Callback _pause;       // releases the answers
    Callback _callback;
};
