#pragma once

#include "engine/object/Object.h"

#include <string>

namespace engine {

// A text that comes with the program, such as a table or the translations; it lies in `assets/texts`.
class TextAsset : public Object {
    REGISTERED;

public:
    std::string text;
};

} // namespace engine
