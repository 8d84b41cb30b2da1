/*
 * Shows outlaws in turn by dispatching their plain data, to which process adds what has to be
 * worked out: the story, whether the outlaw is caught, and the language. A change of language
 * dispatches the same outlaw again, so that the texts are made anew.
 */
#include "dev/BindingPage.h"

#include "core/time/ServerTime.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

REGISTER(BindingPage, Component) {
    method("tapNext", &BindingPage::tapNext);
    method("tapLanguage", &BindingPage::tapLanguage);
}

namespace {

struct Outlaw {
    const char *name;
    const char *portrait;
    const char *deed; // a text's key
    int bounty;
    float trail;
    // Counted from the moment of dispatch, not a point in time: the first outlaw's 8130 are 2
    // hours, 15 minutes and 30 seconds.
    int secondsLeft;
};

// The last one tries what a player might.
constexpr Outlaw outlaws[] = {
    {"Prickly Pete", "scenery/cactus", "Dev.DEED_CACTUS", 2500, 0.35f, 2 * 3600 + 15 * 60 + 30},
    {"Rolling Rosa", "scenery/tumbleweed", "Dev.DEED_TUMBLEWEED", 1'250'000, 1, 90},
    {"<size=200>Big Bob", "cards/cardWild", "Dev.DEED_WILD", 40, 0.7f, 3 * 86400 + 5 * 3600 + 600},
};

} // namespace

void BindingPage::started() {
    listen(LocalizationLoader::OnLanguageChanged(),
           [this](int) { object().component<TieInDispatcher>()->redispatch(); });
    tapNext();
}

TieInDataSource BindingPage::process(TieInDataSource outlaw) {
    // One outlaw's name holds a size tag, so it is read with getPlain before it goes into the
    // story.
    outlaw.set("story", LocalizationLoader::GetLocalized(outlaw.getString("deed"), {outlaw.getPlain("name")}));
    // A full trail means caught: true for 1, false for 0.35 and 0.7.
    outlaw.set("caught", outlaw.getFloat("trail") >= 1);
    outlaw.set("language", LocalizationLoader::MyLanguage());
    return outlaw;
}

void BindingPage::tapNext() {
    // After the last outlaw the first comes again.
    const Outlaw &outlaw = outlaws[_next++ % std::size(outlaws)];
    object().component<TieInDispatcher>()->dispatch(ValueMap{{"name", outlaw.name},
                                                             {"portrait", outlaw.portrait},
                                                             {"deed", outlaw.deed},
                                                             {"bounty", outlaw.bounty},
                                                             {"trail", outlaw.trail},
                                                             {"ends", ServerTime::get() + outlaw.secondsLeft}});
}

void BindingPage::tapLanguage(int id) {
    LocalizationLoader::ChangeLanguage(id, nullptr);
}
