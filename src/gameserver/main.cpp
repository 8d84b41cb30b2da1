// The game server as a program of its own, for several players.
#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "gameserver/GameServer.h"
#include "gameserver/protocol/Form.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <array>
#include <deque>
#include <iostream>
#include <map>
#include <optional>
#include <utility>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using boost::system::error_code;
using gameserver::GameServer;
using tcp = asio::ip::tcp;

namespace {

constexpr const char *usage = R"(usage: gameserver [--OPTION VALUE]…
    --port         8080, or another one
    --host         the name by which players reach this machine; localhost
    --players      the file with all players
    --certificate  a file in PEM form: players then connect over https
    --key          the certificate's private key
)";

constexpr std::uint64_t largestRequest = 8 << 20; // bytes: a picture of the player

// The libraries compile their operations anew for every type of handler and of connection: there is one of each.
using Done = std::function<void(error_code, std::size_t)>;
using Executor = asio::io_context::executor_type;
using Socket = asio::basic_stream_socket<tcp, Executor>;
using Door = asio::basic_socket_acceptor<tcp, Executor>;

// A connection to one client, encrypted or not.
class Wire {
public:
    using executor_type = Executor;

    Wire(Socket socket, asio::ssl::context *security) : _socket(std::move(socket)) {
        if (security)
            _secure = std::make_unique<asio::ssl::stream<Socket>>(std::move(_socket), *security);
    }
    executor_type get_executor() { return socket().get_executor(); }
    Socket &socket() { return _secure ? _secure->next_layer() : _socket; }

    void shakeHands(const Done &done) {
        if (_secure)
            _secure->async_handshake(asio::ssl::stream_base::server, [done](error_code error) { done(error, 0); });
        else
            done({}, 0);
    }
    void receive(const asio::mutable_buffer &buffer, const Done &done) {
        _secure ? _secure->async_read_some(buffer, done) : _socket.async_read_some(buffer, done);
    }
    void send(const std::vector<asio::const_buffer> &buffers, const Done &done) {
        _secure ? _secure->async_write_some(buffers, done) : _socket.async_write_some(buffers, done);
    }

    // The same for the web socket's own operations.
    template <class Buffers, class Handler> void async_read_some(const Buffers &buffers, Handler &&handler) {
        receive(*asio::buffer_sequence_begin(buffers), share(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler> void async_write_some(const Buffers &buffers, Handler &&handler) {
        send({asio::buffer_sequence_begin(buffers), asio::buffer_sequence_end(buffers)},
             share(std::forward<Handler>(handler)));
    }

private:
    // Those handlers can't be copied.
    template <class Handler> static Done share(Handler &&handler) {
        return [shared = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](
                   error_code error, std::size_t count) { (*shared)(error, count); };
    }

    Socket _socket;
    std::unique_ptr<asio::ssl::stream<Socket>> _secure;
};

// How the library ends a web socket.
void beast_close_socket(Wire &wire) {
    error_code ignored;
    wire.socket().close(ignored);
}
template <class Handler> void async_teardown(beast::role_type, Wire &wire, Handler &&handler) {
    beast_close_socket(wire);
    asio::post(wire.get_executor(), beast::bind_front_handler(std::forward<Handler>(handler), error_code()));
}

// A client in the chat.
class Talk : public std::enable_shared_from_this<Talk> {
public:
    Talk(Wire wire, GameServer &server) : _stream(std::move(wire)), _chat(server.chat()) {}

    void start(const http::request<http::string_body> &request) {
        _stream.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server));
        _stream.async_accept(request, std::function<void(error_code)>([self = shared_from_this()](error_code error) {
                                 if (!error)
                                     self->enter();
                             }));
    }

private:
    void enter() {
        _guest = _chat.enter(
            [talk = weak_from_this()](const std::string &text) {
                if (const auto self = talk.lock())
                    self->send(text);
            },
            [talk = weak_from_this()] {
                if (const auto self = talk.lock())
                    beast_close_socket(self->_stream.next_layer());
            });
        read();
    }

    void read() {
        _stream.async_read(_heard, Done([self = shared_from_this()](error_code error, std::size_t) {
                               if (error)
                                   return;
                               const auto text = self->_heard.data();
                               engine::guarded([&] {
                                   self->_chat.hear(*self->_guest, {static_cast<char *>(text.data()), text.size()});
                               });
                               self->_heard.clear();
                               self->read();
                           }));
    }

    void send(const std::string &text) {
        _said.push_back(text);
        if (_said.size() == 1)
            write();
    }

    void write() {
        _stream.async_write(asio::const_buffer(_said.front().data(), _said.front().size()),
                            Done([self = shared_from_this()](error_code error, std::size_t) {
                                self->_said.pop_front();
                                if (!error && !self->_said.empty())
                                    self->write();
                            }));
    }

    websocket::stream<Wire, false> _stream;
    gameserver::Chat &_chat;
    std::shared_ptr<gameserver::Chat::Guest> _guest;
    beast::flat_buffer _heard;
    std::deque<std::string> _said;
};

// Where requests wait until all that came at the same moment are there: they are written to the disk together.
class Counter {
public:
    using Answered = std::function<void(const engine::HttpAnswer &)>;

    Counter(GameServer &server, const Executor &executor) : server(server), _executor(executor) {}

    void ask(engine::HttpMessage request, Answered answered) {
        _requests.push_back(std::move(request));
        _answered.push_back(std::move(answered));
        if (_requests.size() == 1)
            asio::post(_executor, [this] { serve(); });
    }

    GameServer &server;

private:
    void serve() {
        const auto answered = std::exchange(_answered, {});
        const auto answers = server.answer(std::exchange(_requests, {}));
        for (std::size_t i = 0; i < answers.size(); ++i)
            answered[i](answers[i]);
    }

    Executor _executor;
    std::vector<engine::HttpMessage> _requests;
    std::vector<Answered> _answered;
};

// A client that sends commands, one after the other.
class Visit : public std::enable_shared_from_this<Visit> {
public:
    Visit(Wire wire, Counter &counter) : _wire(std::move(wire)), _counter(counter) { resetParser(); }

    void start() {
        _wire.shakeHands([self = shared_from_this()](error_code error, std::size_t) {
            if (!error)
                self->read();
        });
    }

private:
    void read() {
        _wire.receive(asio::buffer(_bytes), [self = shared_from_this()](error_code error, std::size_t count) {
            if (!error) {
                self->_received.append(self->_bytes.data(), count);
                self->parse();
            }
        });
    }

    // A request may come in pieces, and the next one right behind it.
    void parse() {
        error_code error;
        while (!error && !_parser->is_done() && !_received.empty())
            _received.erase(0, _parser->put(asio::buffer(_received), error));
        if (error && error != http::error::need_more)
            return;
        if (!_parser->is_done())
            return read();
        _request = _parser->release();
        resetParser();
        if (websocket::is_upgrade(_request))
            std::make_shared<Talk>(std::move(_wire), _counter.server)->start(_request);
        else
            _counter.ask(message(), [self = shared_from_this()](const engine::HttpAnswer &answer) {
                const std::string reason(http::obsolete_reason(http::status(answer.status)));
                self->_answer = "HTTP/1.1 " + std::to_string(answer.status) + " " + reason +
                                "\r\nContent-Length: " + std::to_string(answer.content.size()) + "\r\n\r\n" +
                                answer.content;
                self->write(0);
            });
    }

    void write(std::size_t from) {
        _wire.send({asio::buffer(_answer) + from},
                   [self = shared_from_this(), from](error_code error, std::size_t count) {
                       if (error)
                           return;
                       if (from + count < self->_answer.size())
                           self->write(from + count);
                       else if (self->_request.keep_alive())
                           self->parse();
                   });
    }

    void resetParser() {
        _parser.emplace();
        _parser->eager(true);
        _parser->body_limit(largestRequest);
    }

    engine::HttpMessage message() const {
        engine::HttpMessage message;
        message.method = std::string(_request.method_string());
        const std::string target(_request.target());
        message.path = target.substr(0, target.find('?'));
        message.fields = gameserver::readForm(std::string(_request[http::field::content_type]), _request.body());
        for (const auto &header : _request)
            message.headers.emplace_back(std::string(header.name_string()), std::string(header.value()));
        return message;
    }

    Wire _wire;
    Counter &_counter;
    std::array<char, 16384> _bytes;
    std::string _received; // and not parsed yet
    std::optional<http::request_parser<http::string_body>> _parser;
    http::request<http::string_body> _request;
    std::string _answer;
};

void welcome(Door &door, Counter &counter, asio::ssl::context *security) {
    door.async_accept([&door, &counter, security](error_code error, Socket socket) {
        if (!error) {
            socket.set_option(tcp::no_delay(true), error);
            socket.set_option(asio::socket_base::keep_alive(true), error);
            std::make_shared<Visit>(Wire(std::move(socket), security), counter)->start();
        }
        welcome(door, counter, security);
    });
}

void run(std::map<std::string, std::string> options) {
    asio::ssl::context security(asio::ssl::context::tls_server);
    const bool isSecure = !options["certificate"].empty();
    if (isSecure) {
        security.use_certificate_chain_file(options["certificate"]);
        security.use_private_key_file(options["key"], asio::ssl::context::pem);
    }
    const std::string place = options["host"] + ":" + options["port"];
    GameServer server({.assets = engine::Folder::resources().path("gameserver"),
                       .players = options["players"],
                       .signature = {},
                       .chat = (isSecure ? "wss://" : "ws://") + place,
                       .isInsideGame = false});
    asio::io_context context{1};
    Door door(context, tcp::endpoint(tcp::v6(), std::uint16_t(std::stoi(options["port"]))));
    Counter counter(server, context.get_executor());
    welcome(door, counter, isSecure ? &security : nullptr);
    engine::log::plain("players connect to " + std::string(isSecure ? "https://" : "http://") + place);
    context.run();
}

} // namespace

int main(int count, char **arguments) try {
    const engine::Folder home(engine::Folder::ofUser("pellwick-server"));
    home.create("");
    std::map<std::string, std::string> options{{"port", "8080"},
                                               {"host", "localhost"},
                                               {"players", home.path("players.db")},
                                               {"certificate", ""},
                                               {"key", ""}};
    for (int i = 1; i < count; i += 2) {
        const auto option = options.find(std::string(arguments[i]).erase(0, 2));
        if (option == options.end() || i + 1 == count) {
            std::cerr << usage;
            return 2;
        }
        option->second = arguments[i + 1];
    }
    run(options);
} catch (const std::exception &error) {
    engine::log::error(error.what());
    return 1;
}
