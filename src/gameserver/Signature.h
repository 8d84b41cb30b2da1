#pragma once

#include "engine/net/HttpMessage.h"

#include <string>
#include <vector>

namespace gameserver {

// The checksum that comes with every form. It shows a damaged form or another build, and proves nothing about who sent
// it. Client and server must have the same two texts.
struct Signature {
    std::string prefix = "sunset";
    std::string suffix = "ranch";

    // Of all fields but "sig" itself and files.
    std::string of(const std::vector<engine::HttpField> &fields) const;
};

} // namespace gameserver
