#pragma once

#include "events/panels/EventPanel.h"

class ListLoader;

// The panel of a race for places: the standings of the player's room, or of the clubs, with the prizes of the first
// three. In a club event a player without a club is told how to take part instead.
class SharedRoomLeaderboardPanel : public EventPanel {
    REGISTERED;

public:
    void close() override;
    void tapClub(); // opens the player's club, or the search for one

protected:
    void detectState() override;
    void showEvent() override;

private:
    struct StateNotInClub : ParentState<SharedRoomLeaderboardPanel> {
        void enter(const engine::ValueMap &) override { _m->showNotInClub(); }
    };

    bool isOfClubs() const;
    void showNotInClub();
    void showStandings(const engine::Value &answer);
    void showLeague(int league);

    engine::Ref<ListLoader> _tray;
    // For a player without a club.
    engine::Ref<engine::Text> _timeLeftClub;
    engine::Ref<engine::Text> _descriptionClub;
    engine::Ref<engine::Image> _promoImageClub;
    Object _buttonPlay;
    Object _progressBar; // in the button's place, while the player may not join one
    std::shared_ptr<TickingTimer> _tClub;
};
