#pragma once

#include "data/markup/MarrowenMLString.h"
#include "engine/motion/Tween.h"
#include "ui/rewards/FollowedExpression.h"

#include <optional>

class TypeRow;
class TypeTable;

namespace engine {
class Text;
}

// A bar for a value that climbs through levels, such as experience. The levels are the rows of a game table, by id,
// each with the value at which it begins. When the value changes, the bar fills, steps to the next level, empties and
// fills again until it is there. The template "shared/sharedLevelBar" is the player's own.
class PolishingLevelingBar : public engine::Component {
    REGISTERED;

public:
    enum class InternalDisplay { Detailed, Percent, Currency }; // "175/250", "50.00%", "$1.75/$2.50"

    // The bar's way from one value to another, a level at a time.
    class BarTween {
    public:
        explicit BarTween(PolishingLevelingBar &bar) : _bar(bar) {}

        void run(int xpStart, int xpEnd); // ends the run before
        BarTween &setOnComplete(std::function<void()> callback);
        void dispose() { _tween.kill(); }
        bool isRunning() const { return _tween.isRunning(); }

        engine::Event<int> onLevelChange;

    private:
        void nextSegment();
        void countAtTop();
        void stepLevel();
        void finish();

        PolishingLevelingBar &_bar;
        int _xpStart = 0, _xpEnd = 0;
        int _levelStart = 0, _levelEnd = 0, _levelCurrent = 0;
        std::optional<int> _levelCurrentXPMin, _levelNextXPMin;
        engine::Tween _tween;
        std::function<void()> _callback;
    };

    int xp() const { return _xp; } // as it is shown, also on the way
    int level() const { return xpToLevel(_xp); }
    int maxLevel() const;
    const engine::Ref<engine::Image> &foreground() const { return _foreground; }
    float tweenSpeed() const { return _tweenSpeed; }

    void setXP(int xp); // at once
    BarTween &tweenTo(int xp);

    int xpToLevel(int xp) const;           // 0 below the first level
    float xpToLevelProgress(int xp) const; // within its level, from 0 to 1
    std::optional<int> xpNeededForLevel(int level) const;
    std::optional<int> levelMinXP(int level) const { return xpNeededForLevel(level); }
    std::optional<int> xpNeededForNextLevel(int xp) const;

    void created() override;

private:
    std::shared_ptr<TypeTable> levels() const;
    std::shared_ptr<TypeRow> rowReachedWith(int xp) const;
    void setFill(float amount);
    void setLevelText(int level);
    void setInternalText(int value, std::optional<int> target);

    std::string _typeTableName;
    std::string _typeTableXPColumn;
    std::string _typeTableLevelColumn = "id";
    MarrowenMLString _marrowenMLProgress;
    MarrowenMLString _marrowenMLCurrentLevel; // for a level that is kept in the player's rows
    engine::Ref<engine::Image> _foreground;   // like the two texts, it may be missing
    engine::Ref<engine::Text> _levelTextPro;
    engine::Ref<engine::Text> _internalTextPro;
    InternalDisplay _internalDisplay = InternalDisplay::Detailed;
    float _tweenSpeed = 0.5f; // seconds for each level

    int _xp = 0;
    float _fill = 0;
    FollowedExpression _mml;
    FollowedExpression _mmlLevel;
    BarTween _barTween{*this};
};
