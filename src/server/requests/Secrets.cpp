#include "server/requests/Secrets.h"

#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"

using namespace engine;

std::string Secrets::blank(std::string_view text, std::size_t longest) {
    // JSON within JSON has backslashes before its quotes. The last value may have been cut off.
    static const Pattern secret(R"(("(?:auth|foreignAuth|foreignId|chat_key|passcode)\\*"\s*:\s*))"
                                R"((?:"(?:[^"\\]|\\.)*(?:"|$)|\\+".*?(?:\\+"|$)|[^\s,}\]]+))");
    return secret.replaceAll(unicode::cut(text, longest), "$1\"…\"");
}
