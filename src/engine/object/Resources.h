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
    // All assets at and below a folder, in the order of their paths.
    static std::vector<Ref<Object>> loadAll(const ClassInfo &kind, std::string_view folder);
    // The paths of all assets of a kind, without folder and ending of the kind.
    static std::vector<std::string> paths(const ClassInfo &kind);

    // How a kind of asset is found and read. Said once for each kind, in the source of its class.
    struct Kind {
        // The kind's own folder, such as "templates"; paths may name it or leave it out.
        std::string folder;
        // Its files' endings, such as ".xml".
        std::vector<std::string> endings;
        // Gets the file and the asset's path; none when the file can't be read, which the reader has then reported.
        std::function<Ref<Object>(const std::string &file, const std::string &path)> read;
        // For kinds whose assets are no files of their own, such as the pictures of an atlas: all their paths.
        std::function<std::vector<std::string>()> list = {};
    };
    struct Registration {
        Registration(const ClassInfo &kind, Kind how);
    };

    // The file of a path below the resource folders, whatever its letter case; empty when there is none.
    static std::string file(std::string_view path);
    // The paths of all files below a folder, in lower case.
    static std::vector<std::string> filesBelow(std::string_view folder);
    // Searched in this order. At first the folder "assets" beside the program.
    static void setFolders(std::vector<std::string> folders);
};

} // namespace engine
