// Screens that the table "asset_bundle_invocations" opens at places of the game: how often each was opened.
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"

namespace gameserver {

namespace {

// The columns of the player's row that say how often a screen was opened, and when that no longer counts.
std::string timesOpened(const engine::Value &screen) {
    return "abi_" + std::string(screen["unique_name"].text());
}
std::string expiryOf(const engine::Value &screen) {
    return timesOpened(screen) + "_exp";
}

void countScreen(Command &command) {
    const engine::Value screen = command.offer("asset_bundle_invocations", "assetBundleInvocationType");
    Row &personal = command.personal();
    Command::require(personal.number(timesOpened(screen)) < screen["max_invokes"].integer(), "opened often enough");
    personal.add(timesOpened(screen), 1).set(expiryOf(screen), screen["end_time"].integer());
}

// A screen that the table later brings back counts from the beginning.
void forgetExpiredScreens(Command &command) {
    Row &personal = command.personal();
    for (const auto [id, screen] : command.tables.rows("asset_bundle_invocations"))
        if (const std::int64_t expiry = personal.number(expiryOf(screen)); 0 < expiry && expiry < command.now)
            personal.set(timesOpened(screen), 0).set(expiryOf(screen), 0);
}

} // namespace

static const Handlers handlers{
    {"AssetBundleInvoked", countScreen},
    {"AssetBundleInvokerExpired", forgetExpiredScreens},
};

} // namespace gameserver
