#include "server/requests/RequestMaker.h"

#include "contract/Requests.h"
#include "contract/TablesVersion.h"
#include "core/config/Config.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/net/HttpRequest.h"
#include "engine/object/Waiting.h"
#include "engine/value/Random.h"

#include <optional>

using namespace engine;

namespace {

// Not the game's own chance: a repeated game must not repeat its ids, or the server takes its commands for old ones.
Static<Random> chance;

// The server, by the last transfer that ended.
Static<bool> isDistrusted;
Static<bool> cantKeep;

Static<std::optional<HttpRequest>> newest; // while it is under way

constexpr double patience = 15; // seconds without a byte: the game tables take longer than that on a slow line

void send(const ServerPost &post, std::function<void(const std::string &)> callback, std::function<void()> failed) {
    HttpRequest request = HttpRequest::post(post.address);
    for (const auto &[name, text] : post.fields)
        request.field(name, text);
    for (const auto &[name, bytes] : post.files)
        request.file(name, bytes);
    static const std::string version = std::to_string(tablesVersion(Folder(Folder::resources().path("gameserver"))));
    request.header(Requests::idHeader, post.id).header(Requests::versionHeader, version);
    request.silenceLimit(patience).send();
    *newest = request;
    request.then(nobody, [callback = std::move(callback), failed = std::move(failed)](const HttpRequest &done) {
        if (*newest && (*newest)->isDone()) // this may be an older one
            newest->reset();
        *isDistrusted = !done.isTrusted();
        *cantKeep = done.status() == Requests::cantKeep;
        if (done.error().empty())
            callback(done.answer());
        else
            failed();
    });
}

} // namespace

void ServerRequest::RequestMaker::request(ServerPost post, std::function<void(const std::string &)> callback,
                                          std::function<void()> failed) {
    const auto quality = Helpers::ConnectionReliability();
    if (quality == Config::Reliability::Perfect)
        return send(post, std::move(callback), std::move(failed));
    if (quality == Config::Reliability::Spotty && chance->whole(0, 5) == 0) {
        after(5, nobody, std::move(failed));
        return;
    }
    const float delay = quality == Config::Reliability::Australia ? float(chance->whole(350, 550)) / 1000 : 2;
    after(delay, nobody, [post = std::move(post), callback = std::move(callback), failed = std::move(failed)] {
        send(post, callback, failed);
    });
}

float ServerRequest::RequestMaker::Progress() {
    return *newest ? (*newest)->progress() : 0;
}

bool ServerRequest::RequestMaker::IsServerTrusted() {
    return !*isDistrusted;
}

bool ServerRequest::RequestMaker::CanServerKeep() {
    return !*cantKeep;
}

std::string ServerRequest::RequestMaker::newId() {
    char id[33];
    std::snprintf(id, sizeof id, "%016llx%016llx", static_cast<unsigned long long>(chance->bits()),
                  static_cast<unsigned long long>(chance->bits()));
    return id;
}
