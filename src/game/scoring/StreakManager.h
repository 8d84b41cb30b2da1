#pragma once

#include "engine/object/Component.h"

#include <memory>
#include <optional>
#include <vector>

class MarrowenML;
class MinigamesManager;
class SharedTopGameBar;

// Counts the cards that the player lays in a row without drawing, keeps the level's goal of a minimum streak, and moves
// the streak bar, whose two phases bring a card to pick and the stampede. A component of the play context; it counts
// without a bar and without a `MinigamesManager` too.
//
// A play counts at once. Bar, counter and rewards follow when the view that showed the play has flown its ember to the
// bar and calls `onStreakAnimationComplete`. A draw before that brings the rewards at once.
class StreakManager : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // Both lengths count from the start of a streak.
    void init(int minStreak, int phaseOneLength, int phaseTwoLength);
    void addListeners();
    void removeListeners() { _listeners.clear(); }

    void cardPlayed();    // from the table, the pocket, or a wild card
    void streakEnd();     // a card was drawn
    void undoStreakEnd(); // that draw was taken back
    void setStreak();     // a play was taken back
    // With the two progress values of the moment of the play.
    void onStreakAnimationComplete(float streakOne, float streakTwo);

    // Whether the running streak completes the level's goal just now; `minStreakCompleted` keeps it.
    bool checkMinStreak();
    // The game is over: the running streak is logged, and none follows.
    void logStreak();

    int streak() const { return _streak ? _streak->_streak : 0; }
    float streakOneProgress() const; // 1 when the phase is complete, and more beyond it
    float streakTwoProgress() const;
    int streakOneCount() const { return _streakOneCount; } // 1 once phase one was rewarded
    bool streakTwoReached() const { return _streakTwoReached; }
    bool minStreakCompleted() const { return _minStreakCompleted; }
    int minStreak() const { return _minStreak; }
    int longestStreak() const { return _longestStreak; }

    engine::Event<int> onStreakUpdated;      // the bar moves; with the streak's length
    engine::Event<int> onStreakCountUpdated; // the counter changes

    void started() override;
    void destroyed() override;

private:
    struct Streak {
        void addCardToStreak() { ++_streak; }
        void undoCardFromStreak() { --_streak; }
        void logStreak();

        int _streak = 0;
        bool _phaseOneAvailable = false; // it may still bring that reward
        bool _phaseTwoAvailable = false;
        bool _completedMinStreak = false;
        bool _logged = false;
    };

    void beginStreak();
    void checkRewards();
    void givePhaseOneReward();
    void givePhaseTwoReward();
    void stopWatchingUnlock();

    void updateStreakBar(float streakOne, float streakTwo);
    void updateStreakCount() { onStreakCountUpdated.raise(streak()); }
    void showStreakAtOnce();
    void animateStreakBar();
    void animatePhaseOneBar();
    void animatePhaseTwoBar(Callback callback);

    std::optional<Streak> _streak;      // none before and after the game
    std::vector<Streak> _streakHistory; // those that draws have ended, the latest last
    float _shownOne = 0;                // the progress that the bar shows of the running streak
    float _shownTwo = 0;
    int _phaseOneLength = 0;
    int _phaseTwoLength = 0;
    int _streakOneCount = 0;
    bool _streakTwoReached = false;
    bool _minStreakCompleted = false;
    int _minStreak = 0;
    int _longestStreak = 0;
    engine::Ref<SharedTopGameBar> _sharedTopGameBar;
    engine::Ref<MinigamesManager> _minigameManager;
    bool _givingMiniGames = true;
    std::shared_ptr<MarrowenML> _minigameMl; // what unlocks the rewards, while they are locked
    std::vector<engine::Subscription> _listeners;
};
