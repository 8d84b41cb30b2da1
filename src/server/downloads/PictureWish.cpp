#include "server/downloads/PictureWish.h"

#include "engine/base/Static.h"

#include <unordered_map>

using namespace engine;

namespace {

struct Wishes {
    unsigned count = 0;
    std::unordered_map<Handle, unsigned> latest; // by image
    std::size_t sweepAt = 0;
};
Static<Wishes> wishes;

} // namespace

PictureWish::PictureWish(const Ref<Image> &image) : _image(image), _number(++wishes->count) {
    // Images that have gone are forgotten only now and then, or the last cell of a long list would pay for all others.
    if (wishes->latest.size() >= wishes->sweepAt) {
        std::erase_if(wishes->latest, [](const auto &entry) { return !entry.first.exists(); });
        wishes->sweepAt = 2 * wishes->latest.size() + 64;
    }
    wishes->latest[image.handle()] = _number;
}

bool PictureWish::holds() const {
    return _image && wishes->latest[_image.handle()] == _number;
}
