#pragma once

#include "events/schedule/EventSync.h"
#include "server/requests/ServerRequest.h"
#include "ui/modals/StackableModal.h"

class CollectionTurnInMachine;
class DrawAreaMachine;
class DrawCallLeader;
class MonoTray;
namespace engine {
class Button;
class DropDown;
class Text;
} // namespace engine

// The screen of the weekly club event. Club cards are drawn onto four stacks; four Kings are turned in for an item, and
// five items for a prize and the club's points. Beside that it shows how the club stands. The caller pushes it:
//
//     ModalStack::Show(ModalClub::Make());
//
// It leaves by itself when the player is no longer in the club, and loads anew when the week is over.
class ModalClub : public StackableModal {
    REGISTERED;

public:
    static constexpr int itemCount = 5;

    static engine::Ref<ModalClub> Make();
    static engine::Ref<ModalClub> Current(); // null while there is none
    static bool IsOpen() { return bool(Current()); }

    void reset(); // asks the server again
    // Whether it waits for the player: loaded, unlocked, and with nothing in front of it or about to open.
    bool isAtRest() const;

    // Switch the whole screen off, and on again; they nest. See `lockFor`.
    void lockUI();
    void unlockUI();

    const Object &drawingCard() const { return _drawingCard; }
    const std::vector<Object> &drawStacks() const { return _drawStacks; }           // by suit
    const std::vector<Object> &collectionItems() const { return _collectionItems; } // the slots

    // These do nothing while the screen loads. A stack's id is its suit plus 1.
    void refreshClubStackValues(bool andUpdateArt); // from the player's rows
    void refreshClubStackArt();
    void forceStack(int stackId, int value);
    void forceUpdatedStacks();
    void fillCollectionItems();
    // For a command during which the screen is locked: a slow server lets the player go back to town. The result ends
    // the wait.
    std::function<void()> beginWait(std::function<void()> onLeave = [] {});
    // While paused, the slots don't follow the player's rows: an item counts once it has landed.
    void pauseCollectionUpdate(bool pause) { _collectionItemUpdatePaused = pause; }
    // For developers: the slots show the items of another collection.
    void sendDispatch(int overriddenCollectionId);

    void tapPlay();
    void tapClubShop();
    void tapMembers();
    void tapViewTournament();
    void tapCollectionHelp();
    void tapStackHelp();
    void tapSendGift(int index);
    void tapCollectionSetChangeDropdown(int) {}

    void toBackground() override;
    void toTop() override { _inFront = true; }

protected:
    void onDestruction() override;

private:
    // All of them in ModalClubStates.cpp.
    class ClubStack;
    struct StateLoading;
    struct StateClearExpired;
    struct StateActive;
    struct StateNoEvent;

    void make();
    std::shared_ptr<StateActive> active() const;
    void setLocked(bool locked);
    void showClock(bool running);
    void meUpdated();
    void doFillCollectionItems();
    void play();
    void createLowPowerups();
    void movePendingCC();
    void takeOverLiftedCard();
    void modalNews();
    static void dropLiftedCards();

    Object _drawingCard;
    Object _drawRolloutArea;
    engine::Ref<MonoTray> _gridLeaders;
    engine::Ref<engine::Text> _eventTimeLeft;
    engine::Ref<engine::Text> _clubRank;
    engine::Ref<engine::Text> _clubScore;
    engine::Ref<engine::Text> _leadingClub;
    engine::Ref<engine::Text> _collectionName;
    std::vector<Object> _collectionItems;
    std::vector<Object> _drawStacks;
    engine::Ref<DrawCallLeader> _leaderArea;
    engine::Ref<DrawAreaMachine> _drawMachine;
    engine::Ref<CollectionTurnInMachine> _turnInMachine;
    engine::Ref<engine::Button> _buttonShop;
    engine::Ref<engine::Button> _clubInfoButton;
    engine::Ref<engine::Button> _currentTournamentButton;
    engine::Ref<engine::DropDown> _collectionSetDropDownChoice;

    ServerRequest::Ref _info;   // the last answer to ClubInfo
    EventSync::EventRef _event; // the week that it was asked for; null when none runs
    int _club = 0;              // whose screen this is
    int _locks = 0;
    std::function<void()> _endPause;
    std::function<void()> _unlockTopBar;
    bool _devFlag = false;
    int _forceCollection = -1;
    bool _collectionItemUpdatePaused = false;
    bool _takingOverCard = false;
    bool _inFront = true;
};
