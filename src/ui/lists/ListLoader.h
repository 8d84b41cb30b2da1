#pragma once

#include "engine/object/Component.h"

#include <functional>

class MonoTray;

// Switches a list whose rows come from the server between its looks: loading, then the cells or the empty look, or the
// failed look with a button that tries again. `ui/list` and `ui/grid` have one on their root.
//
//     _list->load([this] {
//         askForMembers(this, [this](bool arrived) { arrived ? _list->loaded().fillWith(members()) : _list->failed();
//         });
//     });
class ListLoader : public engine::Component {
    REGISTERED;

public:
    // Empties the list, shows the loading look and runs the request, which is kept for another try.
    void load(std::function<void()> request);
    // Ends the loading look and gives the list to fill. It is empty, also when two requests were answered.
    MonoTray &loaded();
    void failed();
    void tapRetry();

private:
    MonoTray &show(bool isLoading, bool hasFailed);

    engine::Ref<MonoTray> _tray;
    engine::Ref<engine::SceneObject> _trayLooks; // holds the tray's loading and empty look
    engine::Ref<engine::SceneObject> _failedLook;
    std::function<void()> _request;
};
