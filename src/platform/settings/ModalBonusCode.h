#pragma once

#include "server/requests/ServerRequest.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class InputField;
}

// The dialog in which a player types a bonus code. It closes after a good one, and stays for another try after any
// other. A code that comes with a link or a notification needs no dialog: see `ApplyCode`.
class ModalBonusCode : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalBonusCode> Make();
    // Redeems the code and tells the outcome in a message. The callback, which may be null, runs when that has gone.
    static void ApplyCode(std::string_view code, ServerRequest::Callback callback);

    void tapSubmit();
    void processReturnInput() override { tapSubmit(); }

private:
    static engine::Ref<MonoModal> AfterApply(const ServerRequest::Ref &request, ServerRequest::Callback callback);
    void afterApply(const ServerRequest::Ref &request);

    engine::Ref<engine::InputField> _input;
    bool _busy = false;
};

namespace Helpers {

inline void ApplyBonusCode(std::string_view code, ServerRequest::Callback callback) {
    ModalBonusCode::ApplyCode(code, std::move(callback));
}

} // namespace Helpers
