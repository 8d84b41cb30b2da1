#include "ui/lists/MonoPooler.h"

#include "core/config/Settings.h"
#include "core/creation/Creation.h"
#include "engine/base/Static.h"
#include "engine/object/Waiting.h"
#include "ui/lists/MonoPoolable.h"

#include <unordered_map>

using namespace engine;

namespace {

Static<std::unordered_map<std::string, std::deque<MonoPooler::Object>>> _Pool;
Static<MonoPooler::Object> _PoolContainer;

Ref<MonoPoolable> makePoolable(SceneObject &object, const std::string &path) {
    Ref<MonoPoolable> poolable = object.component<MonoPoolable>();
    if (!poolable)
        poolable = object.add<MonoPoolable>();
    if (poolable->source.empty())
        poolable->source = path;
    return poolable;
}

Ref<MonoPoolable> takeOldest(std::deque<MonoPooler::Object> &pool) {
    while (!pool.empty()) {
        const MonoPooler::Object oldest = pool.front();
        pool.pop_front();
        if (const auto poolable = oldest ? oldest->component<MonoPoolable>() : nullptr)
            return poolable;
    }
    return nullptr;
}

} // namespace

MonoPooler::Object MonoPooler::Get(const std::string &path) {
    Ref<MonoPoolable> poolable = takeOldest(Pool(path));
    if (!poolable) {
        const Object made = Helpers::create(path);
        if (!made)
            return nullptr;
        poolable = makePoolable(*made, path);
    }
    const Object object = &poolable->object();
    object->setParent(nullptr, false);
    poolable->didExitPool();
    return object;
}

void MonoPooler::Return(const Object &object) {
    const auto poolable = object ? object->component<MonoPoolable>() : nullptr;
    if (!poolable)
        return;
    poolable->didEnterPool();
    object->setParent(PoolContainer(), false);
    Pool(poolable->source).push_back(object);
}

void MonoPooler::Create(const std::string &path) {
    Helpers::CreateSceneObject(path, [path](const Object &made) {
        makePoolable(*made, path);
        Return(made);
    });
}

std::deque<MonoPooler::Object> &MonoPooler::Pool(const std::string &path) {
    return (*_Pool)[path];
}

MonoPooler::Object MonoPooler::PoolContainer() {
    Object &container = *_PoolContainer;
    if (!container) {
        container = SceneObject::make("Pooling");
        container->setPersistent();
        container->setActive(false);
    }
    return container;
}

// --- Filling pools ahead of time ---

namespace {

struct Preloading {
    std::vector<std::pair<std::string, int>> wanted;
    std::function<void()> callback;
    std::size_t current = 0;
    int created = 0;
};

// The limit on all objects also ends the attempts at a template that can't be made.
void preload(Preloading work) {
    const auto isFull = [](const auto &wish) { return MonoPooler::PoolSize(wish.first) >= wish.second; };
    while (work.current < work.wanted.size() && isFull(work.wanted[work.current]))
        ++work.current;
    if (work.current == work.wanted.size()) {
        if (work.callback)
            work.callback();
        return;
    }
    for (int left = std::max(1, Helpers::settingInt("pool_load_size", 1)); left > 0; --left, ++work.created)
        MonoPooler::Create(work.wanted[work.current].first);
    if (work.created > Helpers::settingInt("pool_max_size", 500))
        ++work.current;
    after(Helpers::settingFloat("pool_load_delay", 0.025f), nobody, [work] { preload(work); });
}

} // namespace

void Helpers::CreatePooledObjects(std::vector<std::pair<std::string, int>> pooledObjects,
                                  std::function<void()> callback) {
    preload({std::move(pooledObjects), std::move(callback)});
}
