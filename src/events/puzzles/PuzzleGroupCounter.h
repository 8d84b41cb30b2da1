#pragma once

#include "engine/object/Component.h"

namespace engine {
class Text;
}

// A badge that counts the pages of the puzzle book whose reward waits. It hides its own object while there is none.
class PuzzleGroupCounter : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    void check();

    engine::Ref<engine::Text> _amountDisplay;
};
