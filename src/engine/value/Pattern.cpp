// Compiles an expression once with PCRE2 and runs it over texts. If compiling fails, only the
// error text is set; searches then find nothing and replacing gives the text back unchanged.
// Finding all matches repeats the single search from where the last match ended, while replacing
// leaves that walk to the library. Both use one match context, so a search that reaches its step
// limit looks like one without a match.
#define PCRE2_CODE_UNIT_WIDTH 8

#include "engine/value/Pattern.h"

#include <pcre2.h>

namespace engine {

namespace {

// An expression that tries everything again and again gives up here, within milliseconds.
constexpr std::uint32_t mostSteps = 1'000'000;

pcre2_match_context *matchContext() {
    static pcre2_match_context *context = [] {
        auto *made = pcre2_match_context_create(nullptr);
        pcre2_set_match_limit(made, mostSteps);
        return made;
    }();
    return context;
}

// An empty view may hold a null pointer, so the library gets an empty text instead.
PCRE2_SPTR8 bytesOf(std::string_view text) {
    return reinterpret_cast<PCRE2_SPTR8>(text.data() ? text.data() : "");
}

} // namespace

Pattern::Pattern(std::string_view expression, Letters letters) {
    // Classes such as \w follow Unicode, and a text with broken UTF-8 is still searched around the
    // broken bytes instead of being refused.
    std::uint32_t options = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;
    if (letters == Letters::AnyCase)
        options |= PCRE2_CASELESS;
    int problem = 0;
    PCRE2_SIZE position = 0;
    _code.reset(pcre2_compile(bytesOf(expression), expression.size(), options, &problem, &position, nullptr),
                pcre2_code_free);
    if (_code)
        return;
    char message[200] = {};
    pcre2_get_error_message(problem, reinterpret_cast<PCRE2_UCHAR8 *>(message), sizeof message);
    _error = std::string(message) + " at position " + std::to_string(position);
}

std::optional<Pattern::Match> Pattern::find(std::string_view text, std::size_t from) const {
    // Starting right at the end is allowed, as an empty match can still lie there.
    if (!_code || from > text.size())
        return {};
    const std::unique_ptr<pcre2_match_data, void (*)(pcre2_match_data *)> data(
        pcre2_match_data_create_from_pattern(_code.get(), nullptr), pcre2_match_data_free);
    const int found = pcre2_match(_code.get(), bytesOf(text), text.size(), from, 0, data.get(), matchContext());
    if (found < 0)
        return {};
    const PCRE2_SIZE *bounds = pcre2_get_ovector_pointer(data.get());
    // `\K` in a look-ahead can put the end before the beginning.
    const auto part = [&](std::uint32_t index) {
        const bool took = bounds[2 * index] != PCRE2_UNSET && bounds[2 * index] <= bounds[2 * index + 1];
        return took ? text.substr(bounds[2 * index], bounds[2 * index + 1] - bounds[2 * index]) : std::string_view();
    };
    // The parts are views into the searched text, which must outlive the match.
    Match match{bounds[0], part(0), {}};
    // The list has one entry for each group in the expression, even behind the last that took
    // part: (a)|(b)|(c) on "b" gives "", "b", "".
    for (std::uint32_t index = 1; index < pcre2_get_ovector_count(data.get()); ++index)
        match.groups.push_back(index < std::uint32_t(found) ? part(index) : std::string_view());
    return match;
}

std::vector<Pattern::Match> Pattern::findAll(std::string_view text) const {
    std::vector<Match> matches;
    for (std::size_t from = 0; auto match = find(text, from);) {
        // For x* on the two bytes of "é", the empty match at 0 moves the start to 1, then past the
        // continuation byte to 2. The match there moves it to 3, beyond the end, which stops the
        // loop.
        from = match->position + match->text.size();
        // After an empty match the search goes on behind the next character.
        if (match->text.empty())
            do
                ++from;
            while (from < text.size() && (text[from] & 0xC0) == 0x80);
        matches.push_back(std::move(*match));
    }
    return matches;
}

std::string Pattern::replaceAll(std::string_view text, std::string_view replacement) const {
    if (!_code)
        return std::string(text);
    // A group that is unknown or took no part is replaced by nothing instead of failing the whole
    // call.
    constexpr std::uint32_t options = PCRE2_SUBSTITUTE_GLOBAL | PCRE2_SUBSTITUTE_OVERFLOW_LENGTH |
                                      PCRE2_SUBSTITUTE_UNKNOWN_UNSET | PCRE2_SUBSTITUTE_UNSET_EMPTY;
    std::string result(text.size() + replacement.size() + 64, '\0');
    int replaced = PCRE2_ERROR_NOMEMORY;
    PCRE2_SIZE size = result.size();
    // When the result doesn't fit, the library says how much room it takes.
    for (int attempt = 0; attempt < 2 && replaced == PCRE2_ERROR_NOMEMORY; ++attempt) {
        // The size goes in as the room there is and comes back as the length written or, on
        // overflow, as the room needed, including the closing zero.
        result.resize(size);
        replaced = pcre2_substitute(_code.get(), bytesOf(text), text.size(), 0, options, nullptr, matchContext(),
                                    bytesOf(replacement), replacement.size(),
                                    reinterpret_cast<PCRE2_UCHAR8 *>(result.data()), &size);
    }
    if (replaced < 0)
        return std::string(text);
    result.resize(size);
    return result;
}

} // namespace engine
