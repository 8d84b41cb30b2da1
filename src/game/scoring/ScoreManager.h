#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <vector>

class PlayCard;
class SharedPointsOneUp;
class StreakManager;

// Keeps the score of one game: the points of each card played from the table, which grow with the streak, and bonus
// points from elsewhere. A component of the play context, beside the `StreakManager`.
class ScoreManager : public engine::Component {
    REGISTERED;

public:
    // Follows the game from now on. The streak manager must have been first, so that a play finds its card counted.
    void addListeners();
    void removeListeners() { _listeners.clear(); }

    void scoreUpdate(PlayCard &card); // it was played from the table
    void setScore(int score);
    void givePoints(int points) { setScore(_score + points); }
    // For points that fly to the score of the game that is played: they count when the callback runs, and also when the
    // game is killed before.
    static std::function<void()> Landing(int points);
    void startDoubleXp() { _xpDoubled = true; }

    int score() const { return _score; }
    int scoreWithDouble() const { return _xpDoubled ? 2 * _score : _score; }
    // What a lost game keeps: a part of the score, or all of it once a video has saved it.
    int scoreOfLoss() const;
    void saveScore() { _isSaved = true; }
    int pointsOfLastPlay() const { return _pointsOfLastPlay; }
    bool xpDoubled() const { return _xpDoubled; }

    engine::Event<int> onScoreUpdated;

    void created() override;

private:
    void showPoints(const engine::SceneObject &card);

    engine::Ref<StreakManager> _streakManager;
    engine::Ref<SharedPointsOneUp> _shownPoints;
    int _score = 0;
    int _pointsOfLastPlay = 0;
    int _scoreIncrementAmount = 0; // the points of a play without its streak's bonus
    bool _xpDoubled = false;
    bool _isSaved = false;
    std::vector<engine::Subscription> _listeners;
};
