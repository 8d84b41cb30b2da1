/*
 * Opens the rating dialog only when both tests pass: `mayAsk` looks at the platform, the time
 * since launch and a setting, `isDue` at the player's stored answer and its age. When either fails
 * the callback runs at once, so whoever waits for it isn't held up.
 */
#include "platform/rating/RatingGet.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "platform/rating/ModalRating.h"
#include "platform/rating/RatingState.h"

using namespace engine;

namespace {

bool wasSettledBefore() {
    const auto personal = Game::Me()->personal();
    return personal->getInt("rating") > 0 || personal->getInt("rating_done") == 1 ||
           personal->getInt("rating_next_popup_time") > 0;
}

// Strictly older: for one day, an answer stamped 1,000,000 counts from 1,086,401 on.
bool answeredDaysAgo(int days) {
    return Game::Me()->personal()->getInt("rating_time") < ServerTime::get() - days * 24 * 60 * 60;
}

bool isDue() {
    switch (Helpers::MyRatingState()) {
    case RatingState::NeverAsked:
        if (!wasSettledBefore())
            return true;
        // Stored so that the next look falls into the default case and stays silent, without
        // checking those columns again.
        Helpers::SendRatingState(RatingState::SettledBefore);
        return false;
    case RatingState::NotEnjoying:
        return answeredDaysAgo(3);
    case RatingState::Enjoying:
    case RatingState::FiveStars:
    case RatingState::RemindLater:
        return answeredDaysAgo(1);
    default:
        return false;
    }
}

} // namespace

REGISTER(RatingGet, Component) {
    field("doNotPopupWithingSecondsOfLaunch", &RatingGet::doNotPopupWithingSecondsOfLaunch);
}

void RatingGet::run(const std::function<void()> &callback) {
    if (mayAsk() && isDue())
        ModalRating::Make()->then(this, callback);
    else
        callback();
}

bool RatingGet::mayAsk() const {
    if (Config::DistributionPlatform() == DistributionPlatform::FacebookCanvas ||
        Time::sinceStart() < doNotPopupWithingSecondsOfLaunch)
        return false;
    // Without the setting there is no condition to meet.
    return !Helpers::SettingExists("rating_ask_req_ml") || Helpers::settingMML("rating_ask_req_ml")->canAfford();
}
