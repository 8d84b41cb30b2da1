#pragma once

#include "engine/object/Component.h"
#include "tutorial/playback/ConditionWatch.h"

#include <string>

class Tutorial;
class TutorialScript;

// Plays a tutorial on the screen whose template has it, as soon as a condition holds. The players of all screens take
// turns. An empty condition is never met; "[]" always is.
//
//     <TutorialPlayer tutorial="club" doPlayMLString="[]" doNotPlayMLString=""/>
class TutorialPlayer : public engine::Component {
    REGISTERED;

public:
    // Null while no player's tutorial runs.
    static engine::Ref<TutorialPlayer> CurrentlyPlaying();

    // Now, or when it is this player's turn.
    void play();
    // Asks the server for the mark "seen_NAME", unless the player has it.
    void flagSeen();

    void started() override;
    void destroyed() override;

private:
    static void playNext();
    std::string seenFlag() const;
    void onComplete(bool flag);

    engine::Ref<TutorialScript> _tutorial;
    std::string _doPlayMLString = "[]";
    std::string _doNotPlayMLString = "[]"; // once it holds, the tutorial is marked as seen
    bool _playOnlyOnce = true;
    std::string _payOnStart = "[]";
    std::string _payOnComplete = "[]"; // also after a refused start
    bool _useTutorialQueue = true;

    ConditionWatch _doPlayML, _doNotPlayML;
    engine::Ref<Tutorial> _run;
};
