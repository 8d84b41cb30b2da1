#include "clubs/event/ClubTutorialCue.h"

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
}

int ClubTutorialCue::canDraw() {
    return ClubDraws::held() > 0 && !DrawAreaMachine::stacksComplete();
}

void ClubTutorialCue::started() {
    setEnabled(Helpers::TutorialAvailable(key, ""));
}

void ClubTutorialCue::update() {
    if (!object().component<ModalClub>()->isAtRest())
        return;
    setEnabled(false);
    _tutorial = PWUtils::PlayTutorial(key);
}

void ClubTutorialCue::destroyed() {
    if (_tutorial)
        _tutorial->forceKill();
}
