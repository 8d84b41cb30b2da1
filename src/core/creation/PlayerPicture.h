#pragma once

#include "engine/draw/Texture.h"

#include <memory>
#include <string>

class User;

namespace Helpers {

// The web address of a player's picture, or of the one that stands for players without.
std::string imageURL(const std::shared_ptr<User> &user);
// What a player without a picture has for one. `imageURL` takes it from whichever server is played on.
std::string DefaultAvatar();
// The large profile picture of a user of the social network.
std::string FacebookProfilePic(std::string_view id);
// A new picture for the caller to destroy.
inline engine::Ref<engine::Texture> ResizeTexture(const engine::Ref<engine::Texture> &texture, int width, int height) {
    return texture->resized(width, height);
}

} // namespace Helpers
