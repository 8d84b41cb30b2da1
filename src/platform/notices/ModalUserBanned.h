#pragma once

#include "engine/text/Text.h"
#include "ui/modals/MonoModal.h"

// Tells a player why they may not play, and for how long. There is no way on.
class ModalUserBanned : public MonoModal {
    REGISTERED;

public:
    // `banTime` is the end in the server's time, or -1 for ever. There is one at a time.
    static engine::Ref<ModalUserBanned> Make(std::string_view banReason, int banTime);

    void close() override {} // not by the back key either
    void onFrame() override;

private:
    void make(std::string_view banReason, int banTime);

    engine::Ref<engine::Text> _banReason;
    engine::Ref<engine::Text> _banTimeDescription;
    engine::Ref<engine::Text> _banTimeDisplay;
    int _banTime = 0;
    bool _showBanTime = false;
    int _shownSeconds = -1;
};
