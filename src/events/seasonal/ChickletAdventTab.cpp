/*
 * Draws a calendar tab larger while it is active, and holds back its tap while the dialog is in
 * its decorating step. The data source brings the tab's id and the dialog.
 */
#include "events/seasonal/ChickletAdventTab.h"

#include "data/tables/LocalizationLoader.h"
#include "engine/layout/LayoutElement.h"
#include "engine/object/Register.h"
#include "events/seasonal/ModalChristmasEvent.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(ChickletAdventTab, TabControl::Tab) {
    field("_layoutElement", &ChickletAdventTab::_layoutElement).required();
    method("tapTab", &ChickletAdventTab::tapTab);
    state<StateActive>("StateActive");
    state<StateInactive>("StateInactive");
}

TieInDataSource ChickletAdventTab::process(TieInDataSource dataSource) {
    setTabId(dataSource.getInt("id"));
    // If the source has no dialog object, the one found before stays.
    if (const auto dialog = dataSource.getObject("modalChristmasEvent").object().as<SceneObject>())
        _modalChristmasEvent = dialog->component<ModalChristmasEvent>();
    return dataSource;
}

void ChickletAdventTab::setActive(bool active) {
    if (active)
        toState<StateActive>();
    else
        toState<StateInactive>();
    // Width and height get the same value, so the preferred shape stays square.
    const float side = active ? 160 : 128;
    _layoutElement->setPreferredWidth(side);
    _layoutElement->setPreferredHeight(side);
}

void ChickletAdventTab::tapTab() {
    // Without a dialog the tap goes through to request.
    if (_modalChristmasEvent && _modalChristmasEvent->isDecorateActive())
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.ADVENT_DECORATE_FIRST"));
    else
        request();
}
