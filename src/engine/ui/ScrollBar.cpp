#include "engine/ui/ScrollBar.h"

#include "engine/object/Register.h"
#include "engine/ui/ScrollView.h"

namespace engine {

REGISTER(ScrollBar, Component) {}

void ScrollBar::serve(const Ref<ScrollView> &view, int axis) {
    _view = view;
    _axis = axis;
}

void ScrollBar::drag(PointerEvent &event) {
    const Ref<SceneObject> track = object().parent();
    if (!_view || !track)
        return;
    const glm::mat2 axes(track->transform().toWorld());
    const float length = track->transform().rect().size()[_axis];
    if (glm::determinant(axes) != 0 && length > 0)
        _view->scrollBy(_axis, (glm::inverse(axes) * event.movement)[_axis] / length);
}

} // namespace engine
