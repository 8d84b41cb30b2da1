#pragma once

#include "engine/object/Ref.h"

#include <deque>
#include <functional>
#include <string>
#include <vector>

namespace engine {
class SceneObject;
}

// Keeps objects that are needed often, such as chat lines, for their next use: one pool for each template path, for
// the life of the process. An object comes out as it went in, so whoever takes it sets it up anew.
//
//     const auto line = MonoPooler::Get("chicklet/chickletChatMessage");
//     …
//     MonoPooler::Return(line);
class MonoPooler {
public:
    using Object = engine::Ref<engine::SceneObject>;

    // The object that has waited longest, or a new one, without a parent. Null when the template can't be made now.
    static Object Get(const std::string &path);
    // Leaves an object that didn't come from a pool where it is. Return each object once: two returns hand it out
    // twice.
    static void Return(const Object &object);
    // Puts a new object into the pool, once its bundle has come.
    static void Create(const std::string &path);

    static std::deque<Object> &Pool(const std::string &path);
    static int PoolSize(const std::string &path) { return int(Pool(path).size()); }
    static Object PoolContainer(); // the hidden parent of all that wait
};

namespace Helpers {

// Fills pools ahead of time, each template path up to its count, a few objects at a time. Calls back once, at the end.
void CreatePooledObjects(std::vector<std::pair<std::string, int>> pooledObjects, std::function<void()> callback);

} // namespace Helpers
