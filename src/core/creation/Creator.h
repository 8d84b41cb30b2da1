#pragma once

#include "engine/object/SceneObject.h"

#include <functional>
#include <memory>
#include <optional>

namespace Helpers {

// Makes one thing from its source, which game tables and code write in three ways:
//
//     "shared/sharedLoading"                          what came with the program, by its path
//     ["puzzles","questionMark"]                      a bundle and a path in it, also as the text of such a list
//     {"bundle": "puzzles", "path": "questionMark"}   the same; without a bundle, a path
//
// A screen object is new; an asset is the shared one, of which `Create` makes its copy.
// A bundle that isn't there yet is loaded first. CreatorSceneObject and CreatorSprite know further sources.
class Creator : public std::enable_shared_from_this<Creator> {
public:
    using Created = std::function<void(const engine::Ref<engine::Object> &)>;

    // Screen objects are made below the parent. When it has gone before its bundle has come, nothing is made.
    // Under a hidden parent too, a template's components have been created by the time its maker gets it.
    explicit Creator(const engine::Ref<engine::SceneObject> &parent = nullptr)
        : _parent(parent), _hasParent(parent.exists()) {}

    virtual ~Creator() = default;

    // The first callback runs once the thing exists, the second when a bundle has to be loaded for it.
    template <class T>
    void create(const engine::Value &data, Created onAssetCreated, std::function<void()> onBeginLoad = nullptr) {
        _lastData = data;
        _onAssetCreated = std::move(onAssetCreated);
        _onBeginLoad = std::move(onBeginLoad);
        processData();
        doCreate(engine::ClassInfo::of<T>());
    }
    const engine::Ref<engine::Object> &creation() const { return _creation; } // none until it exists

    // Runs in place of `onAssetCreated` when the template, the asset or its bundle isn't to be had. Without it, a
    // missing template is logged as an error.
    std::function<void()> onFailed;

protected:
    virtual void processData();
    virtual void doCreate(const engine::ClassInfo &kind);
    void finish(const engine::Ref<engine::Object> &creation);

    engine::Value _lastData;
    std::string path;
    std::string bundle; // empty for what came with the program
    engine::Ref<engine::SceneObject> _parent;

private:
    engine::Ref<engine::SceneObject> birthplace() const;
    void settle(const engine::Ref<engine::Object> &made);
    void createFromBundle(const engine::ClassInfo &kind);
    engine::Ref<engine::Object> createFromResources(const engine::ClassInfo &kind) const;

    bool _hasParent;
    engine::Ref<engine::Object> _creation;
    Created _onAssetCreated;
    std::function<void()> _onBeginLoad;
};

} // namespace Helpers
