#pragma once

#include "ui/modals/StackableModal.h"

#include <set>

class MonoTray;

namespace engine {
class Image;
class Text;
} // namespace engine

// The inbox: the letters of the town and of other players, the newest first. Opening it marks them all as read. The
// caller pushes it on the `ModalStack`.
class ModalMessages : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalMessages> Make();

    // Lists a row of "message_folders"; any other id lists all letters.
    void switchTab(int id);
    // Keeps a deleted letter out of the lists: its row stays until the server has answered.
    void forget(int messageId) { _deleted.insert(messageId); }

private:
    struct StateLoading : MonoState {};
    struct StateLoaded : MonoState {};

    void gotMessages();
    void showPaper();

    engine::Ref<MonoTray> _tray;
    engine::Ref<engine::Text> _text;
    engine::Ref<engine::Image> _dimbox; // in place of the next two while there is no letter at all
    engine::Ref<engine::Image> _texture;
    engine::Ref<engine::Image> _containerImage;

    int _folder = 0;
    std::set<int> _new; // unread until the inbox was opened: they keep their mark while it is
    std::set<int> _deleted;
};
