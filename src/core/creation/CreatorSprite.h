#pragma once

#include "core/creation/Creator.h"

namespace Helpers {

// Also takes the web address of a picture as its path.
class CreatorSprite : public Creator {
protected:
    void doCreate(const engine::ClassInfo &kind) override;
};

} // namespace Helpers
