#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class Image;
class Text;
} // namespace engine
class TierStanding;

// The main street, at the bottom of the stack under the top bar: the screen from which every game starts. It shows the
// player's picture, card back and standing in the tournament. All else in it stands by itself in a place of the
// template "lobby/frame", on which each row of "lobby_variants" builds.
//
// Whoever has a word to say before a game joins the hook:
//
//     Scene::first<ModalLobby>()->hookBeforePlay.add(this, [this](const Hook::Ref &run) { offerMore(run); });
class ModalLobby : public StackableModal {
    REGISTERED;

public:
    // From the template of the player's lobby style; from the usual one when that is missing.
    static engine::Ref<StackableModal> Make(const std::string &templatePath);
    engine::Ref<StackableModal> make();

    // Runs the hook, then starts a game. The lobby takes no taps until then, or until somebody halts.
    void tapPlay();
    void tapCardBack();
    void tapAvatar();
    void tapEvents();
    void tapTierProgressArea();

    // Fills the tournament's board; again after points were earned in the lobby.
    void loadStanding();

    void toTop() override;
    void toBackground() override;
    void close() override;

    Hook hookBeforePlay;

protected:
    void onFrame() override;

private:
    struct StateActive : ParentState<ModalLobby> {};
    struct StateClean : ParentState<ModalLobby> {}; // without the tournament and the events: the setting "clean_lobby"
    struct StateBackground : ParentState<ModalLobby> {};
    // Of `_tournamentInfo`.
    struct ParentStateTournamentInfo;
    struct StateTournamentLoading;
    struct StateTournamentLoaded;

    void updateMyValues();
    void setNewCardBackIndicator();
    void showStanding(const TierStanding &standing);
    void showTimeLeft(int seconds);

    Object _newCardBackArea;
    Object _clubPlace;
    engine::Ref<engine::Image> _tierProgress;
    engine::Ref<MonoStateMachine> _tournamentInfo;
    engine::Ref<engine::Image> _tierEmblem;
    engine::Ref<engine::Image> _tierEmblemMask; // shows the emblem too, as its shadow
    engine::Ref<engine::Text> _tournamentTimeLeft;
    engine::Ref<engine::Image> _cardBack;
    engine::Ref<engine::Image> _avatar;
    engine::Ref<engine::Text> _playButton;

    engine::Subscription _myChanges;
    int _shownSeconds = -1;
    bool _starting = false; // the hook runs
};
