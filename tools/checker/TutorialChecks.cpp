#include "tools/checker/Checks.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialStep.h"

using namespace engine;

void checkTutorialStep(const AuthoredComponent &authored) {
    Component &component = authored.component();
    const bool isInTutorial = component.object().component<Tutorial>().exists();
    const TutorialStep *step = castComponent<TutorialStep>(component);
    if (step && isInTutorial)
        step->check([&](std::string_view field, const std::string &problem) { authored.complain(field, problem); });
    else if (step)
        authored.complain("", "a step stands beside <Tutorial/>");
    else if (isInTutorial && !castComponent<Tutorial>(component))
        authored.complain("", component.classInfo().name() + " is no step of a tutorial");
}
