#pragma once

#include "engine/object/Component.h"
#include "engine/value/Value.h"

#include <map>
#include <memory>
#include <vector>

class TutorialStep;
class TypeRow;

// One run of a file of assets/tutorials/: plays the steps beside it one after another, over whatever screen shows. Its
// object lies at the top of the scene and goes when the run ends; the end of the screen or of the connection kills the
// run. Tutorials.h starts one.
class Tutorial : public engine::Component {
    REGISTERED;

public:
    // True when the last step was done, false when the start was refused.
    using Completion = std::function<void(bool result)>;

    // The tutorial whose step is being started, and so the one that a method called by name serves. Otherwise null.
    static engine::Ref<Tutorial> Acting();

    // With `logStart` the table "tutorials" and the game server may refuse; without, the first step plays at once.
    void play(Completion onComplete = nullptr, bool logStart = true);
    // Ends the run without its completion callback.
    void forceKill();
    void pause();
    void unpause();
    // For the step that is playing: the one at `index` takes its place, and the run goes on from there.
    void jumpTo(int index);

    // What steps keep for later ones. Null when nothing has that key.
    void saveToCache(const std::string &key, engine::Value object) { _objectCache[key] = std::move(object); }
    engine::Value retrieveFromCache(const std::string &key) const;

    std::vector<TutorialStep *> steps() const;
    // The row of "tutorials" whose "asset_name" is this object's name, or null.
    std::shared_ptr<TypeRow> tutorialTypeRow() const;
    // The row's "display_content", or null.
    engine::Value displayContent() const;

    void update() override;
    void destroyed() override { forceKill(); }

    bool isPlaying = false;
    int playingStep = -1;
    bool isPaused = false;
    engine::Event<> onTutorialStepFinished, onTutorialPaused, onTutorialResumed;
    // Completed (true), refused or killed. Whoever holds something up for a tutorial lets go here.
    engine::Event<bool> onEnded;

private:
    void startIfAllowed();
    bool isAllowed() const;
    void playStep(int index);
    void onStepComplete();
    void scheduleStepLog();
    void finish(bool flag);
    void release();

    Completion _onComplete;
    bool _isOverContext = false;
    engine::Ref<engine::SceneObject> _context; // over which it plays
    std::map<std::string, engine::Value> _objectCache;
    std::vector<TutorialStep *> _played;
    std::function<void()> _pause; // lets the server's answers through again
    std::weak_ptr<int> _stepToLog;
    int _depth = 0; // of steps that were done inside their own `play`
};
