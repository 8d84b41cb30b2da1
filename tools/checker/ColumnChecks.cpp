// The game server's code names columns, row sets, tables and the keys of its answers by texts, which the compiler
// doesn't know: a misspelt one reads as nothing, or is written for nobody. So each must stand somewhere else too: in
// the game's code, in a table or template, or, for what only the server keeps, where it is written and read.
#include "engine/object/Resources.h"
#include "tools/checker/Checks.h"
#include "tools/checker/DataNames.h"
#include "tools/checker/SourceFile.h"
#include "tools/checker/SourceNames.h"

#include <map>
#include <set>

using namespace engine;

namespace {

using Token = SourceFile::Token;
using Words = std::set<std::string, std::less<>>;

// Written for whoever runs the server, and read by no code.
const std::set<std::string_view> notes{"advertising_id", "attribution_id", "reason", "reported"};

// Answers that the game reads and this server never gives: it ignores those commands.
const std::set<std::string_view> foreignAnswers{"blob", "leaders"};

void addWordsOfFile(const std::string &path, Words &words) {
    addWords(MappedFile(Resources::file(path)).content(), words);
}

// What tables and templates name. Of the texts that players read only those with places to be filled count.
Words wordsOfAssets() {
    Words words;
    forEachCell([&](const TableCell &cell) {
        words.insert(cell.table);
        words.insert(cell.column);
        if (cell.text.starts_with('[') || cell.text.find('%') != std::string::npos)
            addWords(cell.text, words);
    });
    addWordsOfFile("gameserver/newPlayer.json", words);
    for (const char *folder : {"gameserver/private", "templates", "tutorials"})
        for (const std::string &path : Resources::filesBelow(folder)) {
            addWords(path, words); // a table is named like its file
            addWordsOfFile(path, words);
        }
    return words;
}

// What one piece of the server's code names, and where it does.
using Names = std::map<std::string_view, std::string>;

class ServerCode {
public:
    void read(const SourceFile &file) {
        const std::vector<Token> &tokens = file.tokens();
        for (std::size_t i = 3; i + 1 < tokens.size(); ++i)
            if (tokens[i].is("("))
                readCall(file, i);
            else if (tokens[i].is("["))
                add(_reads, file, i + 1);
            else if (tokens[i].is("{") && tokens[i + 1].kind == Token::Text)
                for (const SourceFile::Range item : file.items(i)) // a column with its value, or a row's place
                    add(_listed, file, item.begin);
    }

    void check(const Words &words, const Words &rowSets, const Words &tables) const {
        for (const auto &[name, place] : _tables) // some tables that the server reads aren't laid out
            if (const std::string_view meant = DataNames::closestTable(name, tables); !meant.empty())
                complain(place, "there is no table " + std::string(name) + "; is it " + std::string(meant) + "?");
            else if (!words.contains(name))
                complain(place, "there is no table " + std::string(name));
        for (const auto &[name, place] : _rowSets)
            if (!rowSets.contains(name))
                complain(place, "gameserver/objects.json has no row set " + std::string(name));
        DataNames::Names secretSets; // no file lists them
        for (const auto &[name, place] : _secretSets) {
            if (const std::string_view other = DataNames::closest(name, secretSets); !other.empty())
                complain(place, "the server keeps both " + std::string(other) + " and " + std::string(name) +
                                    "; one is probably misspelt");
            secretSets.emplace(name);
        }
        for (const auto &[name, place] : _reads)
            if (!words.contains(name) && !_writes.contains(name) && !_secrets.contains(name) &&
                !_listed.contains(name) && !_tables.contains(name) && !_secretSets.contains(name))
                complain(place, "nothing writes \"" + std::string(name) + "\", and no table has it");
        for (const auto &[name, place] : _writes)
            if (!words.contains(name) && !_reads.contains(name) && !notes.contains(name))
                complain(place, "nothing reads \"" + std::string(name) + "\"");
        for (const auto &[name, place] : _secrets)
            if (!_reads.contains(name) && !notes.contains(name))
                complain(place, "the server never reads \"" + std::string(name) + "\"");
    }

private:
    static void add(Names &names, const SourceFile &file, std::size_t i) {
        if (const Token &token = file.tokens()[i]; token.kind == Token::Text && !token.text.empty())
            names.emplace(token.text, file.place(token));
    }

    static void complain(const std::string &place, const std::string &problem) { log::error(place + ": " + problem); }

    // row.number("amount"), tables.cell("events", 7, "promo_time"), row.set("amount", 1) or command.answer("paid", …)
    void readCall(const SourceFile &file, std::size_t bracket) {
        static const std::set<std::string_view> readers{"number", "text", "value",   "offer",      "cell",
                                                        "rows",   "all",  "refresh", "privateRows"};
        const std::vector<Token> &tokens = file.tokens();
        const Token &function = tokens[bracket - 1], &object = tokens[bracket - 3];
        const bool isParameter = object.is("command") && (function.is("number") || function.is("text"));
        if ((!tokens[bracket - 2].is(".") && !tokens[bracket - 2].is("->")) || isParameter) // see CommandChecks.cpp
            return;
        if (function.is("offer") || (object.is("tables") && (function.is("cell") || function.is("rows"))))
            add(_tables, file, bracket + 1);
        if (function.is("row"))
            add(_rowSets, file, bracket + 1);
        else if (function.is("secret"))
            add(_secretSets, file, bracket + 1);
        else if (function.is("set") || function.is("add") || function.is("answer"))
            add(isSecret(file, bracket) ? _secrets : _writes, file, bracket + 1);
        else if (readers.contains(function.text))
            for (const SourceFile::Range argument : file.items(bracket))
                if (argument.end - argument.begin == 1 && (!function.is("offer") || argument.begin == bracket + 1))
                    add(_reads, file, argument.begin);
    }

    // Whether the statement is about a row that only the server sees.
    static bool isSecret(const SourceFile &file, std::size_t i) {
        const std::vector<Token> &tokens = file.tokens();
        while (i > 0 && !tokens[i].is(";") && !tokens[i].is("{") && !tokens[i].is("}") && !tokens[i].is("secret"))
            --i;
        return tokens[i].is("secret");
    }

    Names _reads, _writes, _secrets, _secretSets, _rowSets, _tables, _listed;
};

// request->parsed()["payout"]
void checkAnswers(const SourceFile &file, const Words &wordsOfServer) {
    const std::vector<Token> &tokens = file.tokens();
    for (std::size_t i = 0; i + 4 < tokens.size(); ++i) {
        const Token &key = tokens[i + 4];
        if (tokens[i].is("parsed") && tokens[i + 3].is("[") && key.kind == Token::Text &&
            !wordsOfServer.contains(key.text) && !foreignAnswers.contains(key.text))
            log::error(file.place(key) + ": the game server never answers \"" + std::string(key.text) + "\"");
    }
}

} // namespace

void checkColumns(const std::vector<SourceFile> &sources) {
    Words words = wordsOfAssets(), rowSets, tables, wordsOfServer;
    forEachCell([&](const TableCell &cell) { tables.insert(cell.table); });
    addWordsOfFile("gameserver/objects.json", rowSets);
    words.insert(rowSets.begin(), rowSets.end());
    ServerCode server;
    for (const SourceFile &file : sources) {
        const bool isServer = file.isIn("gameserver");
        if (isServer)
            server.read(file);
        for (const Token &token : file.tokens())
            if (token.kind == Token::Text)
                (isServer ? wordsOfServer : words).emplace(token.text);
    }
    server.check(words, rowSets, tables);
    for (const SourceFile &file : sources)
        checkAnswers(file, wordsOfServer);
}
