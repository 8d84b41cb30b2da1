#include "ui/dialogs/ModalMessage.h"

#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"

using namespace engine;

REGISTER(ModalMessage, MonoModal) {
    field("_body", &ModalMessage::_body).required();
    field("_buttonText", &ModalMessage::_buttonText).required();
    field("_image", &ModalMessage::_image).required();
}

Ref<ModalMessage> ModalMessage::Make(std::string_view body, const std::shared_ptr<MarrowenML> &, bool,
                                     std::string_view buttonText, std::string_view icon) {
    const auto modal = create<ModalMessage>("modal/modalMessage", CanvasManager::Layer::Modal);
    const std::string okay = LocalizationLoader::GetLocalized("Source.OKAY");
    modal->_body->setText(body);
    modal->_buttonText->setText(!buttonText.empty() ? buttonText : okay.empty() ? "Okay" : okay);
    const auto picture = icon.empty() ? Ref<Sprite>() : Resources::load<Sprite>(icon);
    modal->_image->setSprite(picture);
    modal->_image->object().setActive(picture.exists());
    return modal;
}
