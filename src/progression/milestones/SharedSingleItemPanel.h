#pragma once

#include "engine/object/Waiting.h"
#include "events/panels/EventPanel.h"

class MarrowenObject;
class MonoTray;

namespace engine {
class CanvasGroup;
}

// The panel of an event in which the player, or the player's club, collects one kind of item. It shows the amount, and
// the event's reward track as a ladder with the highest target at the top. Both are read once; a claim updates its own
// cell.
class SharedSingleItemPanel : public EventPanel {
    REGISTERED;

public:
    void onFocus() override;
    void close() override;
    void tapButton(); // starts a game, or leads to a club where the event needs one

private:
    void eventRuns() override;
    void showEvent() override;
    void showCollected(const std::shared_ptr<MarrowenObject> &collector, std::string_view column);
    void showWithoutClub();
    void setMilestonePlacements();
    void scrollToCurrentMilestone();

    engine::Ref<MonoTray> _fillBarTray;
    engine::Ref<MonoTray> _progresstray;
    engine::Ref<engine::Text> _currentScoreText;
    engine::Ref<engine::Image> _collectedScore; // the item's picture
    Object _progressBar;                        // in place of the button while clubs are locked
    Object _playButton;
    engine::Ref<engine::CanvasGroup> _trayCanvasGroup;

    std::string _collectiblePath;
    std::string _eventObject; // who collects: "user" or "alliance"
    int _rewardMilestoneType = 0;
    int _currentScore = 0;
    int _chickletIndex = -1; // of the cell to scroll to, from the top; -1 while there is none
    int _eventStart = 0;     // of the run, as the collector's row of the track has it
    bool _eventJustStarted = false;
    bool _scrolling = false; // it has scrolled, which it does once
    engine::Subscription _joining;
    engine::Delay _joinTimeLimit;
};
