/*
 * Goes through the table once and reports a score for the rows that measure the player and have an
 * id for this store.
 */
#include "platform/session/PublishingLeaderboards.h"

#include "core/config/Config.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/services/PlatformUser.h"

using namespace engine;

static Static<bool> started;

// Empty where this distribution has no such leaderboard.
static std::string leaderboardId(const TypeRow &row) {
    const DistributionPlatform distribution = Config::DistributionPlatform();
    if (distribution == DistributionPlatform::GooglePlay)
        return row.getString("google_play");
    return distribution == DistributionPlatform::AppleAppStore ? row.getString("game_center") : "";
}

void PublishingLeaderboards::Submit() {
    // The flag is raised before the table is looked for, so a first call without the table counts
    // too.
    if (std::exchange(*started, true) || !TypeSelect::Exists("leaderboards"))
        return;
    for (const auto &row : TypeSelect::Select("leaderboards")->rows()) {
        const bool measuresPlayer = row->getString("object") == "user" && row->getString("ml").size() > 2;
        // The progress is cast to a whole number for the report.
        if (const std::string id = leaderboardId(*row); measuresPlayer && !id.empty())
            Service<PlatformUser>::get().reportScore(id, std::int64_t(row->getMML("ml")->progress()));
    }
}
