#pragma once

#include "engine/services/Service.h"

#include <string>

namespace engine {

// The id by which advertisers know this device, unless the player forbids it.
class AdvertisingId {
public:
    virtual ~AdvertisingId() = default;
    virtual void ask(Owner owner, std::function<void(std::string)> answer) {
        answerLater(std::move(owner), std::move(answer), id);
    }

    std::string id; // the stand-in's answer
};

} // namespace engine
