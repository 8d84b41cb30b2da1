#include "postgame/payouts/ChickletMLTokenCardReward.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/scoring/ScoreManager.h"
#include "game/stampede/SharedFireModeCard.h"
#include "postgame/report/RewardManager.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/animation/ABAnimation.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(ChickletMLTokenCardReward, ChickletMLToken) {
    field("_spriteObj", &ChickletMLTokenCardReward::_spriteObj).required();
}

void ChickletMLTokenCardReward::aToB(Callback callback, float speed) {
    _callback = std::move(callback);
    after(float(object().siblingIndex()) * speed, this, LocalCoinManager::Awaited([this] { animateOut(); }));
}

void ChickletMLTokenCardReward::animateOut() {
    if (const auto card = object().componentAbove<SharedFireModeCard>()) {
        card->playShakeAnimation();
        if (!credit())
            return ChickletMLToken::aToB(_callback, 0.6f);
    }
    if (entry("rowSet") == "collection_items")
        SoundPlayer::PlaySound("Generic/Rise07");
    const Callback counting = credit();
    _spriteObj->transform().setSize({64, 64});
    ABAnimation::Burst_Sprite(Sequence::make(), ABAnimation::Anim_BurstSuck, _sprite,
                              _aToBFrom ? _aToBFrom : _spriteObj, counting ? "scoreText" : "barMinStreakText",
                              _amount >= 1 ? 1 : 0, 1, 0.1f)
        .onComplete(nobody, inTurn(_callback, counting));
}

// What the round must be told when the icon arrives; null for most rewards. The card may be gone by then.
ChickletMLToken::Callback ChickletMLTokenCardReward::credit() const {
    if (entry("rowSet") == "currencies" && entry("rowKey") == std::to_string(Currency::TournamentPoints))
        return ScoreManager::Landing(convert::toInt32(_amount));
    if (entry("rowSet") == "collection_items" && _type)
        return LocalCoinManager::Awaited([rewards = Game::Context<RewardManager>(),
                                          item = CollectionItem{_type->getInt("collection_id"), _type->id()}] {
            if (rewards)
                rewards->gotCollectionItem(item);
        });
    return nullptr;
}
