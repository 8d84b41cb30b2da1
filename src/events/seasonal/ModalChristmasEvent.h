#pragma once

#include "events/schedule/EventSync.h"
#include "events/seasonal/SeasonProgress.h"
#include "ui/modals/MonoModal.h"

class ChickletAdventItem;
class MonoTray;
class SharedChristmasTree;
class TabControl;

namespace engine {
class Sprite;
class Text;
} // namespace engine

// The advent calendar: a start screen, three pages of eight days, and the finished tree. Each day on which the player
// comes brings an item. At the end of a stage, here called a week, the player hangs them on the tree and gets a reward
// that grows with their number; a player who misses that day catches up at the next visit.
class ModalChristmasEvent : public MonoModal {
    REGISTERED;

public:
    // Null while no advent calendar runs.
    static engine::Ref<ModalChristmasEvent> Make();

    void tapStartDecorating();
    void tapDecorateButton();
    void tapFakeDecorateButton();
    void tapDevJoin();
    bool isDecorateActive() const;

private:
    struct StatePromo : MonoState {};
    struct StateCalendar;
    struct StateDone;
    using Sprites = std::vector<engine::Ref<engine::Sprite>>;

    void make(const EventSync::EventRef &event);
    void flipPage(int tabId);
    void configureDescriptionBox(int tabId);
    void configureDecorate();
    void setUpRewards();
    void afterDecorate(const ServerRequest &request);

    SeasonProgress progress() const { return SeasonProgress(_christmasEvent->subType()); }
    void readDay(); // and the progress
    void readProgress();
    int today() const; // a developer can choose it
    int now() const;   // for a developer, the start of that day
    int entryPage() const;
    int treeLevel() const;
    int itemsToReward() const;
    const char *stateOfDay(int day) const;
    bool hasCurrency() const { return SeasonProgress::Collected() > 0; }
    bool needCatchup() const;
    bool isCatchupDue() const;
    bool hasFinalCollectedThisWeek() const;

    engine::Ref<TabControl> _tabControl;
    engine::Ref<MonoTray> _calendarGrid;
    engine::Ref<MonoTray> _tabGrid;
    int _daysPerTab = 8;
    int _numberOfTabs = 3;
    std::string _month = "Source.ADVENT_MONTH"; // a text's key, like the two descriptions
    Sprites _ballSprites;
    Sprites _lightSprites;
    Sprites _decorSprites;
    Sprites _tabSprites;
    Object _descriptionBox;
    Object _decorateButton;
    Object _devJoin;
    engine::Ref<engine::Text> _titleText;
    engine::Ref<engine::Text> _descriptionText;
    Object _fakeDecorateButton;
    std::string _defaultDescription = "Source.ADVENT_COLLECT_ALL";
    std::string _collectedDescription = "Source.ADVENT_NEXT_STAGE";
    Object _treeArea;

    std::vector<engine::Ref<ChickletAdventItem>> _chickletAdventItems;
    engine::Ref<SharedChristmasTree> _tree;
    EventSync::EventRef _christmasEvent;
    static constexpr int _unixDay = 24 * 60 * 60;
    int _eventStartTime = 0;
    int _weekLength = 0;        // in seconds
    int _currentDayOfEvent = 0; // days and weeks count from 0
    int _currentWeek = 0;
    int _currentWeekStartTime = 0;
    int _userWeekStart = 0; // the week in which the player started
    int _userWeekStartTime = 0;
    int _userCurrentWeek = 0; // counted from that one
    int _iteration = 0;       // stages decorated
    int _collectedToday = 0;  // 0 or 1
};
