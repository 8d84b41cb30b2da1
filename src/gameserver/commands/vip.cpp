// The player's VIP level, which follows from the points of a currency.
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"

namespace gameserver {

static void reachVipLevel(Command &command) {
    const std::int64_t points =
        command.row("currencies", std::to_string(command.setting("vip_currency"))).number("amount");
    for (const auto [id, level] : command.tables.rows("vips"))
        if (level["points"].integer() <= points && level["id"].integer() > command.user().number("vip_level"))
            command.user().set("vip_level", level["id"]);
}

static const Handlers handlers{{"VipLevelUp", reachVipLevel}};

} // namespace gameserver
