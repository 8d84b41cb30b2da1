/*
 * Checks in every update whether the club's screen is free, then switches its own updates off and
 * plays the tutorial, so that it starts once. Whether it checks at all is decided in started(), by
 * the tutorial's availability. The tutorial is killed when the screen begins to close or this
 * component is destroyed.
 */
#include "clubs/event/ClubTutorialCue.h"

#include "clubs/chat/SharedChatClient.h"
#include "clubs/draws/ClubDraws.h"
#include "clubs/draws/DrawAreaMachine.h"
#include "clubs/event/ModalClub.h"
#include "engine/object/Register.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/Tutorials.h"

using namespace engine;

static constexpr std::string_view key = "tutorial_club";

REGISTER(ClubTutorialCue, Component) {
    method("canDraw", &ClubTutorialCue::canDraw);
    method("isScreenFree", &ClubTutorialCue::isScreenFree);
}

int ClubTutorialCue::canDraw() {
    return ClubDraws::held() > 0 && !DrawAreaMachine::stacksComplete();
}

bool ClubTutorialCue::isScreenFree() const {
    const auto chat = SharedChatClient::Singleton();
    // Having no chat client counts as a closed chat.
    return object().component<ModalClub>()->isAtRest() && !(chat && chat->isOpen());
}

void ClubTutorialCue::started() {
    setEnabled(Helpers::TutorialAvailable(key, ""));
    // The server may allow the start in the very frame in which it ends the membership.
    listen(object().component<ModalClub>()->onClosing, [this] { endTutorial(); });
}

void ClubTutorialCue::update() {
    if (!isScreenFree())
        return;
    setEnabled(false);
    _tutorial = PWUtils::PlayTutorial(key);
}

void ClubTutorialCue::endTutorial() {
    // Null if the screen closes before the tutorial has begun.
    if (_tutorial)
        _tutorial->forceKill();
}
