#pragma once

#include "engine/object/Component.h"
#include "engine/value/Value.h"

class Tutorial;

// One step of a tutorial: a component beside the `Tutorial`, played in the order of the file. To add a kind, derive
// from this in the namespace `Vostrand::Tutorial` (where the tutorial itself is `::Tutorial`), register its fields,
// and give it a line in assets/tutorials/README.md and a place in assets/tutorials/dev/every_step.xml:
//
//     REGISTER(Wink, TutorialStep) { field("seconds", &Wink::seconds); }      <Wink seconds="2"/>
//
//     void Wink::play(Callback callback, int step) {
//         TutorialStep::play(std::move(callback), step);
//         after(seconds, this, [this] { playCallback(); });
//     }
//
// A step calls `playCallback` once, at once or later, also when it can't do its work: a tutorial never traps the
// player. One whose `play` throws is cleaned up and passed over. Every run has its own steps, which are destroyed when
// it ends, and with them the callbacks that they own. A `Goto` may play a step again.
class TutorialStep : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;
    // Tells the author what is wrong with a field.
    struct Complain {
        virtual ~Complain() = default;
        virtual void operator()(std::string_view field, const std::string &problem) const = 0;
        // If that path can't lead to any object of the game.
        virtual void unlessFound(std::string_view field, std::string_view path) const = 0;
    };

    virtual std::string getTypeName() const { return "Tutorial Step"; }
    virtual void init(Tutorial &tutorial);
    virtual void onTutorialResumed() { isPaused = false; }
    virtual void onTutorialPaused() { isPaused = true; }
    virtual void play(Callback callback, int step);
    // The run is killed during this step, perhaps with the whole scene: take away what the step put on the screen.
    virtual void cleanUp() { active = false; }
    // The run is over, however it ended: let go of what was kept for later steps. Called for each step that has
    // played, the latest first, after `cleanUp`.
    virtual void tutorialEnded() {}
    // For the asset checker: names the mistakes that reading the file doesn't show, such as an unknown text key.
    virtual void check(const Complain &) const {}

    // As the author named it, or else the type name.
    std::string displayName() const { return _displayName.empty() ? getTypeName() : _displayName; }
    std::string inWords() const override { return active ? displayName() : ""; }
    // The map that the tutorial's "display_content" has for this step, or null.
    engine::Value stepData() const;

    int version = 1;
    Tutorial *parent = nullptr; // on the same object
    bool active = false;        // from `play` until `playCallback` or `cleanUp`
    bool isPaused = false;

protected:
    // The step is done. Does nothing unless it is active.
    virtual void playCallback();
    // The component of that class on the context's root, or null.
    static engine::Ref<engine::Component> findModuleByName(std::string_view name);

    int _step = -1;

private:
    std::string _displayName;
    Callback _playCallback;
};
