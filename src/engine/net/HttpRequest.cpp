/*
 * Builds a request step by step and sends it. Each setter writes straight into the shared exchange
 * and returns the request itself, so calls can be chained; send() then hands the exchange to
 * Transfers. The getters read that same exchange, so every copy of the request sees its progress
 * and result.
 */
#include "engine/net/HttpRequest.h"

#include "engine/base/Time.h"
#include "engine/net/HttpExchange.h"
#include "engine/net/Transfers.h"

namespace engine {

static std::shared_ptr<HttpExchange> makeExchange(const char *method, std::string address) {
    auto exchange = std::make_shared<HttpExchange>();
    exchange->message.method = method;
    exchange->address = std::move(address);
    return exchange;
}

HttpRequest HttpRequest::get(std::string address) {
    return HttpRequest(makeExchange("GET", std::move(address)));
}
HttpRequest HttpRequest::post(std::string address) {
    return HttpRequest(makeExchange("POST", std::move(address)));
}

HttpRequest &HttpRequest::field(std::string_view name, std::string_view text) {
    _exchange->message.fields.push_back({std::string(name), std::string(text)});
    return *this;
}

HttpRequest &HttpRequest::file(std::string_view name, std::string_view bytes) {
    _exchange->message.fields.push_back({std::string(name), std::string(bytes), true});
    return *this;
}

HttpRequest &HttpRequest::header(std::string_view name, std::string_view text) {
    // A line break would begin a header of its own.
    _exchange->message.headers.emplace_back(name, text.substr(0, text.find_first_of("\r\n")));
    return *this;
}

HttpRequest &HttpRequest::limit(std::size_t bytes) {
    _exchange->limit = bytes;
    return *this;
}

HttpRequest &HttpRequest::timeLimit(double seconds) {
    // A moment, counted from this call and not from send().
    _exchange->deadline = Time::unscaled() + seconds;
    return *this;
}

HttpRequest &HttpRequest::silenceLimit(double seconds) {
    // A span of time, unlike the deadline above.
    _exchange->longestSilence = seconds;
    return *this;
}

HttpRequest &HttpRequest::send() {
    Transfers::begin(_exchange);
    return *this;
}

HttpRequest &HttpRequest::then(Owner owner, std::function<void(const HttpRequest &)> callback) {
    _exchange->then(std::move(owner), std::move(callback));
    // An exchange that has ended won't end again, so the new callback has to be announced
    // separately.
    if (_exchange->isDone)
        Transfers::tellLater(_exchange);
    return *this;
}

void HttpRequest::abort() {
    // Forgotten even when the exchange has ended already; giveUp() then changes nothing, and the
    // result stays readable.
    _exchange->forgetCallbacks();
    _exchange->giveUp("the transfer was given up");
}

bool HttpRequest::isDone() const {
    return _exchange->isDone;
}
float HttpRequest::progress() const {
    return _exchange->progress;
}
const std::string &HttpRequest::error() const {
    return _exchange->error;
}
int HttpRequest::status() const {
    return _exchange->status;
}
bool HttpRequest::isTrusted() const {
    return _exchange->isTrusted;
}
const std::string &HttpRequest::answer() const {
    return _exchange->answer;
}

} // namespace engine
