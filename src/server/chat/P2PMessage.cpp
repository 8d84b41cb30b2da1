/*
 * Splits a message from another player into command, sender and the rest, and notes when it
 * arrived by the server's clock; age() counts from then.
 */
#include "server/chat/P2PMessage.h"

#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/value/Convert.h"

using namespace engine;

static std::string take(ValueMap &map, std::string_view key) {
    const std::string text = convert::toText(map[key]);
    map.remove(key);
    return text;
}

// Members are initialised in the order of their declaration, so `_msg` must stay declared first:
// each take() reads it and removes its key.
SocketManager::P2PMessage::P2PMessage(ValueMap msg)
    : _msg(std::move(msg)),
      _cmd(take(_msg, "cmd")),
      _from(take(_msg, "from")),
      _fromDomain(take(_msg, "from_domain")),
      _time(ServerTime::NowAccurate()) {}

std::shared_ptr<User> SocketManager::P2PMessage::from() const {
    return MarrowenAuthorityServer::Singleton().get<User>(_from);
}
double SocketManager::P2PMessage::age() const {
    return ServerTime::NowAccurate() - _time;
}

int SocketManager::P2PResponse::sent() const {
    return convert::toInt32(_obj["sent"]);
}
