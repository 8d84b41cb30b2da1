#pragma once

#include "ui/modals/MonoModal.h"

class MonoTray;
class ServerRequest;

// Shows the items that the player still holds from earlier club events, and trades them in. It closes once the player
// has seen what they paid.
class ModalClubExpired : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalClubExpired> Make();

    void tapScrap();
    void doneMessage() { close(); }

protected:
    void onMake() override;

private:
    void afterScrap(const ServerRequest &request);

    engine::Ref<MonoTray> _grid;
    bool _called = false; // the command was sent, and not refused
};
