#pragma once

#include "engine/text/Text.h"

// Opens each shared dialog for the page dev/dialogs, and tells what came of it.
class DialogsBoard : public engine::Component {
    REGISTERED;

public:
    void tapMessage();
    void tapReward();
    void tapLongMessage();
    void tapConfirm();
    void tapPrice();
    void tapSend();
    void tapGift();
    void tapWindow(const std::string &size);
    void tapPage();
    void tapName();
    void tapNews();
    void tapOffline();
    void tapOutdated();
    void tapBanned();

private:
    std::function<void()> saying(std::string text) const;

    engine::Ref<engine::Text> _said; // may be missing
};
