// Signing in to an account, and out of it, while the game runs.
#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/services/SocialNetwork.h"
#include "platform/notifications/NotificationChoice.h"
#include "platform/session/PublishingEngineKeyTracker.h"
#include "platform/signin/AuthenticationApple.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "platform/signin/ModalSigningIn.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/dialogs/ModalConfirm.h"

using namespace engine;

using Platform = PublishingEngine::AuthenticationPlatform;
using OnConnect = PublishingEngine::OnConnect;

namespace {

MarrowenAuthority &server() {
    return Marrowen::GetAuthority(Marrowen::AuthorityType::Server);
}

bool isConnected(Platform platform) {
    return platform == Platform::Facebook ? PublishingEngine::AuthenticationFacebook::Connected()
                                          : PublishingEngine::AuthenticationApple::Connected();
}

void tell(const OnConnect &callback, bool succeeded) {
    if (callback)
        callback(succeeded);
}

// Nothing that showed the player before may see the rows of the player after, so a scene of its own lies between them.
void beginAnewAs(const std::shared_ptr<User> &player, const std::string &context, const OnConnect &callback) {
    Game::Singleton()->reloadScene("contextNewPlayer", [=] {
        Game::setMe(player);
        const auto open = [=] { Game::Singleton()->reloadScene(context, [callback] { tell(callback, true); }); };
        // This player may have chosen otherwise about notifications and the language.
        ServerBase::fetchPlayer([open] {
            NotificationChoice::passConsent();
            LocalizationLoader{open};
        });
    });
}

// A desktop has no social network. The player may try the game as if there were one, and is told so.
void askToPretend(const std::function<void()> &signIn, const OnConnect &callback) {
    const auto pretend = [signIn] {
        Service<SocialNetwork>::get().allows = true;
        signIn();
    };
    ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.SIGN_IN_PRETENDED"), nullptr, pretend,
                       [callback] { tell(callback, false); });
}

} // namespace

void PublishingEngine::FacebookConnect(std::string_view returnToContext, OnConnect callback) {
    ForcePromptConnect(Platform::Facebook, returnToContext, std::move(callback));
}

void PublishingEngine::ForcePromptConnect(Platform kind, std::string_view returnToContext, OnConnect callback) {
    if (kind != Platform::Facebook && kind != Platform::Apple)
        return tell(callback, false);
    if (isConnected(kind))
        return tell(callback, true);
    const auto signIn = [=, context = std::string(returnToContext)] {
        const auto cover = ModalSigningIn::Make(StopWaitingForPlayer);
        const auto ended = [=](const std::shared_ptr<PublishingSession> &session) {
            if (cover)
                cover->close();
            const bool succeeded = isConnected(kind);
            // Without an account that the player left earlier, the server may know this device as another player.
            if (succeeded || session->userId != Game::Me()->id())
                Connected(*session, context, [=](bool) { tell(callback, succeeded); });
            else
                tell(callback, false);
        };
        server().authenticate(ended, ValueList{int(kind)});
    };
    if (kind == Platform::Facebook && Config::HardwarePlatform() == HardwarePlatform::Editor)
        askToPretend(signIn, callback);
    else
        signIn();
}

void PublishingEngine::Connected(const PublishingSession &session, std::string_view returnToContext,
                                 OnConnect callback) {
    PublishingEngineKeyTracker{nullptr};
    beginAnewAs(server().get<User>(session.userId), std::string(returnToContext), callback);
}

void PublishingEngine::FacebookDisconnect(std::string_view returnToContext, OnConnect callback) {
    Service<SocialNetwork>::get().logOut();
    AuthenticationFacebook::setConnected(false);
    beginAnewAs(Game::Me(), std::string(returnToContext), callback);
}
