#include "gameserver/people/Avatars.h"

#include "contract/Addresses.h"
#include "contract/Profiles.h"
#include "contract/Requests.h"
#include "engine/draw/Texture.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"

#include <algorithm>

namespace gameserver {

namespace {

// Portraits are round, and would squeeze anything else.
engine::Pixels middleSquare(const engine::Pixels &picture) {
    const int side = std::min(picture.width, picture.height);
    const int left = (picture.width - side) / 2, top = (picture.height - side) / 2;
    engine::Pixels square{side, side, picture.channels, {}};
    for (int y = top; y < top + side; ++y) {
        const auto row = picture.bytes.begin() + (y * picture.width + left) * picture.channels;
        square.bytes.insert(square.bytes.end(), row, row + side * picture.channels);
    }
    return square;
}

// Packed anew, so that other games get nothing but pixels.
std::string repacked(std::string_view png) {
    Command::require(png.size() <= limits::avatarSize && png.starts_with("\x89PNG"), "no PNG of a fit size");
    try {
        const engine::Pixels square = middleSquare(engine::Pixels::decode(png, limits::avatarPixels));
        Command::require(square.width <= AvatarSize::shorterSide, "no PNG of a fit size");
        const auto bytes = square.encodePng();
        return {bytes.begin(), bytes.end()};
    } catch (const std::exception &) {
        throw Refusal("no PNG of a fit size");
    }
}

} // namespace

void avatars::keep(const Command &command, std::string_view png) {
    Row &avatar = command.secret("avatar");
    avatar.set("png", engine::digest::base64Encode(repacked(png))).add("uploads", 1);
    const std::string name = std::to_string(command.player) + "-" + std::to_string(avatar.number("uploads")) + ".png";
    command.user().set("image", ServerPath::avatars + name).set("image_method", ProfileMethod::ByPlayer);
}

// An earlier address gives the present picture: other games may still know only that one.
std::optional<std::string> avatars::file(Rows &rows, std::string_view path) {
    const std::string place = std::string(ServerPath::art) + ServerPath::avatars;
    if (!path.starts_with(place))
        return std::nullopt;
    path.remove_prefix(place.size());
    const auto player = engine::convert::parseInteger(path.substr(0, path.find('-')));
    const Row &avatar = rows.at({"server", player.value_or(0), "avatar", ""});
    return avatar.exists() ? engine::digest::base64Decode(avatar.text("png")) : std::nullopt;
}

bool avatars::isHarmless(const Tables &tables, std::string_view image) {
    if (image.empty() || image == "0" || image == Addresses::defaultPicture() || Addresses::isServersPicture(image))
        return true;
    const engine::Value hosts = engine::json::decode(tables.setting("picture_hosts").text());
    return std::ranges::any_of(hosts.list(), [&](const engine::Value &host) {
        return image.starts_with("https://" + std::string(host.text()) + "/");
    });
}

} // namespace gameserver
