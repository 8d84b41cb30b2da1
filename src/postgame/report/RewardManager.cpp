#include "postgame/report/RewardManager.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "engine/object/Register.h"
#include "engine/value/Json.h"
#include "game/scoring/StreakManager.h"

using namespace engine;

namespace {

void addTo(RewardManager::ML &total, const RewardManager::ML &reward) {
    if (!total)
        total = MarrowenML::Make(ValueList());
    if (reward)
        total->merge(reward);
}

std::string asJson(const RewardManager::ML &reward) {
    return reward ? json::encode(reward->asArray()) : "[]";
}

} // namespace

REGISTER(RewardManager, Component) {}

void RewardManager::spiltStampedeReward(const ML &stampedeML) {
    ValueList main, gifts;
    bool giftsNext = true;
    for (const ML &token : Helpers::TokensOf(stampedeML)) {
        const auto leaf = std::dynamic_pointer_cast<MarrowenMLLeaf>(token);
        if (!leaf)
            continue;
        if (!Helpers::IsDivisible(*leaf)) {
            (std::exchange(giftsNext, !giftsNext) ? gifts : main).add(leaf->data());
            continue;
        }
        const auto half = leaf->copy();
        if (const int amount = int(leaf->target()); amount > 1) {
            half->setData("target", amount / 2);
            main.add(half->data());
        }
        gifts.add(half->data());
    }
    _stampedeModeMainML = MarrowenML::Make(main);
    _stampedeModeGiftsML = MarrowenML::Make(gifts);
}

void RewardManager::collectedMainStampedeML() {
    addToStampedeML(_stampedeModeMainML);
}

void RewardManager::addToStampedeML(const ML &ml) {
    addTo(_totalStampedeRewardsEarned, ml);
}

void RewardManager::addToPowerupRewardML(const ML &ml) {
    addTo(_powerupRewardML, ml);
}

void RewardManager::gotCollectionItem(const CollectionItem &item) {
    if (item.collectionID != 0)
        _collectionPieces.push_back(item);
}

RewardManager::ML RewardManager::stampedeRewardsOfWin() const {
    ML rewards;
    for (const ML &token : Helpers::TokensOf(_totalStampedeRewardsEarned))
        addTo(rewards, token);
    if (Game::Context<StreakManager>()->streakTwoReached())
        for (const ML &token : Helpers::TokensOf(_stampedeModeMainML))
            if (Helpers::IsCurrency(*token, Currency::TournamentPoints))
                addTo(rewards, token);
    return rewards;
}

std::string RewardManager::getStampedeRewardStringWithoutXP() const {
    ML reported;
    for (const ML &token : Helpers::TokensOf(_totalStampedeRewardsEarned))
        if (!Helpers::IsCurrency(*token, Currency::TournamentPoints))
            addTo(reported, token);
    return asJson(reported);
}

std::string RewardManager::getPowerupRewardsString() const {
    return asJson(_powerupRewardML);
}
