#pragma once

#include "engine/value/ValueMap.h"

#include <functional>
#include <string_view>

class Tutorial;

namespace Vostrand::Tutorial {

// What a `Dialog` step needs of its bubble.
struct ITutorialDialog {
    // `speaker` is an id of the table "characters". The callback runs once the player has read the line.
    virtual void play(std::string_view speaker, std::string_view text, std::function<void()> callback,
                      const engine::ValueMap &dict, ::Tutorial *parent) = 0;
    // It leaves, and destroys its object.
    virtual void clear() = 0;
};

} // namespace Vostrand::Tutorial
