#pragma once

#include "engine/value/ValueList.h"
#include "ui/modals/MonoModal.h"

class MLDisplay;

// Tells whether the game was won and what it paid, and leads to the next level or the lobby. It stays until the scene
// goes; the back key means the lobby.
// Stand-in: for all the panels that follow a game.
class ModalGameResult : public MonoModal {
    REGISTERED;

public:
    struct Result {
        bool won = false;
        int points = 0;
        int coinsFound = 0;
        engine::ValueList paid; // tokens, beyond the coins found
    };
    static engine::Ref<ModalGameResult> Make(const Result &result);

    void tapPlay() { onChosen.raise(true); }
    void tapLobby() { onChosen.raise(false); }
    void processInput() override { tapLobby(); }
    void processReturnInput() override { tapPlay(); }

    engine::Event<bool> onChosen; // whether to play again

private:
    struct StateWon : MonoState {};
    struct StateLost : MonoState {};

    engine::Ref<MLDisplay> _rewards;
};
