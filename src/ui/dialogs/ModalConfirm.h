#pragma once

#include "ui/modals/MonoModal.h"

class MarrowenML;

// A question with a yes and a no, and its price if it has one, in front of all other dialogs. The Return key says yes;
// the back key, and whatever else closes it, says no. Asking.h has the short forms, whose callbacks name their owner.
class ModalConfirm : public MonoModal {
    REGISTERED;

public:
    // The dialog is closed when its callback runs. Empty texts are "Okay" and "Cancel". With `aToBOnOkay` the price
    // flies to its counters at a yes.
    static engine::Ref<ModalConfirm> Make(std::string_view body, const std::shared_ptr<MarrowenML> &cost = nullptr,
                                          std::function<void()> callbackOkay = nullptr,
                                          std::function<void()> callbackCancel = nullptr,
                                          std::string_view textOkay = {}, std::string_view textCancel = {},
                                          bool aToBOnOkay = false);

    void close() override { answer(false); }
    void processReturnInput() override { answer(true); }

private:
    void show(std::string_view body, const std::shared_ptr<MarrowenML> &cost, std::string_view textOkay,
              std::string_view textCancel);
    void answer(bool okay);

    bool _aToBOn = false;
    Object _costHolder;
    std::function<void()> _okay;
    std::function<void()> _cancel;
};
