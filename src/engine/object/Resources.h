#pragma once

#include "engine/object/ClassInfo.h"
#include "engine/object/Ref.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The assets that come with the program, by path without ending and by kind. Letter case doesn't matter, nothing
// outside the resource folders is reached, and a missing asset is none, never an exception. What was found once, also
// that nothing is there, is kept.
class Resources {
public:
    template <class T> static Ref<T> load(std::string_view path) {
        return load(ClassInfo::of<T>(), path).template as<T>();
    }
    static Ref<Object> load(const ClassInfo &kind, std::string_view path);
    // All assets of a folder, by name.
    static std::vector<Ref<Object>> loadAll(const ClassInfo &kind, std::string_view folder);

    // How a kind is found: its folder below the resource folders, its file endings, and its reader, which gets the
    // whole file path and the asset's path. A kind without files (a sprite of an atlas) has no endings.
    struct Kind {
        std::string folder;
        std::vector<std::string> endings;
        std::function<Ref<Object>(const std::string &file, std::string_view path)> read;
    };
    static void add(const ClassInfo &kind, Kind how);

    // The file of a path below the resource folders, whatever its letter case; empty when there is none.
    static std::string file(std::string_view path);
    // Searched in this order.
    static void setFolders(std::vector<std::string> folders);
};

} // namespace engine
