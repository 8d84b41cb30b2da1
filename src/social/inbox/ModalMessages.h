#pragma once

#include "ui/lists/LazyFiller.h"
#include "ui/modals/StackableModal.h"

#include <set>

class TabControl;

namespace engine {
class Image;
class Text;
} // namespace engine

// The inbox: the letters of the town and of other players, the newest first. It marks them all as read. One that comes
// while it is open moves nothing that the player sees, and counts as read once it was seen too. The caller pushes it on
// the `ModalStack`.
class ModalMessages : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalMessages> Make();

    // Lists a row of "message_folders"; any other id lists all letters.
    void switchTab(int id);
    // The lists leave it out at once. When the server refuses, it comes back, and the player is told.
    void deleteLetter(int messageId);
    // Scrolls to the newest unread letter from that player, also if it comes only in the next seconds.
    void showLetterFrom(const std::string &senderId);
    bool isInFront() const { return _isInFront; }

    void toBackground() override { _isInFront = false; }
    void toTop() override { _isInFront = true; }

protected:
    void onFrame() override;

private:
    struct StateLoading : MonoState {};
    struct StateLoaded : MonoState {};

    void gotMessages();
    void followLetters();
    MonoTray::DataSources lettersOfFolder() const; // the newest first
    Object cellOf(int messageId) const;
    void noteSeen();
    void lookForAwaited();
    void showPaper();

    engine::Ref<MonoTray> _tray;
    engine::Ref<TabControl> _tabs;
    engine::Ref<engine::Text> _text;
    engine::Ref<engine::Image> _dimbox; // in place of the next two while there is no letter at all
    engine::Ref<engine::Image> _texture;
    engine::Ref<engine::Image> _containerImage;

    std::optional<MonoTray::LazyFiller> _filler; // of the present list
    int _folder = 0;
    std::set<int> _new;     // unread until the inbox was opened: they keep their mark while it is
    std::set<int> _unseen;  // those that came since, until the player has seen them
    std::set<int> _deleted; // their rows stay until the server has answered
    std::string _awaited;   // whose letter the player has asked for
    bool _isInFront = true;
};
