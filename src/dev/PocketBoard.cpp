/*
 * Opens one pocket or power-up dialog per button. Those that call back share the function made by
 * counting, so _calls adds up over all of them and shows whether a dialog calls back once, twice
 * or not at all.
 */
#include "dev/PocketBoard.h"

#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "game/pocket/ModalFillPocket.h"
#include "game/pocket/SharedFillPocketCards.h"
#include "game/pocket/SharedPocketCardConverter.h"
#include "game/powerups/info/ModalPowerUpDescription.h"
#include "game/powerups/info/ModalPowerUpLow.h"

using namespace engine;

REGISTER(PocketBoard, Component) {
    field("_said", &PocketBoard::_said).required();
    method("tapRefill", &PocketBoard::tapRefill);
    method("tapPanel", &PocketBoard::tapPanel);
    method("tapWon", &PocketBoard::tapWon);
    method("tapLow", &PocketBoard::tapLow);
    method("tapPack", &PocketBoard::tapPack);
}

std::function<void()> PocketBoard::counting() {
    // A dialog may outlast the board, so the function holds a Ref and does nothing once the board
    // is gone.
    return [board = Ref(this)] {
        if (board)
            board->_said->setText("Called back: " + std::to_string(++board->_calls));
    };
}

void PocketBoard::tapRefill() {
    ModalFillPocket::Make(counting());
}

void PocketBoard::tapPanel() {
    SharedFillPocketCards::Make(counting());
}

void PocketBoard::tapWon() {
    SharedPocketCardConverter::Make(7, counting(), true);
}

void PocketBoard::tapLow() {
    ModalPowerUpLow::Make(counting());
}

void PocketBoard::tapPack(int currency) {
    // The currency must be the id of a row in the table, as its name and sprite are read straight
    // away.
    const auto pack = TypeSelect::Select("currencies", currency);
    ModalPowerUpDescription::Make(pack->getString("name"), pack->getString("sprite"));
}
