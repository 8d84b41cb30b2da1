/*
 * Registers the club commands that need nothing but a callback, and builds the two that take more
 * work than a template alias does: founding a club, where a price may have to be resolved first,
 * and inviting a player, whose id is read from a User. In both, the constructor itself starts the
 * sending, so a caller has no object to keep and no second call to make.
 */
#include "server/commands/catalogue/ClubCommands.h"

#include "core/config/Settings.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "server/commands/CommandRegister.h"
#include "server/commands/PriceCheck.h"

using command::encode;

REGISTER_COMMAND(ServerBase::AllianceLeave);
REGISTER_COMMAND(ServerBase::AllianceSync);
REGISTER_COMMAND(ServerBase::AllianceCheckUpdate);
REGISTER_COMMAND(ServerBase::AllianceSeenNews);
REGISTER_COMMAND(ServerBase::AlliancePasscodeReset);
REGISTER_COMMAND(ServerBase::AllianceFillMinRanks);
REGISTER_COMMAND(ServerBase::AllianceTimedAutoPromote);
REGISTER_COMMAND(ServerBase::AllianceIdleDemote);
REGISTER_COMMAND(ServerBase::AllianceGlobalInvite);
REGISTER_COMMAND(Server::ClubInfo);
REGISTER_COMMAND(Server::ClubCollectionDraw);
REGISTER_COMMAND(Server::ClubCollectionConfirm);
REGISTER_COMMAND(Server::ClubCollectionComplete);
REGISTER_COMMAND(Server::ClubCollectionCompleteAll);
REGISTER_COMMAND(Server::ClubCollectionScrap);

ServerBase::AllianceCreate::AllianceCreate(std::string_view name, int joinRules, std::string_view news,
                                           std::string_view description, Callback callback, bool checkAfford,
                                           std::function<void()> declined,
                                           const std::shared_ptr<MarrowenMLNode> &shown) {
    // The price on the button goes before the one from the settings, so the check is made against
    // what the player saw.
    const auto price = shown ? shown : MarrowenML::Make(Helpers::settingString("alliance_create_cost_ml"));
    const ServerData data = extended(PriceCheck::shown(shown), {{"name", encode(name)},
                                                                {"joinRules", encode(joinRules)},
                                                                {"news", encode(news)},
                                                                {"description", encode(description)}});
    // The request may leave only after the constructor has returned, so the closure holds its own
    // copies of callback and data. It needs no pointer to the command, because syncRequest is
    // static.
    PriceCheck::run(
        price, checkAfford, [=] { syncRequest("AllianceCreate", callback, data); }, std::move(declined));
}

// `who` must point to a user, because the id is read from it at once.
ServerBase::AllianceInvite::AllianceInvite(const std::shared_ptr<User> &who, Callback callback) {
    syncRequest("AllianceInvite", std::move(callback), {{"whoId", who->id()}});
}
