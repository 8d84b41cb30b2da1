#pragma once

#include "engine/object/SceneObject.h"

// For screens nearly as tall as they are wide, such as a tablet's of 4:3. There its object, which fills its parent,
// fills another place instead:
//
//     <object name="beside" at="left" size="780 780">
//         <object name="picture" at="fill"><TallScreenPlace _tall="#large"/>…</object>
//     </object>
//     <object name="large" at="left" size="1000 1000"/>
class TallScreenPlace : public engine::Component {
    REGISTERED;

public:
    void started() override;

private:
    void settle();

    engine::Ref<engine::SceneObject> _tall;
    engine::Ref<engine::SceneObject> _wide; // the authored parent
};
