/*
 * Asks the cross-promotion service for products and puts them into the tray, leaving out this game
 * itself. The dialog shows its loading state from the request until the handler runs. As part of a
 * stack it plays its exit when another page covers it, and enters again when it comes back on top.
 */
#include "platform/settings/ModalMoreGames.h"

#include "core/config/Config.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/net/HttpRequest.h"
#include "engine/object/Register.h"
#include "engine/value/Json.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

namespace {

constexpr double patience = 20; // seconds
constexpr std::size_t longestAnswer = 256 * 1024;

// As the service names them.
std::string_view storeName() {
    switch (Config::DistributionPlatform()) {
    case DistributionPlatform::GooglePlay:
        return "play";
    case DistributionPlatform::AmazonApps:
        return "amazon";
    case DistributionPlatform::FacebookCanvas:
        return "facebookCanvas";
    case DistributionPlatform::AppleAppStore:
    case DistributionPlatform::Dev:
        break;
    }
    // A development build asks as the App Store does.
    return "appStore";
}

} // namespace

REGISTER(ModalMoreGames, StackableModal) {
    field("_transition", &ModalMoreGames::_transition).required();
    field("_tray", &ModalMoreGames::_tray).required();
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
}

Ref<ModalMoreGames> ModalMoreGames::Make() {
    const auto modal = open<ModalMoreGames>("modal/modalMoreGames");
    modal->download();
    return modal;
}

void ModalMoreGames::download() {
    toState<StateLoading>();
    _tray->setFilling(true);
    HttpRequest::get(Config::CrossPromotionEndpoint())
        .field("product", Config::AppPackage)
        .field("language", LocalizationLoader::MyLanguageCode())
        .field("distro", storeName())
        .timeLimit(patience)
        .limit(longestAnswer)
        .send()
        .then(this, [this](const HttpRequest &request) {
            // A failed request becomes an empty value, so `show` still runs, ends the loading
            // state and fills the tray with nothing.
            const Value answer = request.error().empty() ? json::decode(request.answer()) : Value();
            show(answer["products"].map());
        });
}

void ModalMoreGames::show(const ValueMap &products) {
    toState<StateLoaded>();
    ValueList others;
    for (const auto &[key, product] : products)
        if (key != Config::ProductKey)
            others.add(product);
    _tray->setFilling(false);
    _tray->fillWith(others);
}

void ModalMoreGames::toBackground() {
    _isInBackground = true;
    _transition->playExit();
}

void ModalMoreGames::toTop() {
    // Without an earlier `toBackground` there was no exit to undo, so nothing is played.
    if (std::exchange(_isInBackground, false))
        _transition->playEnter();
}

void ModalMoreGames::stackClose() {
    // Paused so that no tap lands while the exit plays; the dialog closes only when the animation
    // has ended.
    interactabilityPause();
    _transition->playExit([this] { close(); });
}
