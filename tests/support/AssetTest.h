/*
 * Fills the game's asset folder and its tables, and answers the content server's requests from a
 * map that the test may change between frames. Requests end in `downloads`, found or not. The base
 * class signs the player in first, and its clock and frames drive the waiting.
 */
#pragma once

#include "engine/device/Folder.h"
#include "engine/draw/Image.h"
#include "engine/object/Resources.h"
#include "tests/support/ServerTest.h"

// A game whose assets, tables and content server are what the test says.
class AssetTest : public ServerTest {
protected:
    // The handler looks into `web` at each request, so a file added later is served too; a path
    // that isn't there gets 404 and an empty body.
    AssetTest() {
        engine::Network::serve("content.pellwick.example", [this](const engine::HttpMessage &request) {
            downloads.push_back(request.path);
            const auto found = web.find(request.path);
            return found == web.end() ? engine::HttpAnswer{404, ""} : engine::HttpAnswer{200, found->second};
        });
    }

    // An asset that came with the program.
    static void put(const std::string &path, const std::string &content) {
        const engine::Folder &folder = engine::Folder::persistent();
        folder.write("assets/" + path, content);
        folder.exists("assets/" + path); // waits for the disk
        engine::Resources::setFolders({folder.path("assets")});
    }
    static void table(const std::string &name, const std::string &rows) {
        // The rows are pasted in as they are, so they must be JSON already, and the name must need
        // no escaping.
        apply(R"({"ins": [{"0": "TypeSet", "table": ")" + name + R"(", "data": )" + rows + "}]}");
    }
    static std::string picture(int width, int height) {
        // Four zero bytes a pixel, so the picture is transparent: 2 by 3 pixels take 24 bytes.
        const auto png =
            engine::Pixels{width, height, 4, std::vector<std::uint8_t>(std::size_t(width * height * 4))}.encodePng();
        return {png.begin(), png.end()};
    }
    static engine::Ref<engine::Image> image() {
        const auto object = engine::SceneObject::make("image");
        object->transform().makeRect();
        return object->add<engine::Image>();
    }
    static float widthOf(const engine::Ref<engine::Image> &image) {
        return image->sprite() ? image->sprite()->size.x : 0;
    }

    // Other threads may have a part in it.
    template <class Condition> void playUntil(Condition &&condition) {
        // No frame limit ends this loop, so the condition has to come true at some time.
        while (!condition())
            frame();
    }

    std::map<std::string, std::string> web; // the content server's files
    std::vector<std::string> downloads;
};
