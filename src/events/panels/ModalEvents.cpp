#include "events/panels/ModalEvents.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/reporting/BigData.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "engine/services/UsageAnalytics.h"
#include "engine/ui/Button.h"
#include "events/banners/EventBanner.h"
#include "events/banners/EventLook.h"
#include "events/panels/EventPanel.h"

using namespace engine;

REGISTER(ModalEvents, MonoModal) {
    field("_currentBanner", &ModalEvents::_currentBanner).required();
    field("_movingBanner", &ModalEvents::_movingBanner).required();
    field("_dim", &ModalEvents::_dim);
    field("_buttonLeft", &ModalEvents::_buttonLeft).required();
    field("_buttonRight", &ModalEvents::_buttonRight).required();
    field("_content", &ModalEvents::_content).required();
    field("_noEvents", &ModalEvents::_noEvents).required();
    field("_defaultSprite", &ModalEvents::_defaultSprite).required();
    field("_defaultBannerFont", &ModalEvents::_defaultBannerFont);
    method("tapLeft", &ModalEvents::tapLeft);
    method("tapRight", &ModalEvents::tapRight);
}

static constexpr const char *dialogTemplate = "modal/modalEvents";

static void runAutoJoin() {
    if (const auto eventSync = Game::Context<EventSync>())
        eventSync->runAutoJoin();
}

// Empty for an event that has no page now.
static std::string panelTemplate(const EventSync::Event &event) {
    const auto theme = EventLook::ThemeOf(event);
    const bool isShown =
        theme && event.type()->getInt("active_display") == 1 && (event.running() || EventLook::IsPromoted(event));
    return isShown ? theme->getString("event_panel") : "";
}

void ModalEvents::ReadAhead(const Owner &owner) {
    float delay = 0.5f;
    after(delay, owner, [] { Template::load(dialogTemplate); });
    for (const auto &event : EventLook::KnownEvents())
        if (const std::string path = panelTemplate(*event); !path.empty())
            after(delay += 0.1f, owner, [path] { Template::load(path); });
}

Ref<ModalEvents> ModalEvents::Make(int eventId) {
    const auto dialog = open<ModalEvents>(dialogTemplate);
    if (dialog)
        dialog->make(eventId);
    return dialog;
}

void ModalEvents::make(int eventId) {
    Helpers::BigDataLog(BigData::Log_type::Client, "EventOpen", "", {{"eventId", eventId}});
    runAutoJoin();
    for (const auto &event : EventLook::KnownEvents())
        addPanel(event);

    const auto wanted = std::ranges::find(_panels, eventId, [](const auto &panel) { return panel->eve()->id(); });
    if (!_panels.empty())
        activatePanel(wanted == _panels.end() ? 0 : std::size_t(wanted - _panels.begin()));
    _noEvents->setActive(_panels.empty());
    _buttonLeft->object().setActive(_panels.size() > 1);
    _buttonRight->object().setActive(_panels.size() > 1);
    _movingBanner->object().setActive(false);
    Service<UsageAnalytics>::get().log("opened_events_modal", {});
}

void ModalEvents::addPanel(const EventSync::EventRef &event) {
    const std::string path = panelTemplate(*event);
    const Object made = path.empty() ? nullptr : Helpers::create(path, {}, _content);
    if (!made)
        return;
    made->setActive(false);
    const auto panel = made->component<EventPanel>();
    if (!panel)
        return log::error("The template " + path + " has no EventPanel");

    const auto theme = EventLook::ThemeOf(*event);
    const bool running = event->running();
    const std::string banner = theme->getString("banner");
    panel->init(event, theme->id(), theme->getString("event_title"), banner, running, banner.empty());
    if (!running)
        panel->eventStartAction([this] { eventStartUpdate(); });
    _panels.push_back(panel);
}

MonoModal::Object ModalEvents::panelInFront() const {
    return _panels.empty() || _switching ? nullptr : &_panels[_currentIndex]->object();
}

void ModalEvents::close() {
    for (const auto &panel : std::exchange(_panels, {}))
        panel->close();
    MonoModal::close();
}

// --- The banner ---

void ModalEvents::activatePanel(std::size_t index) {
    _currentIndex = index;
    _panels[index]->object().setActive(true);
    dress(*_currentBanner, *_panels[index]);
}

void ModalEvents::dress(EventBanner &banner, const EventPanel &panel) const {
    const bool started = panel.hasStarted() || panel.eve()->running() || panel.eve()->endedAgo() > 0;
    banner.showPicture(panel.banner(), _defaultSprite);
    banner.banner->setColour(started ? Colour() : _dim);
    banner.showComingSoon(!started);
    banner.checkOrnaments(panel.hasBannerOrnaments());
    banner.showTitle(panel.eventname(), panel.bannerStyle() ? panel.bannerStyle() : _defaultBannerFont);
}

// The panel that tells may be a hidden one, whose banner isn't shown.
void ModalEvents::eventStartUpdate() {
    if (!_switching)
        dress(*_currentBanner, *_panels[_currentIndex]);
    runAutoJoin();
}

// --- Sliding ---

void ModalEvents::toPanel(int step) {
    if (_switching || _panels.size() < 2)
        return;
    setSwitching(true);
    const std::size_t oldIndex = _currentIndex;
    _currentIndex = (oldIndex + (step > 0 ? 1 : _panels.size() - 1)) % _panels.size();
    const auto &coming = _panels[_currentIndex];
    Helpers::BigDataLog(BigData::Log_type::Client, "EventTab", "", {{"eventId", coming->eve()->id()}});
    dress(*_movingBanner, *coming);

    EventLook::Slide(_movingBanner->object(), _currentBanner->object(), float(step));
    EventLook::Slide(coming->object(), _panels[oldIndex]->object(), float(step)).onComplete(this, [this, oldIndex] {
        endOfPanelMovement(oldIndex, _currentIndex);
    });
}

void ModalEvents::endOfPanelMovement(std::size_t oldIndex, std::size_t newIndex) {
    _panels[newIndex]->onFocus();
    _panels[oldIndex]->object().setActive(false);
    setSwitching(false);
    activatePanel(newIndex);
    _currentBanner->object().transform().setAnchors({0, 0}, {1, 1});
    _movingBanner->object().setActive(false);
}

void ModalEvents::setSwitching(bool switching) {
    _switching = switching;
    _buttonLeft->setInteractable(!switching);
    _buttonRight->setInteractable(!switching);
}
