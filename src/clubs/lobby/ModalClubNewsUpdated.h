#pragma once

#include "ui/modals/MonoModal.h"

// Shows the news of the player's club, with who wrote it and when. Its button comes late, so that it gets read.
class ModalClubNewsUpdated : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalClubNewsUpdated> Make();

    void tapConfim() { close(); }

protected:
    void onMake() override;

private:
    void bringInAccept();

    Object _acceptButton;
};
