/*
 * Shows a question and turns each way of leaving it into one yes or no. `Make` stores the
 * callbacks, then `show` fills the template with the texts, the price and two button actions. The
 * buttons, the Return key and `close` all lead to `answer`, which closes the dialog and then runs
 * the matching callback.
 */
#include "ui/dialogs/ModalConfirm.h"

#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/input/TapPause.h"
#include "ui/text/Localization.h"

using namespace engine;

REGISTER(ModalConfirm, MonoModal) {
    field("_costHolder", &ModalConfirm::_costHolder).required();
}

static std::string orDefault(std::string_view text, Localization::FixedText otherwise) {
    return text.empty() ? LocalizationLoader::GetLocalized(otherwise) : std::string(text);
}

Ref<ModalConfirm> ModalConfirm::Make(std::string_view body, const std::shared_ptr<MarrowenML> &cost,
                                     std::function<void()> callbackOkay, std::function<void()> callbackCancel,
                                     std::string_view textOkay, std::string_view textCancel, bool aToBOnOkay) {
    // The topmost layer puts the question in front of the dialog that asks it.
    const auto modal = create<ModalConfirm>("modal/modalConfirm", CanvasManager::Layer::TopMost);
    modal->_aToBOn = aToBOnOkay;
    modal->_okay = std::move(callbackOkay);
    modal->_cancel = std::move(callbackCancel);
    modal->show(body, cost, textOkay, textCancel);
    return modal;
}

void ModalConfirm::show(std::string_view body, const std::shared_ptr<MarrowenML> &cost, std::string_view textOkay,
                        std::string_view textCancel) {
    TieInDataSource data;
    data.set("body", body);
    data.set("textOkay", orDefault(textOkay, Localization::OKAY));
    data.set("textCancel", orDefault(textCancel, Localization::CANCEL));
    data.set("callbackOkay", [this] { answer(true); });
    data.set("callbackCancel", [this] { answer(false); });
    // Without a price its holder is removed altogether, so `_costHolder` must not be used after
    // this.
    if (cost)
        data.set("cost", cost);
    else
        _costHolder->destroy();
    processAndDispatch(data);
    if (cost) // a second tap on the price that has opened it doesn't agree
        TapPause::On(*object().child("sheet/buttons/callbackOkay"), TapPause::costly);
}

// Closing goes to `MonoModal::close` by name, because the override in this class calls `answer`
// again. A call after the object is gone does nothing.
void ModalConfirm::answer(bool okay) {
    if (!handle().exists())
        return;
    // Copied out first, as the members may be gone after the close. Clearing both means that a
    // second answer that arrives while the dialog closes finds nothing to run.
    const auto callback = okay ? _okay : _cancel;
    _okay = _cancel = nullptr;
    // Sent before the close, while the object can still receive it, and only for a yes.
    if (okay && _aToBOn)
        object().send("doAtoB");
    MonoModal::close();
    if (callback)
        callback();
}
