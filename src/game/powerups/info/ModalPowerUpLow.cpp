#include "game/powerups/info/ModalPowerUpLow.h"

#include "core/config/Settings.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/info/ModalPowerUpDetails.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

using namespace engine;

REGISTER(ModalPowerUpLow, MonoModal) {
    field("_powerupInventory", &ModalPowerUpLow::_powerupInventory).required();
    method("tapNoThanks", &ModalPowerUpLow::tapNoThanks);
    method("done", &ModalPowerUpLow::done);
    method("tapShop", &ModalPowerUpLow::tapShop);
}

Ref<ModalPowerUpLow> ModalPowerUpLow::Make(Callback callback) {
    const auto modal = open<ModalPowerUpLow>("modal/modalPowerUpLow");
    modal->_callback = std::move(callback);
    modal->populatePowerups();
    return modal;
}

void ModalPowerUpLow::populatePowerups() {
    _powerupInventory->clear();
    auto rows = PowerupCatalogue::barRows();
    std::ranges::stable_sort(rows, {}, [](const auto &row) { return row->getInt("rarity"); });
    const int enough = Helpers::settingInt("low_powerup_count");
    for (const auto &row : rows)
        if (const int amount = PowerupCatalogue::owned(row->id()); amount < enough) {
            TieInDataSource data(row);
            data.set("amount", "x " + std::to_string(amount));
            _powerupInventory->addDefaultChicklet(data);
        }
}

void ModalPowerUpLow::tapShop() {
    const auto details = ModalPowerUpDetails::Make();
    if (_callback)
        details->onClose.listen(nobody, std::exchange(_callback, nullptr));
    ModalStack::Show(details);
    close();
}

void ModalPowerUpLow::afterPayout(const std::shared_ptr<MarrowenML> &payout, Callback pause) {
    const auto received = ModalItemReceived::Make(payout);
    if (pause)
        received->then(nobody, std::move(pause));
    populatePowerups();
}

void ModalPowerUpLow::close() {
    if (const Callback callback = std::exchange(_callback, nullptr))
        guarded(callback);
    MonoModal::close();
}
