#pragma once

#include "core/states/MonoStateMachine.h"

class MonoTray;
class ScreenPosition;
class SharedItemSwapper;
class SharedPuzzlePiece;

// The panel that slides in from the right and turns won pieces over, one by one. The server picks each; a new one flies
// into the picture, a copy to the extra pieces. However many there are, that takes some three seconds. The player can't
// close it: it leaves when nothing waits any more, when the server says no or takes too long, and then calls back.
class SharedPuzzleExchange : public MonoStateMachine {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // How many pieces there are to turn over. Those won before the puzzles open, or while none runs, are kept until
    // then.
    static int WaitingPieces();
    static engine::Ref<SharedPuzzleExchange> Make(Callback callback);
    // Shows one piece that the player has got already, and sends nothing.
    static void MakeAnimationOnly(Callback callback, int collectionType, int index);

protected:
    void onDestruction() override;

private:
    struct StateLoadData;
    struct StateSlideIn;
    struct StateMakeSwap;
    struct StatePositionPiece;
    struct StateSendToExtra;
    struct StateDoneGainingPiece;
    struct StateSlideOut;

    static engine::Ref<SharedPuzzleExchange> create(Callback callback);
    void makeAnimationOnly(int collectionType, int index);
    void hurry(); // with many pieces
    // To a point on the screen, where it settles at its natural size.
    void flyPiece(const ScreenPosition &to, Callback landed);

    engine::Ref<SharedItemSwapper> _puzzleSwapper;
    engine::Ref<MonoTray> _extraPieceGrid;
    Object _puzzle;
    Object _panel;
    float pieceAnimationTime = 0.8f;

    bool _animationOnly = false;
    Callback _callback;
    engine::Ref<SharedPuzzlePiece> _piece; // the one in the air
    int _collectionType = 0;
    int _index = 0;
    int _eventId = 0;          // 0 while no puzzle runs
    double _secondsWaited = 0; // for the server
};
