#include "gameserver/hosting/LocalPlay.h"

#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "gameserver/GameServer.h"

std::shared_ptr<gameserver::GameServer> gameserver::servePlayersOfThisDevice(std::string_view host) {
    using engine::Folder;
    GameServer::Setup setup;
    setup.assets = Folder::resources().path("gameserver");
    setup.players = Folder::persistent().path("players.db");
    // A mistake in a game table is logged with its line; the player then meets a town that can't be reached.
    std::shared_ptr<GameServer> server;
    engine::guarded([&] { server = GameServer::serve(host, setup); });
    return server;
}

void gameserver::setOwnPlayerStaff(GameServer &server, bool isStaff) {
    engine::guarded([&] {
        std::int64_t own = 0;
        server.withOwnPlayer([&](Rows &, std::int64_t player) { own = player; });
        server.setStaff(own, isStaff);
    });
}
