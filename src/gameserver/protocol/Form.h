#pragma once

#include "engine/net/HttpMessage.h"
#include "engine/value/Value.h"

#include <string_view>
#include <vector>

namespace gameserver {

// The fields of a form that came over the network: one line of text, or in parts when it has files. None when
// there are too many.
std::vector<engine::HttpField> readForm(std::string_view contentType, std::string_view body);

// The JSON that a client wrote into a field. Null when it is malformed or has more values than the limit allows.
engine::Value readJson(std::string_view text);

} // namespace gameserver
