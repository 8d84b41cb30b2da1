#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/ui/Control.h"

namespace engine {

class Text;

// A choice from a list that opens above everything else, and closes again when an option or a place beside it is
// tapped. The template holds the list as a hidden object with a scroll view, whose content has one child: the pattern
// of an option, a toggle with a text.
class DropDown : public Control, public IPointerClick {
    REGISTERED;

public:
    const std::vector<std::string> &options() const { return _options; }
    void fill(std::vector<std::string> options);
    void clear() { fill({}); }
    // -1 while nothing is chosen. Another value raises `change`, the same one does nothing.
    int index() const { return _index; }
    void setIndex(int index);
    void setIndexSilently(int index);

    bool isOpen() const { return _layer.exists(); }
    void open();
    void close();

    BoundEvent<int> change;

    void created() override;
    void disabled() override;
    void pointerClick(PointerEvent &event) override;
    std::string inWords() const override;

private:
    void makeLayer();
    void fillList(SceneObject &list);
    void fit(SceneObject &list) const;

    std::vector<std::string> _options;
    int _index = 0;
    Ref<Text> _caption; // shows the choice
    Ref<SceneObject> _list;

    Ref<SceneObject> _layer; // the canvas that holds the open list
};

} // namespace engine
