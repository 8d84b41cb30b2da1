/*
 * Sets the button aside and schedules its return, then fills the modal's texts from the private
 * description of the player's club, its author and its timestamp.
 */
#include "clubs/lobby/ModalClubNewsUpdated.h"

#include "clubs/membership/Alliance.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"

using namespace engine;

REGISTER(ModalClubNewsUpdated, MonoModal) {
    field("_acceptButton", &ModalClubNewsUpdated::_acceptButton).required();
    method("tapConfim", &ModalClubNewsUpdated::tapConfim);
}

Ref<ModalClubNewsUpdated> ModalClubNewsUpdated::Make() {
    return open<ModalClubNewsUpdated>("modal/modalClubNewsUpdated");
}

void ModalClubNewsUpdated::onMake() {
    _acceptButton->transform().setScale(0.001f);
    _acceptButton->setActive(false);
    // Scheduled before the club is looked up, so that the button, and with it the way to close,
    // comes even when there is no club to show.
    after(2, this, [this] { bringInAccept(); });

    const auto club = Game::Me()->alliance();
    if (!club)
        return;
    const auto author =
        MarrowenAuthorityServer::Singleton().get<User>(std::to_string(club->descriptionPrivateAuthor()));
    // At least 1, for a timestamp level with the server's clock or ahead of it: at 1000, a stamp
    // of 1003 gives 1 and not -3.
    const int age = std::max(1, int(ServerTime::Now()) - club->descriptionPrivateTimestamp());
    processAndDispatch(
        ValueMap{{"newsText", club->descriptionPrivate()},
                 {"avatar", author->id()},
                 {"titleText", LocalizationLoader::GetLocalized("Source.UPDATED_CLUB_NEWS", {author->name()})},
                 {"timeText",
                  LocalizationLoader::GetLocalized("Source.MESSAGE_SENT_AGE", {Helpers::TimeToHuman(age, 2, true)})}});
}

void ModalClubNewsUpdated::bringInAccept() {
    // Active first, then grown from the tiny scale that onMake set.
    _acceptButton->setActive(true);
    scale(_acceptButton, 1.f, 0.5f).ease(Ease::OutElastic);
}
