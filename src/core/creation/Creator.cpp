/*
 * Turns a source into a path and perhaps a bundle, then fetches the asset or builds the screen
 * object, at once or when the bundle has come. `create` runs `processData` before `doCreate`,
 * which needs the bundle's name to choose its way. What has been made passes through `settle`,
 * which sees to the parent, and ends in `finish`, which keeps the result and runs at most one
 * callback.
 */
#include "core/creation/Creator.h"

#include "core/creation/TemplateOverrides.h"
#include "core/reporting/Logging.h"
#include "engine/base/Log.h"
#include "engine/object/Resources.h"
#include "engine/object/Template.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"
#include "server/bundles/AssetBundleLoader.h"

using namespace engine;

namespace Helpers {

void Creator::processData() {
    const Value &data = _lastData;
    if (data.isMap()) {
        path = convert::toText(data["path"]);
        bundle = convert::toText(data["bundle"]);
        return;
    }
    // The text ["puzzles","questionMark"] is decoded first and gives the bundle "puzzles" and the
    // path "questionMark". With fewer than two entries the whole text is the path.
    const Value list = data.text().starts_with('[') ? json::decode(data.text()) : data;
    if (list.list().size() >= 2) {
        bundle = convert::toText(list[0]);
        path = convert::toText(list[1]);
    } else {
        path = data.text();
    }
}

void Creator::doCreate(const ClassInfo &kind) {
    if (bundle.empty()) {
        settle(createFromResources(kind));
    } else if (AssetBundleLoader::BundleExists(bundle)) {
        Log("Bundle already ready");
        createFromBundle(kind);
    } else {
        if (_onBeginLoad)
            _onBeginLoad();
        Log("load asset bundle " + bundle);
        // Keeps this creator alive until the bundle has come, even if its maker has let go of it.
        const auto self = shared_from_this();
        AssetBundleLoader::LoadAssetBundle(
            bundle, [self, &kind] { self->createFromBundle(kind); }, [self] { self->finish(nullptr); });
    }
}

Ref<Object> Creator::createFromResources(const ClassInfo &kind) const {
    if (&kind != &ClassInfo::of<SceneObject>())
        return Resources::load(kind, path);
    if (const Ref<SceneObject> changed = TemplateOverride(path)) {
        const Ref<SceneObject> copy = SceneObject::copy(changed, birthplace());
        copy->setName(changed->name());
        return copy;
    }
    const Ref<Template> authored = Template::load(path);
    if (!authored && !onFailed)
        log::error("There is no template \"" + path + "\"");
    return authored ? authored->make(birthplace()) : nullptr;
}

void Creator::createFromBundle(const ClassInfo &kind) {
    Log("create from bundle: " + bundle + " with path: " + path);
    // A parent that was given and has gone since ends the matter here: neither callback runs.
    if (!_hasParent || _parent)
        settle(AssetBundleLoader::LoadFromBundle(kind, bundle, path, birthplace()));
}

// Below a hidden parent nothing would be created until it is shown, and that would undo what the maker has set.
Ref<SceneObject> Creator::birthplace() const {
    return _parent && _parent->isActive() ? _parent : nullptr;
}

void Creator::settle(const Ref<Object> &made) {
    const Ref<SceneObject> object = made.as<SceneObject>();
    // An object made outside its hidden parent moves below it only now.
    if (object && _parent && !object->parent())
        object->setParent(_parent, false);
    finish(made);
}

void Creator::finish(const Ref<Object> &creation) {
    // Stored before the callback, which can thus already read `creation()`.
    _creation = creation;
    if (creation && _onAssetCreated)
        _onAssetCreated(creation);
    else if (!creation && onFailed)
        onFailed();
}

} // namespace Helpers
