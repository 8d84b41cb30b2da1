#pragma once

#include "engine/object/SceneObject.h"

class MarrowenRowSet;

namespace engine {
class Text;
}

// Keeps the number of unread letters on a badge, which is hidden while there are none.
class MessageCounter : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    void count();

    engine::Ref<engine::SceneObject> _counter; // has a text inside
    std::vector<int> _folders{-1};             // those that count; none, or -1 alone, for all
    engine::Ref<engine::Text> _text;
    std::shared_ptr<MarrowenRowSet> _messages;
};
