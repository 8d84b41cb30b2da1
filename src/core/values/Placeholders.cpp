/*
 * Copies a text from left to right and puts values in for its placeholders. fill takes a
 * placeholder apart, inFormat writes the value and inWidth pads it; if the placeholder can't be
 * filled, the whole text is given up. Values are not scanned again, so braces inside them stay as
 * they are.
 */
#include "core/values/Placeholders.h"

#include "engine/value/Convert.h"
#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"

#include <cstdlib>

using namespace engine;

namespace {

// "N2" groups thousands, "F2" doesn't; without a number of decimals there are two. A text stays as it is.
std::optional<std::string> inFormat(const Value &value, std::string_view format) {
    if (format.empty() || value.isText())
        return convert::toText(value);
    // "N" means two decimals, "N0" none. Other letters, more than 9 decimals, or a value that is
    // no number give nothing.
    const auto digits = format.size() == 1 ? 2 : convert::parseInteger(format.substr(1));
    const bool grouped = format[0] == 'N' || format[0] == 'n';
    if (!value.isNumber() || !digits || *digits < 0 || *digits > 9 ||
        (!grouped && format[0] != 'F' && format[0] != 'f'))
        return std::nullopt;
    return convert::decimals(convert::toDouble(value), int(*digits), grouped);
}

// Positive widths put the text on the right.
std::string inWidth(std::string text, std::int64_t width) {
    const auto length = std::int64_t(unicode::length(text));
    // "12" in a width of 6 gets four blanks. Widths count as 100 at most, and a text that is
    // already longer is not cut.
    const std::string blanks(
        std::size_t(std::max<std::int64_t>(0, std::min<std::int64_t>(std::abs(width), 100) - length)), ' ');
    return width < 0 ? text + blanks : blanks + text;
}

std::optional<std::string> fill(std::string_view placeholder, std::span<const Value> values) {
    // "0,6:N2" comes apart into "0", "6" and "N2". Six digits at most keep the index and the width
    // well within range.
    static const Pattern form(R"(^(\d{1,6})\s*(?:,\s*(-?\d{1,6})\s*)?(?::(.*))?$)");
    const auto parts = form.find(placeholder);
    if (!parts)
        return std::nullopt;
    const auto index = std::size_t(convert::parseInteger(parts->groups[0]).value_or(0));
    if (index >= values.size())
        return std::nullopt;
    auto text = inFormat(values[index], parts->groups[2]);
    return text ? std::optional(inWidth(std::move(*text), convert::parseInteger(parts->groups[1]).value_or(0))) : text;
}

} // namespace

std::optional<std::string> fillPlaceholders(std::string_view text, std::span<const Value> values) {
    std::string filled;
    for (std::size_t at = 0; at < text.size(); ++at) {
        const char letter = text[at];
        if (letter != '{' && letter != '}') {
            filled += letter;
        } else if (at + 1 < text.size() && text[at + 1] == letter) {
            // Doubled braces are looked for before placeholders, so "{{0}}" becomes "{0}" and
            // takes no value.
            filled += letter;
            ++at;
        } else {
            const std::size_t end = text.find('}', at);
            // A single "}" and a "{" that is never closed both count as errors.
            const auto value = letter == '{' && end != std::string_view::npos
                                   ? fill(text.substr(at + 1, end - at - 1), values)
                                   : std::nullopt;
            if (!value)
                return std::nullopt;
            filled += *value;
            // Stops on the closing brace; the loop then steps past it.
            at = end;
        }
    }
    return filled;
}
