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
    table->fitTo({});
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

void SharedPlayArea::fitTo(std::span<const glm::vec2> points) {
    _high = object().transform().rect().size() / 2.0f;
    _low = -_high;
    fit();
    makeRoomFor(points);
}

bool SharedPlayArea::suits(std::span<const glm::vec2> points) const {
    constexpr float muchLarger = 1.2f;
    const float scale = scaleFor(_high - _low);
    const glm::vec2 middle = (_low + _high) / 2.0f, reach = room() / scale / 2.0f + 1.0f;
    glm::vec2 high = object().transform().rect().size() / 2.0f, low = -high;
    for (const glm::vec2 point : points) {
        if (std::abs(point.x - middle.x) > reach.x || std::abs(point.y - middle.y) > reach.y)
            return false;
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return scaleFor(high - low) < scale * muchLarger;
}

glm::vec2 SharedPlayArea::room() const {
    const glm::vec2 screen = CanvasManager::SafeArea().size() / CanvasManager::PixelsPerUnit();
    return screen - glm::vec2(2 * _spaceBeside, _spaceAbove + _spaceBelow);
}

float SharedPlayArea::scaleFor(glm::vec2 size) const {
    const glm::vec2 fitting = room() / size;
    return std::min({fitting.x, fitting.y, _largestScale});
}

void SharedPlayArea::fit() {
    const float scale = scaleFor(_high - _low);
    object().transform().setScale(scale);
    object().transform().setAnchoredPosition((glm::vec2(0, _spaceBelow - _spaceAbove) - (_low + _high) * scale) / 2.0f);
}
