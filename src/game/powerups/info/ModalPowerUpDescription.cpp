#include "game/powerups/info/ModalPowerUpDescription.h"

#include "contract/Currency.h"
#include "contract/Rarity.h"
#include "core/creation/Content.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

// The table has the names in the player's language.
static int rarityOfPack(std::string_view name) {
    for (const auto &[pack, rarity] :
         {std::pair{Currency::RarePacks, Rarity::Rare}, {Currency::EpicPacks, Rarity::Epic}})
        if (const auto row = TypeSelect::Select("currencies", pack); row && row->getString("name") == name)
            return rarity;
    return Rarity::Common;
}

REGISTER(ModalPowerUpDescription, MonoModal) {
    field("_title", &ModalPowerUpDescription::_title).required();
    field("_image", &ModalPowerUpDescription::_image).required();
    field("_tray", &ModalPowerUpDescription::_tray).required();
    method("tapBackButton", &ModalPowerUpDescription::tapBackButton);
}

Ref<ModalPowerUpDescription> ModalPowerUpDescription::Make(std::string_view name, std::string_view sprite) {
    const auto modal = open<ModalPowerUpDescription>("modal/modalPowerUpDescription");
    modal->_title->setText(std::string(name));
    Helpers::SetContent(modal->_image, sprite, false);
    const auto ofRarity = TypeSelect::Select("power_ups")->where("rarity", "=", rarityOfPack(name));
    modal->_tray->fillWith(ofRarity->where("active", "=", 1)->rows(), true);
    return modal;
}
