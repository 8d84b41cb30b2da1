#pragma once

#include "engine/object/SceneObject.h"

#include <functional>
#include <memory>
#include <optional>

namespace Helpers {

// Makes one thing from its source, which game tables and code write in four ways:
//
//     "shared/sharedLoading"                          what came with the program, by its path
//     ["puzzles","questionMark"]                      a bundle and a path in it, also as the text of such a list
//     {"bundle": "puzzles", "path": "questionMark"}   the same; without a bundle, a path
//     a screen object                                 a copy of it
//
// The path of a sprite may also be a web address. A bundle or picture that isn't there yet is loaded first. When the
// thing can't be made, nobody is called back.
class Creator : public std::enable_shared_from_this<Creator> {
public:
    using Created = std::function<void(const engine::Ref<engine::Object> &)>;

    // Screen objects are made below the parent. When it has gone before its bundle has come, nothing is made.
    explicit Creator(const engine::Ref<engine::SceneObject> &parent = nullptr)
        : _parent(parent), _hasParent(parent.exists()) {}

    template <class T> void create(const engine::Value &data, Created onAssetCreated) {
        create(engine::ClassInfo::of<T>(), data, std::move(onAssetCreated));
    }
    void create(const engine::ClassInfo &kind, const engine::Value &data, Created onAssetCreated);

private:
    void processData(const engine::Value &data);
    void doCreate(const engine::ClassInfo &kind);
    void createFromBundle(const engine::ClassInfo &kind);
    engine::Ref<engine::Object> createFromResources(const engine::ClassInfo &kind) const;
    void finish(const engine::Ref<engine::Object> &creation);

    std::string path;
    std::string bundle; // empty for what came with the program
    engine::Ref<engine::SceneObject> _parent;
    bool _hasParent;
    engine::Ref<engine::SceneObject> _original; // of a copy
    Created _onAssetCreated;
};

} // namespace Helpers
