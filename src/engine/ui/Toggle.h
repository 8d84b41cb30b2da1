#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/ui/Control.h"
#include "engine/ui/ToggleGroup.h"

namespace engine {

// A switch that a tap turns on and off, alone or as one choice of a group.
class Toggle : public Control, public IPointerClick {
    REGISTERED;

public:
    bool isOn() const { return _on; }
    // Another value raises `change`, the same one does nothing. In a group the others go off, then all events come.
    void setOn(bool on);
    void setOnSilently(bool on);
    const Ref<ToggleGroup> &group() const { return _group; }
    void setGroup(const Ref<ToggleGroup> &group) { _group = group; }

    BoundEvent<bool> change;

    void created() override;
    void fieldsWritten() override;
    void pointerClick(PointerEvent &event) override;
    std::string inWords() const override { return _on ? "on" : "off"; }

private:
    void put(bool on);
    std::vector<Ref<Toggle>> othersThatAreOn() const;

    bool _on = false;
    Ref<ToggleGroup> _group;
    Ref<SceneObject> _mark; // shown while it is on
};

} // namespace engine
