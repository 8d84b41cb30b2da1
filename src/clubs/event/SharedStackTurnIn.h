#pragma once

#include "engine/object/SceneObject.h"

class ModalClub;

// Shows what four full stacks are turned into: the Kings gather at the drawing card and vanish, and the item that was
// won flies into its slot on the club's screen. The callback runs exactly once, also when this is destroyed half-way.
class SharedStackTurnIn : public engine::Component {
    REGISTERED;

public:
    // The item is a row of "club_collection_items"; it first appears at that point of the screen.
    static engine::Ref<SharedStackTurnIn> Make(int itemType, glm::vec3 startPos, std::function<void()> callback);

    void started() override;
    void destroyed() override;

private:
    void make(int itemType, glm::vec3 startPos, std::function<void()> callback);
    void shrinkCards();
    void flyItem();
    void finish();

    std::vector<engine::Ref<engine::SceneObject>> _animCards;
    engine::Ref<engine::SceneObject> _item;
    int _itemType = 0;
    std::function<void()> _callback;
    engine::Ref<ModalClub> _mc;
    glm::vec3 _startPos{0};
    int _itemSlot = 0; // from 1; 0 until the item flies
    bool _done = false;
};
