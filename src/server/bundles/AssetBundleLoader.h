#pragma once

#include "engine/base/Event.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Template.h"

#include <memory>
#include <string>

class AssetBundle;
class TypeRow;

// Content that comes with the game tables instead of the program. The table "asset_bundles" says which bundles there
// are, when they are loaded and for whom; what is loaded stays for the life of the process.
class AssetBundleLoader {
public:
    using Callback = std::function<void()>;
    using Row = std::shared_ptr<TypeRow>;
    enum class LoadingType { All, Background, Bootstrap, Language, Lazy }; // the last are loaded when somebody asks

    class AssetBundleScript; // each has a header of its own
    class AssetBundleGroup;
    class Invocations;

    // Off, a game on a developer's machine has no bundles.
    static constexpr bool UseBundlesInEditor = true;

    // The bundles of the start, one after another; the callback; and then those of the background.
    static void LoadForBootstrap(Callback callback);
    // Once for each language; after that the callback comes at once.
    static void LoadForLanguage(const std::string &langCode, Callback callback);
    // The callback comes when the load has ended, good or bad. A bundle that isn't for this player yet is loaded as
    // soon as it is; its callback doesn't wait for that.
    static void LoadAssetBundle(const Row &t, Callback callback = nullptr);
    // With all bundles that it depends on. Without `onBundleFailed` the callback comes also when the bundle can't be
    // loaded, but never for a name that doesn't exist.
    static void LoadAssetBundle(const std::string &bundleName, Callback callback, Callback onBundleFailed = nullptr);
    // Removes what this device keeps of bundles that aren't for this player.
    static void CleanCache();

    static bool BundleExists(std::string_view bundleName); // loaded
    static int bundlesLoaded();
    static int bundlesAvailable(LoadingType type = LoadingType::All); // for this player

    // An asset of a loaded bundle; none, and a line in the log, when there is none. Of a screen object it is a new
    // copy, below the parent.
    template <class T> static engine::Ref<T> LoadFromBundle(std::string_view bundleName, std::string_view assetName,
                                                            const engine::Ref<engine::SceneObject> &parent = nullptr) {
        return LoadFromBundle(engine::ClassInfo::of<T>(), bundleName, assetName, parent).template as<T>();
    }
    static engine::Ref<engine::Object> LoadFromBundle(const engine::ClassInfo &kind, std::string_view bundleName,
                                                      std::string_view assetName,
                                                      const engine::Ref<engine::SceneObject> &parent);
    template <class T>
    static engine::Ref<T> LoadObjectFromBundle(std::string_view bundleName, std::string_view assetName) {
        return LoadObjectFromBundle(engine::ClassInfo::of<T>(), bundleName, assetName).template as<T>();
    }
    static engine::Ref<engine::Object> LoadObjectFromBundle(const engine::ClassInfo &kind, std::string_view bundleName,
                                                            std::string_view assetName);

    static engine::Event<std::string> &OnBundleDownloadStarted();
    static engine::Event<float> &OnBundleDownloadProgress();        // 0 to 1, every frame
    static engine::Event<std::string> &OnBundleDownloadCompleted(); // good or bad
};
