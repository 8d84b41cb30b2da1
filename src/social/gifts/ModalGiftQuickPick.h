#pragma once

#include "events/schedule/EventSync.h"
#include "ui/modals/MonoModal.h"

class MarrowenRow;
class MonoTray;
class User;

// Gives another player one thing with one tap: an item of the running club collection, or a spare piece of the running
// puzzle. It opens by itself, in front of everything, and is pushed onto no stack.
class ModalGiftQuickPick : public MonoModal {
    REGISTERED;

public:
    static constexpr int NoPiece = -1;

    // The piece of that index is marked and scrolled to, if the player can spare it.
    static engine::Ref<ModalGiftQuickPick> Make(std::string_view userId, int puzzleIndex = NoPiece);
    void make(std::string_view userId, int puzzleIndex);

    static bool IsPiece(const MarrowenRow &row); // or else a club item
    // Closes at once; a message tells how it went when the server has answered.
    void pickGift(const std::shared_ptr<MarrowenRow> &row);

private:
    struct StateLoading : MonoState {};
    struct StateGifting : MonoState {};

    void afterGetPlayer();
    void gotClubEvent(const EventSync::Event &event);
    void gotPuzzleEvent(const EventSync::Event &event);

    engine::Ref<MonoTray> _grid;

    std::shared_ptr<User> _who;
    int _puzzleIndex = NoPiece;
};
