#pragma once

#include "contract/SeasonStages.h"
#include "events/schedule/EventSync.h"
#include "events/seasonal/SeasonProgress.h"
#include "ui/modals/MonoModal.h"

class ChickletAdventItem;
class MonoTray;
class SharedChristmasTree;
class TabControl;
struct AdventCalendar;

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
    void openEntryPage();
    void flipPage(int tabId);
    void configureDescriptionBox(int tabId);
    void configureDecorate();
    void setUpRewards();
    void afterDecorate(const ServerRequest &request);

    SeasonProgress progress() const { return SeasonProgress(_christmasEvent->subType()); }
    void readDay();
    void readCollected();
    int today() const;               // a developer can choose it
    AdventCalendar calendar() const; // on the day that the dialog shows

    engine::Ref<TabControl> _tabControl;
    engine::Ref<MonoTray> _calendarGrid;
    engine::Ref<MonoTray> _tabGrid;
    int _daysPerTab = SeasonStages::days;
    int _numberOfTabs = SeasonStages::count;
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
    Object _thanks; // at the end, for a player who has decorated
    Object _missed; // for any other

    std::vector<engine::Ref<ChickletAdventItem>> _chickletAdventItems;
    engine::Ref<SharedChristmasTree> _tree;
    EventSync::EventRef _christmasEvent;
    int _currentDayOfEvent = 0; // the one that the dialog shows; days count from 0
    bool _collectedToday = false;
};
