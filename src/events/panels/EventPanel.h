#pragma once

#include "events/schedule/EventSync.h"

namespace engine {
class Image;
class Material;
class Text;
} // namespace engine

// The base of the pages of `ModalEvents`, each of which shows one live event. It waits with a countdown until its event
// runs, shows the theme's pictures and texts and the time that is left, and starts a game. To add one, write
//
// 1. a class that derives from this one and overrides `showEvent`:
//
//        REGISTER(SharedHarvestPanel, EventPanel) {
//            field("_tray", &SharedHarvestPanel::_tray).required();
//        }
//        void SharedHarvestPanel::showEvent() { _tray->fillWith(cropsOf(_eve->subType())); }
//
// 2. its template, on the frame "events/panel", whose pieces this class finds by their names:
//
//        <use template="events/panel" name="harvest" play="#harvest.tapPregame">
//            <SharedHarvestPanel _stateObjects="#harvest/StateLoaded, #harvest/StateNotStarted" _tray="#crops"/>
//            <use template="ui/list" name="crops" at="fill" cell="chicklet/chickletCrop"/>
//        </use>
//
// 3. a row of "event_themes" that names it as "event_panel", one of "events" with "active_display" 1, and one of
//    "calendar". assets/gameserver/README.md tells of their columns.
//
// A panel starts when it is first shown, which may be never.
class EventPanel : public MonoStateMachine {
    REGISTERED;

public:
    // The dialog calls this right after it has made the panel. The theme is a row of "event_themes".
    void init(const EventSync::EventRef &e, int theme, std::string eventName, std::string bannerPath, bool hasStarted,
              bool usingOrnaments);
    // Runs when a panel that was made before the start finds its event running.
    void eventStartAction(std::function<void()> callback) { _eventStartCallback = std::move(callback); }
    // Runs once, two seconds after the event's end.
    void eventEndAction(std::function<void()> callback) { _eventEndCallback = std::move(callback); }

    const EventSync::EventRef &eve() const { return _eve; }
    int themeId() const { return _theme; }
    const std::string &eventname() const { return _name; }
    const std::string &banner() const { return _banner; }
    const engine::Ref<engine::Material> &bannerStyle() const { return _bannerStyle; } // may be null
    bool hasStarted() const { return _started; } // the event ran when the panel was made
    bool hasBannerOrnaments() const { return _hasBannerOrnaments; }

    void started() override { detectState(); }
    // The dialog is about to close, and everything is still there. An override calls this one first.
    virtual void close();
    virtual void onFocus() {} // it has slid into view

    void tapPregame(); // closes the dialog and starts a game
    void tapDevEventJoin();

protected:
    // Goes on to `StateNotStarted`, or calls `eventRuns`.
    struct StateLoading : ParentState<EventPanel> {
        void enter(const engine::ValueMap &) override;
    };
    struct StateLoaded : MonoState {};
    // Counts down to the start; from then on it tries `StateLoading` every second.
    struct StateNotStarted : ParentState<EventPanel> {
        void enter(const engine::ValueMap &) override;
    };

    // Chooses the first state. A panel that doesn't wait for its event calls `showRunning` here.
    virtual void detectState() { toState<StateLoading>(); }
    // Runs the start action, then `showRunning`. A panel that has more to wait for overrides it.
    virtual void eventRuns();
    // `setupPanel`, `StateLoaded`, `showEvent`.
    void showRunning();
    // Fills what is the panel's own. It is shown by then.
    virtual void showEvent() {}
    virtual void serverRefresh(const ServerRequest & /*request*/) {} // the answer to a developer's join

    // Starts the countdown to the end, and shows the theme. What the theme leaves empty stays as the template has it.
    void setupPanel();
    void showThemeText(const engine::Ref<engine::Text> &text, std::string_view column) const;
    void showThemePicture(const engine::Ref<engine::Image> &image, std::string_view column) const;
    static void showTimeUntil(const engine::Ref<engine::Text> &text, int moment);
    // Whether a player without a club has reached what the setting "alliance_join_req_ml" asks for, if it is there.
    static bool mayJoinClub();
    // What a player without a club is told: to join one, or after how many wins that setting lets them.
    static std::string clubAdvice();
    // Tells the analytics that the server has granted a prize.
    void reportPrizeClaim(int rewardLevel) const;

    // Pieces of the frame, unless the template names others.
    engine::Ref<engine::Text> _timeLeft;
    engine::Ref<engine::Text> _textButton;
    engine::Ref<engine::Text> _description;
    engine::Ref<engine::Image> _background;
    engine::Ref<engine::Image> _promoImage;

    EventSync::EventRef _eve;
    std::shared_ptr<TypeRow> _themeRow; // null when it is missing
    std::function<void()> _eventStartCallback;

private:
    void findPieces();
    void showWaiting();
    void showTimeToStart();
    void updateTimer();

    Object _devJoinButton;
    // Of the waiting view.
    engine::Ref<engine::Text> _eventTitle;
    engine::Ref<engine::Text> _descNS;
    Object _startsIn;
    engine::Ref<engine::Text> _startTime;
    engine::Ref<engine::Image> _waitingPromo;

    int _theme = 0;
    std::string _name;
    std::string _banner;
    engine::Ref<engine::Material> _bannerStyle;
    bool _started = false;
    bool _hasBannerOrnaments = false;
    std::function<void()> _eventEndCallback;
    std::shared_ptr<TickingTimer> _t; // counts down to the start, and then to the end
};
