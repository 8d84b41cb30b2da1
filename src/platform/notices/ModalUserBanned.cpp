/*
 * Fills the ban dialog and counts its remaining time down. `Make` finds or creates the dialog and
 * passes the ban to `make`, which sets the fixed texts; `onFrame` then renews the time.
 */
#include "platform/notices/ModalUserBanned.h"

#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "ui/text/Localization.h"

using namespace engine;

REGISTER(ModalUserBanned, MonoModal) {
    field("_banReason", &ModalUserBanned::_banReason).required();
    field("_banTimeDescription", &ModalUserBanned::_banTimeDescription).required();
    field("_banTimeDisplay", &ModalUserBanned::_banTimeDisplay).required();
}

Ref<ModalUserBanned> ModalUserBanned::Make(std::string_view banReason, int banTime) {
    const auto shown = Scene::first<ModalUserBanned>();
    const auto modal = shown ? shown : create<ModalUserBanned>("modal/modalUserBanned", CanvasManager::Layer::TopMost);
    modal->make(banReason, banTime);
    return modal;
}

void ModalUserBanned::make(std::string_view banReason, int banTime) {
    _banTime = banTime;
    _showBanTime = banTime != -1;
    _banReason->setText(LocalizationLoader::GetLocalized(Localization::BANNED_REASON) + std::string(banReason));
    _banTimeDescription->setText(_showBanTime ? LocalizationLoader::GetLocalized(Localization::BAN_TIME_LEFT)
                                              : LocalizationLoader::GetLocalized(Localization::PERMABAN));
    _banTimeDisplay->object().setActive(_showBanTime);
    // Called at once, so that the time is right before the next frame comes.
    onFrame();
}

void ModalUserBanned::onFrame() {
    MonoModal::onFrame();
    // An end at 1000 gives 60 at server time 940, and 0 from 1000 on.
    const int seconds = std::max(0, int(_banTime - ServerTime::get()));
    // The text is set only when the second changes. `_shownSeconds` starts at -1, which the
    // clamped value can't equal, so the first pass of a timed ban sets it.
    if (_showBanTime && std::exchange(_shownSeconds, seconds) != seconds)
        _banTimeDisplay->setText(Helpers::TimeToHuman(seconds, 2, true));
}
