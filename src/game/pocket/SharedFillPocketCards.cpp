/*
 * Shows a panel that first turns refills into cards and then offers the remaining empty pockets
 * for one price. Opening leads to resolve or straight to offerOrClose, and every answer comes back
 * to offerOrClose, which either shows the buttons or closes. `_closing` is set once and stops
 * later answers and retries from reviving the panel. The callback runs last, after the object has
 * been destroyed.
 */
#include "game/pocket/SharedFillPocketCards.h"

#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenML.h"
#include "data/markup/ResolveML.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "game/pocket/ChickletPocketCardSlot.h"
#include "game/pocket/Pockets.h"
#include "game/round/PlayState.h"
#include "postgame/payouts/ChickletMLToken.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/dialogs/Asking.h"
#include "ui/lists/MonoTray.h"

#include <algorithm>

using namespace engine;

REGISTER(SharedFillPocketCards, Component) {
    field("_pocketTray", &SharedFillPocketCards::_pocketTray).required();
    field("_fillAllToken", &SharedFillPocketCards::_fillAllToken).required();
    field("_buttons", &SharedFillPocketCards::_buttons).required();
    field("_pocketCurrencyArea", &SharedFillPocketCards::_pocketCurrencyArea).required();
    field("_pocketCurrencyImage", &SharedFillPocketCards::_pocketCurrencyImage).required();
    field("_pocketCurrencyText", &SharedFillPocketCards::_pocketCurrencyText).required();
    field("_delay", &SharedFillPocketCards::_delay);
    method("tapFill", &SharedFillPocketCards::tapFill);
    method("tapNoFill", &SharedFillPocketCards::tapNoFill);
}

Ref<SharedFillPocketCards> SharedFillPocketCards::Make(Callback callback) {
    const auto panel = Helpers::create<SharedFillPocketCards>("shared/sharedFillPocketCards");
    panel->make(std::move(callback));
    return panel;
}

void SharedFillPocketCards::make(Callback callback) {
    _callback = std::move(callback);
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    // Starts almost at nothing and grows to full size in half a second.
    object().transform().setScale(0.01f);
    scale(this, 1, 0.5f);
    if (const auto game = Game::Context<PlayState>())
        listen(game->onQuitConfirm, [this] { close(); });
    // Without a buy callback, as pockets are sold here only all together.
    ChickletPocketCardSlot::FillTray(*_pocketTray, nullptr);
    // Asks the server only if there is both a refill to spend and a pocket to put it in.
    if (Pockets::refills() > 0 && !Pockets::emptyRanks().empty())
        resolve();
    else
        offerOrClose();
}

void SharedFillPocketCards::resolve() {
    _pocketCurrencyArea->setActive(true);
    Helpers::SetContent(_pocketCurrencyImage,
                        TypeSelect::Select("currencies", Currency::PocketRefills)->getString("sprite"), false);
    _pocketCurrencyText->setText(std::to_string(Pockets::refills()));
    Server::PocketResolve{{this, [this](const ServerRequest::Ref &answer) { afterResolve(*answer); }}};
}

void SharedFillPocketCards::afterResolve(const ServerRequest &answer) {
    if (!answer.succeeded())
        return offerOrClose();
    // The answer has changed the stock by now, so this shows what is left.
    _pocketCurrencyText->setText(std::to_string(Pockets::refills()));
    // Counts the converted ranks whose pocket is now really full, by running each through isEmpty
    // and looking for false.
    const auto filled = std::ranges::count(Pockets::converted(answer), false, Pockets::isEmpty);
    // Leaves time for the filled cards to be seen: with a `_delay` of 0.2 and three cards it waits
    // 0.75 + 0.2 × 4 + 1 = 2.55 seconds.
    after(0.75f + _delay * float(1 + filled) + 1, this, [this] { offerOrClose(); });
}

void SharedFillPocketCards::offerOrClose() {
    const std::vector<int> empty = Pockets::emptyRanks();
    // Also reached from delayed calls and late answers; if the panel is closing already, close()
    // returns at once and no buttons appear.
    if (empty.empty() || _closing)
        return close();
    // Priced anew on each pass, since the conversion may have filled some of the pockets.
    _fillMl = Pockets::priceOf(empty);
    _fillAllToken->setToken(Helpers::FirstToken(_fillMl));
    _pocketCurrencyArea->setActive(false);
    _buttons->setInteractable(true);
    scale(_buttons, 1, 0.25f);
}

void SharedFillPocketCards::tapFill() {
    const Ref panel(this);
    if (!PriceCheck::canPay(_fillMl)) {
        const auto again = [panel] {
            // The player may come back with enough money after the panel has gone or begun to
            // close; buying then would have no place to show its result.
            if (panel && !panel->_closing)
                panel->tapFill();
        };
        ResolveML(_fillMl, again, nullptr);
        return;
    }
    // Blocks a second tap while the command is under way; offerOrClose enables the buttons again
    // if pockets are still empty.
    _buttons->setInteractable(false);
    Server::PocketBuyAll(Asking::orMessage({this, [this](const ServerRequest::Ref &answer) { afterFill(*answer); }}),
                         PriceCheck::shown(_fillMl));
}

void SharedFillPocketCards::afterFill(const ServerRequest &answer) {
    if (answer.succeeded())
        scale(_buttons, 0, 0.5f);
    // After a success there is normally nothing empty and the panel closes. After a failure the
    // same offer is opened again for another try.
    offerOrClose();
}

void SharedFillPocketCards::close() {
    // Several paths can ask for closing, such as quitting the game during the final delay; only
    // the first starts the animation.
    if (std::exchange(_closing, true))
        return;
    _buttons->setInteractable(false);
    // The panel stays for one second so that the full pockets can be seen, then shrinks for 0.3.
    scale(this, 0, 0.3f).delay(1).onComplete(this, [this] {
        // Moved into a local variable because destroying the object may take the member with it,
        // and the callback has to run after that.
        const Callback callback = std::move(_callback);
        object().destroy();
        if (callback)
            callback();
    });
}
