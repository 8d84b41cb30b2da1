#include "engine/ui/DropDown.h"

#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/HitArea.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"

namespace engine {

REGISTER(DropDown, Control) {
    field("options", &DropDown::_options);
    field("index", &DropDown::_index);
    field("caption", &DropDown::_caption);
    field("list", &DropDown::_list).required();
    field("change", &DropDown::change);
    method("setIndex", &DropDown::setIndex);
    method("open", &DropDown::open);
    method("close", &DropDown::close);
}

static constexpr int frontmost = 30000; // the order of the canvas with the list

// --- The choice ---

void DropDown::fill(std::vector<std::string> options) {
    close();
    _options = std::move(options);
    setIndexSilently(std::min(_index, std::max(int(_options.size()) - 1, 0)));
}

void DropDown::setIndex(int index) {
    if (index == _index)
        return;
    setIndexSilently(index);
    change.raise(index);
}

void DropDown::setIndexSilently(int index) {
    _index = index;
    if (_caption && index >= 0)
        _caption->setText(inWords());
}

std::string DropDown::inWords() const {
    return _index >= 0 && _index < int(_options.size()) ? _options[std::size_t(_index)] : std::string();
}

// --- The list ---

void DropDown::open() {
    if (isOpen() || !_list || _options.empty())
        return;
    makeLayer();
    const Ref<SceneObject> list = SceneObject::copy(_list, _list->parent());
    list->setParent(_layer);
    list->setActive(true);
    fillList(*list);
    fit(*list);
}

void DropDown::close() {
    if (_layer)
        _layer->destroy();
}

// A canvas like the one around this control; what lies beside the list closes it.
void DropDown::makeLayer() {
    _layer = SceneObject::make("dropDown");
    const Ref<Canvas> canvas = _layer->add<Canvas>();
    if (const Ref<Canvas> around = object().componentAbove<Canvas>()) {
        canvas->setReferenceResolution(around->referenceResolution());
        canvas->setMatch(around->match());
    }
    canvas->setOrder(frontmost);

    const Ref<SceneObject> beside = SceneObject::make("beside", _layer);
    beside->transform().makeRect();
    beside->transform().setAnchors({0, 0}, {1, 1});
    beside->transform().setSizeDelta({0, 0});
    beside->add<HitArea>();
    listen(beside->add<Button>()->click, [this] { close(); });
}

void DropDown::fillList(SceneObject &list) {
    const Ref<ScrollView> view = list.componentBelow<ScrollView>();
    const Ref<SceneObject> content = view ? view->content() : nullptr;
    const Ref<SceneObject> pattern = content ? content->child(std::size_t(0)) : nullptr;
    if (!pattern)
        return;
    for (int i = 0; i < int(_options.size()); ++i) {
        const Ref<SceneObject> option = SceneObject::copy(pattern, content);
        option->setActive(true);
        if (const Ref<Text> text = option->componentBelow<Text>())
            text->setText(_options[std::size_t(i)]);
        if (const Ref<Toggle> toggle = option->componentBelow<Toggle>()) {
            toggle->setOnSilently(i == _index);
            listen(toggle->change, [this, i](bool) {
                close();
                setIndex(i);
            });
        }
    }
    pattern->destroy();
}

// A short list is no higher than its options, a long one shows the choice, and none leaves the screen at its lower
// edge.
void DropDown::fit(SceneObject &list) const {
    const Ref<ScrollView> view = list.componentBelow<ScrollView>();
    Transform &transform = list.transform();
    if (view && view->content()) {
        const float room = view->viewport()->transform().rect().height;
        const float spare = std::max(0.0f, room - view->content()->transform().rect().height);
        transform.setOffsets(transform.offsetMin() + glm::vec2(0, spare), transform.offsetMax());
        view->setPosition({0, 1 - float(std::max(_index, 0)) / float(std::max<std::size_t>(_options.size() - 1, 1))});
    }
    const auto own = object().transform().worldCorners(), place = transform.worldCorners();
    const float bottom = place[0].y, top = place[1].y;
    if (bottom < Screen::safeArea().y) {
        const float gap = own[0].y - top;
        transform.setWorldPosition(transform.worldPosition() + glm::vec3(0, own[1].y + gap - bottom, 0));
    }
}

// --- As a control ---

void DropDown::created() {
    Control::created();
    if (_list)
        _list->setActive(false);
    setIndexSilently(_index);
}

void DropDown::disabled() {
    Control::disabled();
    close();
}

void DropDown::pointerClick(PointerEvent &) {
    if (isReallyInteractable())
        open();
}

} // namespace engine
