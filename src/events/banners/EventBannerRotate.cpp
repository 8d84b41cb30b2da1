/*
 * Puts the known events into a list of turns and has two banner objects show them one after
 * another. A ticking timer drives it: each tick either refreshes a lone event in place or, with
 * two or more, slides the next one in on the moving banner. When the slide ends, the active banner
 * takes over the same content in its resting place, and only then is the list brought up to date.
 * `_currentIndex` points into that list throughout, so whatever erases a turn must correct it.
 */
#include "events/banners/EventBannerRotate.h"

#include "core/config/Settings.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "data/tables/TypeRow.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "events/banners/EventBanner.h"
#include "events/banners/EventLook.h"
#include "events/panels/ModalEvents.h"

using namespace engine;

REGISTER(EventBannerRotate, MonoStateMachine) {
    field("_activeBanner", &EventBannerRotate::_activeBanner).required();
    field("_movingBanner", &EventBannerRotate::_movingBanner).required();
    field("_defaultSprite", &EventBannerRotate::_defaultSprite).required();
    field("_canvasGroup", &EventBannerRotate::_canvasGroup).required();
    field("_defaultBannerMat", &EventBannerRotate::_defaultBannerMat);
    method("tapEvents", &EventBannerRotate::tapEvents);
    state<StateLoading>("StateLoading");
    state<StateRotating>("StateRotating");
}

void EventBannerRotate::started() {
    toState<StateLoading>();
    for (const auto &event : EventLook::KnownEvents())
        addBanners(event);
    startBanners();
    ModalEvents::ReadAhead(this);
}

void EventBannerRotate::tapEvents() {
    // An empty list has no turn to open, and erasing can leave it empty while the index stays 0.
    if (_currentIndex < _bannerSets.size())
        ModalEvents::Make(_bannerSets[_currentIndex].event->id());
}

void EventBannerRotate::addBanners(const EventSync::EventRef &event) {
    const auto theme = EventLook::ThemeOf(*event);
    if (!theme || event->type()->getInt("active_display") == 0)
        return;
    const std::string banner = theme->getString("banner"), promoBanner = theme->getString("promo_banner");
    // A `ClubCollection` event is not taken here even while it runs, so it can have a turn only
    // through `IsPromoted`.
    if (event->running() && event->type()->id() != EventType::ClubCollection)
        _bannerSets.push_back({event, theme, banner, true});
    else if (EventLook::IsPromoted(*event))
        _bannerSets.push_back({event, theme, promoBanner.empty() ? banner : promoBanner, false});
}

void EventBannerRotate::startBanners() {
    _canvasGroup->setAlpha(_bannerSets.empty() ? 0 : 1);
    _canvasGroup->setBlocksTaps(!_bannerSets.empty());
    if (_bannerSets.empty())
        return;
    applyBannerDetails(*_activeBanner, 0);
    _movingBanner->object().setActive(false);
    // The ticks are what lead to `updateEvents`, so without this timer no later event would be
    // taken up.
    TickingTimer::Make(this, float(Helpers::settingInt("event_banner_speed")), [this] { rotateBanner(); });
}

void EventBannerRotate::applyBannerDetails(EventBanner &banner, std::size_t index) {
    const EventLabel &label = _bannerSets[index];
    // The picture may arrive after this object has gone, hence the check of `self`. Later pictures
    // find the state already changed and leave it alone.
    banner.showPicture(label.banner, _defaultSprite, [self = Ref(this)] {
        if (self && self->isIn<StateLoading>())
            self->toState<StateRotating>();
    });
    const auto font = EventLook::TitleFont(EventLook::LobbyFont, label.theme);
    banner.showTitle(label.theme->getString("event_title"), font ? font : _defaultBannerMat);
    banner.showComingSoon(!label.started);
    banner.bannerDim->setActive(!label.started);
    banner.checkOrnaments(label.banner.empty());
}

void EventBannerRotate::rotateBanner() {
    // From the tick to the end of the slide takes about 1.5 seconds: 1 of waiting and 0.5 of
    // moving. Ticks in between are dropped, so the list keeps its size and `slideToNext` can
    // divide by it.
    if (_sliding)
        return;
    if (_bannerSets.size() < 2)
        return updateOnly();
    _sliding = true;
    after(1, this, [this] { slideToNext(); });
}

// Nothing slides in for the only event, whose start still changes how it looks.
void EventBannerRotate::updateOnly() {
    // The copy shows whether anything visible has changed, so that an unchanged banner is not set
    // up again at each tick.
    const std::vector<EventLabel> before = _bannerSets;
    updateEvents(_currentIndex);
    if (_bannerSets != before && _currentIndex < _bannerSets.size())
        applyBannerDetails(*_activeBanner, _currentIndex);
}

void EventBannerRotate::slideToNext() {
    // The index wraps around: with three turns, 2 is followed by (2 + 1) % 3 = 0, and `oldIndex`
    // keeps the 2.
    const std::size_t oldIndex = std::exchange(_currentIndex, (_currentIndex + 1) % _bannerSets.size());
    applyBannerDetails(*_movingBanner, _currentIndex);
    EventLook::Slide(_movingBanner->object(), _activeBanner->object(), 1).onComplete(this, [this, oldIndex] {
        endOfPanelMovement(oldIndex);
    });
}

void EventBannerRotate::endOfPanelMovement(std::size_t oldIndex) {
    _sliding = false;
    // This must come before `updateEvents`, while `_currentIndex` still means the turn that has
    // just slid in.
    applyBannerDetails(*_activeBanner, _currentIndex);
    _activeBanner->object().transform().setAnchors({0, 0}, {1, 1});
    _movingBanner->object().setActive(false);
    updateEvents(oldIndex);
}

// Looks after the turn that has just left, and takes up what is new.
void EventBannerRotate::updateEvents(std::size_t oldIndex) {
    const int now = ServerTime::Now();
    if (oldIndex < _bannerSets.size()) {
        EventLabel &old = _bannerSets[oldIndex];
        const bool clockWentBack = old.started && now < old.event->startTime();
        if (old.event->endTime() < now || clockWentBack) {
            _bannerSets.erase(_bannerSets.begin() + std::ptrdiff_t(oldIndex));
            // Turns behind the erased one move down by one. Going from 0 to 1, erasing 0 makes the
            // index 0; wrapping from 2 to 0, erasing 2 leaves it at 0.
            _currentIndex -= oldIndex < _currentIndex;
        } else if (old.event->startTime() < now && now < old.event->endTime()) {
            old.started = true;
            old.banner = old.theme->getString("banner");
        }
    }
    for (const auto &event : EventLook::KnownEvents()) {
        // Searched anew for each event, since `addBanners` may grow the vector and invalidate
        // iterators. An event that has a turn gets no second one.
        const auto label = std::ranges::find(_bannerSets, event, &EventLabel::event);
        if (label == _bannerSets.end())
            addBanners(event);
        else if (!label->started && event->startTime() < now)
            label->banner = label->theme->getString("banner");
    }
}
