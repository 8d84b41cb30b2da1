#include "tests/engine/net/WebServer.h"

#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using boost::system::error_code;
using tcp = boost::asio::ip::tcp;

namespace {

// A key and a certificate for "localhost" that signs itself, made anew by every test program.
struct Certificate {
    std::string key;
    std::string text;

    Certificate() {
        EVP_PKEY *pair = EVP_EC_gen("P-256");
        X509 *certificate = X509_new();
        X509_set_version(certificate, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, pair);
        X509_NAME *name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char *>("Test"), -1, -1,
                                   0);
        X509_set_issuer_name(certificate, name);
        X509_EXTENSION *host = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
        X509_add_ext(certificate, host, -1);
        X509_EXTENSION_free(host);
        X509_sign(certificate, pair, EVP_sha256());
        text = write([&](BIO *out) { PEM_write_bio_X509(out, certificate); });
        key = write([&](BIO *out) { PEM_write_bio_PrivateKey(out, pair, nullptr, nullptr, 0, nullptr, nullptr); });
        X509_free(certificate);
        EVP_PKEY_free(pair);
    }

    template <class Function> static std::string write(Function function) {
        BIO *out = BIO_new(BIO_s_mem());
        function(out);
        char *start = nullptr;
        const long length = BIO_get_mem_data(out, &start);
        std::string result(start, std::size_t(length));
        BIO_free(out);
        return result;
    }
};

const Certificate &certificate() {
    static const Certificate made;
    return made;
}

} // namespace

const std::string &WebServer::authority() {
    return certificate().text;
}

WebServer::WebServer(Handler handler, Security security)
    : _handler(std::move(handler)),
      _isSecure(security == Security::Certified),
      _acceptor(_context, tcp::endpoint(boost::asio::ip::address_v4::loopback(), 0)) {
    if (_isSecure) {
        _security.use_certificate(boost::asio::buffer(certificate().text), boost::asio::ssl::context::pem);
        _security.use_private_key(boost::asio::buffer(certificate().key), boost::asio::ssl::context::pem);
    }
    _accepting = std::thread([this] { accept(); });
}

WebServer::~WebServer() {
    error_code ignored;
    ::shutdown(_acceptor.native_handle(), SHUT_RDWR); // wakes the accept
    _accepting.join();
    {
        const std::lock_guard lock(_mutex);
        for (Socket &socket : _sockets)
            socket.shutdown(tcp::socket::shutdown_both, ignored);
    }
    for (std::thread &thread : _threads)
        thread.join();
}

std::string WebServer::address(const std::string &path, const std::string &scheme) const {
    return scheme + "://localhost:" + std::to_string(_acceptor.local_endpoint().port()) + path;
}

void WebServer::accept() {
    for (;;) {
        error_code error;
        Socket socket = _acceptor.accept(error);
        if (error)
            return;
        ++_connections;
        const std::lock_guard lock(_mutex);
        Socket &kept = _sockets.emplace_back(std::move(socket));
        _threads.emplace_back([this, &kept] {
            if (_isSecure) {
                boost::asio::ssl::stream<Socket &> stream(kept, _security);
                error_code refused;
                stream.handshake(boost::asio::ssl::stream_base::server, refused);
                if (!refused)
                    serve(stream);
            } else {
                serve(kept);
            }
            error_code ignored;
            kept.shutdown(tcp::socket::shutdown_both, ignored);
        });
    }
}

template <class Stream> void WebServer::serve(Stream &stream) {
    beast::flat_buffer buffer;
    for (;;) {
        Request request;
        error_code error;
        http::read(stream, buffer, request, error);
        if (error)
            return;
        if (websocket::is_upgrade(request))
            return chat(stream, request);
        Response response = _handler(request);
        if (response.body() == "HANG") {
            http::read(stream, buffer, request, error); // until the client gives up
            return;
        }
        const bool breaks = response.body() == "BREAK";
        response.prepare_payload();
        if (breaks)
            response.content_length(1000);
        response.keep_alive(true);
        http::serializer<false, http::string_body> serializer(response);
        http::write(stream, serializer, error);
        if (breaks || error)
            return;
    }
}

template <class Stream> void WebServer::chat(Stream &stream, const Request &request) {
    websocket::stream<Stream &> socket(stream);
    error_code error;
    socket.accept(request, error);
    while (!error) {
        beast::flat_buffer buffer;
        socket.read(buffer, error);
        if (error == websocket::error::closed)
            _goodbye.set_value();
        if (error)
            return;
        const std::string text = beast::buffers_to_string(buffer.data());
        if (text == "DROP")
            return;
        const std::string answer = (socket.got_binary() ? "binary " : "text ") + text;
        socket.text(true);
        socket.write(boost::asio::buffer(answer), error);
    }
}
