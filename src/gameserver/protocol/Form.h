#pragma once

#include "engine/net/HttpMessage.h"

#include <string_view>
#include <vector>

namespace gameserver {

// The fields of a form that came over the network: one line of text, or in parts when it has files. None when
// there are too many.
std::vector<engine::HttpField> readForm(std::string_view contentType, std::string_view body);

} // namespace gameserver
