#pragma once

#include "server/requests/ServerRequest.h"
#include "ui/modals/MonoModal.h"

// The base of the two dialogs that end a game with the choice between the next one and the lobby. Exactly one of the
// two actions runs: the back key, and every other way of closing the dialog, means the lobby.
//
// Its receivers get "actions", the number of things that wait in the lobby, and the flag "showCount".
class PostGameChoice : public MonoModal {
    REGISTERED;

public:
    using Action = std::function<void()>;

    // A beginner isn't asked: the next game follows by itself.
    static bool IsMadeForPlayer();

    void tapNextLevel(); // by way of the day's sale
    void tapLobbyWon() { close(); }

    void close() override;
    void processReturnInput() override { tapNextLevel(); }

protected:
    // Gives back the data for the receivers, for the dialog to add to and dispatch.
    engine::ValueMap offer(bool won, Action playAgain, Action lobby, ServerRequest::Ref req);
    std::string playLabel() const; // "Play level 4", or "Replay level 4"
    void playAgainUnasked();       // the dialog stays until the scene goes

    bool _won = false;
    ServerRequest::Ref _req; // the answer to the game's report

private:
    Action _playAgain;
    Action _lobby; // null once the choice is made
};
