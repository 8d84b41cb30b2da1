#pragma once

#include <string>
#include <string_view>

namespace Helpers {

// A text in the form in which the server keeps the device's rows.
std::string CompressString(std::string_view value);
// The text again. Damaged data throw engine::convert::Failure.
std::string DecompressString(std::string_view data);

} // namespace Helpers
