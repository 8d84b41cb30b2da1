#pragma once

#include "events/schedule/EventSync.h"
#include "ui/modals/MonoModal.h"

class ChickletEducation;
class ModalCupidEvent;
class MonoTray;

namespace engine {
class Text;
}

// Explains the rescue's present stage in a row of pictures, from the table "education". All that moves behind it stands
// still while it is open.
class ModalCupidEducation : public MonoModal {
    REGISTERED;

public:
    // With the event's dialog it is that one's help. Without, it is the introduction, whose button joins the event.
    // Null while no rescue runs.
    static engine::Ref<ModalCupidEducation> Make(int groupId, const engine::Ref<ModalCupidEvent> &eventModal);

    void tapJoin();
    void tapClose();
    void processInput() override { tapClose(); }

protected:
    void onDestruction() override;

private:
    struct StateIntro : MonoState {};
    struct StateHelp : MonoState {};

    void make(int groupId, const engine::Ref<ModalCupidEvent> &eventModal);
    void setupModal();
    void animatePanels();
    void afterJoin();

    engine::Ref<engine::Text> _buttonText;
    engine::Ref<engine::Text> _eventName;
    engine::Ref<MonoTray> _tray;

    engine::Ref<ModalCupidEvent> _eventModal;
    std::vector<engine::Ref<ChickletEducation>> listChicklet;
    EventSync::EventRef _cupidEvent;
    int _groupId = 0;
    int _educationId = 1;
};
