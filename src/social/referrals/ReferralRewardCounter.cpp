/*
 * Keeps a badge in step with the number of pending referral prizes: the label is looked up once at
 * creation, then filled from the current count and again whenever the attribution context reports
 * a change.
 */
#include "social/referrals/ReferralRewardCounter.h"

#include "core/contexts/Game.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "social/referrals/ReferralAttribution.h"

using namespace engine;

REGISTER(ReferralRewardCounter, Component) {
    field("_counter", &ReferralRewardCounter::_counter).required();
}

void ReferralRewardCounter::created() {
    _text = _counter->componentBelow<Text>();
    _counter->setActive(false);
}

void ReferralRewardCounter::started() {
    const auto referrals = Game::Context<ReferralAttribution>();
    // Without the context the badge stays hidden, as `created` left it.
    if (!referrals)
        return;
    setTo(referrals->pendingPrizeCount());
    listen(referrals->onPendingPrizeCountChange, [this](int count) { setTo(count); });
}

void ReferralRewardCounter::setTo(int count) {
    _counter->setActive(count != 0);
    _text->setText(std::to_string(count));
}
