/*
 * Sends the gathered credentials to the sign-in endpoint as JSON in base64 and keeps the user id
 * and `auth` from the answer, so that `me` can look the player up. The callback gets the answer
 * whether or not it signed anybody in.
 */
#include "data/rows/MarrowenAuthorityServer.h"

#include "core/config/Config.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "server/requests/ServerRequest.h"

using namespace engine;

MarrowenAuthorityServer &MarrowenAuthorityServer::Singleton() {
    return static_cast<MarrowenAuthorityServer &>(Marrowen::GetAuthority(Marrowen::AuthorityType::Server));
}

std::shared_ptr<User> MarrowenAuthorityServer::me() {
    return get<User>(_userId);
}

void MarrowenAuthorityServer::authenticate(const ValueMap &credentials, Answer callback) {
    const auto afterAuth = [this, callback = std::move(callback)](const ServerRequest::Ref &request) {
        const ValueMap answer = request->parsed().map();
        const std::string userId = convert::toText(answer["userId"]), key = convert::toText(answer["auth"]);
        // A refusal signs nobody out.
        if (!userId.empty() && !key.empty()) {
            _userId = userId;
            auth = key;
        }
        // Called after the id and `auth` are stored, so the callback can already use `me` and send
        // commands.
        callback(answer);
    };
    ServerRequest::Options options;
    options.endpointOverride = Config::AuthEndpoint();
    options.process = false;
    ServerRequest::Send("", afterAuth, {{"payload", digest::base64Encode(json::encode(credentials))}}, options);
}
