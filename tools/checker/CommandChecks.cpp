// What the game sends and what the game server answers lie far apart and know one another only by their names. So both
// are read from the sources: which commands there are on each side, and which parameters. The settings that a handler
// reads are found on the way.
#include "engine/base/Log.h"
#include "engine/value/Unicode.h"
#include "tools/checker/Checks.h"
#include "tools/checker/SourceFile.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

using Token = SourceFile::Token;
using Range = SourceFile::Range;
using Function = SourceFile::Function;
using Names = std::set<std::string_view>;

// Points into the sources, which therefore have to outlive it. The comparison goes by address, not
// by text: in a set, the same word at two places stays two entries, while one token reached in two
// ways is kept once.
struct Place {
    const SourceFile *file;
    const Token *token;

    auto operator<=>(const Place &) const = default;
    std::string name() const { return std::string(token->text); }
    std::string text() const { return file->place(*token); }
    void complain(const std::string &problem) const { engine::log::error(text() + ": " + problem); }
};

bool isText(const SourceFile &file, Range range) {
    return range.end - range.begin == 1 && file.tokens()[range.begin].kind == Token::Text;
}

// --- What the game sends ---

// One place that sends a command. Every text that stands there may be the name of a parameter.
struct Sending {
    Place place;
    Names texts;
};

// The game's side of the comparison, gathered from all sources outside the server's folder.
// Commands are found in two forms, as aliases in the catalogue and as calls of the sending
// functions, and both end up in `_sendings`.
class Game {
public:
    explicit Game(const std::vector<SourceFile> &files) {
        for (const SourceFile &file : files)
            if (!file.isIn("gameserver"))
                read(file);
    }

    const std::multimap<std::string_view, Sending> &sendings() const { return _sendings; }
    // Where commands are only spoken of.
    const std::vector<Place> &mentions() const { return _mentions; }
    // Whether any place of the game has that text.
    bool knows(std::string_view text) const { return _texts.contains(text); }
    // Whether all commands have that parameter.
    bool alwaysSends(std::string_view parameter) const { return _common.contains(parameter); }

private:
    void read(const SourceFile &file) {
        // Texts in these sources count as parameters of every command, so a handler that asks for
        // one of them is satisfied whatever the single sending holds.
        const bool isForAll = file.isIn("server/requests") || file.isIn("server/commands/ServerCommand.cpp");
        for (const Token &token : file.tokens())
            if (token.kind == Token::Text) {
                _texts.insert(token.text);
                if (file.path().ends_with("/CommandTraits.cpp"))
                    _mentions.push_back({&file, &token});
                else if (isForAll)
                    _common.insert(token.text);
            }
        const bool isCatalogue = file.isIn("server/commands");
        for (std::size_t i = 0; i < file.tokens().size(); ++i)
            if (isCatalogue && file.tokens()[i].is("using"))
                readAlias(file, i);
            else if (file.tokens()[i].is("("))
                readCall(file, i);
    }

    // using EventJoin = Standard<"EventJoin", Int<"eventId">>;
    void readAlias(const SourceFile &file, std::size_t i) {
        // The first text is the command and all of them, itself included, are possible parameters:
        // the example above gives the name EventJoin with the texts EventJoin and eventId. An
        // alias without a text sends nothing.
        const Token *name = nullptr;
        Names texts;
        for (; i < file.tokens().size() && !file.tokens()[i].is(";"); ++i)
            if (const Token &token = file.tokens()[i]; token.kind == Token::Text) {
                name = name ? name : &token;
                texts.insert(token.text);
            }
        if (name)
            _sendings.emplace(name->text, Sending{{&file, name}, texts});
    }

    // syncRequest("EventLeaders", …), send(Sending::Batchable, "LogSession", …) or ServerRequest::Send("PESaveKeys", …)
    void readCall(const SourceFile &file, std::size_t bracket) {
        static const Names senders{"syncRequest", "softSyncRequest", "syncEditorRequest", "send", "Send"};
        // The tokens up to three before the bracket are looked at below, and an unsigned index
        // would wrap around.
        if (bracket < 3)
            return;
        std::vector<Range> arguments = file.items(bracket);
        // The texts in the first argument of such a call name commands without sending them here,
        // so they must have a handler but don't count as a sending.
        if (file.tokens()[bracket - 3].is("KeptReport") && file.tokens()[bracket - 1].is("keep") && !arguments.empty())
            for (std::size_t i = arguments[0].begin; i < arguments[0].end; ++i)
                if (file.tokens()[i].kind == Token::Text)
                    _mentions.push_back({&file, &file.tokens()[i]});
        const Token &function = file.tokens()[bracket - 1];
        if (!senders.contains(function.text) ||
            (function.is("Send") && !file.tokens()[bracket - 3].is("ServerRequest")))
            return;
        // The way of sending is dropped so that the command's name is the first argument in all
        // forms: of `send(Sending::Batchable, "LogSession", …)` the part from "LogSession" on
        // remains. A plain `send` without it isn't taken for a command.
        if (!arguments.empty() && file.tokens()[arguments[0].begin].is("Sending"))
            arguments.erase(arguments.begin());
        else if (function.is("send"))
            return;
        // Parameters may be put together anywhere in the function around the call, or in functions
        // that it uses, so the texts of all of these are collected instead of only the call's own
        // arguments.
        Names texts;
        std::set<const Function *> read;
        if (const Function *sender = file.around(bracket))
            collectTexts(file, *sender, read, texts);
        const Range name = arguments.empty() ? Range{} : arguments[0];
        // From an opening bracket the loop jumps behind its partner, so that a text inside a
        // nested call isn't mistaken for the name of a command.
        for (std::size_t i = name.begin; i < name.end; i = std::max(i, file.tokens()[i].partner) + 1)
            if (const Token *text = file.textAt(i); text && !text->text.empty()) // there are two in `isNew ? "A" : "B"`
                _sendings.emplace(text->text, Sending{{&file, text}, texts});
    }

    // Also those of the functions in the same source that it calls.
    static void collectTexts(const SourceFile &file, const Function &function, std::set<const Function *> &read,
                             Names &texts) {
        // Functions that call themselves or one another would be followed without end if those
        // read before weren't skipped.
        if (!read.insert(&function).second)
            return;
        for (std::size_t i = function.head.begin; i < function.body.end; ++i) {
            const Token &token = file.tokens()[i];
            if (const Token *text = file.textAt(i))
                texts.insert(text->text);
            // Any word that equals the name of a function counts as a call, with or without a
            // bracket, and all functions of that name are read.
            if (token.kind == Token::Word)
                for (const Function &other : file.functions())
                    if (other.name == token.text)
                        collectTexts(file, other, read, texts);
        }
    }

    // A command may be sent from several places, and each is kept with its own texts, since each
    // has to bring the parameters by itself.
    std::multimap<std::string_view, Sending> _sendings;
    std::vector<Place> _mentions;
    Names _texts, _common;
};

// --- What the game server reads ---

// What the names of a function's parameters stand for, where they are texts.
using Meaning = std::map<std::string_view, Place>;

// What the handler of one command asks for.
struct Handling {
    Place place;
    std::set<Place> parameters = {};
    // Filled where the handler asks with `has`. The name is in `parameters` too, but is then
    // judged less strictly.
    Names optional = {}; // those parameters that it can do without
    std::set<Place> settings = {};
    // The meaning belongs to the key: a helper that is called once with "gold" and once with
    // "gems" reads two different parameters and must be gone through twice. The same function with
    // the same meaning is read once, which also ends recursion.
    std::set<std::pair<const Function *, Meaning>> read = {}; // all functions that it comes through
};

// The server's side of the comparison. It starts at the tables of handlers and follows each
// handler through the functions it calls, carrying along which text each parameter's name stands
// for, until it meets the places where a command or a setting is read.
class Server {
public:
    explicit Server(const std::vector<SourceFile> &files) {
        for (const SourceFile &file : files)
            if (file.isIn("gameserver")) {
                _files.push_back(&file);
                for (std::size_t i = 0; i + 2 < file.tokens().size(); ++i) // Command &command
                    if (file.tokens()[i].is("Command") && file.tokens()[i + 1].is("&") &&
                        file.tokens()[i + 2].kind == Token::Word)
                        _commands.insert(file.tokens()[i + 2].text);
            }
        // Needs the first loop to be complete: following a handler leads into other files of
        // `_files`, and a read is only recognised by a name in `_commands`. The table's bracket is
        // the third token after `Handlers` in `Handlers all = {` and the second in `Handlers
        // all{`.
        for (const SourceFile *file : _files)
            for (std::size_t i = 0; i + 3 < file->tokens().size(); ++i)
                if (file->tokens()[i].is("Handlers"))
                    readTable(*file, i + (file->tokens()[i + 2].is("=") ? 3 : 2));
    }

    const std::map<std::string_view, Handling> &handlers() const { return _handlers; }

    // Where parameters are read that belong to no command, as far as can be seen.
    std::set<Place> unreachedParameters() const {
        // Reads all server sources as if they were one handler, and then takes away what the real
        // handlers came to. As places compare by token, what remains are the very reads that no
        // handler reached. Names that only a caller could explain yield nothing here, as no
        // meaning is given.
        Handling all{};
        for (const SourceFile *file : _files)
            for (std::size_t i = 2; i < file->tokens().size(); ++i)
                readName(*file, {0, file->tokens().size()}, i, {}, all);
        for (const auto &[command, handling] : _handlers)
            for (const Place &place : handling.parameters)
                all.parameters.erase(place);
        return all.parameters;
    }

private:
    // { {"EventSync", sendCalendar, Effect::Reads}, … }
    void readTable(const SourceFile &file, std::size_t bracket) {
        if (!file.tokens()[bracket].is("{"))
            return;
        for (const Range entry : file.items(bracket)) {
            std::vector<Range> parts = file.items(entry.begin);
            // A part written with a designator begins with three tokens, the dot, the name and the
            // equals sign, which are skipped to reach the value.
            for (Range &part : parts)
                part.begin += file.tokens()[part.begin].is(".") ? 3 : 0; // .run = sendCalendar
            if (parts.size() < 2 || !isText(file, parts[0]))
                continue;
            const Token &name = file.tokens()[parts[0].begin];
            Handling handling{{&file, &name}};
            read(file, parts[1], {}, handling);
            // The first handler of a command stays in the map, and it is the one that the sendings
            // are compared with; a second is only reported.
            if (const auto [first, isNew] = _handlers.emplace(name.text, handling); !isNew)
                handling.place.complain("the command " + handling.place.name() + " has a handler already: see " +
                                        first->second.place.text());
        }
    }

    void read(const SourceFile &file, Range range, const Meaning &meaning, Handling &handling) const {
        // A word behind a dot can be a read of a command or setting; any other word may lead into
        // another function. Functions called on an object with a dot are thus not followed here,
        // which is why making an object lets readCall read its whole class.
        for (std::size_t i = range.begin; i < range.end; ++i) {
            if (file.tokens()[i].kind != Token::Word)
                continue;
            if (i > 1 && file.tokens()[i - 1].is("."))
                readName(file, range, i, meaning, handling);
            else
                readCall(file, range, i, meaning, handling);
        }
    }

    // command.number("eventId"), command.offer("missions", "missionId") or tables.setting("win_prize")
    void readName(const SourceFile &file, Range range, std::size_t i, const Meaning &meaning,
                  Handling &handling) const {
        static const Names readers{"text", "number", "word", "has", "offer", "setting"};
        const std::vector<Token> &tokens = file.tokens();
        if (!readers.contains(tokens[i].text) || i + 1 == range.end || !tokens[i + 1].is("("))
            return;
        const bool isSetting = tokens[i].is("setting");
        // Other objects have functions like `text` and `number` too. Only the object in front of
        // the dot tells them apart: it must be called as some function calls its Command, or be
        // `tables` for a setting.
        if (!_commands.contains(tokens[i - 2].text) && !(isSetting && tokens[i - 2].is("tables")))
            return;
        const std::vector<Range> arguments = file.items(i + 1);
        // An offer names its table first and the parameter second, so `command.offer("missions",
        // "missionId")` yields missionId.
        const std::size_t index = tokens[i].is("offer") ? 1 : 0;
        if (index >= arguments.size())
            return;
        for (const Place &name : textsOf(file, range, arguments[index], meaning)) {
            (isSetting ? handling.settings : handling.parameters).insert(name);
            if (tokens[i].is("has"))
                handling.optional.insert(name.token->text);
        }
    }

    void readCall(const SourceFile &file, Range range, std::size_t i, const Meaning &meaning,
                  Handling &handling) const {
        const std::vector<Token> &tokens = file.tokens();
        // With a namespace in front, as in `friends::list(command)`, the function is looked for in
        // the sources named after it, otherwise in this source alone.
        const std::string_view home = i > 1 && tokens[i - 1].is("::") ? tokens[i - 2].text : "";
        const bool isCall = i + 1 < range.end && tokens[i + 1].is("("); // only a table names functions without one
        // After Giving{command} or Giving giving(command) any function of that class may follow.
        const bool isMade = i + 1 < range.end && (tokens[i + 1].is("{") || tokens[i + 1].kind == Token::Word);
        const std::vector<Range> arguments = isCall ? file.items(i + 1) : std::vector<Range>();
        for (const SourceFile *other : _files) {
            if (home.empty() ? other != &file : !isHomeOf(*other, home))
                continue;
            // `handling.read` is empty only until the function named in the table is entered, so a
            // bare name leads to a function there and nowhere deeper. Reading starts behind the
            // parameters instead of at the body, which takes in the initialisers of a constructor.
            for (const Function &function : other->functions())
                if ((function.name == tokens[i].text && (isCall || handling.read.empty())) ||
                    (function.owner == tokens[i].text && (isCall || isMade)))
                    if (const Meaning inside = meaningsIn(*other, function, file, range, arguments, meaning);
                        handling.read.emplace(&function, inside).second)
                        read(*other, {function.parameters.end, function.body.end}, inside, handling);
        }
    }

    // The functions of the namespace "friends" stand in Friends.cpp.
    static bool isHomeOf(const SourceFile &file, std::string_view home) {
        // Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole path is
        // compared. Case is ignored, since the namespace is written small and the file with a
        // capital.
        const std::string_view path = file.path();
        return engine::unicode::lowerAscii(path.substr(path.rfind('/') + 1)) ==
               engine::unicode::lowerAscii(home) + ".cpp";
    }

    Meaning meaningsIn(const SourceFile &file, const Function &function, const SourceFile &caller, Range range,
                       const std::vector<Range> &arguments, const Meaning &meaning) const {
        Meaning inside;
        // Arguments and parameters are paired by position, and the last token of a parameter is
        // its name: for `const char *column` that is column. The place kept is that of the text
        // itself, so a name passed on through several functions is still reported where it was
        // written.
        const std::vector<Range> parameters = file.split(function.parameters);
        for (std::size_t i = 0; i < std::min(parameters.size(), arguments.size()); ++i)
            if (const auto texts = textsOf(caller, range, arguments[i], meaning); !texts.empty())
                inside.emplace(file.tokens()[parameters[i].end - 1].text, texts.front());
        return inside;
    }

    // What an argument says: itself, or what its name stands for here.
    static std::vector<Place> textsOf(const SourceFile &file, Range range, Range argument, const Meaning &meaning) {
        const std::vector<Token> &tokens = file.tokens();
        // An expression of several tokens says nothing certain and yields no texts, so no
        // parameter is recorded for it.
        if (argument.end - argument.begin != 1)
            return {};
        const Token &token = tokens[argument.begin];
        if (const auto found = meaning.find(token.text); token.kind == Token::Word && found != meaning.end())
            return {found->second};
        if (const Token *text = file.textAt(argument.begin))
            return {{&file, text}};
        // for (const char *column : {"email", "first_name"})
        std::vector<Place> texts;
        // A name without a meaning may be the variable of a loop over a list in braces; then each
        // text of that list is read, and the example gives both email and first_name.
        for (std::size_t i = range.begin; i + 2 < range.end; ++i)
            if (tokens[i].is(token.text) && tokens[i + 1].is(":") && tokens[i + 2].is("{"))
                for (const Range item : file.items(i + 2))
                    if (isText(file, item))
                        texts.push_back({&file, &tokens[item.begin]});
        return texts;
    }

    std::vector<const SourceFile *> _files;
    Names _commands; // what functions call the command that they work on
    std::map<std::string_view, Handling> _handlers;
};

// The server takes these, though no screen of this game adds them to its commands.
const Names spareParameters{"shopItemId"};

void compareParameters(std::string_view command, const Handling &handling, const Sending &sending, const Game &game) {
    // A parameter that the handler needs must stand among the texts around this very sending. For
    // one that it tests with `has`, it is enough that the game has the text anywhere, as this
    // sending may rightly leave it out.
    for (const Place &place : handling.parameters) {
        const std::string_view name = place.token->text;
        const bool isSent = handling.optional.contains(name) ? game.knows(name) || spareParameters.contains(name)
                                                             : sending.texts.contains(name);
        if (!isSent && !game.alwaysSends(name))
            place.complain(std::string(command) + " comes without the parameter " + place.name() + ": see " +
                           sending.place.text());
    }
}

// Some stand in no table, but the game knows them too.
void checkSettings(const Server &server, const Game &game) {
    std::set<std::string, std::less<>> settings;
    forEachCell([&](const TableCell &cell) {
        if (cell.table == "settings" && cell.column == "name")
            settings.insert(cell.text);
    });
    // Handlers share functions, so the same read can turn up under several commands. Collecting
    // the places in a set first reports each once.
    std::set<Place> unknown;
    for (const auto &[command, handling] : server.handlers())
        for (const Place &place : handling.settings)
            if (!settings.contains(place.token->text) && !game.knows(place.token->text))
                unknown.insert(place);
    for (const Place &place : unknown)
        place.complain("there is no setting " + place.name());
}

} // namespace

void checkCommands(const std::vector<SourceFile> &sources) {
    // Both sides are read completely before anything is compared, because the comparison runs both
    // ways: commands sent without a handler, and handlers whose command is never sent.
    const Game game(sources);
    const Server server(sources);
    for (const auto &[command, sending] : game.sendings())
        if (const auto handler = server.handlers().find(command); handler == server.handlers().end())
            sending.place.complain("the game server has no handler for the command " + sending.place.name());
        else
            compareParameters(command, handler->second, sending, game);
    for (const Place &place : game.mentions())
        if (!server.handlers().contains(place.token->text))
            place.complain("there is no command " + place.name());
    // Mentions don't count here: a command that is only spoken of is still reported as never sent.
    for (const auto &[command, handling] : server.handlers())
        if (!game.sendings().contains(command))
            handling.place.complain("the game never sends the command " + handling.place.name());
    for (const Place &place : server.unreachedParameters())
        place.complain("no handler is seen to come here, so nothing says whether the parameter " + place.name() +
                       " is sent: read it in the handler, and pass it on");
    checkSettings(server, game);
}
