#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// One language in `ModalLanguageSelect`. Its data is a row of "languages", and "rec" for the device's language.
class ChickletLanguageSelect : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void tapMe();

private:
    struct StateRecommended : MonoState {}; // the language in use
    struct StateOther : MonoState {};
};
