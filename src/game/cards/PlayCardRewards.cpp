#include "data/markup/MarrowenMLNode.h"
#include "game/cards/CardShow.h"
#include "game/cards/PlayCard.h"

namespace {

void addTo(MarrowenML::Node &sum, const PlayCard::Reward &reward) {
    if (!sum)
        sum = MarrowenML::Make(engine::ValueList());
    sum->merge(reward);
}

} // namespace

bool PlayCard::checkCardClean() const {
    return _trap == Trap::None && !_chest && _coins == 0 && _cardInfo->suit() != Suit::Pocket;
}

void PlayCard::addCoin(int addCoins) {
    _coins = addCoins;
    _show->showCoins();
}

void PlayCard::addChest() {
    _chest = true;
    _show->showChest();
}

void PlayCard::addReward(const Reward &reward) {
    addTo(_stampedeReward, reward);
    _show->showGift();
}

void PlayCard::setStampedeMode() {
    _stampedeMode = true;
    _show->showFire();
}

void PlayCard::addPowerupReward(const Reward &reward, const Object &rewardChicklet) {
    addTo(_buffaloReward, reward);
    _show->catchPowerupReward(rewardChicklet);
}

void PlayCard::addCollectionItemToPlayArea(const Object &rewardChicklet, Callback finish, float delay) {
    _show->catchCollectionPiece(rewardChicklet, delay, std::move(finish));
}

void PlayCard::setDoubleXPCard(const engine::Ref<SharedXp> &xp) {
    _doubleXpCard = true;
    _show->awaitDoubleXp(xp);
}

void PlayCard::doubleXpReachedCard() {
    _show->catchDoubleXp();
}

void PlayCard::tossFromPocket(int pocketToggleIndex, float delay, Callback callback) {
    _show->tossFromPocket(pocketToggleIndex, delay, std::move(callback));
}

void PlayCard::playPocketAnimation() {
    _game->after(0.5f, this, [this] { _show->pulse(); });
}

// On a new view.
void PlayCard::showRewards() {
    if (_chest)
        _show->showChest();
    if (_coins > 0)
        _show->showCoins();
    if (_stampedeMode)
        _show->showFire();
}

// A card that is played again after an undo gives chest, coins and double points again. Gifts and what a herd has left
// are paid once, however often they are reported.
void PlayCard::handOverRewards() {
    if (_chest)
        _game->collectChest();
    if (const auto gift = std::exchange(_stampedeReward, nullptr))
        _game->collectGift(gift);
    if (const auto reward = std::exchange(_buffaloReward, nullptr))
        _game->collectPowerupReward(reward);
    if (_doubleXpCard)
        _game->startDoubleXp();
}

// Coins count only when they have reached their counter.
PlayCard::Callback PlayCard::coinsLanding() {
    if (_coins == 0)
        return nullptr;
    return [this] { updateCoins(); };
}
