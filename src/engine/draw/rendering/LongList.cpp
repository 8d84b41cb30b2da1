#include "engine/draw/rendering/LongList.h"

#include "engine/device/Screen.h"
#include "engine/layout/Layout.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/object/SceneObject.h"

#include <glm/common.hpp>
#include <glm/vector_relational.hpp>

namespace engine {

bool LongList::is(const SceneObject &object) {
    constexpr std::size_t manyCells = 24;
    return object.childCount() >= manyCells && object.activeComponent<LayoutGroup>();
}

bool LongList::isFarAway(const SceneObject &cell) {
    const Rect area = cell.transform().rect();
    const glm::mat4 &toWorld = cell.transform().toWorld();
    const glm::vec2 middle(toWorld * glm::vec4(area.centre(), 0, 1));
    const glm::vec2 size = glm::abs(glm::vec2(toWorld[0])) * area.width + glm::abs(glm::vec2(toWorld[1])) * area.height;
    const glm::vec2 screen = Screen::size();
    return glm::any(glm::greaterThan(glm::abs(middle - screen / 2.0f), size / 2.0f + screen * 1.5f)) &&
           Layout::places(cell);
}

} // namespace engine
