#pragma once

#include "engine/draw/Image.h"
#include "engine/text/Text.h"
#include "ui/modals/MonoModal.h"

class MarrowenML;

// The message box of the whole game: a text, a picture if there is one, and a button to go on.
class ModalMessage : public MonoModal {
    REGISTERED;

public:
    // Without a text of its own the button says "Okay". The icon is a picture's path.
    static engine::Ref<ModalMessage> Make(std::string_view body, const std::shared_ptr<MarrowenML> &items = nullptr,
                                          bool atobOnClose = false, std::string_view buttonText = {},
                                          std::string_view icon = {});

private:
    engine::Ref<engine::Text> _body;
    engine::Ref<engine::Text> _buttonText;
    engine::Ref<engine::Image> _image;
};
