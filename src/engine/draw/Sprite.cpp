/*
 * Makes sprites that show a whole texture, which must be given since the size is read from it, and
 * retires them before deletion.
 */
#include "engine/draw/Sprite.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(Sprite, Object) {}

Ref<Sprite> Sprite::make(const Ref<Texture> &texture, std::string name, glm::vec2 pivot) {
    auto *sprite = new Sprite;
    sprite->name = std::move(name);
    sprite->texture = texture;
    sprite->size = {texture->width(), texture->height()};
    sprite->pivot = pivot;
    return sprite;
}

void Sprite::destroy() {
    retire();
    delete this;
}

} // namespace engine
