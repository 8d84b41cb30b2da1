#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// One picture of `ModalAssetViewer`: the image on its object shows the data's "sprite", if there is one.
class ChickletAssetViewer : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
};
