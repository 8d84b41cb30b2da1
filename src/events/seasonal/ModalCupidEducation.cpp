/*
 * Shows the lesson for the player's next stage, as an introduction with a join button or, when an
 * event dialog is passed in, as help. `Make` pauses motion, opens the dialog and hands over to
 * `make`, which fills the panels and reveals them all at once. Joining tells the server, and so
 * can closing. The pause reaches beyond this dialog, so it has to be lifted again: by
 * `onDestruction` or, if no dialog opens, by `Make`.
 */
#include "events/seasonal/ModalCupidEducation.h"

#include "core/reporting/BigData.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/Motion.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "engine/value/Json.h"
#include "events/seasonal/ChickletEducation.h"
#include "events/seasonal/ModalCupidEvent.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/Afterimage.h"

using namespace engine;

REGISTER(ModalCupidEducation, MonoModal) {
    field("_buttonText", &ModalCupidEducation::_buttonText).required();
    field("_eventName", &ModalCupidEducation::_eventName).required();
    field("_tray", &ModalCupidEducation::_tray).required();
    method("tapJoin", &ModalCupidEducation::tapJoin);
    method("tapClose", &ModalCupidEducation::tapClose);
    state<StateIntro>("StateIntro");
    state<StateHelp>("StateHelp");
}

Ref<ModalCupidEducation> ModalCupidEducation::Make(int groupId, const Ref<ModalCupidEvent> &eventModal) {
    // Tested before anything is destroyed or paused, so that returning null here leaves nothing to
    // undo.
    if (!EventSync::Current(EventType::Rescue))
        return nullptr;
    // A dialog that is just fading away would stay in sight.
    for (const auto &leaving : Scene::all<Afterimage>())
        if (leaving)
            leaving->object().destroy();
    motion::pauseAll(); // before this one's shade begins to fade in
    const auto modal = open<ModalCupidEducation>("modal/modalCupidEducation");
    if (modal)
        modal->make(groupId, eventModal);
    else
        motion::resumeAll();
    return modal;
}

void ModalCupidEducation::make(int groupId, const Ref<ModalCupidEvent> &eventModal) {
    _cupidEvent = EventSync::Current(EventType::Rescue);
    _eventModal = eventModal;
    _groupId = groupId;
    // The lesson is that of the stage after the player's level: level 0 gets row 1.
    _educationId = SeasonProgress(groupId).level() + 1;
    setupModal();
    if (_eventModal)
        toState<StateHelp>();
    else
        toState<StateIntro>();
    animatePanels();
}

void ModalCupidEducation::onDestruction() {
    motion::resumeAll();
    MonoModal::onDestruction();
}

void ModalCupidEducation::setupModal() {
    const auto lesson = TypeSelect::Select("education", _educationId);
    // Without a lesson the tray stays empty, which `animatePanels` allows for.
    if (!lesson)
        return;
    // Read as texts, because they come in each language.
    const auto firstOf = [&](const char *column) { return json::decode(lesson->getString(column)).list()[0]; };
    const Value info = firstOf("modal_info"), panels = firstOf("panel_info");
    _buttonText->setText(lesson->getString("button_text"));
    _eventName->setText(info["title"].text());
    const auto count = info["panelNum"].integer();
    // Panel keys count from 1, as in panel1Info and panel1Img; with a count of 3, panel 3 is
    // marked as the last.
    for (int number = 1; number <= count; ++number) {
        const std::string panel = "panel" + std::to_string(number);
        listChicklet.push_back(_tray->addDefaultChicklet()->component<ChickletEducation>());
        listChicklet.back()->setInfo(panels[panel + "Info"].text(), panels[panel + "Img"], number == count);
    }
}

void ModalCupidEducation::animatePanels() {
    // `setPanel` raises the last arrow's alpha too, so its whole object is switched off instead.
    if (!listChicklet.empty())
        listChicklet.back()->sectionNext()->object().setActive(false);
    for (const auto &panel : listChicklet)
        panel->setPanel();
}

void ModalCupidEducation::tapJoin() {
    // Opened as help, the button only closes the dialog and sends nothing.
    if (_eventModal)
        return close();
    Server::AdventStart(_groupId, true,
                        Asking::successOrMessage(
                            *this, [this](const auto &) { afterJoin(); }, nullptr, "Source.RESCUE_JOIN_FAILED"));
}

void ModalCupidEducation::afterJoin() {
    ModalCupidEvent::Make();
    Helpers::BigDataLog(BigData::Log_type::Client, "CupidEventStart", object().name());
    close();
}

void ModalCupidEducation::tapClose() {
    // If the player's start is later than the event's own, nothing is sent and the dialog just
    // closes. Otherwise the server is told first, with false where `tapJoin` sends true, and the
    // dialog closes on the answer without looking at its outcome.
    if (SeasonProgress(_groupId).startTime() > _cupidEvent->startTime())
        return close();
    interactabilityPause();
    Server::AdventStart(_groupId, false, {this, [this](const auto &) { close(); }});
}
