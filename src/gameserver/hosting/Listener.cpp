#include "gameserver/hosting/Listener.h"

#include "gameserver/GameServer.h"
#include "gameserver/Limits.h"
#include "gameserver/hosting/HttpConnection.h"
#include "gameserver/hosting/Wire.h"

#include <algorithm>
#include <utility>

namespace gameserver {

namespace asio = boost::asio;
using asio::ip::tcp;

class Listener::Sockets {
public:
    Sockets(GameServer &server, const Setup &setup)
        : _server(server), _acceptor(_context, tcp::endpoint(asio::ip::make_address(setup.address), setup.port)) {
        if (setup.certificate.empty())
            return;
        _security.emplace(asio::ssl::context::tls_server);
        _security->use_certificate_chain_file(setup.certificate);
        _security->use_private_key_file(setup.key, asio::ssl::context::pem);
    }

    std::uint16_t port() const { return _acceptor.local_endpoint().port(); }

    void serve(std::chrono::milliseconds duration) {
        if (!std::exchange(_isAccepting, true))
            accept();
        _context.restart();
        _context.run_for(duration);
        for (const auto &held : _wires)
            if (const auto wire = held.lock(); wire && wire->isOverdue())
                wire->close();
    }

private:
    // A failure, such as a process without free descriptors, would come again at once: the next `serve` tries anew.
    void accept() {
        _acceptor.async_accept([this](boost::system::error_code error, Wire::Socket socket) {
            _isAccepting = !error;
            if (error)
                return;
            admit(std::make_shared<Wire>(std::move(socket), _security ? &*_security : nullptr));
            accept();
        });
    }

    void admit(const std::shared_ptr<Wire> &wire) {
        std::erase_if(_wires, [](const auto &other) { return other.expired(); });
        const std::size_t ofSameAddress =
            std::ranges::count(_wires, wire->address(), [](const auto &other) { return other.lock()->address(); });
        if (_wires.size() >= limits::connections || ofSameAddress >= limits::connectionsOfOneAddress)
            return;
        _wires.push_back(wire);
        serveHttp(wire, std::bind_front(&Sockets::ask, this), _server.chat());
    }

    // Requests wait until all that came at the same moment are there: they are written to the disk together.
    void ask(engine::HttpMessage request, Answered answered) {
        _requests.push_back(std::move(request));
        _answered.push_back(std::move(answered));
        if (_requests.size() == 1)
            asio::post(_context, [this] { answerAll(); });
    }

    void answerAll() {
        const auto answered = std::exchange(_answered, {});
        const auto answers = _server.answer(std::exchange(_requests, {}));
        for (std::size_t i = 0; i < answers.size(); ++i)
            answered[i](answers[i]);
    }

    GameServer &_server;
    std::optional<asio::ssl::context> _security;
    asio::io_context _context{1};
    asio::basic_socket_acceptor<tcp, Wire::executor_type> _acceptor;
    bool _isAccepting = false;
    std::vector<std::weak_ptr<Wire>> _wires;
    std::vector<engine::HttpMessage> _requests;
    std::vector<Answered> _answered;
};

Listener::Listener(GameServer &server, const Setup &setup) : _sockets(std::make_unique<Sockets>(server, setup)) {}

Listener::~Listener() = default;

std::uint16_t Listener::port() const {
    return _sockets->port();
}

void Listener::serve(std::chrono::milliseconds duration) {
    _sockets->serve(duration);
}

} // namespace gameserver
