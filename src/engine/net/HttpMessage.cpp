/*
 * Finds fields and headers by walking their lists; the first match counts, and the view points
 * into the message, so it must not outlive that entry.
 */
#include "engine/net/HttpMessage.h"

#include <strings.h>

namespace engine {

std::string_view HttpMessage::field(std::string_view name) const {
    for (const HttpField &field : fields)
        if (field.name == name)
            return field.content;
    return {};
}

std::string_view HttpMessage::header(std::string_view name) const {
    for (const auto &[key, content] : headers)
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0)
            return content;
    return {};
}

} // namespace engine
