#pragma once

#include "clubs/membership/ClubRank.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
class Text;
} // namespace engine

// One member of the player's own club: rank, when last seen, the week's draws, and the buttons that the player's rank
// allows. Its data is a row of the club's "members".
class ChickletAllianceInfo : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource member) override;

    void tapKick();
    void tapPromote();
    void tapDemote();
    void tapAvatar();

private:
    void determinePermissions();
    std::string question(std::string_view key) const;
    void confirmPromote() { sendRank(_rank + 1); }
    void sendRank(int rank);
    void promoteDone();
    // Shows the member as the club's rows now are; the cell of one who has gone leaves the list.
    void refresh();

    Object _promoteButton;
    Object _demoteButton;
    Object _kickButton;
    engine::Ref<engine::Text> _onlineStatus;
    engine::Ref<engine::Image> _onlineStatusDisplay;

    int _id = 0;
    int _rank = 0;
    ClubRank _myUserRank;
    TieInDataSource _d;
    bool _demoted = false; // the player was warned that a promotion costs the own rank
};
