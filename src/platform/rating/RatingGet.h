#pragma once

#include "engine/object/Component.h"

// Decides whether to ask the player about the game now, and opens `ModalRating` if so. It stands on the lobby's
// context, whose queue of pop-ups runs it.
class RatingGet : public engine::Component {
    REGISTERED;

public:
    // Calls back when the dialog has closed, or at once when there is none.
    void run(const std::function<void()> &callback);

private:
    bool mayAsk() const;

    int doNotPopupWithingSecondsOfLaunch = 300;
};
