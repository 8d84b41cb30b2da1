/*
 * Shows a message box whose parts depend on what it is given. `Make` chooses the layer and creates
 * the box, and `make` removes or hides the parts that aren't needed before it dispatches the
 * texts. On closing, the box first starts the flight of the rewards, if that was asked for, and
 * then closes as other modals do.
 */
#include "ui/dialogs/ModalMessage.h"

#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "ui/bars/ModalStackGame.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/text/Localization.h"

using namespace engine;

REGISTER(ModalMessage, MonoModal) {
    field("_image", &ModalMessage::_image).required();
    field("_display", &ModalMessage::_display).required();
}

Ref<ModalMessage> ModalMessage::Make(std::string_view body, const std::shared_ptr<MarrowenML> &mml, bool atobOnClose,
                                     std::string_view buttonText, std::string_view icon) {
    // After a game the score stands in front of the layer `Modal`.
    const bool isAtTable = ModalStack::Current().as<ModalStackGame>().exists();
    const auto modal = create<ModalMessage>("modal/modalMessage",
                                            isAtTable ? CanvasManager::Layer::TopMost : CanvasManager::Layer::Modal);
    modal->make(body, mml, atobOnClose, buttonText, icon);
    return modal;
}

void ModalMessage::make(std::string_view body, const std::shared_ptr<MarrowenML> &mml, bool atobOnClose,
                        std::string_view buttonText, std::string_view icon) {
    _atobOnClose = atobOnClose;
    // The picture is only hidden, while the reward display below is destroyed when there are no
    // rewards; `_display` must not be used after that.
    _image->setActive(!icon.empty());
    if (mml)
        _display->show(mml, true);
    else
        _display->object().destroy();
    TieInDataSource data;
    data.set("body", body);
    data.set("buttonText",
             buttonText.empty() ? LocalizationLoader::GetLocalized(Localization::OKAY) : std::string(buttonText));
    // The column is left out, not set to an empty text, when there is no icon.
    if (!icon.empty())
        data.set("image", icon);
    processAndDispatch(data);
}

void ModalMessage::close() {
    // The exchange clears the flag at the first close, so a second one doesn't send "doAtoB"
    // again. The message has to go out before the base class closes the object that receives it.
    if (std::exchange(_atobOnClose, false) && handle().exists())
        object().send("doAtoB");
    MonoModal::close();
}
