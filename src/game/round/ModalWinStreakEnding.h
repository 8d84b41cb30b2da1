#pragma once

#include "ui/modals/MonoModal.h"

class PowerupCounterController;
namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

// What is left to do when the draw pile is empty: play a wild card, buy more cards, or give the game up. Closing it
// returns to the table.
class ModalWinStreakEnding : public MonoModal {
    REGISTERED;

public:
    // Null once the game's end is decided; the open one, if there is one already.
    static engine::Ref<ModalWinStreakEnding> Make();

    void tapWildCard();
    void tapExtraCards();
    void tapLeaveGame();

private:
    void onMake() override;

    engine::Ref<PowerupCounterController> _wildCardController;
    engine::Ref<PowerupCounterController> _extraCardsCounter;
    engine::Ref<engine::Button> _extraCardButton;
    engine::Ref<engine::Text> _extraCardCountLabel;
    std::vector<engine::Ref<engine::Image>> _cardBacks;
};
