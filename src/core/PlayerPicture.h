#pragma once

#include <memory>
#include <string>

class User;

namespace Helpers {

// The web address of a player's picture, or of the one that stands for players without.
std::string imageURL(const std::shared_ptr<User> &user);

} // namespace Helpers
