#include "postgame/sequence/PostGameChoice.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "shop/sales/ModalSaleMainQueue.h"

using namespace engine;

REGISTER(PostGameChoice, MonoModal) {
    method("tapNextLevel", &PostGameChoice::tapNextLevel);
    method("tapLobbyWon", &PostGameChoice::tapLobbyWon);
}

bool PostGameChoice::IsMadeForPlayer() {
    return Helpers::GamesWon() < Helpers::settingInt("auto_play_win_limit");
}

ValueMap PostGameChoice::offer(bool won, Action playAgain, Action lobby, ServerRequest::Ref req) {
    _won = won;
    _playAgain = std::move(playAgain);
    _lobby = std::move(lobby);
    _req = std::move(req);
    const int actions = Game::Me()->pendingLobbyActions();
    return {{"showCount", actions > 0}, {"actions", actions}};
}

std::string PostGameChoice::playLabel() const {
    return LocalizationLoader::GetLocalized(_won ? "Source.PLAY_LEVEL" : "Source.REPLAY_LEVEL",
                                            {Helpers::GamesWon() + 1});
}

void PostGameChoice::tapNextLevel() {
    if (!std::exchange(_lobby, nullptr))
        return;
    close();
    if (const auto sale = ModalSaleMainQueue::MakeIfAny())
        sale->then(nobody, _playAgain);
    else
        _playAgain();
}

void PostGameChoice::playAgainUnasked() {
    if (std::exchange(_lobby, nullptr))
        _playAgain();
}

void PostGameChoice::close() {
    const Action lobby = std::exchange(_lobby, nullptr);
    MonoModal::close();
    if (lobby)
        lobby();
}
