/*
 * Runs a game server for the given host, with tables from the app's resources and the players'
 * database in persistent storage.
 */
#include "gameserver/LocalPlay.h"

#include "engine/device/Folder.h"
#include "gameserver/GameServer.h"

void gameserver::servePlayersOfThisDevice(std::string_view host) {
    using engine::Folder;
    GameServer::Setup setup;
    setup.assets = Folder::resources().path("gameserver");
    setup.players = Folder::persistent().path("players.db");
    GameServer::serve(host, setup);
}
