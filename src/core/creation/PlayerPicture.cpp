#include "core/creation/PlayerPicture.h"

#include "contract/Addresses.h"
#include "core/config/Config.h"
#include "data/player/User.h"
#include "engine/value/Convert.h"

using namespace engine;

// An id that isn't a number counts as 1 and passes, while "0" or "-5" gets `gameAvatar.png`.
std::string Helpers::imageURL(const std::shared_ptr<User> &user) {
    const std::string art = Config::ArtFolder();
    // Ids without a player of the game are 0 or less.
    if (!user || user->id().empty() || convert::parseNumber(user->id()).value_or(1) <= 0 || !user->defaultRow())
        return art + "gameAvatar.png";
    const std::string own = user->defaultRow()->getString("image");
    if (Addresses::isServersPicture(own))
        return art + own;
    return own.empty() || own == "0" || own == DefaultAvatar() ? art + "avatar.png" : own;
}

std::string Helpers::DefaultAvatar() {
    return Addresses::defaultPicture();
}

std::string Helpers::FacebookProfilePic(std::string_view id) {
    return "https://graph.facebook.com/" + std::string(id) + "/picture?type=large";
}
