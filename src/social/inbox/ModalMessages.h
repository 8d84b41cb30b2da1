#pragma once

#include "ui/modals/StackableModal.h"

#include <set>

class MonoTray;

namespace engine {
class Image;
class Text;
} // namespace engine

// The inbox: the letters of the town and of other players, the newest first. It marks them all as read, also those that
// come while it is open. The caller pushes it on the `ModalStack`.
class ModalMessages : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalMessages> Make();

    // Lists a row of "message_folders"; any other id lists all letters.
    void switchTab(int id);
    // The lists leave it out at once. When the server refuses, it comes back, and the player is told.
    void deleteLetter(int messageId);

private:
    struct StateLoading : MonoState {};
    struct StateLoaded : MonoState {};

    void gotMessages();
    bool noteUnread();
    void showPaper();

    engine::Ref<MonoTray> _tray;
    engine::Ref<engine::Text> _text;
    engine::Ref<engine::Image> _dimbox; // in place of the next two while there is no letter at all
    engine::Ref<engine::Image> _texture;
    engine::Ref<engine::Image> _containerImage;

    int _folder = 0;
    std::set<int> _new;     // unread until the inbox was opened: they keep their mark while it is
    std::set<int> _deleted; // their rows stay until the server has answered
};
