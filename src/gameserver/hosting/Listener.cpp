#include "gameserver/hosting/Listener.h"

#include "engine/base/Time.h"
#include "gameserver/GameServer.h"
#include "gameserver/Limits.h"
#include "gameserver/hosting/AnswerPacker.h"
#include "gameserver/hosting/HttpConnection.h"
#include "gameserver/hosting/Wire.h"

#include <algorithm>
#include <boost/asio/posix/stream_descriptor.hpp>
#include <map>
#include <set>
#include <tuple>
#include <unistd.h>
#include <utility>

namespace gameserver {

namespace asio = boost::asio;
using asio::ip::tcp;

static asio::ip::address readAddress(const std::string &text) {
    boost::system::error_code error;
    const auto address = asio::ip::make_address(text, error);
    if (error)
        throw std::runtime_error("\"" + text + "\" is no address to listen to: 127.0.0.1 is this machine alone, and " +
                                 ":: all of its addresses");
    return address;
}

class Listener::Sockets {
public:
    Sockets(GameServer &server, const Setup &setup)
        : _server(server), _acceptor(_context, tcp::endpoint(readAddress(setup.address), setup.port)) {
        _acceptor.non_blocking(true);
        if (setup.stop >= 0)
            awaitStop(setup.stop);
        if (!setup.certificate.empty())
            secure(setup);
    }

    std::uint16_t port() const { return _acceptor.local_endpoint().port(); }

    bool serve(std::chrono::milliseconds duration) {
        if (!std::exchange(_isAccepting, true))
            accept();
        _context.restart();
        const auto end = std::chrono::steady_clock::now() + duration;
        do {
            if (_questions.empty() && _greetings.empty())
                _context.run_one_until(end);
            for (int more = 0; more < 500 && _context.poll_one() > 0; ++more) {
            }
            while (holdsTooMuch())
                closeGreediest();
            greetSome();
            answerSome();
        } while (!_isStopped && !_context.stopped() && std::chrono::steady_clock::now() < end);
        for (const auto &wire : openWires())
            if (wire->isOverdue())
                wire->close();
        return !_isStopped;
    }

private:
    // How much each household has of something. They compare by their districts first.
    class Shares {
    public:
        struct Share {
            double district = 0;
            double household = 0;
            auto operator<=>(const Share &) const = default;
        };

        void add(const Wire &wire, double amount) {
            _districts[wire.district()] += amount;
            _households[wire.household()] += amount;
        }
        Share of(const Wire &wire) { return {_districts[wire.district()], _households[wire.household()]}; }

    private:
        std::map<asio::ip::address, double> _districts, _households;
    };

    struct Question {
        std::shared_ptr<Wire> wire;
        engine::HttpMessage request;
        Answered answered;
    };

    void awaitStop(int descriptor) {
        _stop.assign(::dup(descriptor));
        _stop.async_wait(asio::posix::descriptor_base::wait_read,
                         [this](boost::system::error_code error) { _isStopped = !error; });
    }

    void secure(const Setup &setup) {
        _security.emplace(asio::ssl::context::tls_server);
        // Others take the server up to a tenth of a second for each greeting, and whoever sends it nothing.
        SSL_CTX_set1_groups_list(_security->native_handle(), "X25519:P-256");
        try {
            _security->use_certificate_chain_file(setup.certificate);
            _security->use_private_key_file(setup.key, asio::ssl::context::pem);
        } catch (const boost::system::system_error &) {
            throw std::runtime_error("\"" + setup.certificate + "\" and \"" + setup.key +
                                     "\" must be a certificate and its key, both in PEM form");
        }
    }

    // A failure, such as a process without free descriptors, would come again at once: the next `serve` tries anew.
    void accept() {
        _acceptor.async_accept([this](boost::system::error_code error, Wire::Socket socket) {
            _isAccepting = !error;
            // Those that wait come in with it, or each would queue up again behind every byte that the others send.
            for (int more = 100; !error; --more) {
                admit(std::make_shared<Wire>(std::move(socket), _security ? &*_security : nullptr));
                if (more == 0)
                    break;
                socket = Wire::Socket(_context.get_executor());
                _acceptor.accept(socket, error);
            }
            if (_isAccepting)
                accept();
        });
    }

    void admit(const std::shared_ptr<Wire> &wire) {
        if (!hasRoomFor(*wire))
            return;
        _wires.push_back(wire);
        if (!_security)
            return serveWire(wire);
        wire->beginWaiting();
        wire->socket().async_wait(Wire::Socket::wait_read, [this, wire](boost::system::error_code error) {
            if (!error)
                _greetings.push_back(wire);
        });
    }

    // Each greeting takes the server about a millisecond. One of each district, so that nobody waits for hundreds of a
    // stranger's.
    void greetSome() {
        std::set<asio::ip::address> districts;
        for (auto &wire : std::exchange(_greetings, {}))
            if (districts.insert(wire->district()).second)
                serveWire(wire);
            else if (wire->socket().is_open())
                _greetings.push_back(std::move(wire));
    }

    void serveWire(const std::shared_ptr<Wire> &wire) {
        serveHttp(wire, std::bind_front(&Sockets::ask, this, wire), _packer, _server.chat());
    }

    // When the places run out, the fullest household of the fullest district makes room: of its connections without a
    // player, the one that has been silent longest. A player's does so when there is no other, but only for a household
    // that has fewer; a chat comes last, as its player would miss it.
    bool hasRoomFor(const Wire &newcomer) {
        auto wires = openWires();
        Shares places;
        for (const auto &wire : wires)
            places.add(*wire, 1);
        const bool isHouseholdFull = places.of(newcomer).household >= limits::connectionsOfHousehold;
        if (!isHouseholdFull && wires.size() < limits::connections)
            return true;
        if (isHouseholdFull)
            std::erase_if(wires, [&](const auto &wire) { return wire->household() != newcomer.household(); });
        const auto rank = [&](const auto &wire) {
            return std::tuple(places.of(*wire), !wire->hasPlayer(), wire->isWaiting(), -wire->lastHeard());
        };
        const auto first = *std::ranges::max_element(wires, {}, rank);
        places.add(newcomer, 1);
        if (!isHouseholdFull && first->hasPlayer() && places.of(*first) <= places.of(newcomer))
            return false;
        first->close();
        return true;
    }

    std::vector<std::shared_ptr<Wire>> openWires() {
        std::vector<std::shared_ptr<Wire>> open;
        std::erase_if(_wires, [&](const auto &held) {
            const auto wire = held.lock();
            const bool isOpen = wire && wire->socket().is_open();
            if (isOpen)
                open.push_back(wire);
            return !isOpen;
        });
        return open;
    }

    bool holdsTooMuch() {
        std::size_t held = 0;
        for (const auto &wire : openWires())
            held += wire->held();
        return held > limits::heldSize;
    }

    // The household that holds the most loses the connection that has been silent longest.
    void closeGreediest() {
        auto wires = openWires();
        std::erase_if(wires, [](const auto &wire) { return wire->held() == 0; });
        Shares held;
        for (const auto &wire : wires)
            held.add(*wire, double(wire->held()));
        const auto greed = [&](const auto &wire) { return std::pair(held.of(*wire), -wire->lastHeard()); };
        (*std::ranges::max_element(wires, {}, greed))->close();
    }

    // Answered once all that came at the same moment are there: they are written to the disk together.
    void ask(const std::shared_ptr<Wire> &wire, engine::HttpMessage request, Answered answered) {
        if (!wire->hasPlayer() && _server.isFromPlayer(request))
            wire->notePlayer();
        _questions.push_back({wire, std::move(request), std::move(answered)});
    }

    void answerSome() {
        std::vector<Question> chosen = choose();
        if (chosen.empty())
            return;
        std::vector<engine::HttpMessage> requests;
        for (Question &question : chosen)
            requests.push_back(std::move(question.request));
        const double begin = engine::Time::sinceStart();
        const auto answers = _server.answer(requests);
        for (std::size_t i = 0; i < chosen.size(); ++i)
            chosen[i].answered(answers[i]);
        for (const Question &question : chosen)
            _work.add(*question.wire, (engine::Time::sinceStart() - begin) / double(chosen.size()));
    }

    // One of each district, from the household that has taken least. Those that have kept the server busy lately come
    // last, and one by one, so that nobody else waits for all of them.
    std::vector<Question> choose() {
        const double now = engine::Time::sinceStart();
        if (now >= _workSince + limits::workPeriod) {
            _work = {};
            _workSince = now;
        }
        std::erase_if(_questions, [](const Question &question) { return !question.wire->socket().is_open(); });
        const auto work = [this](const Question &question) { return _work.of(*question.wire); };
        std::ranges::stable_sort(_questions, {}, work);
        std::set<asio::ip::address> districts;
        std::vector<Question> chosen, others;
        for (Question &question : _questions) {
            const bool isDue = chosen.empty() || work(question).district <= limits::workOfDistrict;
            const bool isChosen = isDue && districts.insert(question.wire->district()).second;
            (isChosen ? chosen : others).push_back(std::move(question));
        }
        _questions = std::move(others);
        return chosen;
    }

    GameServer &_server;
    AnswerPacker _packer;
    std::optional<asio::ssl::context> _security;
    asio::io_context _context{1};
    asio::basic_socket_acceptor<tcp, Wire::executor_type> _acceptor;
    bool _isAccepting = false;
    asio::posix::stream_descriptor _stop{_context};
    bool _isStopped = false;
    std::vector<std::weak_ptr<Wire>> _wires;
    std::vector<std::shared_ptr<Wire>> _greetings; // those that have begun to ask for TLS
    std::vector<Question> _questions;
    Shares _work; // seconds of this period
    double _workSince = 0;
};

Listener::Listener(GameServer &server, const Setup &setup) : _sockets(std::make_unique<Sockets>(server, setup)) {}

Listener::~Listener() = default;

std::uint16_t Listener::port() const {
    return _sockets->port();
}

bool Listener::serve(std::chrono::milliseconds duration) {
    return _sockets->serve(duration);
}

} // namespace gameserver
