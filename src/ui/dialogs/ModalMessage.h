#pragma once

#include "ui/modals/MonoModal.h"

class MarrowenML;
class MLDisplay;

// The message box of the whole game: a text, rewards and a picture if there are any, and a button to go on.
//
//     ModalMessage::Make(LocalizationLoader::GetLocalized("Source.YOU_COLLECTED"), payout, true);
class ModalMessage : public MonoModal {
    REGISTERED;

public:
    // With `atobOnClose` the rewards fly to their counters when it closes. Without a text of its own the button says
    // "Okay". The icon is a picture's source.
    static engine::Ref<ModalMessage> Make(std::string_view body, const std::shared_ptr<MarrowenML> &mml = nullptr,
                                          bool atobOnClose = false, std::string_view buttonText = {},
                                          std::string_view icon = {});

    void close() override;

private:
    void make(std::string_view body, const std::shared_ptr<MarrowenML> &mml, bool atobOnClose,
              std::string_view buttonText, std::string_view icon);

    Object _image;
    engine::Ref<MLDisplay> _display;
    bool _atobOnClose = false;
};
