// Signing in to an account while the game runs.
#include "data/tables/LocalizationLoader.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "ui/dialogs/ModalMessage.h"

void PublishingEngine::FacebookConnect(std::string_view returnContext, OnConnect callback) {
    if (AuthenticationFacebook::Connected())
        callback(true);
    else
        ForcePromptConnect(AuthenticationPlatform::Facebook, returnContext, std::move(callback));
}

// Stand-in: it asks no service; it tells the player so, and fails.
void PublishingEngine::ForcePromptConnect(AuthenticationPlatform, std::string_view, OnConnect callback) {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SIGN_IN_UNAVAILABLE"))
        ->onClose.listen(engine::nobody, [callback = std::move(callback)] { callback(false); });
}
