/*
 * Settles who brought the player before the start goes on. The callback runs on each path: at once
 * if there is nothing to do, after the server's answer on devices, and without waiting for it on
 * the web.
 */
#include "social/referrals/ReferralCheck.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/start/RunParameters.h"
#include "data/player/User.h"
#include "engine/value/Convert.h"
#include "server/commands/catalogue/SocialCommands.h"

void ReferralCheck::Run(const std::function<void()> &callback) {
    if (!Game::Me() || Game::Me()->personal()->getInt("attribution") != 0)
        return callback();
    if (Config::HardwarePlatform() != HardwarePlatform::WebGL) {
        ServerBase::AttributionReferralCheck([callback](const auto &) { callback(); });
        return;
    }
    const auto referrer = engine::convert::parseInteger(RunParameters::LaunchParam("ref"));
    // A launch parameter that gives no number is sent as no referrer, so the server hears from the
    // player in either case.
    ServerBase::ReferralAttribution(referrer ? std::optional(std::to_string(*referrer)) : std::nullopt, nullptr);
    callback();
}
