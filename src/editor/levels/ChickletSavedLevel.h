#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Template;
}

// A level in the editor's browser: its first round in miniature, its id and its status. Its data has the level as
// "row", and as "callback" what gets the id at a tap.
class ChickletSavedLevel : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    // Its place among the forced levels, counted from 0; 0 too when it is none of them.
    int isForcedLevel() const;
    void tapSave();

private:
    struct StateActive : MonoState {};
    struct StateBuilding : MonoState {};
    struct StatePending : MonoState {};
    struct StateDescheduled : MonoState {};
    struct StateFiller : MonoState {};

    void showCards(const engine::ValueList &round);

    int _id = 0;
    engine::Value _callback;
    Object _table; // in the units of a layout
    engine::Ref<engine::Template> _faceUp;
    engine::Ref<engine::Template> _faceDown;
};
