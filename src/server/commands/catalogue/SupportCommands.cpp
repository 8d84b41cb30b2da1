/*
 * Sends letters to the staff, either as a ticket or as a mail. What the caller wrote is joined by
 * the player's name, the device and the game's version, all read at the moment of the call. The
 * two differ under the key platform: a ticket gives the distribution platform, a mail the hardware
 * platform.
 */
#include "server/commands/catalogue/SupportCommands.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/device/Device.h"
#include "engine/value/Enum.h"
#include "server/commands/CommandRegister.h"
#include "server/commands/catalogue/EditorCommands.h"

using namespace engine;
using command::encode;

// Both come from EditorCommands.h, which is included for them.
REGISTER_COMMAND(Server::EditorOpen);
REGISTER_COMMAND(Server::EditorTestBegin);

static std::string myName() {
    // There may be no player yet. The letter still goes out then, with an empty name.
    const auto me = Game::Me();
    return me ? me->name() : "";
}

ServerBase::SupportTicketCreate::SupportTicketCreate(std::string_view issueId, std::string_view subject,
                                                     std::string_view message, std::string_view replyEmail,
                                                     int reportedId, Callback callback) {
    // The issueId arrives as supportCategoryTypeId. Only a ticket carries the operating system and
    // a reported id.
    syncRequest("SupportTicketCreate", std::move(callback),
                {{"supportCategoryTypeId", encode(issueId)},
                 {"subject", encode(subject)},
                 {"message", encode(message)},
                 {"replyEmail", encode(replyEmail)},
                 {"name", myName()},
                 {"platform", std::string(enumName(Config::DistributionPlatform()))},
                 {"device", Device::model()},
                 {"version", Config::FullVersion()},
                 {"operatingSystem", Device::operatingSystem()},
                 {"reportedId", encode(reportedId)}});
}

ServerBase::SendSupportEmail::SendSupportEmail(std::string_view title, std::string_view type, std::string_view message,
                                               std::string_view replyEmail, Callback callback) {
    syncRequest("SendSupportEmail", std::move(callback),
                {{"title", encode(title)},
                 {"type", encode(type)},
                 {"message", encode(message)},
                 {"replyEmail", encode(replyEmail)},
                 {"name", myName()},
                 {"platform", std::string(enumName(Config::HardwarePlatform()))},
                 {"device", Device::model()},
                 {"version", Config::FullVersion()}});
}
