/*
 * Indexes the files of the resource folders by lower-case path and turns them into objects with
 * the reader registered for their kind. A load shortens the path, looks in the kind's cache, then
 * asks the index for a file and hands it to the reader. The index is built at the first lookup
 * after the folders were set. Cached results, misses included, last until `setFolders`, while the
 * objects themselves live as long as the state.
 */
#include "engine/object/Resources.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/value/Unicode.h"

#include <filesystem>

namespace engine {

namespace {

// Filled while the process initialises its statics.
std::unordered_map<const ClassInfo *, Resources::Kind> &kinds() {
    // Made on first use, because the order in which sources initialise their statics isn't fixed
    // and a Registration elsewhere may run first.
    static auto *all = new std::unordered_map<const ClassInfo *, Resources::Kind>;
    return *all;
}

// Owns the assets: they go when a test puts the process back to its first moment.
struct State {
    State() = default;
    // A copy would delete the same assets a second time.
    State(const State &) = delete;
    ~State() {
        for (const Ref<Object> &asset : owned)
            delete asset.get();
    }

    std::vector<std::string> folders;
    bool indexed = false;
    std::map<std::string, std::string, std::less<>> files; // by lower-case path below a resource folder
    // By kind, then by short path. A null entry means that the search was made and found nothing.
    std::unordered_map<const ClassInfo *, std::unordered_map<std::string, Ref<Object>>> loaded;
    std::vector<Ref<Object>> owned; // also what came from earlier folders, and may still be in use
};
Static<State> state;

std::string lowerCase(std::string_view path) {
    // An empty path or one of slashes alone gives npos, which `min` brings down to the size, as
    // `substr` throws beyond it. "//Cards/A.png" becomes "cards/a.png".
    return unicode::lowerAscii(path.substr(std::min(path.find_first_not_of('/'), path.size())));
}

// Only what this index holds can be loaded, so no path leads out of the folders.
const std::map<std::string, std::string, std::less<>> &files() {
    if (state->indexed)
        return state->files;
    state->indexed = true;
    if (state->folders.empty())
        state->folders = {std::filesystem::canonical("/proc/self/exe").parent_path() / "assets"};
    for (const std::string &folder : state->folders) {
        // With an error code, a folder that is missing or can't be opened ends its own scan
        // without an exception, and the next folder follows.
        std::error_code error;
        const auto options = std::filesystem::directory_options::follow_directory_symlink;
        for (std::filesystem::recursive_directory_iterator entry(folder, options, error), end; !error && entry != end;
             entry.increment(error))
            if (entry->is_regular_file(error)) {
                const std::string file = entry->path().string();
                // `emplace` keeps the entry that is there, so the earlier folder wins. In the
                // folder "/x/assets" the file "/x/assets/Cards/A.png" gets the key "cards/a.png".
                state->files.emplace(lowerCase(std::string_view(file).substr(folder.size())), file);
            }
    }
    return state->files;
}

// The path without the kind's folder, in lower case.
std::string shortPath(const Resources::Kind &kind, std::string_view path) {
    // For the folder "templates" both "Templates/Card" and "card" become "card", and so share one
    // cache entry. The kind's folder has to be registered in lower case, or it won't match here.
    std::string lower = lowerCase(path);
    if (!kind.folder.empty() && lower.starts_with(kind.folder + "/"))
        lower.erase(0, kind.folder.size() + 1);
    return lower;
}

std::string fileOf(const Resources::Kind &kind, const std::string &path) {
    // The order of the endings decides when several files share a path. An empty kind folder
    // leaves a slash in front, which the lookup strips.
    for (const std::string &ending : kind.endings)
        if (std::string file = Resources::file(kind.folder + "/" + path + ending); !file.empty())
            return file;
    return {};
}

} // namespace

Resources::Registration::Registration(const ClassInfo &kind, Kind how) {
    // Kinds are told apart by the address of their ClassInfo. A second registration of the same
    // kind changes nothing.
    kinds().emplace(&kind, std::move(how));
}

void Resources::setFolders(std::vector<std::string> folders) {
    state->folders = std::move(folders);
    state->indexed = false;
    state->files.clear();
    // Misses are forgotten too, so the new folders get their chance. `owned` stays, because others
    // may still hold the old assets.
    state->loaded.clear();
}

std::string Resources::file(std::string_view path) {
    const auto found = files().find(lowerCase(path));
    return found == files().end() ? std::string() : found->second;
}

std::vector<std::string> Resources::filesBelow(std::string_view folder) {
    // The map is sorted, so the paths with this prefix stand side by side and the walk can stop at
    // the first other one.
    const std::string below = lowerCase(folder) + "/";
    std::vector<std::string> paths;
    for (auto file = files().lower_bound(below); file != files().end() && file->first.starts_with(below); ++file)
        paths.push_back(file->first);
    return paths;
}

Ref<Object> Resources::load(const ClassInfo &kind, std::string_view path) {
    const auto how = kinds().find(&kind);
    if (how == kinds().end() || path.empty())
        return nullptr;
    std::string key = shortPath(how->second, path);
    auto &loaded = state->loaded[&kind];
    // A hit may be null: a known miss isn't searched again.
    if (const auto known = loaded.find(key); known != loaded.end())
        return known->second;
    const std::string file = fileOf(how->second, key);
    Ref<Object> asset;
    // Kinds with a `list` are read even without a file and then get an empty file name.
    if (!file.empty() || how->second.list)
        guarded([&] { asset = how->second.read(file, key); });
    // Looked up afresh, since a reader that calls `setFolders` would leave `loaded` dangling.
    state->loaded[&kind].emplace(std::move(key), asset);
    state->owned.push_back(asset);
    return asset;
}

std::vector<std::string> Resources::paths(const ClassInfo &kind) {
    const auto how = kinds().find(&kind);
    if (how == kinds().end())
        return {};
    if (how->second.list)
        return how->second.list();
    std::vector<std::string> paths;
    const std::string folder = how->second.folder + "/";
    // With the folder "templates/" and the ending ".xml", "templates/card.xml" has 18 - 10 - 4 = 4
    // characters left: "card".
    for (auto file = files().lower_bound(folder); file != files().end() && file->first.starts_with(folder); ++file)
        for (const std::string &ending : how->second.endings)
            if (file->first.ends_with(ending))
                paths.push_back(file->first.substr(folder.size(), file->first.size() - folder.size() - ending.size()));
    return paths;
}

std::vector<Ref<Object>> Resources::loadAll(const ClassInfo &kind, std::string_view folder) {
    const auto how = kinds().find(&kind);
    std::vector<Ref<Object>> assets;
    if (how == kinds().end())
        return assets;
    // The added slash keeps "cards" from matching "cardsold/a". An empty folder stays empty and
    // matches every path.
    std::string below = shortPath(how->second, folder);
    if (!below.empty() && !below.ends_with('/'))
        below += '/';
    for (const std::string &path : paths(kind))
        if (path.starts_with(below))
            if (const Ref<Object> asset = load(kind, path))
                assets.push_back(asset);
    return assets;
}

} // namespace engine
