// Puts the pictures of several folders side by side, a column for each folder and a row for each name:
//     contact_sheet SHEET.png FOLDER…
// Names stand in the order in which their pictures were taken.

#include "engine/device/Folder.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/RawImage.h"
#include "engine/text/Text.h"
#include "tests/support/Driver.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

using namespace engine;

namespace fs = std::filesystem;

namespace {

// Lies to the left of the first column, after each column, and below the last row.
constexpr int gap = 16;
constexpr int captionHeight = 36;
constexpr int largestPicture = 360; // in height
constexpr int largestSheet = 8192;  // what every graphics card draws

// Goes through subfolders too, and names a picture by its path within the folder, so equal file
// names in different subfolders stay apart. Times are compared within one folder: the first folder
// sets the order, and later ones append the names that are new.
std::vector<std::string> namesIn(const std::vector<fs::path> &folders) {
    std::vector<std::string> names;
    for (const fs::path &folder : folders) {
        std::vector<fs::directory_entry> files(fs::recursive_directory_iterator(folder), {});
        std::ranges::sort(files, {}, [](const fs::directory_entry &file) { return file.last_write_time(); });
        for (const fs::path &file : files)
            if (const std::string name = file.lexically_relative(folder);
                file.extension() == ".png" && std::ranges::find(names, name) == names.end())
                names.push_back(name);
    }
    return names;
}

// By its upper left corner, in pixels from that of the sheet.
template <class T> Ref<T> place(const Ref<SceneObject> &sheet, glm::ivec2 corner, glm::ivec2 size) {
    const Ref<SceneObject> object = SceneObject::make("piece", sheet);
    Transform &transform = object->transform();
    transform.makeRect();
    transform.setAnchors({0, 1}, {0, 1});
    transform.setPivot({0, 1});
    // Heights count upwards here but downwards in the corner, so {16, 36} is set as {16, -36}.
    transform.setAnchoredPosition({corner.x, -corner.y});
    transform.setSizeDelta(size);
    return object->add<T>();
}

// Says how wide the column is.
int addColumn(const Ref<SceneObject> &sheet, const fs::path &folder, const std::vector<std::string> &names, int left,
              int height) {
    int widest = 0, top = 0;
    for (const std::string &name : names) {
        if (const auto file = Folder(folder).read(name))
            if (const Ref<Texture> whole = Texture::decode(*file)) {
                // Keeps the proportions in whole pixels: 1920 by 1080 at a height of 360 becomes
                // 640 wide.
                const int width = whole->width() * height / whole->height();
                place<RawImage>(sheet, {left, top + captionHeight}, {width, height})
                    ->setTexture(whole->resized(width, height));
                // The sheet shows the resized copy, so the full picture needn't stay in memory
                // while the others are read.
                whole->destroy();
                const Ref<Text> caption = place<Text>(sheet, {left, top}, {width, captionHeight});
                caption->setSize(20);
                caption->setText(name + "  ·  " + folder.filename().string());
                widest = std::max(widest, width);
            }
        // Moves on even if this folder lacks the picture. The empty space keeps each row to one
        // name across the columns.
        top += captionHeight + height;
    }
    return widest;
}

} // namespace

int main(int count, char **arguments) {
    // The minimum keeps the range empty, not reversed, when there are no arguments after the
    // program's name.
    const std::vector<fs::path> folders(arguments + std::min(count, 2), arguments + count);
    // The test for emptiness is needed because all_of is true of an empty list.
    if (folders.empty() || !std::ranges::all_of(folders, [](const fs::path &path) { return fs::is_directory(path); })) {
        std::fprintf(stderr, "usage: contact_sheet SHEET.png FOLDER…\n");
        return 2;
    }
    const std::vector<std::string> names = namesIn(folders);
    // At least one row, as the next line divides by it.
    const int rows = std::max(int(names.size()), 1);
    // Shares the largest sheet among the rows. For 40 rows that is 8176 / 40 = 204, less 36 for
    // the caption, so 168; for 10 rows it would be 781 and is cut to 360.
    const int height = std::clamp((largestSheet - gap) / rows - captionHeight, 1, largestPicture);

    Driver driver;
    const Ref<SceneObject> sheet = SceneObject::make("sheet");
    const Ref<Canvas> canvas = sheet->add<Canvas>();
    // The background takes the largest size because the sheet's own width isn't known until the
    // columns are laid out.
    place<RawImage>(sheet, {0, 0}, {largestSheet, largestSheet})->setColour(Colour::rgb(0x2B2B33));
    // The width so far is also where the next column begins: after a first column of 640 it goes
    // from 16 to 672.
    glm::ivec2 size(gap, rows * (captionHeight + height) + gap);
    for (const fs::path &folder : folders)
        size.x += addColumn(sheet, folder, names, size.x, height) + gap;
    // Screen and canvas get the same size, so that a unit of the canvas is one pixel of the
    // picture.
    Screen::setSize(size);
    canvas->setReferenceResolution(size);
    driver.step(Driver::frameLength);
    return driver.shot(arguments[1]) ? 0 : 1;
}
