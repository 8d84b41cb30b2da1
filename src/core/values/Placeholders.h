#pragma once

#include "engine/value/Value.h"

#include <optional>
#include <span>
#include <string>

// A text with values in place of "{0}", "{1}" and so on; "{{" and "}}" stand for braces. A placeholder may ask for a
// width and for decimals: "{0,6:N2}". Nothing when the text is wrong or wants more values than there are.
std::optional<std::string> fillPlaceholders(std::string_view text, std::span<const engine::Value> values);
