#pragma once

#include "ui/scenery/SharedBackground.h"

// A background of one picture, which a stampede only tints.
class SharedBackgroundFast : public SharedBackground {
    REGISTERED;

public:
    void stampedeBegin() override;

private:
    engine::Ref<engine::Image> _image;
};
