#include "engine/services/HostPage.h"

#include "engine/value/Json.h"

namespace engine {

std::string HostPage::quote(const std::string &text) {
    std::string quoted;
    for (const char letter : json::encode(text))
        quoted += letter == '<' ? "\\u003c" : std::string(1, letter); // would end the page's script
    return quoted;
}

} // namespace engine
