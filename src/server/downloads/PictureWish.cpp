#include "server/downloads/PictureWish.h"

#include "engine/base/Static.h"

#include <unordered_map>

using namespace engine;

namespace {

struct Wishes {
    unsigned count = 0;
    std::unordered_map<Handle, unsigned> latest; // by image
};
Static<Wishes> wishes;

} // namespace

PictureWish::PictureWish(const Ref<Image> &image) : _image(image), _number(++wishes->count) {
    std::erase_if(wishes->latest, [](const auto &entry) { return !entry.first.exists(); });
    wishes->latest[image.handle()] = _number;
}

bool PictureWish::holds() const {
    return _image && wishes->latest[_image.handle()] == _number;
}
