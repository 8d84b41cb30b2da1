/*
 * Turns keys into words through one source function, and keeps the texts that need translating
 * again when the words change. words() falls back to the key when no source is set or it finds
 * nothing, and changed() calls translate() on the followers that still exist.
 */
#include "engine/text/Translations.h"

#include "engine/base/Static.h"
#include "engine/text/Text.h"

namespace engine {

namespace {

constinit Translations::Source source = nullptr;

struct State {
    std::vector<Ref<Text>> followers;
    std::set<std::string> missingKeys;
};
Static<State> state;

} // namespace

void Translations::setSource(Source newSource) {
    source = newSource;
}

std::string Translations::words(std::string_view key, const std::vector<Value> &values) {
    if (auto found = source ? source(key, values) : std::nullopt)
        return std::move(*found);
    if (state->missingKeys.emplace(key).second)
        log::error("There is no text with the key " + std::string(key));
    return "@" + std::string(key);
}

const std::set<std::string> &Translations::missingKeys() {
    return state->missingKeys;
}

std::string Translations::authored(std::string_view text) {
    return text.starts_with('@') ? words(text.substr(1)) : std::string(text);
}

void Translations::changed() {
    for (const Ref<Text> &text : state->followers)
        if (text)
            text->translate();
}

void Translations::follow(const Ref<Text> &text) {
    auto &followers = state->followers;
    // Null entries are swept out only when the vector is full, and the room is then doubled, which
    // spreads the cost over many calls.
    if (followers.size() == followers.capacity()) {
        std::erase(followers, nullptr);
        followers.reserve(followers.size() * 2);
    }
    followers.push_back(text);
}

} // namespace engine
