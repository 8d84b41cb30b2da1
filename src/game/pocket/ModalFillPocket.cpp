/*
 * Runs the refill dialog as a chain of server commands and card flights. Opening either turns
 * refills into cards first or goes straight to the sale. Each command goes through beginAsking,
 * which holds back the player's rows, and a successful answer starts its flights before release
 * lets the rows change. `_asking` and `_flying` mark work under way; checkAnimateOut reads them
 * after a purchase is answered and after each bought card lands, and then buys on, stays open or
 * leaves. Leaving sends the cards to the panel, and closing releases whatever is still held before
 * the callback runs.
 */
#include "game/pocket/ModalFillPocket.h"

#include "contract/PowerupId.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenML.h"
#include "data/markup/ResolveML.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "engine/value/Convert.h"
#include "game/pocket/ChickletPocketCardSlot.h"
#include "game/pocket/ModalFillPocketConfirm.h"
#include "game/pocket/Pockets.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "postgame/payouts/ChickletMLToken.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/animation/ABAnimation.h"
#include "ui/input/ModalBlocker.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr float longestHold = 10;
// After this many seconds without an answer, the waiting line and the way to town replace the
// pitch and the fill button.
constexpr float secondsOfPatience = 1.5f;
constexpr float flightTime = 0.5f;
constexpr float leavingTime = 1.3f;
constexpr glm::vec2 smallCard{75, 96};

// A pocket card in front of everything.
Ref<SceneObject> pictureOf(int rank) {
    // The card table is keyed one above the rank, so the pocket of rank 2 takes its sprite from
    // row 3.
    return ABAnimation::SpriteMaker(TypeSelect::Select("power_up_cards", rank + 1)->getString("sprite"));
}

// The size at which the picture covers that place.
glm::vec2 sizeFor(const SceneObject &picture, const SceneObject &place) {
    // Goes through world size, since the two objects may be scaled differently: a place 100 wide
    // at world scale 0.5 needs a picture 200 wide if the picture's own world scale is 0.25.
    const Transform &at = place.transform();
    return at.rect().size() * glm::vec2(at.worldScale()) / glm::vec2(picture.transform().worldScale());
}

} // namespace

REGISTER(ModalFillPocket, MonoModal) {
    field("_pocketTray", &ModalFillPocket::_pocketTray).required();
    field("_fillAllToken", &ModalFillPocket::_fillAllToken).required();
    field("_pocketFillButton", &ModalFillPocket::_pocketFillButton).required();
    field("_closeButton", &ModalFillPocket::_closeButton).required();
    field("_pocketCurrencyArea", &ModalFillPocket::_pocketCurrencyArea).required();
    field("_pocketCurrencyText", &ModalFillPocket::_pocketCurrencyText).required();
    field("_pitch", &ModalFillPocket::_pitch).required();
    field("_refusal", &ModalFillPocket::_refusal).required();
    field("_waiting", &ModalFillPocket::_waiting).required();
    field("_toTown", &ModalFillPocket::_toTown).required();
    field("_dimCards", &ModalFillPocket::_dimCards);
    method("tapFill", &ModalFillPocket::tapFill);
    method("tapClose", &ModalFillPocket::tapClose);
    method("tapToTown", &ModalFillPocket::tapToTown);
}

// --- Opening ---

Ref<ModalFillPocket> ModalFillPocket::Make(Callback callback) {
    const auto modal = open<ModalFillPocket>("modal/ModalFillPocket");
    modal->make(std::move(callback));
    return modal;
}

void ModalFillPocket::make(Callback callback) {
    _callback = std::move(callback);
    _pocketFillButton->setInteractable(false);
    if (const auto game = Game::Context<PlayState>())
        listen(game->onQuitConfirm, [this] { close(); });
    _pocketCardChicklets = ChickletPocketCardSlot::FillTray(*_pocketTray, [this](int rank) { buyIndividual(rank); });
    updatePocketCost();
    // While cards fly, the rows change because of this dialog's own purchases, and the prices are
    // brought up to date by beginPurchase, animateResolver or checkAnimateOut instead.
    listen((*Game::Me())["power_ups"]->onUpdate, [this](const auto &) {
        if (_flying == 0) // a pocket was filled from elsewhere
            updatePocketCost();
    });
    showPocketCurrency(Pockets::refills());
    // Refills are used up before anything is priced for sale, so that nobody pays for a pocket
    // that a refill would have filled.
    if (_pocketCurrencyAmount > 0)
        resolve();
    else
        animateBuyable();
}

void ModalFillPocket::updatePocketCost() {
    _fillMl = PowerupManager::getTotalPocketCost();
    _fillAllToken->setToken(Helpers::FirstToken(_fillMl));
    for (const Slot &slot : _pocketCardChicklets)
        slot->showPrice();
}

// The shown amount is kept apart from the stock: the stock drops at once on release, while this
// number goes down by one as each converted card lands.
void ModalFillPocket::showPocketCurrency(int amount) {
    _pocketCurrencyAmount = amount;
    _pocketCurrencyText->setText(std::to_string(amount));
}

// Opens the sale. Until this runs the fill button can't be pressed, which also tells showWaiting
// that closing isn't allowed yet.
void ModalFillPocket::animateBuyable() {
    _pocketFillButton->setInteractable(true);
    TapPause::On(_pocketFillButton->object(), TapPause::costly); // the dialog comes by itself
    _closeButton->setInteractable(true);
    int shown = 0;
    // The buttons slide out one after another, 0.2 seconds apart: the third empty pocket starts at
    // 0.4, whichever rank it has.
    for (const int rank : Pockets::emptyRanks())
        slotOf(rank)->animateButton(0.2f * float(shown++));
}

ModalFillPocket::Slot ModalFillPocket::slotOf(int pocket) const {
    // Slots lie in rank order, so the distance from the first pocket is the index. A rank outside
    // the eight pockets throws here.
    return _pocketCardChicklets.at(std::size_t(pocket - PowerupId::FirstPocketCard));
}

// --- Holding the answers ---

void ModalFillPocket::hold() {
    _pause = ServerRequest::ProcessResponsesPause(longestHold);
}

void ModalFillPocket::release() {
    // The member is emptied before the call, so a second release does nothing. The closing paths
    // rely on that, because they call it without knowing whether answers are held.
    if (const Callback resume = std::exchange(_pause, nullptr))
        resume();
}

// --- Asking the server ---

ModalFillPocket::Answered ModalFillPocket::beginAsking(Answer answered, Callback resume) {
    // From here to the answer mayBuy refuses further purchases, so there is at most one command
    // and one `_pause` at a time.
    _asking = true;
    hold();
    showLine(_pitch);
    const Delay waiting = after(secondsOfPatience, this, [this, resume] {
        // Gives the controls back after the wait although `_asking` stays set: the player can
        // close or go to town, but can't buy again.
        resume();
        showWaiting(true);
    });
    return [this, modal = Ref(this), waiting, resume, answered](const ServerRequest::Ref &answer) {
        // The answer can arrive after the dialog is gone or while its cards fly out. No new
        // flights may start then, so `answered` is skipped and only the stock and the panel are
        // brought up to date.
        if (modal && !_leaving) {
            Delay(waiting).cancel();
            // With a slow answer this is the second call of `resume`, as the delay has already
            // made the first.
            resume();
            _asking = false;
            // Has to come before `answered`, because it puts the pitch back and would otherwise
            // hide a refusal line shown there.
            showWaiting(false);
            return answered(*answer);
        }
        // The panel reads the player's rows, so they must be let through before it is updated.
        if (modal)
            release();
        if (const auto panel = Pockets::panel()) // the player didn't wait for the card
            panel->updatePocketCards();
    };
}

void ModalFillPocket::showWaiting(bool waits) {
    showLine(waits ? _waiting : _pitch);
    // Closing is possible while the server is slow, even during the opening conversion. Once the
    // answer is there, it depends on whether the sale has opened.
    _closeButton->setInteractable(waits || _pocketFillButton->interactable());
    if (!waits && _toTown->isActive()) // the price comes back where "No, thanks" has been
        TapPause::On(_pocketFillButton->object(), TapPause::costly);
    _pocketFillButton->object().setActive(!waits);
    _toTown->setActive(waits);
}

void ModalFillPocket::showLine(const Object &line) {
    // Exactly the given line stays visible; the three share one place.
    for (const Object &each : {_pitch, _refusal, _waiting})
        each->setActive(each == line);
}

// --- Refills ---

void ModalFillPocket::resolve() {
    _closeButton->setInteractable(false);
    // Nothing was paused for this command, so there is nothing to resume and an empty function is
    // passed.
    Server::PocketResolve{beginAsking([this](const ServerRequest &answer) { afterResolve(answer); }, [] {})};
}

void ModalFillPocket::afterResolve(const ServerRequest &answer) {
    // Failed conversion isn't reported; the dialog goes on to the sale with the pockets as they
    // are.
    if (!answer.succeeded()) {
        release();
        return animateBuyable();
    }
    _converted = Pockets::converted(answer);
    after(0.75f, this, [this] { animateResolver(); });
}

void ModalFillPocket::animateResolver() {
    // The flights follow one another without overlap. With three cards they start at 0, 0.5 and 1
    // second, the last lands at 1.5, and the next step comes at 2.
    float delay = 0;
    for (const int rank : _converted) {
        animateBuy(rank, delay, true, nullptr);
        delay += flightTime;
    }
    // Only now may the rows change: animateBuy has marked each slot as animating, so it stays grey
    // until its card lands although the stock says it is full.
    release();
    updatePocketCost();
    after(delay + flightTime, this, [this] { Pockets::emptyRanks().empty() ? animateOut() : animateBuyable(); });
}

// --- Buying ---

// Whether to buy now. A player who can't afford the price is helped to, and `retry` runs if that works out.
bool ModalFillPocket::mayBuy(const std::shared_ptr<MarrowenML> &price, Callback retry) {
    if (_asking || isPaused()) // one purchase at a time, and none while leaving
        return false;
    if (PriceCheck::canPay(price))
        return true;
    const auto again = [modal = Ref(this), retry = std::move(retry)] {
        // The way to more currency may outlast the dialog. `retry` starts the purchase from the
        // top, so the pocket, the price and the pause are checked afresh.
        if (modal)
            retry();
    };
    ResolveML(price, again, nullptr);
    return false;
}

// `bought` starts the flights.
ModalFillPocket::Answered ModalFillPocket::beginPurchase(Answer bought) {
    const auto answered = [this, bought](const ServerRequest &answer) {
        if (answer.succeeded()) {
            // Starting the flights first raises `_flying`, so the checkAnimateOut below returns at
            // once and leaves the decision to the last card that lands.
            bought(answer);
        } else {
            // A refusal ends the automatic buying; otherwise checkAnimateOut would send the next
            // purchase straight away.
            _maxOut = false;
            _refusal->component<Text>()->setKey(std::string(PriceCheck::refusalKey(answer)));
            showLine(_refusal);
            shakeAnchored(_refusal, 0.4f, glm::vec2(14, 0));
        }
        release();
        updatePocketCost();
        checkAnimateOut();
    };
    // Input is paused as the command goes out, and the returned function resumes it on the answer
    // or when patience runs out.
    return beginAsking(answered, interactabilityPause());
}

void ModalFillPocket::buyIndividual(int pocket) {
    const auto price = slotOf(pocket)->price();
    if (!Pockets::isEmpty(pocket) || !mayBuy(price, [this, pocket] { buyIndividual(pocket); }))
        return;
    const auto bought = [this](const ServerRequest &answer) {
        // The flight goes to the pocket named in the answer, not to the one that was asked for.
        const int rank = convert::toInt32(answer.parsed()["pocket"]);
        animateBuy(rank, 0, false, [this] { checkAnimateOut(); });
    };
    Server::PocketBuy(pocket, beginPurchase(bought), PriceCheck::shown(price));
}

void ModalFillPocket::tapFill() {
    if (!Pockets::emptyRanks().empty() && mayBuy(_fillMl, [this] { tapFill(); }))
        Server::PocketBuyAll(beginPurchase([this](const ServerRequest &) { flyWaitingSlots(); }),
                             PriceCheck::shown(_fillMl));
}

void ModalFillPocket::flyWaitingSlots() {
    int started = 0;
    // The slots still waiting for a card are the ones just paid for. They overlap in flight, 0.3
    // seconds apart, so the fourth starts at 0.9.
    for (const Slot &slot : _pocketCardChicklets)
        if (slot->animatable)
            animateBuy(slot->pocketNum(), 0.3f * float(started++), false, [this] { checkAnimateOut(); });
}

void ModalFillPocket::fillMax() {
    // One command for everything if the money suffices. Otherwise pockets are bought singly, and
    // checkAnimateOut keeps the chain going after each landing.
    if (PriceCheck::canPay(_fillMl))
        return tapFill();
    _maxOut = true;
    findNextAndBuy();
}

void ModalFillPocket::findNextAndBuy() {
    if (const std::vector<int> empty = Pockets::emptyRanks(); !empty.empty())
        buyIndividual(empty.front());
}

// Decides nothing while a purchase or a card is under way: the last of them asks again.
void ModalFillPocket::checkAnimateOut() {
    // With three cards in the air, the first two landings find `_flying` at 2 and 1 and return;
    // the third finds 0 and decides.
    if (_flying > 0 || _asking || isPaused())
        return;
    const std::vector<int> empty = Pockets::emptyRanks();
    updatePocketCost();
    // Leaves when no pocket is empty, or when the automatic buying can't afford the lowest empty
    // one. Without `_maxOut` the dialog stays open for the player to choose.
    if (empty.empty() || (_maxOut && !PriceCheck::canPay(PowerupManager::getPocketCost(empty.front())))) {
        _pocketFillButton->setInteractable(false);
        animateOut();
    } else if (_maxOut) {
        findNextAndBuy();
    }
}

void ModalFillPocket::animateBuy(int pocket, float delay, bool updateCurrency, Callback callback) {
    const Slot slot = slotOf(pocket);
    // The slot is marked before its button goes, and `_flying` counts the card from now on, its
    // delay included, so staggered cards can't be overlooked.
    slot->setAnimating(true);
    slot->setBuyable(false);
    ++_flying;

    const Object card = pictureOf(pocket);
    card->transform().setSizeDelta(smallCard);
    const glm::vec2 size = sizeFor(*card, *slot->pocketHolder());
    // The card is a separate object in front of the dialog, so one still in the air has to be
    // removed when the dialog closes.
    onClose.listen(card.get(), [card] { card->destroy(); });
    after(delay, this, [] { SoundPlayer::PlaySound("Generic/storePurchase"); });
    Sequence flight = ABAnimation::SetUpArt(card, _pocketCurrencyArea);
    ABAnimation::Anim_TossUp(flight, card, slot->pocketHolder(), flightTime)
        .insert(0, resize(card, size, flightTime))
        .insert(0, spin(card, 720, flightTime).ease(Ease::Linear))
        .delay(delay)
        .onComplete(this, [=, this] {
            card->destroy();
            // The count goes down before the callback, since checkAnimateOut would otherwise take
            // this card for one still flying.
            --_flying;
            slot->setGreyedOut(false);
            if (updateCurrency)
                showPocketCurrency(_pocketCurrencyAmount - 1);
            if (callback)
                callback();
        });
}

// --- Leaving ---

void ModalFillPocket::tapClose() {
    // No question while an answer is due: the player who leaves then has already chosen to buy.
    const bool asksFirst = !_asking && Helpers::settingBool(SettingId::OfferFullPocket, false) &&
                           PriceCheck::canPay(PowerupManager::getPocketCost(PowerupId::FirstPocketCard));
    if (!asksFirst)
        return animateOut();
    const Ref modal(this);
    const auto question = ModalFillPocketConfirm::Make([modal] { modal->fillMax(); }, [modal] { modal->animateOut(); });
    // The result is null when there was nothing to offer, and animateOut has then already run. An
    // open question must go together with this dialog.
    if (question)
        onClosing.listen(question.get(), [question] { question->close(); });
}

void ModalFillPocket::tapToTown() {
    if (const auto game = Game::Context<PlayState>())
        game->quitConfirmed();
}

// The window and its shade clear away, so that the cards are seen to land.
void ModalFillPocket::animateOut() {
    // Leaving happens once, however many paths lead here. The flag also makes beginAsking's
    // handler treat a later answer as one nobody waited for.
    if (std::exchange(_leaving, true))
        return;
    interactabilityPause();
    for (const Slot &slot : _pocketCardChicklets)
        flyToPanel(slot);
    fade(rootCanvasGroup(), 0, 0.25f);
    fade(object().component<ModalBlocker>()->blocker()->component<Image>(), 0, 0.4f);
    // As long as the cards' flight, so that closing, which destroys the pictures, doesn't come
    // before they reach the panel.
    after(leavingTime, this, [this] { close(); });
}

void ModalFillPocket::flyToPanel(const Slot &slot) {
    const auto panel = Pockets::panel();
    if (!panel)
        return;
    const Object place = panel->pocketCards().at(std::size_t(slot->pocketNum() - PowerupId::FirstPocketCard));
    const Object card = pictureOf(slot->pocketNum());
    // A pocket that is still empty sends a dimmed card, so the panel isn't shown a card the player
    // doesn't own.
    if (slot->buyable())
        card->component<Image>()->setColour(_dimCards);
    // The picture starts exactly over the slot and takes on the size of the panel's place on the
    // way; the slot's own card is hidden below so that it isn't seen twice.
    card->transform().setSizeDelta(sizeFor(*card, *slot->pocketHolder()));
    card->transform().setWorldPosition(ScreenPosition(slot->pocketHolder()).position());
    ABAnimation::Anim_SimpleMove(Sequence::make(), card, place, leavingTime)
        .insert(0, resize(card, sizeFor(*card, *place), leavingTime).ease(Ease::OutQuint));
    onClose.listen(card.get(), [card] { card->destroy(); });
    slot->pocketHolder()->setActive(false);
}

void ModalFillPocket::close() {
    release(); // whoever is called shall find the cards that were paid for
    // Emptied before the call, so that closing again, even from within the callback, doesn't run
    // it twice.
    if (const Callback callback = std::exchange(_callback, nullptr))
        guarded(callback);
    MonoModal::close();
}

// Covers a dialog that is destroyed without close(), which would otherwise leave the answers held.
void ModalFillPocket::onDestruction() {
    MonoModal::onDestruction();
    release();
}
