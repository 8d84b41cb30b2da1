#include "postgame/sequence/ModalGameResult.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/player/Progress.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(ModalGameResult, MonoModal) {
    field("_rewards", &ModalGameResult::_rewards).required();
    method("tapPlay", &ModalGameResult::tapPlay);
    method("tapLobby", &ModalGameResult::tapLobby);
    state<StateWon>("StateWon");
    state<StateLost>("StateLost");
}

Ref<ModalGameResult> ModalGameResult::Make(const Result &result) {
    const std::string play = LocalizationLoader::GetLocalized(result.won ? "Source.PLAY_LEVEL" : "Source.REPLAY_LEVEL",
                                                              {Helpers::GamesWon() + 1});
    const auto modal =
        open<ModalGameResult>("modal/modalGameResult",
                              ValueMap{{"points", result.points}, {"coinsFound", result.coinsFound}, {"play", play}});
    modal->_rewards->show(MarrowenML::Make(result.paid));
    modal->toStateByName(result.won ? "StateWon" : "StateLost");
    SoundPlayer::PlaySound(result.won ? "PostGame/task_complete" : "PostGame/thud");
    return modal;
}
