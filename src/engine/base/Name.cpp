/*
 * Gives each distinct text a number, counting up from 0 for the empty text, and finds the text
 * again by that number.
 */
#include "engine/base/Name.h"

#include <deque>
#include <string>
#include <unordered_map>

namespace engine {

namespace {
struct Names {
    std::deque<std::string> texts{""};
    std::unordered_map<std::string_view, std::uint32_t> numbers{{"", 0}};
};

Names &names() {
    static auto *all = new Names;
    return *all;
}
} // namespace

Name::Name(std::string_view text) {
    Names &all = names();
    const auto known = all.numbers.find(text);
    if (known != all.numbers.end()) {
        _number = known->second;
        return;
    }
    _number = std::uint32_t(all.texts.size());
    // The key is a view of the stored string. A deque doesn't move its elements when it grows at
    // the end, so the view stays valid.
    all.numbers.emplace(all.texts.emplace_back(text), _number);
}

std::string_view Name::text() const {
    return names().texts[_number];
}

} // namespace engine
