#pragma once

#include "ui/modals/MonoModal.h"

class AdWatchButton;
class MarrowenML;
namespace engine {
class Button;
class Text;
} // namespace engine

// For a player who has no club draws left: watch an advertisement for one, visit the shop, or leave it.
class ModalAdPlacement : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalAdPlacement> Make();

    void tapVisitStore();
    void tapCancel() { close(); }
    // Gives way to the dialog that shows the payout; `release`, which may be null, runs when that one closes.
    void afterPayout(const std::shared_ptr<MarrowenML> &payout, const std::function<void()> &release);

private:
    engine::Ref<engine::Button> buttonVisitStore;
    engine::Ref<engine::Text> text;
    engine::Ref<AdWatchButton> _watchButton;
};
