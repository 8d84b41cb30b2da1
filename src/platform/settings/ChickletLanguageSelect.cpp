/*
 * Marks a cell by comparing its language code with the one in use, and on a tap hands the row's id
 * to the dialog above it, which closes and calls back.
 */
#include "platform/settings/ChickletLanguageSelect.h"

#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "platform/settings/ModalLanguageSelect.h"

using namespace engine;

REGISTER(ChickletLanguageSelect, MonoChicklet) {
    method("tapMe", &ChickletLanguageSelect::tapMe);
    state<StateRecommended>("StateRecommended");
    state<StateOther>("StateOther");
}

TieInDataSource ChickletLanguageSelect::process(TieInDataSource data) {
    if (data.getString("code") == LocalizationLoader::MyLanguageCode())
        toState<StateRecommended>();
    else
        toState<StateOther>();
    return data;
}

void ChickletLanguageSelect::tapMe() {
    object().componentAbove<ModalLanguageSelect>()->pick(lastDataSource()->getInt("id"));
}
