/*
 * Remembers every object name met in the scene, so that a script's wait for something to vanish
 * can't succeed on a misspelt name. learn adds names and none is ever removed; require checks a
 * path against them.
 */
#include "tools/stage/KnownNames.h"

#include "engine/object/Scene.h"
#include "engine/object/SceneObject.h"
#include "tools/stage/Words.h"

#include <algorithm>
#include <vector>

using namespace engine;

namespace stage {

namespace {

// Without a place such as "[2]", and without the ending of a copy.
std::string_view bare(std::string_view name) {
    // Cuts at whichever mark comes first: "Card(Clone)[2]" becomes "Card". With neither mark both
    // finds give npos, and the whole name stays.
    return name.substr(0, std::min(name.find('['), name.find("(Clone)")));
}

} // namespace

void KnownNames::learn() {
    std::vector<const SceneObject *> waiting;
    for (const SceneObject *top : Scene::topLevel())
        waiting.push_back(top);
    while (!waiting.empty()) {
        const SceneObject &object = *waiting.back();
        waiting.pop_back();
        _names.emplace(bare(object.name()));
        waiting.insert(waiting.end(), object.rawChildren().begin(), object.rawChildren().end());
    }
}

// Checks the first name, then calls itself with what follows the slash. Each name is looked up
// alone, not whether one lies under the other.
void KnownNames::require(std::string_view path) const {
    const std::size_t slash = path.find('/');
    if (const std::string_view name = bare(path.substr(0, slash)); !_names.contains(name))
        throw Failure("no line has met an object named " + std::string(name) + "; see it first with `until`");
    if (slash != std::string_view::npos)
        require(path.substr(slash + 1));
}

} // namespace stage
