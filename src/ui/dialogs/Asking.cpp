#include "ui/dialogs/Asking.h"

#include "data/tables/LocalizationLoader.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

void Asking::confirm(Component &asker, std::string_view question, std::function<void()> yes) {
    ModalConfirm::Make(question, nullptr, [asker = Ref(&asker), yes = std::move(yes)] {
        if (asker)
            yes();
    });
}

Asking::Answer Asking::successOrMessage(Component &asker, Answer succeeded, Answer refused, std::string refusalKey) {
    const auto dialog = asker.object().componentAbove<MonoModal>();
    const auto resume = dialog ? dialog->interactabilityPause() : nullptr;
    return [=, asker = Ref(&asker)](const ServerRequest::Ref &request) {
        if (resume)
            resume();
        if (!request->succeeded())
            ModalMessage::Make(LocalizationLoader::GetLocalized(refusalKey));
        if (const Answer &next = request->succeeded() ? succeeded : refused; next && asker)
            next(request);
    };
}

void Asking::confirmAndSend(Component &asker, std::string_view question, std::function<void(Answer)> send,
                            Answer succeeded) {
    confirm(asker, question, [=, asker = Ref(&asker)] { send(successOrMessage(*asker, succeeded)); });
}
