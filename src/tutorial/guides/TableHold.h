#pragma once

#include "engine/object/Component.h"

class Tutorial;

namespace Vostrand::Tutorial {

// Keeps taps from the table while the game server is asked for a tutorial's start, because its lines speak of the cards
// as they lie now. Dialogs still take taps, and so does the table when the answer is very late.
class TableHold : public engine::Component {
    REGISTERED;

public:
    static void UntilStartOf(const engine::Ref<::Tutorial> &tutorial); // which may be null

    void update() override;

private:
    engine::Ref<::Tutorial> _tutorial;
    double _secondsLeft = 8;
};

} // namespace Vostrand::Tutorial
