/*
 * Offers a script one component whose values and methods it reaches by name. The lap count is
 * static, so all instances share it, while the notes and the ready flag belong to one instance. A
 * tap sets the flag, and no method here clears it.
 */
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

static Static<int> laps;

// What the tutorial dev/every_step calls, reads and points at, on the page dev/tutorial. It writes its notes there.
class TutorialPage : public Component {
    REGISTERED;

public:
    static int lapsLeft() { return *laps; }
    static void setLapsLeft(int count) { *laps = count; }
    // Doesn't stop at zero: after 0 comes -1.
    static void finishLap() { --*laps; }

    // Appends, so earlier notes stay in order; a blank goes before the first one too.
    void note(const std::string &word) { _notes->setText(_notes->text() + " " + word); }
    void tapReady() { _ready = true; }
    bool isReady() const { return _ready; }
    Ref<SceneObject> target() const { return _target; }

private:
    Ref<Text> _notes;
    Ref<SceneObject> _target;
    bool _ready = false;
};

REGISTER(TutorialPage, Component) {
    field("_notes", &TutorialPage::_notes).required();
    field("_target", &TutorialPage::_target);
    field("_ready", &TutorialPage::_ready);
    property("laps", &TutorialPage::lapsLeft, &TutorialPage::setLapsLeft);
    method("lapsLeft", &TutorialPage::lapsLeft);
    method("finishLap", &TutorialPage::finishLap);
    method("note", &TutorialPage::note);
    method("tapReady", &TutorialPage::tapReady);
    method("isReady", &TutorialPage::isReady);
    method("target", &TutorialPage::target);
}
