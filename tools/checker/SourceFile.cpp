/*
 * Cuts a C++ source into words, texts and signs and finds the functions among them, without a full
 * parser. The constructor's steps need their order: tokens first, then the partners of brackets,
 * then the functions, whose search jumps from bracket to bracket by those partners. Tokens and
 * functions hold views into the mapped file, which is kept behind a pointer so that it stays put
 * when a SourceFile moves. The queries then only look things up by token index.
 */
#include "tools/checker/SourceFile.h"

#include <algorithm>
#include <filesystem>

namespace {

bool isOfWord(char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_';
}

bool opens(std::string_view sign) {
    return sign == "(" || sign == "[" || sign == "{";
}

bool closes(std::string_view sign) {
    return sign == ")" || sign == "]" || sign == "}";
}

} // namespace

SourceFile::SourceFile(const std::string &folder, const std::string &pathInFolder)
    : _path(folder + "/" + pathInFolder),
      _pathInFolder(pathInFolder),
      _content(std::make_unique<engine::MappedFile>(_path)) {
    readTokens(_content->content());
    pairBrackets();
    findFunctions({0, _tokens.size()}, {});
    // The text must directly follow the `=`: `kind = "gift"` counts, `kind[] = "gift"` does not,
    // as "]" is no word. The indices rise, which textAt() relies on.
    for (std::size_t i = 0; i + 2 < _tokens.size(); ++i)
        if (_tokens[i].kind == Token::Word && _tokens[i + 1].is("=") && _tokens[i + 2].kind == Token::Text)
            _constants.push_back(i);
}

std::vector<SourceFile> SourceFile::below(const std::string &folder) {
    std::vector<std::string> paths;
    for (const auto &entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h")
            paths.push_back(entry.path().lexically_relative(folder));
    std::ranges::sort(paths);
    std::vector<SourceFile> files;
    for (const std::string &path : paths)
        files.emplace_back(folder, path);
    return files;
}

// The character behind the folder must be a slash, so "server" takes in "server/Main.cpp" but not
// "serverless/Main.cpp".
bool SourceFile::isIn(std::string_view folder) const {
    return _pathInFolder.starts_with(folder) &&
           (_pathInFolder.size() == folder.size() || _pathInFolder[folder.size()] == '/');
}

void SourceFile::readTokens(std::string_view content) {
    int line = 1;
    bool beginsLine = true;
    // Must run before `line` is advanced below, so that a token of several lines carries the one
    // it begins on.
    const auto take = [&](Token::Kind kind, std::size_t begin, std::size_t end) {
        _tokens.push_back({kind, content.substr(begin, end - begin), line});
    };
    for (std::size_t at = 0; at < content.size();) {
        const std::size_t begin = at;
        const char letter = content[at++];
        // Goes past the next `end`. Where there is none, find() gives npos and the minimum leads
        // exactly to the end of the content.
        const auto skipTo = [&](std::string_view end) {
            at = std::min(content.find(end, at), content.size() - end.size()) + end.size();
        };
        if (letter == '#' && beginsLine) {
            do
                skipTo("\n");
            while (at >= 2 && content[at - 2] == '\\' && at < content.size());
        } else if (content.substr(begin, 2) == "//") {
            at = std::min(content.find('\n', at), content.size());
        } else if (content.substr(begin, 2) == "/*") {
            skipTo("*/");
        } else if (content.substr(begin, 2) == "R\"") {
            const std::size_t open = content.find('(', at);
            // A raw text ends at a bracket, its own delimiter and a quote: in `R"x(a"b)x"` the end
            // is `)x"` and the text `a"b`.
            const std::string end = ")" + std::string(content.substr(at + 1, open - at - 1)) + "\"";
            at = open + 1;
            skipTo(end);
            take(Token::Text, open + 1, at - end.size());
        } else if (letter == '"' || letter == '\'') {
            // An escape counts as two characters, so `\"` does not end the text. Texts keep their
            // escapes as written, and a character in single quotes gives no token.
            while (at < content.size() && content[at] != letter)
                at += content[at] == '\\' ? 2 : 1;
            if (letter == '"')
                take(Token::Text, begin + 1, at);
            ++at;
        } else if (isOfWord(letter)) {
            // Lets `1'000` pass as one word; otherwise its quote would begin a character literal.
            const bool isNumber = std::isdigit(static_cast<unsigned char>(letter));
            while (at < content.size() && (isOfWord(content[at]) || (isNumber && content[at] == '\'')))
                ++at;
            take(Token::Word, begin, at);
        } else if (!std::isspace(static_cast<unsigned char>(letter))) {
            // Only these two signs stay whole. The ">" of `->` would else count as a closing angle
            // in findFunctions(), while `>>` must fall into two to close two templates.
            at += content.substr(begin, 2) == "::" || content.substr(begin, 2) == "->";
            take(Token::Sign, begin, at);
        }
        at = std::min(at, content.size());
        const std::string_view passed = content.substr(begin, at - begin);
        line += int(std::ranges::count(passed, '\n'));
        // Stays true while only blanks have come since the line break, so an indented `#` still
        // begins a directive.
        beginsLine = passed.ends_with('\n') || (beginsLine && std::isspace(static_cast<unsigned char>(letter)));
    }
}

void SourceFile::pairBrackets() {
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < _tokens.size(); ++i) {
        // A token without a partner points to itself, so loops can jump without asking what it is.
        // A closing bracket points backwards, which is why split() takes the larger index.
        _tokens[i].partner = i;
        if (_tokens[i].kind != Token::Sign)
            continue;
        if (opens(_tokens[i].text)) {
            open.push_back(i);
        } else if (closes(_tokens[i].text) && !open.empty()) {
            _tokens[i].partner = open.back();
            _tokens[open.back()].partner = i;
            open.pop_back();
        }
    }
}

// Those of namespaces and of the class `owner`. Each has its parameters behind the first word that a round bracket
// follows.
void SourceFile::findFunctions(Range range, std::string_view owner) {
    // `head` is where the current declaration begins, `parameters` its opening round bracket. Zero
    // can mean "none yet", because a word must stand before that bracket.
    std::size_t head = range.begin, parameters = 0;
    std::string_view scope;
    int angles = 0;
    bool isScope = false, isValue = false;
    const auto begin = [&](std::size_t next) {
        head = next;
        parameters = 0;
        scope = {};
        angles = 0;
        isScope = isValue = false;
    };
    for (std::size_t i = range.begin; i < range.end; ++i) {
        const Token &token = _tokens[i];
        if (token.kind == Token::Word) {
            // The last one wins: in `template <class T> class Box {` the scope is first T, then
            // Box. A namespace leaves it empty.
            if ((token.is("class") || token.is("struct")) && i + 1 < range.end)
                scope = _tokens[i + 1].text;
            isScope |= token.is("namespace") || !scope.empty();
            if (token.is("operator")) { // its "<" opens nothing
                while (i + 1 < range.end && !_tokens[i + 1].is("("))
                    ++i;
                parameters = i + 1;
            }
        } else if (token.is("<") || token.is(">")) {
            angles += token.is("<") ? 1 : -1;
        } else if (token.is("=")) {
            // A default within angles, as in `template <class T = int>`, does not count. After any
            // other "=" the braces are a value and no body.
            isValue |= angles == 0;
        } else if (token.is(";")) {
            begin(i + 1);
        } else if (token.is("(")) {
            // The angles keep out the bracket in `std::function<void(int)>`. Only the first match
            // is kept, so `_count(3)` in an initialiser list changes nothing.
            if (!parameters && angles == 0 && i > range.begin && _tokens[i - 1].kind == Token::Word)
                parameters = i;
            i = token.partner;
        } else if (token.is("{")) {
            const std::size_t end = std::max(token.partner, i);
            const bool isBody = end + 1 == range.end || (!_tokens[end + 1].is(",") && !_tokens[end + 1].is("{"));
            if (parameters && !isValue && isBody) { // in `Gift::Gift() : _count{3} {` only the second one is
                // In `Gift::open(` the owner stands three tokens before the bracket; the
                // comparison keeps that look back within the range.
                const bool isQualified = parameters > range.begin + 2 && _tokens[parameters - 2].is("::");
                _functions.push_back({_tokens[parameters - 1].text,
                                      isQualified ? _tokens[parameters - 3].text : owner,
                                      {head, i},
                                      {parameters + 1, _tokens[parameters].partner},
                                      {i + 1, end}});
                begin(end + 1);
            } else if (!parameters && isScope && !isValue && angles == 0) {
                findFunctions({i + 1, end}, scope);
                begin(end + 1);
            }
            i = end;
        }
    }
}

std::vector<SourceFile::Range> SourceFile::split(Range range) const {
    std::vector<Range> parts;
    std::size_t begin = range.begin;
    for (std::size_t i = range.begin; i < range.end; ++i) {
        if (_tokens[i].is(",")) {
            parts.push_back({begin, i});
            begin = i + 1;
        }
        // Jumps over what is in brackets: `f(a, b), c` gives `f(a, b)` and `c`.
        i = std::max(i, _tokens[i].partner);
    }
    if (begin < range.end)
        parts.push_back({begin, range.end});
    return parts;
}

const SourceFile::Token *SourceFile::textAt(std::size_t token) const {
    if (_tokens[token].kind == Token::Text)
        return &_tokens[token];
    // Backwards, so of several constants with that name the nearest one above counts, whatever
    // scope it is in.
    for (auto name = _constants.rbegin(); name != _constants.rend(); ++name)
        if (*name < token && _tokens[*name].is(_tokens[token].text))
            return &_tokens[*name + 2];
    return nullptr;
}

const SourceFile::Function *SourceFile::around(std::size_t token) const {
    // Functions do not overlap, as findFunctions() never enters a body, so the first match is the
    // only one. The closing brace itself is already outside.
    const auto found = std::ranges::find_if(_functions, [token](const Function &function) {
        return function.head.begin <= token && token < function.body.end;
    });
    return found == _functions.end() ? nullptr : &*found;
}
