#pragma once

#include "ui/modals/MonoModal.h"

class MonoTray;

namespace engine {
class Image;
class Text;
} // namespace engine

// Tells which power-ups a pack can hold; a tap on a pack in a reward or price opens it.
class ModalPowerUpDescription : public MonoModal {
    REGISTERED;

public:
    // By the pack's name in the table "currencies", such as "Rare Power Up". Any other name counts as a common pack.
    static engine::Ref<ModalPowerUpDescription> Make(std::string_view name, std::string_view sprite);

    void tapBackButton() { close(); }

private:
    engine::Ref<engine::Text> _title;
    engine::Ref<engine::Image> _image;
    engine::Ref<MonoTray> _tray;
};
