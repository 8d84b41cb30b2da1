#pragma once

#include "ui/modals/MonoModal.h"

namespace engine {
class Text;
}
class MonoTray;

// The rules of the weekly club event, and what a collection earns on each of its days. Today is marked, and so are the
// points of the player's next collection.
class ModalClubEventHelp : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalClubEventHelp> Make();

protected:
    void onMake() override;

private:
    engine::Ref<engine::Text> _text;
    engine::Ref<MonoTray> _gridScoreTiles;
};
