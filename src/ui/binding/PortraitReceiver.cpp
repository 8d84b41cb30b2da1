#include "ui/binding/PortraitReceiver.h"

#include "core/creation/PlayerPicture.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "server/downloads/RemoteImageLoader.h"

using namespace engine;

REGISTER(PortraitReceiver, Component) {
    field("_picture", &PortraitReceiver::_picture).required();
}

void PortraitReceiver::process(const Value &playerId) {
    const auto who = MarrowenAuthorityServer::Singleton().get<User>(convert::toText(playerId));
    RemoteImageLoader::LoadImage(_picture, Helpers::imageURL(who));
}
