#include "gameserver/hosting/LocalPlay.h"

#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "gameserver/GameServer.h"

void gameserver::servePlayersOfThisDevice(std::string_view host) {
    using engine::Folder;
    GameServer::Setup setup;
    setup.assets = Folder::resources().path("gameserver");
    setup.players = Folder::persistent().path("players.db");
    // A mistake in a game table is logged with its line; the player then meets a town that can't be reached.
    engine::guarded([&] { GameServer::serve(host, setup); });
}
