#include "platform/notices/ModalUserBanned.h"

#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalUserBanned, MonoModal) {
    field("_banReason", &ModalUserBanned::_banReason).required();
    field("_banTimeDescription", &ModalUserBanned::_banTimeDescription).required();
    field("_banTimeDisplay", &ModalUserBanned::_banTimeDisplay).required();
}

// The dialog may come before the game knows any text.
static std::string localized(const char *key, const char *english) {
    const std::string text = LocalizationLoader::GetLocalized(key);
    return text.empty() ? english : text;
}

Ref<ModalUserBanned> ModalUserBanned::Make(std::string_view banReason, int banTime) {
    const auto modal = create<ModalUserBanned>("modal/modalUserBanned", CanvasManager::Layer::TopMost);
    modal->make(banReason, banTime);
    return modal;
}

void ModalUserBanned::make(std::string_view banReason, int banTime) {
    _banTime = banTime;
    _showBanTime = banTime != -1;
    _banReason->setText(localized("Source.BANNED_REASON", "You have been banned for: ") + std::string(banReason));
    _banTimeDescription->setText(_showBanTime ? localized("Source.BAN_TIME_LEFT", "Your ban will be lifted in: ")
                                              : localized("Source.PERMABAN", "You have been permanently banned."));
    _banTimeDisplay->object().setActive(_showBanTime);
    onFrame();
}

void ModalUserBanned::onFrame() {
    MonoModal::onFrame();
    if (_showBanTime)
        _banTimeDisplay->setText(Helpers::TimeToHuman(_banTime - ServerTime::get(), 2, true));
}
