#pragma once

#include "engine/object/SceneObject.h"

class MusicPlayListDefinition;

// The opening of the stampede: its title bursts in, a herd of bulls thunders across the screen and the cards catch
// fire. The table is paused before; it goes on when the herd is through, or however else this object ends.
class SharedStampedeBegin : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedStampedeBegin> Make();

    void make();

private:
    using Object = engine::Ref<engine::SceneObject>;

    void animateTitle();
    void animateBulls();
    void raiseDust();

    Object _title;
    Object _burst;
    std::vector<Object> _bulls;
    std::vector<Object> _dustContainers; // one for each bull; its first child is animated
    engine::Ref<MusicPlayListDefinition> _stampedeMusic;
    std::size_t index = 0; // of the next dust to rise
};
