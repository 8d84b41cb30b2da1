#include "gameserver/GameServer.h"

#include "contract/Requests.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/net/LocalSocket.h"
#include "engine/net/Network.h"
#include "engine/object/Repeating.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/Avatars.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/PieceGifts.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/protocol/OtherGames.h"
#include "gameserver/town/Settlement.h"

namespace gameserver {

using engine::HttpAnswer;
using engine::HttpField;
using engine::HttpMessage;
using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

// Refusals travel as good answers: any other status makes the client send the request again.
ValueMap refusal(std::string_view reason, int code = AnswerCode::Refused) {
    return {{"code", code}, {"refused", reason}};
}

std::string encode(ValueMap answer) {
    answer.set("time", std::int64_t(engine::Time::utc()));
    return engine::json::encode(answer);
}

bool onlyReads(std::string_view command) {
    const Handler *handler = Handlers::find(command);
    return handler && handler->effect == Effect::Reads;
}

// In an answer that is kept without its rows: the players whose names and pictures it brought.
constexpr const char *shownPlayers = "shown_players";

// What is kept of a long answer: only what a repeat can't be told anew, so neither rows nor what was only read.
std::string shortened(ValueMap answer, const HttpMessage &request) {
    ValueList players, levels;
    for (const Value &instruction : answer["ins"].list())
        if (instruction["meta"]["row_set"].text() == "users")
            players.add(instruction["meta"]["object_id"]);
        else if (instruction["0"].text() == "TypeAppend") // as the staff have edited them
            levels.add(instruction);
    if (onlyReads(request.field("c")))
        answer.clear();
    ValueList answers = answer["batches"].list();
    const Value members = readJson(request.field("batches"));
    for (std::size_t i = 0; i < answers.size(); ++i)
        if (onlyReads(members[i]["c"].text()))
            answers.set(i, {});
    answer.remove("rowSets");
    answer.set("ins", levels);
    answer.set(shownPlayers, players);
    return engine::json::encode(answer);
}

// Of the tables that the game can show.
std::int64_t versionOf(const HttpMessage &request) {
    return engine::convert::parseInteger(request.header(Requests::versionHeader)).value_or(0);
}

// For as long as that guest stays.
void keepChatGoing(const std::weak_ptr<GameServer> &server, const std::weak_ptr<Chat::Guest> &guest) {
    engine::every(1, engine::nobody, [server, guest] {
        const auto running = server.lock();
        if (!running || guest.expired())
            return false;
        engine::guarded([&] { running->chat().passTime(); });
        return true;
    });
}

} // namespace

GameServer::GameServer(const Setup &setup)
    : _assets(setup.assets),
      _tables(_assets, setup.chat),
      _editedLevels(_tables, _assets, setup.players, setup.isInsideGame),
      _calendar(_tables),
      _database(setup.players, setup.isInsideGame),
      _accounts(_database, _tables, setup.isInsideGame),
      _answers(_database),
      _chat(_database, _tables),
      _signature(setup.signature),
      _isInsideGame(setup.isInsideGame) {
    Rows::createTables(_database);
    engine::guarded([&] { _accounts.replaceLostRows(); });
    _chat.onClubLine = [this](std::int64_t player, const std::string &line) {
        withPlayer(player, [&](Rows &rows, std::int64_t) {
            pieceGifts::hear({{}, _tables, _calendar, _editedLevels, rows, player}, line);
        });
    };
}

GameServer::~GameServer() = default;

std::shared_ptr<GameServer> GameServer::serve(std::string_view host, Setup setup) {
    setup.chat = "wss://" + std::string(host);
    setup.isInsideGame = true;
    const auto server = std::make_shared<GameServer>(setup);
    engine::Network::serve(host, [server](const HttpMessage &request) { return server->answer(request); });
    engine::Network::greet(host, [server](const std::shared_ptr<engine::LocalSocket> &socket) {
        // The socket holds its guest: held by the guest in turn, both would outlive the game.
        const auto sending = [link = std::weak_ptr(socket)](const std::string &text) {
            if (const auto open = link.lock())
                open->send(text);
        };
        const auto closing = [link = std::weak_ptr(socket)] {
            if (const auto open = link.lock())
                open->close();
        };
        const auto guest = server->chat().enter(sending, closing);
        socket->onMessage = [server, guest](const std::string &bytes) { server->chat().hear(*guest, bytes); };
        keepChatGoing(server, guest);
    });
    engine::every(1, server, [&levels = server->editedLevels()] {
        engine::guarded([&] { levels.followDisk(); });
        return true;
    });
    return server;
}

void GameServer::setStaff(std::int64_t player, bool isStaff) {
    withPlayer(player, [&](Rows &rows, std::int64_t) {
        Row &user = rows.at({"user", player, "users", ""});
        if (!user.exists())
            throw std::runtime_error("there is no player " + std::to_string(player));
        user.set("dev", int(isStaff));
    });
}

void GameServer::withOwnPlayer(const std::function<void(Rows &, std::int64_t)> &work) {
    withPlayer(0, [&](Rows &rows, std::int64_t) { work(rows, _accounts.ownPlayer()); });
}

void GameServer::withPlayer(std::int64_t player, const std::function<void(Rows &, std::int64_t)> &work) {
    _database.transaction([&] {
        Rows rows(_database, _tables);
        work(rows, player);
        rows.save();
    });
}

HttpAnswer GameServer::answer(const HttpMessage &request) {
    return std::move(answer(std::span(&request, 1)).front()); // the tables are long
}

std::vector<HttpAnswer> GameServer::answer(std::span<const HttpMessage> requests) {
    if (_database.followDisk())
        _upToDate.emplace();
    engine::guarded([&] { _editedLevels.followDisk(); });
    std::vector<HttpAnswer> answers(requests.size());
    const bool isWritten = engine::guarded([&] {
        _database.transaction([&] {
            for (std::size_t i = 0; i < requests.size(); ++i)
                if (requests[i].path == ServerPath::crossPromotion)
                    answers[i].content = otherGames(_tables, requests[i].field("language"));
                else if (requests[i].path != ServerPath::signIn && requests[i].path != ServerPath::commands)
                    answers[i] = file(requests[i].path);
                else if (!engine::guarded([&] { _database.step([&] { answers[i].content = serve(requests[i]); }); }))
                    answers[i].status = _database.isKept() ? 500 : Requests::cantKeep;
        });
    });
    // The clients come again.
    if (!isWritten)
        answers.assign(requests.size(), {.status = Requests::cantKeep, .content = {}});
    if (_upToDate && std::ranges::any_of(answers, [](const HttpAnswer &answer) { return answer.status >= 500; }))
        _upToDate->clear(); // somebody may not have got the rows
    return answers;
}

void GameServer::close() {
    engine::guarded([&] { _editedLevels.refresh(); }); // the last try for a level that the disk has refused
    _database.close();
}

bool GameServer::isFromPlayer(const HttpMessage &request) {
    const std::string_view key = request.field("auth");
    bool isKnown = false;
    engine::guarded([&] { isKnown = !key.empty() && _accounts.player(key) != 0; });
    return isKnown;
}

// Pictures and the like, for everybody.
HttpAnswer GameServer::file(std::string_view path) {
    Rows rows(_database, _tables);
    if (const auto avatar = avatars::file(rows, path))
        return {.status = 200, .content = *avatar};
    constexpr std::string_view place = "/clients/";
    const engine::Folder folder(_assets.path(place));
    const auto content = path.starts_with(place) ? folder.read(path.substr(place.size())) : std::nullopt;
    return {.status = content ? 200 : 404, .content = content.value_or("")};
}

std::string GameServer::serve(const HttpMessage &request) {
    return request.path == ServerPath::signIn ? encode(signIn(request)) : command(request);
}

ValueMap GameServer::signIn(const HttpMessage &request) {
    const Value credentials = readJson(engine::digest::base64Decode(request.field("payload")).value_or(""));
    ValueMap answer = _accounts.signIn(credentials.map(), request.header(addressHeader));
    if (answer.empty())
        return refusal("no account");
    const std::int64_t player = engine::convert::toInt64(answer["userId"]);
    _chat.noteTables(player); // a game signs in once it has them
    _chat.noteVersion(player, versionOf(request));
    answer.set("code", AnswerCode::Done);
    return answer;
}

std::string GameServer::command(const HttpMessage &request) {
    if (request.field("sig") != _signature.of(request.fields))
        return encode(refusal("wrong signature"));
    const std::string_view key = request.field("auth");
    const std::int64_t player = key.empty() ? 0 : _accounts.player(key);
    if (!player && !key.empty())
        return encode(refusal("not signed in"));
    if (!player && request.field("c") == "SupportTicketCreate" &&
        !_accounts.admitsStranger("write", request.header(addressHeader), limits::ticketsOfHouseholdAndHour))
        return encode(refusal("too many letters"));

    const std::string_view id = player ? request.header(Requests::idHeader) : "";
    if (id.size() > limits::wordLength)
        return encode(refusal("broken form: " + std::string(Requests::idHeader)));
    if (const auto known = _answers.find(player, id)) {
        const ValueMap answer = engine::json::decode(*known).map();
        // The game sets its clock by each answer, and a player may try again hours later.
        return encode(answer.has(shownPlayers) ? completed(answer, request, player) : answer);
    }

    Rows rows(_database, _tables);
    Command command(request.fields, _tables, _calendar, _editedLevels, rows, player);
    // Saved apart: it holds even if the command is refused.
    if (player) {
        settle(command);
        if (_upToDate && _upToDate->insert(player).second)
            Handlers::find("GetMe")->run(command);
        rows.save();
    }
    ValueMap answer = command.name == "Batch" ? runBatch(request.field("batches"), rows, player) : run(command);
    rows.tell(player, answer);
    // An older game stops there, at its start. One that runs already goes on with the tables that it has.
    if (!player && command.name == "TypesGetCachable" && versionOf(request) < _tables.version())
        answer.set("old_version", 1);
    answer.set("revision", ++_revision);
    std::string text = encode(answer);
    const Handler *handler = Handlers::find(command.name); // null for a batch
    if (!id.empty() && (rows.hasSaved() || !handler || handler->effect != Effect::Reads))
        _answers.keep(player, id, text.size() <= limits::keptAnswerSize ? text : shortened(answer, request));
    return text;
}

// With the rows as they are now.
ValueMap GameServer::completed(ValueMap answer, const HttpMessage &request, std::int64_t player) {
    Rows rows(_database, _tables);
    Command command(request.fields, _tables, _calendar, _editedLevels, rows, player);
    settle(command);
    Handlers::find("GetMe")->run(command);
    for (const Value &other : answer[shownPlayers].list())
        friends::show(command, engine::convert::toInt64(other));
    for (const Value &level : answer["ins"].list())
        rows.instruct(engine::json::encode(level), level.map());
    rows.save();

    if (onlyReads(command.name))
        answer = run(command);
    ValueList answers = answer["batches"].list();
    const Value members = readJson(request.field("batches"));
    for (std::size_t i = 0; i < answers.size(); ++i)
        if (answers[i].isNone())
            answers.set(i, runMember(members[i], rows, player));
    answer.remove(shownPlayers);
    rows.tell(player, answer);
    answer.set("revision", ++_revision);
    return answer;
}

ValueMap GameServer::runBatch(std::string_view batch, Rows &rows, std::int64_t player) {
    if (!player)
        return refusal("not signed in");
    const Value members = readJson(batch);
    if (!members.isList())
        return refusal("broken form: batches");
    if (std::ssize(members.list()) > Requests::largestBatch)
        return refusal("too many commands");
    ValueList answers;
    for (const Value &member : members.list())
        answers.add(runMember(member, rows, player));
    return {{"code", AnswerCode::Done}, {"batches", answers}};
}

ValueMap GameServer::runMember(const Value &member, Rows &rows, std::int64_t player) {
    std::vector<HttpField> fields;
    for (const auto [name, value] : member.map())
        fields.push_back({std::string(name), engine::convert::toText(value)});
    Command command(fields, _tables, _calendar, _editedLevels, rows, player);
    return run(command);
}

ValueMap GameServer::run(Command &command) {
    const Handler *handler = Handlers::find(command.name);
    if (!handler) {
        noteMistakeOfGame("the game server has no handler for the command " + command.name);
        return refusal("unknown command");
    }
    if (!command.player && handler->sender != Sender::Anybody)
        return refusal("not signed in");
    if (handler->sender == Sender::Staff && command.user().number("dev") != 1)
        return refusal("for developers only");
    try {
        handler->run(command);
        Command::require(command.rows.areWithinLimits(command.player), "too much to keep");
    } catch (const Refusal &reason) {
        if (dynamic_cast<const MissingParameter *>(&reason))
            noteMistakeOfGame(command.name + " was refused: " + reason.what());
        command.rows.revert();
        if (dynamic_cast<const ClaimedAlready *>(&reason))
            for (Row *row : command.rows.all("user", command.player))
                command.rows.show(*row);
        return refusal(reason.what(), reason.code);
    }
    // The game may start on a full disk, but nothing is paid or charged that the next start wouldn't know. The client
    // comes again, as it does when the disk fills up later.
    if (!_database.isKept() && command.rows.hasChanges() && handler->effect == Effect::Changes)
        throw std::runtime_error(command.name + " has to wait: the players' file can't be written");
    command.rows.save();
    if (command.player && command.name == "TypesGetCachable")
        _chat.noteTables(command.player);
    ValueMap answer = command.answers();
    if (!answer.has("code")) // a no whose rows are kept
        answer.set("code", AnswerCode::Done);
    return answer;
}

// What the game's own code would never send. A server for others says nothing: strangers could fill its log.
void GameServer::noteMistakeOfGame(const std::string &mistake) const {
    if (_isInsideGame)
        engine::log::error(mistake);
}

} // namespace gameserver
