#pragma once

#include "engine/draw/Texture.h"
#include "engine/object/ClassInfo.h"
#include "engine/object/Ref.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Pictures, screens and sounds that belong together and didn't come as the program's own assets: a folder of files, or
// the same files in one archive. assets/bundles/README.md tells how to make one.
class AssetBundle {
public:
    // A folder of the resources; none when there is no such folder.
    static std::shared_ptr<AssetBundle> ofFolder(std::string_view folder);
    // What `tar` packed; none when it is damaged. May be called on any thread.
    static std::shared_ptr<AssetBundle> ofArchive(std::string archive);

    // The same asset at every call; none when there is none of this kind. Letter case doesn't matter, and "events/hat"
    // is the same as "events_hat".
    template <class T> engine::Ref<T> load(std::string_view name) {
        return load(engine::ClassInfo::of<T>(), name).template as<T>();
    }
    engine::Ref<engine::Object> load(const engine::ClassInfo &kind, std::string_view name);

    const std::string &archive() const { return _archive; }

private:
    struct File {
        std::string path;         // in the resources
        std::string_view content; // in the archive
        engine::Pixels unpacked;  // until somebody asks for the picture
    };

    void unpackPictures();
    engine::Ref<engine::Object> read(const engine::ClassInfo &kind, const std::string &key);
    engine::Ref<engine::Object> readSprite(const std::string &key);
    File *find(const std::string &key, std::initializer_list<std::string_view> endings);
    static std::string contentOf(const File &file);

    std::string _archive;
    std::map<std::string, File> _files; // by key and ending
    std::map<std::pair<const engine::ClassInfo *, std::string>, engine::Ref<engine::Object>> _loaded;
    std::vector<std::unique_ptr<engine::Object>> _own; // made from the bundle's files
};
