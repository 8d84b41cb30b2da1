#include "game/views/SharedPlayArea.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(SharedPlayArea, Component) {
    field("_spaceAbove", &SharedPlayArea::_spaceAbove);
    field("_spaceBelow", &SharedPlayArea::_spaceBelow);
    field("_spaceBeside", &SharedPlayArea::_spaceBeside);
    field("_largestScale", &SharedPlayArea::_largestScale);
}

Ref<SharedPlayArea> SharedPlayArea::Make() {
    const auto table = Helpers::create<SharedPlayArea>("shared/sharedPlayArea");
    TransformExtensions::SetCanvasLayer(table->object(), CanvasManager::Layer::UI);
    table->_high = table->object().transform().rect().size() / 2.0f;
    table->_low = -table->_high;
    table->fit();
    table->listen(CanvasManager::OnRefit(), [table] { table->fit(); });
    return table;
}

void SharedPlayArea::makeRoomFor(std::span<const glm::vec2> points) {
    const glm::vec2 before = _high - _low;
    for (const glm::vec2 point : points) {
        _low = glm::min(_low, point);
        _high = glm::max(_high, point);
    }
    if (_high - _low != before)
        fit();
}

void SharedPlayArea::fit() {
    const glm::vec2 screen = CanvasManager::SafeArea().size() / CanvasManager::PixelsPerUnit();
    const glm::vec2 room = screen - glm::vec2(2 * _spaceBeside, _spaceAbove + _spaceBelow);
    const glm::vec2 fitting = room / (_high - _low);
    const float scale = std::min({fitting.x, fitting.y, _largestScale});
    object().transform().setScale(scale);
    object().transform().setAnchoredPosition((glm::vec2(0, _spaceBelow - _spaceAbove) - (_low + _high) * scale) / 2.0f);
}
