/*
 * Serves HTTP requests on one connection, one after another. Received bytes gather until the
 * parser has a whole request, which serve() turns into a message for the server or, if it asks for
 * a web socket, hands to the chat together with the wire. The answer is sent piece by piece, and
 * then awaitRequest() starts over if the client wants to keep the connection. Each step starts the
 * next one and holds a shared pointer, so the connection ends as soon as a step starts nothing
 * further.
 */
#include "gameserver/hosting/HttpConnection.h"

#include "gameserver/GameServer.h"
#include "gameserver/Limits.h"
#include "gameserver/hosting/AnswerPacker.h"
#include "gameserver/hosting/ChatConnection.h"
#include "gameserver/hosting/Wire.h"
#include "gameserver/protocol/Form.h"

#include <boost/beast/http/parser.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

#include <array>

namespace gameserver {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using boost::system::error_code;
using Request = http::request<http::string_body>;

namespace {

engine::HttpMessage messageOf(const Request &request, const Wire &wire) {
    engine::HttpMessage message;
    message.method = std::string(request.method_string());
    const std::string target(request.target());
    // Only what stands before the "?" is the path: "/a?b=1" gives "/a". Without one, find returns
    // npos and the whole target is taken.
    message.path = target.substr(0, target.find('?'));
    message.fields = readForm(std::string(request[http::field::content_type]), request.body());
    message.headers.emplace_back(GameServer::addressHeader, wire.household().to_string());
    for (const auto &header : request)
        message.headers.emplace_back(std::string(header.name_string()), std::string(header.value()));
    return message;
}

// The client unpacks what has such an encoding.
std::string textOf(int status, std::string_view content, std::string_view encoding) {
    const std::string reason(http::obsolete_reason(http::status(status)));
    std::string text = "HTTP/1.1 " + std::to_string(status) + " " + reason +
                       (encoding.empty() ? "" : "\r\nContent-Encoding: " + std::string(encoding)) +
                       "\r\nContent-Length: " + std::to_string(content.size()) + "\r\n\r\n";
    text.reserve(text.size() + content.size());
    return text.append(content);
}

// Lives for as long as one of its operations is under way.
class HttpConnection : public std::enable_shared_from_this<HttpConnection> {
public:
    HttpConnection(std::shared_ptr<Wire> wire, Ask ask, AnswerPacker &packer, Chat &chat)
        : _wire(std::move(wire)), _ask(std::move(ask)), _packer(packer), _chat(chat) {}

    void start() {
        _wire->beginWaiting();
        _wire->greetClient([self = shared_from_this()](error_code error, std::size_t) {
            if (!error)
                self->awaitRequest();
        });
    }

private:
    void awaitRequest() {
        _wire->beginWaiting();
        _wire->hold(0);
        std::string().swap(_answer); // it may have been long
        // A parser serves a single request, so each gets a new one, with its limits set before the
        // first byte is parsed.
        _parser.emplace();
        _parser->header_limit(limits::headerSize);
        _parser->body_limit(limits::requestSize);
        // Parses before reading, because the next request may already be in _received. Waiting for
        // more bytes first could then last forever.
        parse();
    }

    void read() {
        _wire->receive(asio::buffer(_bytes), [self = shared_from_this()](error_code error, std::size_t count) {
            if (!error) {
                self->_received.append(self->_bytes.data(), count);
                self->parse();
            }
        });
    }

    // A request may come in pieces, and the next one right behind it.
    void parse() {
        error_code error;
        // The parser may stop after the header, so it is called until the request is done or it
        // can't use what is left. Only the bytes it took are erased; those of a following request
        // stay.
        while (!error && !_parser->is_done() && !_received.empty())
            _received.erase(0, _parser->put(asio::buffer(_received), error));
        _wire->hold(_parser->get().body().size());
        if (_parser->is_done() && !error)
            return serve(_parser->release());
        // The parser takes a body as it comes, but a header only whole.
        if ((!error || error == http::error::need_more) && _received.size() <= limits::headerSize)
            read();
    }

    void serve(const Request &request) {
        if (boost::beast::websocket::is_upgrade(request))
            return connectToChat(_wire, request, _chat);
        _keepsAlive = request.keep_alive();
        _unpacks = request[http::field::accept_encoding].find("gzip") != request[http::field::accept_encoding].npos;
        // The answer may come later, and the captured pointer keeps the connection alive until
        // then. The text is copied to _answer, as sending goes on after this function has
        // returned.
        _ask(messageOf(request, *_wire), [self = shared_from_this()](const engine::HttpAnswer &answer) {
            // Pictures and the like are packed already.
            const bool isPacked = self->_unpacks && answer.content.starts_with('{');
            self->_answer = isPacked ? textOf(answer.status, self->_packer.pack(answer.content), "gzip")
                                     : textOf(answer.status, answer.content, "");
            self->_wire->hold(self->_answer.size());
            self->_wire->beginWaiting();
            self->write(0);
        });
    }

    void write(std::size_t from) {
        const auto sent = [self = shared_from_this(), from](error_code error, std::size_t count) {
            if (error)
                return;
            // A send may take only a part. Of 40000 bytes with 16384 sent, the next call goes on
            // from 16384. _answer must not change before the last piece is out, which is why
            // awaitRequest() comes only then.
            if (from + count < self->_answer.size())
                self->write(from + count);
            else if (self->_keepsAlive)
                self->awaitRequest();
        };
        _wire->send({asio::buffer(_answer) + from}, sent);
    }

    std::shared_ptr<Wire> _wire;
    Ask _ask;
    AnswerPacker &_packer;
    Chat &_chat;
    std::array<char, 16384> _bytes;
    std::string _received; // and not parsed yet
    std::optional<http::request_parser<http::string_body>> _parser;
    bool _keepsAlive = false;
    bool _unpacks = false;
    std::string _answer;
};

} // namespace

void serveHttp(std::shared_ptr<Wire> wire, Ask ask, AnswerPacker &packer, Chat &chat) {
    // start() calls shared_from_this, which works only for an object that a shared pointer owns
    // already.
    std::make_shared<HttpConnection>(std::move(wire), std::move(ask), packer, chat)->start();
}

} // namespace gameserver
