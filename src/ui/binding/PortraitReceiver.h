#pragma once

#include "engine/draw/Image.h"
#include "ui/binding/ITieInReceiver.h"

// Shows the picture of the player whose id is bound to it. The template "ui/portrait" has one:
//
//     <use template="ui/portrait" name="avatar"><TieInReceiver _applyTo="ITieInReceiver"/></use>
class PortraitReceiver : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    void process(const engine::Value &playerId) override;

private:
    engine::Ref<engine::Image> _picture;
};
