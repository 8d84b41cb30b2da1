// What the dearest request costs the game server. Everybody waits for it, so no stranger may ask for seconds: each
// command that anybody can send is tried with the longest lists and the worst texts that the limits let in, alone and
// as a full batch, by somebody new and by a player whose rows are as full as commands can make them.
#include "benchmarks/Figure.h"
#include "contract/Requests.h"
#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/draw/Texture.h"
#include "engine/net/Signature.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Gzip.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "engine/value/ValueList.h"
#include "gameserver/GameServer.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/hosting/Listener.h"
#include "gameserver/store/Rows.h"

#include <boost/asio/ip/tcp.hpp>

#include <atomic>
#include <cmath>
#include <ctime>
#include <fcntl.h>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <thread>
#include <unistd.h>

namespace {

using engine::HttpField;
using engine::Value;
using engine::ValueList;
using engine::ValueMap;
namespace limits = gameserver::limits;

std::string repeated(std::string_view part, std::size_t size) {
    std::string text;
    while (text.size() + part.size() <= size)
        text += part;
    return text;
}

// At most so many entries, each with another number than all before it: whoever notes them has new rows to keep.
std::string numbered(std::string_view before, std::string_view after, std::size_t size, std::size_t most) {
    static std::uint32_t last = 0;
    std::string text;
    for (std::size_t i = 0; i < most && text.size() + before.size() + after.size() + 10 < size; ++i)
        text.append(i == 0 ? "" : ",").append(before).append(std::to_string(++last)).append(after);
    return text;
}

// The entries of a map whose keys std::hash, the same on every machine, would put into one slot of a large table.
std::string wordsOfOneSlot(std::size_t count) {
    constexpr std::size_t slots = 8192;
    std::string words;
    for (std::int64_t number = 0; count > 0; ++number)
        if (const std::string word = std::to_string(number); std::hash<std::string_view>()(word) % slots == 0) {
            words += "\"" + word + "\":1,";
            --count;
        }
    return words;
}

// Nothing in it repeats, so it is as hard to pack as it can be.
std::string noisyPicture(std::size_t size) {
    constexpr int bytesOfPixel = 4, head = 1000;
    const int side = int(std::sqrt(std::clamp((int(size) - head) / bytesOfPixel, 1, limits::avatarPixels)));
    engine::Pixels noise{side, side, bytesOfPixel, std::vector<std::uint8_t>(std::size_t(bytesOfPixel * side * side))};
    engine::Random chance(7);
    std::ranges::generate(noise.bytes, [&] { return std::uint8_t(chance.bits()); });
    const auto file = noise.encodePng();
    return {file.begin(), file.end()};
}

// Each is hard on something that reads it.
constexpr struct WorstText {
    const char *name;
    std::string (*make)(std::size_t size); // no longer than that
} worstTexts[] = {
    {"control characters", [](std::size_t size) { return repeated("\u0085", size); }},
    {"accents of one letter", [](std::size_t size) { return repeated("\u0301", size); }},
    {"equal entries", [](std::size_t size) { return repeated("0.1,", size) + "0.1"; }},
    {"different entries", [](std::size_t size) { return numbered("", "", size, size); }},
    {"a map", [](std::size_t size) { return "{" + numbered("\"", "\":1", size, limits::valuesOfJson - 1) + "}"; }},
    {"a reward",
     [](std::size_t size) {
         constexpr std::string_view coins = R"({"type":"cell","rowSet":"currencies","rowKey":"2","column":"amount",)"
                                            R"("operator":"+=","target":)";
         return "[" + numbered(coins, "}", size, limits::valuesOfJson / 7) + "]";
     }},
    {"functions of many numbers",
     [](std::size_t size) {
         constexpr std::size_t longest = 500'000, rest = 150; // what reads it gives up on longer ones
         std::string rewards = "[";
         while (rewards.size() + rest < size)
             rewards += (rewards.size() > 1 ? "," : "") +
                        std::string(R"({"type":"cell","rowSet":"currencies","rowKey":"2","column":"amount",)"
                                    R"("operator":"+=","target":"linear)") +
                        repeated("/1", std::min(longest, size - rewards.size() - rest)) + "\"}";
         return rewards + "]";
     }},
    {"words of one slot",
     [](std::size_t size) {
         static const std::string words = wordsOfOneSlot(limits::valuesOfJson - 10);
         return "{" + words.substr(0, words.rfind(',', size - 2)) + "}";
     }},
    {"a receipt",
     [](std::size_t) {
         static int payments = 0;
         return R"({"Store":"AppleAppStore","TransactionID":")" + std::to_string(++payments) +
                R"(","Payload":{"productId":"com.pellwickgames.pellwick.gems1"}})";
     }},
    {"a picture",
     [](std::size_t size) {
         static std::map<std::size_t, std::string> made;
         std::string &picture = made[size];
         return picture.empty() ? picture = noisyPicture(size) : picture;
     }},
};

double processorMilliseconds() {
    std::timespec time{};
    ::clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1000 * double(time.tv_sec) + double(time.tv_nsec) / 1e6;
}

// Nothing in it repeats, but it nearly does everywhere: hardly anything is as dear to pack.
std::string wordByChance() {
    static engine::Random chance(7);
    std::string word(limits::wordLength, '0');
    std::ranges::generate(word, [] { return char('0' + chance.whole(0, 6)); });
    return word;
}

// What the server logs meanwhile would fill the terminal.
class Silence {
public:
    Silence() {
        const int nowhere = ::open("/dev/null", O_WRONLY);
        ::dup2(nowhere, STDERR_FILENO);
        ::close(nowhere);
    }
    ~Silence() {
        ::dup2(_terminal, STDERR_FILENO);
        ::close(_terminal);
    }
    Silence(const Silence &) = delete;

private:
    const int _terminal = ::dup(STDERR_FILENO);
};

// Both are as rich as can be. The hoarder's rows are as full as commands can make them.
enum class Stranger { Newcomer, Hoarder };
constexpr std::int64_t fortune = 1'000'000'000'000'000;

struct Request {
    struct Parameter {
        std::string name;
        bool isText = true; // else a small number
    };

    std::string_view command;
    Stranger sender = Stranger::Newcomer;
    const WorstText *text = nullptr;
    std::ptrdiff_t copies = 1; // more than one travel as a batch
    std::vector<Parameter> parameters = {};
    double cost = 0; // in milliseconds

    std::string name() const {
        return std::string(command) + (copies > 1 ? " in a batch, " : ", ") + text->name +
               (sender == Stranger::Hoarder ? ", of a hoarder" : "");
    }
};

// One server and one stranger, who is signed in.
class Town {
public:
    explicit Town(Stranger stranger) {
        const std::string device = R"({"DeviceID":{"isLoggedIn":1,"userId":"stranger","authKey":"proof"}})";
        const Value answer = send("/authPE.php", {{"payload", engine::digest::base64Encode(device)}});
        _player = engine::convert::toInt64(answer["userId"]);
        _key = answer["auth"].text();
        if (stranger == Stranger::Hoarder)
            _server.withPlayer(_player, std::bind_front(&Town::fillRows, this));
    }

    // Sends it with texts of that size in all, and notes what that costs.
    Value ask(Request &request, std::size_t size) {
        prepare(request.command);
        const auto texts = std::ranges::count(request.parameters, true, &Request::Parameter::isText);
        const auto member = [&] {
            ValueMap filled{{"c", request.command}};
            for (const auto &[name, isText] : request.parameters)
                filled.set(name, isText ? longestOf(*request.text, size / std::size_t(texts * request.copies)) : "1");
            return filled;
        };
        ValueMap form = member();
        if (request.copies > 1) {
            ValueList members;
            for (std::ptrdiff_t i = 0; i < request.copies; ++i)
                members.add(member());
            form = {{"c", "Batch"}, {"batches", engine::json::encode(members)}};
        }
        std::vector<HttpField> fields{{"auth", _key}, {"v", "1.7"}, {"b", "1"}, {"_t", "1700000000"}};
        for (const auto [name, value] : form)
            fields.push_back({std::string(name), std::string(value.text())});
        fields.push_back({"sig", engine::Signature().of(fields)});
        const Value answer = send("/index.php", fields);
        request.cost = _cost;
        return request.copies > 1 ? answer["batches"][0] : answer;
    }

private:
    // All that the tables know, and the lists that commands lengthen, at their limits and in the longest words.
    void fillRows(gameserver::Rows &rows, std::int64_t player) const {
        const auto row = [&](const char *object, std::string_view rowSet, std::string_view key) -> gameserver::Row & {
            return rows.at({object, player, std::string(rowSet), std::string(key)});
        };
        for (const auto [rowSet, keys] : _server.tables().objects()["user"].map())
            for (const auto [id, type] : _server.tables().rows(rowSet))
                row("user", rowSet, id).set("amount", fortune).set("owned", 1);
        const std::string word(limits::wordLength - 4, 'w'), hat = "\U0001F920";
        const std::string name = repeated(hat, hat.size() * limits::nameLength);
        const std::string letter = repeated(hat, hat.size() * limits::lineLength);
        for (std::int64_t i = 0; i < limits::rowsOfRowSet; ++i) {
            const std::string number = std::to_string(1000 + i), other = std::to_string(player + 1 + i);
            rows.at({"user", player + 1 + i, "users", ""}).set("name", name);
            row("user", "friends", other).set("state", "Friend");
            row("user", "stats", word + number).set("c", fortune);
            row("server", "network_gifts_sent", wordByChance()).set("time", std::int64_t(engine::Time::utc()));
            if (i < limits::rowsOfOthers)
                row("user", "referred_users", other).set("rewards", "[]").set("collected", "[]");
            if (i < std::int64_t(2 * limits::letters))
                row("user", "messages", number).set("sender", other).set("body", letter).set("reply", letter);
            if (i < std::int64_t(limits::rowSize / limits::wordLength) * 4 / 5)
                row("user", "personal", "").set(word + number, 1);
        }
        constexpr std::int64_t clubs = 4000; // that anybody may join
        for (std::int64_t club = player + 1; club <= player + clubs; ++club) {
            rows.at({"server", 0, "welcoming_clubs", std::to_string(club)}).set("club", club);
            rows.at({"alliance", club, "members", std::to_string(club)}).set("rank", 4);
        }
    }

    // In the middle of a game, rich, and at the head of a club: little is refused for lack of anything. Nor is this
    // hour's share of anything used up.
    void prepare(std::string_view command) {
        const bool isFree = command == "AllianceCreate" || command == "AllianceJoin";
        _server.withPlayer(_player, [&](gameserver::Rows &rows, std::int64_t player) {
            rows.at({"user", player, "users", ""}).set("alliance", int(!isFree));
            rows.at({"user", player, "personal", ""}).set("alliance_last_created", 0);
            rows.at({"alliance", 1, "members", std::to_string(player)}).set("rank", 4);
            for (const auto [id, currency] : _server.tables().rows("currencies"))
                rows.at({"user", player, "currencies", std::string(id)}).set("amount", fortune);
            rows.at({"server", 0, "error_reports", ""}).set("count", 0);
            rows.at({"server", player, "passcodes", ""}).set("count", 0);
            rows.at({"server", player, "payments_of_hour", ""}).set("count", 0);
            rows.at({"server", player, "letters_written", ""}).set("count", 0);
            // As many as may ask have withdrawn their requests for friendship since the last request.
            for (std::int64_t other = 1; other <= limits::rowsOfOthers; ++other)
                rows.at({"server", player, "deliveries", "friends|" + std::to_string(-other)})
                    .set("row_set", "friends")
                    .set("key", -other);
            rows.at({"server", player, "game", ""})
                .set("level", 1)
                .set("payout", _server.tables().setting("fire_mode_payout"))
                .set("started", std::int64_t(engine::Time::utc()) - 600);
        });
    }

    // In a batch some characters take more room.
    static std::string longestOf(const WorstText &text, std::size_t size) {
        const std::string longest = text.make(size);
        const std::size_t written = engine::json::encode(longest).size();
        return written > size ? text.make(size * longest.size() / written) : longest;
    }

    // The server works on this thread, whose time counts.
    Value send(std::string_view path, const std::vector<HttpField> &fields) {
        constexpr const char *boundary = "between-two-fields"; // no noise has it
        std::string form;
        for (const HttpField &field : fields)
            form += std::string("--") + boundary + "\r\nContent-Disposition: form-data; name=\"" + field.name +
                    "\"\r\n\r\n" + field.content + "\r\n";
        form += std::string("--") + boundary + "--\r\n";
        std::string answer;
        _listener.emplace(_server, gameserver::Listener::Setup{}); // one that has packed no such answer before
        std::atomic<bool> isAnswered = false;
        std::jthread stranger([&] {
            boost::asio::ip::tcp::iostream line("127.0.0.1", std::to_string(_listener->port()));
            line << "POST " << path
                 << " HTTP/1.1\r\nConnection: close\r\nAccept-Encoding: gzip\r\nX-Request-Id: " << ++_requests
                 << "\r\nContent-Type: multipart/form-data; boundary=" << boundary
                 << "\r\nContent-Length: " << form.size() << "\r\n\r\n"
                 << form << std::flush;
            answer.assign(std::istreambuf_iterator<char>(line), {});
            isAnswered = true;
        });
        const double begin = processorMilliseconds();
        while (!isAnswered)
            _listener->serve(std::chrono::milliseconds(1));
        _cost = processorMilliseconds() - begin;
        const std::size_t head = answer.find("\r\n\r\n");
        if (head == answer.npos)
            throw std::runtime_error("the server doesn't answer");
        return engine::json::decode(engine::gzip::decompress(answer.substr(head + 4), 100 << 20).value_or(""));
    }

    gameserver::GameServer _server{{.assets = engine::Folder::resources().path("gameserver"),
                                    .players = {},
                                    .signature = {},
                                    .chat = "ws://host",
                                    .isInsideGame = false}};
    std::optional<gameserver::Listener> _listener;
    std::int64_t _player = 0;
    std::string _key;
    int _requests = 0;
    double _cost = 0; // of the newest request
};

// All forms in which that command takes such a text. The server itself tells the parameters: it names one that is
// missing, and where a text won't do, a number may.
void explore(Town &town, Request request, std::vector<Request> &found) {
    constexpr std::size_t size = limits::requestSize / 20; // what is dear stands out already
    auto &parameters = request.parameters;
    for (;;) {
        const std::string refused(town.ask(request, size)["refused"].text());
        found.push_back(request);
        constexpr std::string_view missing = "broken form: ";
        const std::string name = refused.starts_with(missing) ? refused.substr(missing.size()) : "";
        const auto text = std::ranges::find(parameters.rbegin(), parameters.rend(), true, &Request::Parameter::isText);
        if (!name.empty() && std::ranges::find(parameters, name, &Request::Parameter::name) == parameters.end())
            parameters.push_back({name});
        else if (!refused.empty() && text != parameters.rend())
            text->isText = false;
        else
            return;
    }
}

// Every command in its dearest form, at full length.
Request findDearest(Stranger sender) {
    constexpr std::size_t size = limits::requestSize - (100 << 10); // the rest is for all that isn't text
    Town town(sender);
    std::vector<Request> requests;
    for (const auto &[command, handler] : gameserver::Handlers::all())
        if (handler.sender != gameserver::Sender::Staff)
            for (const std::ptrdiff_t copies : {std::ptrdiff_t(1), Requests::largestBatch})
                for (const WorstText &text : worstTexts) {
                    explore(town, {command, sender, &text, copies}, requests);
                    if (requests.back().parameters.empty())
                        break;
                }
    std::ranges::stable_sort(requests, std::greater(), &Request::cost);
    std::set<std::string_view> tried;
    Request dearest{};
    for (Request &request : requests) {
        if (!tried.insert(request.command).second)
            continue;
        town.ask(request, size);
        for (int again = 0; again < 2 && request.cost > dearest.cost; ++again) {
            const double before = request.cost;
            town.ask(request, size);
            request.cost = std::min(request.cost, before); // what else the machine does only ever adds
        }
        if (request.cost > dearest.cost)
            dearest = request;
    }
    return dearest;
}

void dearestRequest(benchmark::State &state) {
    const Silence silence;
    for (auto _ : state)
        try {
            const Request dearest =
                std::ranges::max({findDearest(Stranger::Newcomer), findDearest(Stranger::Hoarder)}, {}, &Request::cost);
            state.counters["figure"] = dearest.cost;
            state.SetLabel(dearest.name());
        } catch (const std::exception &error) {
            state.SkipWithError(error.what());
        }
}
FIGURE(dearestRequest, 250);

} // namespace
