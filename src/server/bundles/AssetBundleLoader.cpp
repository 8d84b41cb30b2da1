/*
 * Decides which bundles of the game table are loaded and when, and keeps the loaded ones by name
 * in one record that the whole process shares. A request for a row passes the check of its name,
 * of what is loaded and of the player's requirement; the first one for a name starts the script
 * and later ones only join its waiters. The script's answer goes to finish(), which stores the
 * bundle and calls all who wait. Bundles of the start and of a language go one at a time through
 * loadInTurn(). The asset getters look only in what is loaded and start no load.
 */
#include "server/bundles/AssetBundleLoader.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/value/Convert.h"
#include "engine/value/Unicode.h"
#include "server/bundles/AssetBundleGroup.h"
#include "server/bundles/AssetBundleScript.h"

#include <algorithm>
#include <map>
#include <set>

using namespace engine;

namespace {

using Callback = AssetBundleLoader::Callback;
using Row = AssetBundleLoader::Row;
using Rows = std::vector<Row>;

// A name is a key of `loading` from the first request until finish(), also when nobody gave a
// callback. So the key alone says that a load is running.
struct Bundles {
    std::map<std::string, std::shared_ptr<AssetBundle>, std::less<>> loaded; // by name
    std::map<std::string, std::vector<Callback>> loading;                    // who waits
    std::map<std::string, std::shared_ptr<MarrowenMLNode>> listening;        // for what the player doesn't meet yet
    std::set<std::string> languages;                                         // asked for

    Event<std::string> onStarted;
    Event<float> onProgress;
    Event<std::string> onCompleted;
};
Static<Bundles> bundles;

// Seconds between two looks at a requirement that changes all the time.
constexpr float requirementFrequency = 1;

// Gives nullptr in the editor when UseBundlesInEditor is off. The public functions test for it and
// then act as if there were no bundles.
std::shared_ptr<TypeTable> table() {
    const bool isEditor = Config::HardwarePlatform() == HardwarePlatform::Editor;
    return isEditor && !AssetBundleLoader::UseBundlesInEditor ? nullptr : TypeSelect::Select("asset_bundles");
}

// Names become those of folders.
bool isName(std::string_view name) {
    // The parameter is an unsigned char because std::isalnum is undefined for negative values,
    // which a plain char can have. Dots and slashes are refused, so "../x" can't lead out of the
    // folder.
    return !name.empty() && std::ranges::all_of(name, [](unsigned char letter) {
        return std::isalnum(letter) || letter == '_' || letter == '-';
    });
}

// Callbacks may be empty, and calling an empty std::function throws.
void call(const Callback &callback) {
    if (callback)
        callback();
}

// Says whether the bundle is for this player. If not, it is loaded as soon as it is.
bool isForPlayer(const Row &row, const std::string &name) {
    const auto requirement = row->getMML("req_ml");
    const auto listening = bundles->listening.find(name);
    const bool isMet = requirement->canAfford();
    if (isMet && listening != bundles->listening.end()) {
        // Moved out first, so that the requirement outlives its map entry until dispose() has
        // returned. This can run inside the requirement's own onProgress, by way of the listener
        // below.
        const auto old = std::move(listening->second);
        bundles->listening.erase(listening);
        old->dispose();
    } else if (!isMet && listening == bundles->listening.end()) {
        // One listener for each name: a second request while the requirement is unmet finds this
        // entry and adds nothing.
        bundles->listening.emplace(name, requirement);
        // Keeps the row but no callback, since LoadAssetBundle() has already answered whoever
        // asked. When the requirement is met, the new request comes through here again and takes
        // the entry away.
        requirement->onProgress.listen(nobody, [row](const MarrowenML::ML &progress) {
            if (progress->canAfford())
                AssetBundleLoader::LoadAssetBundle(row);
        });
        requirement->activateEvents(requirementFrequency);
    }
    return isMet;
}

// The name must be in `loading`, as mapped() needs a node that isn't empty. A null bundle means
// that the load failed; the waiters are called all the same.
void finish(const std::string &name, std::shared_ptr<AssetBundle> bundle) {
    if (bundle)
        bundles->loaded.emplace(name, std::move(bundle));
    // The list is taken out before anybody is called, so a callback may ask for the same bundle
    // again. After a success it is answered at once; after a failure a new load starts.
    const std::vector<Callback> callbacks = std::move(bundles->loading.extract(name).mapped());
    bundles->onCompleted.raise(name);
    for (const Callback &callback : callbacks)
        guarded([&] { call(callback); });
}

// Each step asks for one row and passes the next step as its callback. With two rows, `next` goes
// 0, 1, 2, and at 2 the callback runs; with none it runs at once. A bundle that fails or isn't for
// this player yet also calls back, so it doesn't stop the row. The rows are shared because the
// steps can outlive the caller.
void loadInTurn(const std::shared_ptr<const Rows> &rows, std::size_t next, const Callback &callback) {
    if (next == rows->size())
        return call(callback);
    AssetBundleLoader::LoadAssetBundle((*rows)[next], [rows, next, callback] { loadInTurn(rows, next + 1, callback); });
}

// Starts a group for each row without waiting for the one before, unlike loadInTurn().
void loadBackground() {
    const auto rows = table()->where("loading", "=", "Background");
    for (const Row &row : *rows) {
        const std::string name = row->getString("name");
        Helpers::Log("BACKGROUND LOADING" + name);
        AssetBundleLoader::AssetBundleGroup(row, [name] { Helpers::Log("BACKGROUND LOADING COMPLETE: " + name); });
    }
}

} // namespace

void AssetBundleLoader::LoadForBootstrap(Callback callback) {
    if (!table())
        return call(callback);
    const auto rows = std::make_shared<const Rows>(table()->where("loading", "=", "Bootstrap")->sort("sort_order"));
    // The caller is told before the background loads begin, so they can't hold up the start. A
    // delay of 0 or less begins them directly after the callback.
    loadInTurn(rows, 0, [callback = std::move(callback)] {
        call(callback);
        const int delay = Helpers::settingInt("asset_bundle_delay");
        if (delay > 0)
            Game::DelayedCallback(loadBackground, float(delay));
        else
            loadBackground();
    });
}

void AssetBundleLoader::LoadForLanguage(const std::string &langCode, Callback callback) {
    // Without a table the language isn't noted, because the insertion is never reached. A second
    // request for a language is answered at once even if the first is still loading.
    if (!table() || !bundles->languages.insert(langCode).second)
        return call(callback);
    const auto rows = table()->where("loading", "=", "Language")->where("lang", "=", langCode)->rows();
    loadInTurn(std::make_shared<const Rows>(rows), 0, callback);
}

void AssetBundleLoader::LoadAssetBundle(const Row &t, Callback callback) {
    const std::string name = t->getString("name");
    // Checked before the name is used for any path.
    if (!isName(name)) {
        Helpers::LogError("\"" + name + "\" can't be the name of a bundle");
        return call(callback);
    }
    // What is loaded is tested first, so that no requirement is looked at or listened to for a
    // bundle that is already there.
    if (BundleExists(name) || !isForPlayer(t, name))
        return call(callback);
    // The entry must be there before the script starts: a bundle found beside the program ends
    // inside Load(), and finish() then takes this entry out. `loading` mustn't be used after that
    // call.
    const auto [loading, isNew] = bundles->loading.try_emplace(name);
    loading->second.push_back(std::move(callback));
    if (!isNew)
        return;
    bundles->onStarted.raise(name);
    AssetBundleScript::Load(name, t->getInt("version"), convert::toText((*t)["hash"]),
                            [name](std::shared_ptr<AssetBundle> bundle) { finish(name, std::move(bundle)); });
}

void AssetBundleLoader::LoadAssetBundle(const std::string &bundleName, Callback callback, Callback onBundleFailed) {
    const Row row = table() ? table()->where("name", "=", bundleName)->first() : nullptr;
    // An unknown name, or no table at all, leads only to `onBundleFailed`.
    if (!row) {
        Helpers::Log("bundle failed to load");
        return call(onBundleFailed);
    }
    AssetBundleGroup(row, [bundleName, callback = std::move(callback), onBundleFailed = std::move(onBundleFailed)] {
        // The group's callback carries no result, so success is read from what is loaded now.
        // Without `onBundleFailed` the condition is false and `callback` runs in both cases.
        call(onBundleFailed && !BundleExists(bundleName) ? onBundleFailed : callback);
    });
}

void AssetBundleLoader::CleanCache() {
    if (!table())
        return;
    for (const Row &row : table()->sort("id")) {
        const std::string name = row->getString("name");
        const std::string folder = AssetBundleScript::CacheFolder + name;
        // The name is tested before the removal: an empty one would make `folder` the whole cache.
        // The folder holds the versions of one bundle, so they go together.
        if (!isName(name))
            Helpers::LogError("\"" + name + "\" can't be the name of a bundle");
        else if (Folder::persistent().exists(folder) && !row->getMML("req_ml")->canAfford())
            Folder::persistent().remove(folder);
    }
}

bool AssetBundleLoader::BundleExists(std::string_view bundleName) {
    return bundles->loaded.contains(bundleName);
}

int AssetBundleLoader::bundlesLoaded() {
    return int(bundles->loaded.size());
}

int AssetBundleLoader::bundlesAvailable(LoadingType type) {
    if (!table())
        return 0;
    // Counts rows of the table whose requirement is met now, whether or not their bundles are
    // loaded.
    return int(std::ranges::count_if(*table(), [type](const Row &row) {
        return (type == LoadingType::All || row->getEnum<LoadingType>("loading") == type) &&
               row->getMML("req_ml")->canAfford();
    }));
}

Ref<Object> AssetBundleLoader::LoadFromBundle(const ClassInfo &kind, std::string_view bundleName,
                                              std::string_view assetName, const Ref<SceneObject> &parent) {
    // A bundle holds screen objects as templates, so the template is fetched and its prototype
    // copied. The class must be SceneObject itself; for other kinds `parent` isn't used.
    if (&kind != &ClassInfo::of<SceneObject>())
        return LoadObjectFromBundle(kind, bundleName, assetName);
    const auto authored = LoadObjectFromBundle<Template>(bundleName, assetName);
    return authored ? SceneObject::copy(authored->prototype(), parent) : nullptr;
}

Ref<Object> AssetBundleLoader::LoadObjectFromBundle(const ClassInfo &kind, std::string_view bundleName,
                                                    std::string_view assetName) {
    // The name asked for is put in lower case before the search, so "Skin_A" finds a bundle loaded
    // as "skin_a".
    const std::string name = unicode::lowerAscii(bundleName);
    const auto bundle = bundles->loaded.find(name);
    if (bundle == bundles->loaded.end()) {
        Helpers::Log("Couldn't find bundle: " + name);
        return nullptr;
    }
    const Ref<Object> asset = bundle->second->load(kind, assetName);
    if (!asset)
        Helpers::Log("Couldn't find asset: " + name + " : " + std::string(assetName));
    return asset;
}

Event<std::string> &AssetBundleLoader::OnBundleDownloadStarted() {
    return bundles->onStarted;
}
Event<float> &AssetBundleLoader::OnBundleDownloadProgress() {
    return bundles->onProgress;
}
Event<std::string> &AssetBundleLoader::OnBundleDownloadCompleted() {
    return bundles->onCompleted;
}
