#pragma once

#include "engine/device/MappedFile.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A C++ source as the checks read it: its words, texts and signs, without comments, directives and layout.
class SourceFile {
public:
    struct Token {
        enum Kind { Word, Text, Sign };

        bool is(std::string_view other) const { return kind != Text && text == other; }

        Kind kind;
        std::string_view text; // of a text what is between the quotes
        int line;
        std::size_t partner = 0; // of a bracket: where the other one is
    };

    // Where tokens stand: from the first to before the last.
    struct Range {
        std::size_t begin = 0, end = 0;

        bool empty() const { return begin == end; }
    };

    struct Function {
        std::string_view name;  // without its class
        std::string_view owner; // its class, or a namespace that is written before its name
        Range head;             // from its return type on
        Range parameters;
        Range body;
    };

    SourceFile(const std::string &folder, const std::string &pathInFolder);

    // All sources below a folder, in the order of their names.
    static std::vector<SourceFile> below(const std::string &folder);

    const std::string &path() const { return _path; }
    // Whether it lies below a folder of the sources, such as "server/commands", or is that file.
    bool isIn(std::string_view folder) const;
    std::string place(const Token &token) const { return _path + ":" + std::to_string(token.line); }
    const std::vector<Token> &tokens() const { return _tokens; }
    const std::vector<Function> &functions() const { return _functions; }

    // What commas separate there, outside of brackets.
    std::vector<Range> split(Range range) const;
    // The arguments of the call, or the items of the list, whose bracket opens there.
    std::vector<Range> items(std::size_t bracket) const { return split({bracket + 1, _tokens[bracket].partner}); }
    // The text that stands there, or that the constant of that name was given above; null for neither.
    const Token *textAt(std::size_t token) const;
    // The function in whose body or head that token stands; null for none.
    const Function *around(std::size_t token) const;

private:
    void readTokens(std::string_view content);
    void pairBrackets();
    void findFunctions(Range range, std::string_view owner);

    std::string _path;
    std::string _pathInFolder; // in that of all sources
    std::unique_ptr<engine::MappedFile> _content;
    std::vector<Token> _tokens;
    std::vector<Function> _functions;
    std::vector<std::size_t> _constants; // their names, in `name = "text"`
};
