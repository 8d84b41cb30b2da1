/*
 * Lays out one token of the reward ring and flies it inwards. `setToken` lets the base class fill
 * the cell, then tilts the icons of the two rewards that are drawn as cards. The flight needs only
 * one axis: the token moves in the space of the turned cell, so bringing its local x to 0 takes it
 * along the spoke at any angle.
 */
#include "postgame/panels/ChickletPostGameStreakReward.h"

#include "contract/Currency.h"
#include "contract/PowerupId.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(ChickletPostGameStreakReward, ChickletMLToken) {
    field("_mlToken", &ChickletPostGameStreakReward::_mlToken).required();
}

void ChickletPostGameStreakReward::setToken(const std::shared_ptr<MarrowenMLLeaf> &token) {
    ChickletMLToken::setToken(token);
    // The base class ignores a null token and keeps the one before, so the field is tested here,
    // not the argument.
    if (_token)
        checkToken();
}

void ChickletPostGameStreakReward::checkToken() {
    const auto is = [this](std::string_view rowSet, int key) {
        return entry("rowSet") == rowSet && entry("rowKey") == std::to_string(key);
    };
    if (is("power_ups", PowerupId::WildCard) || is("currencies", Currency::ClubDraws))
        setCardSprite();
}

void ChickletPostGameStreakReward::setCardSprite() {
    _aToBFrom->transform().setAngle(45);
    _aToBFrom->parent()->transform().setSize({192, 192});
}

void ChickletPostGameStreakReward::animateRewardIn(float delay, Callback callback) {
    Sequence flight = Sequence::make();
    flight.wait(delay)
        .call(this, [] { SoundPlayer::PlaySound("Generic/items_popping_up", 0.6f); })
        .append(moveLocalX(_mlToken, 0, 0.5f))
        .join(scale(_mlToken, 0, 0.5f));
    if (callback)
        flight.onComplete(this, std::move(callback));
}

void ChickletPostGameStreakReward::lateUpdate() {
    // In a cell turned to 90 the token gets -90, which adds up to upright.
    _mlToken->transform().setAngle(-object().transform().angle());
}
