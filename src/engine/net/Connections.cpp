/*
 * Carries requests to web servers with curl, many at a time on one thread. begin() makes the
 * shared multi handle when first needed and wraps each exchange in a CurlTransfer, which sets all
 * options and joins that handle. From then on step() has to be called regularly: it lets curl move
 * bytes, which reach the exchange through receive() and noteProgress(), and passes each finished
 * transfer to end(). Destroying a transfer takes it off the multi handle, so transfers have to go
 * before their Connections.
 */
#include "engine/net/Connections.h"

#include "engine/base/Time.h"
#include "engine/net/Network.h"
#include "engine/net/WebAddress.h"

#include <csignal>
#include <curl/curl.h>
#include <openssl/ssl.h>

namespace engine {

namespace {

constexpr long secondsToConnect = 15;
constexpr long secondsOfSilence = 60;
constexpr int sentAhead = 8 << 10; // bytes

// One request on its way through curl.
class CurlTransfer final : public Transfer {
public:
    // The exchange is held by reference and must outlive the transfer. Joining the multi handle
    // comes last, when the request is complete.
    CurlTransfer(CURLM *multi, HttpExchange &exchange) : _multi(multi), _exchange(exchange), _curl(curl_easy_init()) {
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_ERRORBUFFER, _error);
        set(CURLOPT_WRITEFUNCTION, &CurlTransfer::receive);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_XFERINFOFUNCTION, &CurlTransfer::noteProgress);
        set(CURLOPT_XFERINFODATA, this);
        set(CURLOPT_NOPROGRESS, 0L);
        set(CURLOPT_ACCEPT_ENCODING, "");
        setLimits();
        if (exchange.message.method == "POST")
            setForm();
        else
            setQuery();
        setHeaders();
        curl_multi_add_handle(_multi, _curl);
    }

    ~CurlTransfer() override {
        // The easy handle leaves the multi handle before it is freed, and the form and headers go
        // last because it refers to them until then.
        curl_multi_remove_handle(_multi, _curl);
        curl_easy_cleanup(_curl);
        curl_mime_free(_parts);
        curl_slist_free_all(_headers);
    }

    void end(CURLcode result) {
        // Stays 0 when no server has answered.
        long status = 0;
        curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
        std::string error;
        // Asked first, because curl itself would only report that writing failed. Otherwise the
        // text in _error is preferred, being more exact than the general one for the code.
        if (_isTooLong)
            error = "the answer is longer than allowed";
        else if (result != CURLE_OK)
            error = _error[0] ? _error : curl_easy_strerror(result);
        _exchange.isTrusted = result != CURLE_PEER_FAILED_VERIFICATION;
        _exchange.end(int(status), std::move(error));
    }

private:
    template <class T> void set(CURLoption option, T value) { curl_easy_setopt(_curl, option, value); }

    void setLimits() {
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        // From a secure address only to another one. A POST isn't sent on: its form was meant for this server alone.
        set(CURLOPT_REDIR_PROTOCOLS_STR, _exchange.address.starts_with("https:") ? "https" : "http,https");
        set(CURLOPT_FOLLOWLOCATION, _exchange.message.method == "GET" ? 1L : 0L);
        set(CURLOPT_MAXREDIRS, 5L);
        set(CURLOPT_SSL_VERIFYPEER, 1L);
        set(CURLOPT_SSL_VERIFYHOST, 2L);
        // Left alone, curl reads all authorities anew for every connection.
        set(CURLOPT_CAINFO, nullptr);
        set(CURLOPT_CAPATH, nullptr);
        set(
            CURLOPT_SSL_CTX_FUNCTION, +[](CURL *, void *context, void *) {
                // set1 takes a reference of its own, so the context can free its store without
                // taking it from the others.
                SSL_CTX_set1_cert_store(static_cast<SSL_CTX *>(context), Network::authorities().get());
                return CURLE_OK;
            });
        // What the system has taken counts as sent. It would take a whole picture at once, and a slow line then seems
        // silent.
        set(
            CURLOPT_SOCKOPTFUNCTION, +[](void *, curl_socket_t socket, curlsocktype) -> int {
                setsockopt(socket, SOL_SOCKET, SO_SNDBUF, reinterpret_cast<const char *>(&sentAhead), sizeof sentAhead);
                return CURL_SOCKOPT_OK;
            });
        set(CURLOPT_CONNECTTIMEOUT, secondsToConnect);
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, secondsOfSilence);
        set(CURLOPT_QUICK_EXIT, 1L); // an abort doesn't wait for the name look-up
    }

    void setQuery() {
        std::string address = _exchange.address;
        // An address that has a query already is continued: "/a?b=1" goes on with "&", "/a" with
        // "?". curl copies the finished address, so the local string may go.
        char separator = address.find('?') == std::string::npos ? '?' : '&';
        for (const HttpField &field : _exchange.message.fields) {
            address += separator + urlEncode(field.name) + "=" + urlEncode(field.content);
            separator = '&';
        }
        set(CURLOPT_URL, address.c_str());
    }

    void setForm() {
        set(CURLOPT_URL, _exchange.address.c_str());
        const auto &fields = _exchange.message.fields;
        // One file is enough to send all fields as multipart; otherwise they become one encoded
        // line, like "a=1&b=2".
        if (std::any_of(fields.begin(), fields.end(), [](const HttpField &field) { return field.isFile; })) {
            setParts();
            return;
        }
        // The size has to be set before the form is handed over, because curl copies that many
        // bytes; without it the copy would end at the first zero byte.
        std::string form;
        for (const HttpField &field : fields)
            form += (form.empty() ? "" : "&") + urlEncode(field.name) + "=" + urlEncode(field.content);
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(form.size()));
        set(CURLOPT_COPYPOSTFIELDS, form.c_str());
    }

    void setParts() {
        _parts = curl_mime_init(_curl);
        for (const HttpField &field : _exchange.message.fields) {
            curl_mimepart *part = curl_mime_addpart(_parts);
            curl_mime_name(part, field.name.c_str());
            // Copied by its size, so a file may contain zero bytes.
            curl_mime_data(part, field.content.data(), field.content.size());
            if (field.isFile) {
                curl_mime_filename(part, field.name.c_str());
                curl_mime_type(part, "application/octet-stream");
            }
        }
        set(CURLOPT_MIMEPOST, _parts);
    }

    void setHeaders() {
        // To curl, "Name:" with nothing behind it means to leave that header out. A header with
        // empty text is therefore written "Name;", which sends it empty.
        for (const auto &[name, text] : _exchange.message.headers)
            _headers = curl_slist_append(_headers, (name + (text.empty() ? ";" : ": " + text)).c_str());
        // Long forms go out at once, without asking the server first.
        _headers = curl_slist_append(_headers, "Expect:");
        set(CURLOPT_HTTPHEADER, _headers);
    }

    static std::size_t receive(const char *bytes, std::size_t, std::size_t count, void *transfer) {
        auto &self = *static_cast<CurlTransfer *>(transfer);
        // Taking fewer bytes than offered makes curl end the transfer. With a limit of 10 and 8
        // bytes held, 4 more are refused whole.
        if (self._exchange.answer.size() + count > self._exchange.limit) {
            self._isTooLong = true;
            return 0;
        }
        self._exchange.answer.append(bytes, count);
        return count;
    }

    static int noteProgress(void *transfer, curl_off_t total, curl_off_t received, curl_off_t, curl_off_t sent) {
        auto &self = *static_cast<CurlTransfer *>(transfer);
        // The total is 0 while the server hasn't told the length; the progress then stays as it
        // was.
        if (total > 0)
            self._exchange.progress = std::min(float(received) / float(total), 1.0f);
        // curl also calls this when nothing moves, so only a changed sum of bytes counts as a sign
        // of life.
        if (std::exchange(self._moved, received + sent) != received + sent)
            self._exchange.lastHeard = Time::unscaled();
        // Anything but 0 would abort the transfer.
        return 0;
    }

    CURLM *_multi;
    HttpExchange &_exchange;
    CURL *_curl;
    curl_mime *_parts = nullptr;
    curl_slist *_headers = nullptr;
    bool _isTooLong = false;
    curl_off_t _moved = 0; // bytes, both ways
    char _error[CURL_ERROR_SIZE] = {};
};

} // namespace

Connections::~Connections() {
    curl_multi_cleanup(_multi);
}

std::shared_ptr<Transfer> Connections::begin(HttpExchange &exchange) {
    if (!_multi) {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        std::signal(SIGPIPE, SIG_IGN); // a server that hangs up must not end the game
        _multi = curl_multi_init();
    }
    return std::make_shared<CurlTransfer>(_multi, exchange);
}

void Connections::step() {
    if (!_multi)
        return;
    int running = 0;
    curl_multi_perform(_multi, &running);
    int left = 0;
    while (const CURLMsg *message = curl_multi_info_read(_multi, &left))
        if (message->msg == CURLMSG_DONE) {
            // The pointer that the constructor stored with CURLOPT_PRIVATE leads from curl's
            // handle back to its transfer.
            CurlTransfer *transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            // This only records the result. Nobody is called back from here, so no callback can
            // remove a handle while the messages are being read.
            transfer->end(message->data.result);
        }
}

} // namespace engine
