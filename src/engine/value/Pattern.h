#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct pcre2_real_code_8;

namespace engine {

// A regular expression over UTF-8 text, with look-behind, compiled once. Positions and lengths count bytes.
class Pattern {
public:
    enum class Letters { Exact, AnyCase };

    struct Match {
        std::size_t position = 0;
        std::string_view text;
        // What each pair of brackets found, from the first on; empty where it took no part.
        std::vector<std::string_view> groups;
    };

    explicit Pattern(std::string_view expression, Letters letters = Letters::Exact);

    // What is wrong with the expression; empty when nothing is. A wrong one matches nothing.
    const std::string &error() const { return _error; }

    // Whether it occurs anywhere in the text.
    bool matches(std::string_view text) const { return find(text).has_value(); }
    // The first occurrence from there on.
    std::optional<Match> find(std::string_view text, std::size_t from = 0) const;
    std::vector<Match> findAll(std::string_view text) const;
    // In the replacement, $1 stands for the first group, $0 for the whole match and $$ for a dollar.
    std::string replaceAll(std::string_view text, std::string_view replacement) const;

private:
    std::shared_ptr<pcre2_real_code_8> _code;
    std::string _error;
};

} // namespace engine
