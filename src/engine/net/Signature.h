#pragma once

#include "engine/net/HttpMessage.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// The checksum of a form from a game to its own server. It finds forms that were damaged or put together by hand, and
// proves nothing about who sent them: what a player may do is decided by the server from its own data alone.
struct Signature {
    // Settings of the build: client and server must have the same two texts.
    std::string prefix = "sunset";
    std::string suffix = "ranch";

    // Of all fields but "sig" itself and files, whatever their order.
    std::string of(const std::vector<std::pair<std::string, std::string>> &fields) const;
    std::string of(const std::vector<HttpField> &fields) const;

private:
    using Field = std::pair<std::string_view, std::string_view>; // name and text
    std::string sign(std::vector<Field> fields) const;
};

} // namespace engine
