#pragma once

#include "ui/modals/MonoModal.h"

#include <functional>
#include <memory>
#include <string_view>

class MarrowenML;

// A question with its price. It can't be shown so far, which counts as a no.
class ModalConfirm : public MonoModal {
public:
    static engine::Ref<ModalConfirm> Make(std::string_view /*body*/, const std::shared_ptr<MarrowenML> & /*cost*/,
                                          const std::function<void()> & /*okay*/, const std::function<void()> &cancel) {
        cancel();
        return nullptr;
    }
};
