// Puts the assets of a build together: atlas ASSETS OUTPUT EMOJI_FONT. The pictures below ASSETS/sprites,
// ASSETS/textures and the bundles become the pages of an atlas with one index; all other folders but the recipes of
// sounds are linked as they are. Only pictures that changed are drawn again.

#include "tools/atlas/EmojiSheet.h"
#include "tools/atlas/Page.h"
#include "tools/atlas/Picture.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <stdexcept>
#include <thread>

namespace fs = std::filesystem;
using namespace atlas;

// Numbers within names count as numbers: coin2 comes before coin10.
static bool comesBefore(const std::string &left, const std::string &right) {
    std::size_t i = 0, j = 0;
    const auto digit = [](char letter) { return letter >= '0' && letter <= '9'; };
    while (i < left.size() && j < right.size()) {
        if (digit(left[i]) && digit(right[j])) {
            std::size_t leftEnd = i, rightEnd = j;
            const unsigned long leftNumber = std::stoul(left.substr(i), &leftEnd);
            const unsigned long rightNumber = std::stoul(right.substr(j), &rightEnd);
            if (leftNumber != rightNumber)
                return leftNumber < rightNumber;
            i += leftEnd;
            j += rightEnd;
        } else if (left[i] != right[j]) {
            return left[i] < right[j];
        } else {
            ++i, ++j;
        }
    }
    return left.size() - i < right.size() - j;
}

static std::vector<Picture> findPictures(const fs::path &assets, const fs::path &emojiFont, const fs::path &drawn) {
    std::vector<Picture> pictures;
    const auto add = [&](const fs::path &folder, const fs::path &root) {
        for (const fs::directory_entry &entry : fs::recursive_directory_iterator(folder)) {
            const fs::path ending = entry.path().extension();
            const std::string name = entry.path().lexically_relative(root).replace_extension();
            if (ending == ".svg" || ending == ".png")
                pictures.emplace_back(entry.path(), name, drawn);
            else if (ending == ".glyphs")
                std::ranges::move(emojiPictures(entry.path(), name, emojiFont, drawn), std::back_inserter(pictures));
        }
    };
    add(assets / "sprites", assets / "sprites");
    add(assets / "textures", assets);
    add(assets / "bundles", assets);
    std::sort(pictures.begin(), pictures.end(),
              [](const Picture &a, const Picture &b) { return comesBefore(a.name(), b.name()); });
    return pictures;
}

// Does the work for each, on all cores. Says false when one of them fails.
template <class Each, class Work> static bool inParallel(std::vector<Each> &all, Work work) {
    std::atomic<std::size_t> next = 0;
    std::atomic<bool> good = true;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.emplace_back([&] {
            for (std::size_t index; (index = next++) < all.size();)
                try {
                    work(all[index]);
                } catch (const std::exception &error) {
                    std::fprintf(stderr, "%s\n", error.what());
                    good = false;
                }
        });
    workers.clear();
    return good;
}

// A failure names the file.
static void load(Picture &picture) {
    try {
        picture.load();
    } catch (const std::exception &error) {
        throw std::runtime_error(picture.file().string() + ": " + error.what());
    }
}

// The first screens of the game show these pictures.
static std::set<std::string> readNames(const fs::path &file) {
    std::ifstream lines(file);
    return {std::istream_iterator<std::string>(lines), {}};
}

// A screen needs whole pages for the few pictures that it takes from them, so they are small. What nearly every screen
// or every card game shows lies on larger ones, which make for fewer draw calls.
static int sideOfPages(const std::string &room) {
    if (room == "cards" || room == "table")
        return 2048;
    return room == "ui" || room == "icons" || room == "powerups" ? 1024 : 512;
}

// Pictures of one room share pages. Large ones are loaded alone, and a texture needs a page of its own to repeat. Those
// of the start share pages too: the game is there sooner when it needn't unpack all of their rooms.
static std::vector<Page> pack(std::vector<Picture> &pictures, const std::set<std::string> &ofStart) {
    std::map<std::string, std::vector<Picture *>> rooms;
    std::vector<Page> pages;
    for (Picture &picture : pictures) {
        const std::string folder = picture.name().substr(0, picture.name().find('/'));
        const std::string room = ofStart.contains(picture.name()) ? "start" : folder;
        if (room == "textures" || !Page::hasRoomFor(picture, sideOfPages(room))) {
            picture.setPlace(pages.size(), 0, 0);
            pages.push_back(Page::holding(picture));
        } else {
            rooms[room].push_back(&picture);
        }
    }
    for (auto &[room, content] : rooms)
        Page::fill(room, content, sideOfPages(room), pages);
    return pages;
}

static void writeIndex(const fs::path &file, const std::vector<Picture> &pictures, const std::vector<Page> &pages) {
    std::ofstream index(file);
    for (const Page &page : pages)
        index << "page " << page.name() << ' ' << page.width() << ' ' << page.height() << '\n';
    for (const Picture &picture : pictures)
        index << "sprite " << picture.name() << ' ' << picture.description() << '\n';
}

// Whether the index is younger than these files and all pictures, and names exactly these.
static bool isFresh(const fs::path &index, const std::vector<Picture> &pictures, const std::vector<fs::path> &others) {
    const auto isYounger = [&](const fs::path &file) { return fs::last_write_time(file) > fs::last_write_time(index); };
    if (!fs::exists(index) || std::ranges::any_of(others, isYounger))
        return false;
    std::vector<std::string> names;
    std::ifstream lines(index);
    for (std::string word, name; lines >> word >> name; lines.ignore(10000, '\n'))
        if (word == "sprite")
            names.push_back(name);
    return std::equal(names.begin(), names.end(), pictures.begin(), pictures.end(),
                      [](const std::string &name, const Picture &picture) { return name == picture.name(); }) &&
           std::all_of(pictures.begin(), pictures.end(), [&](const Picture &picture) {
               return fs::last_write_time(picture.file()) < fs::last_write_time(index);
           });
}

// Pictures and the recipes of sounds: the game gets what is made from them.
static bool isSource(const fs::path &folder) {
    return folder == "sprites" || folder == "textures" || folder == "sounds";
}

static void linkOthers(const fs::path &assets, const fs::path &output) {
    for (const fs::directory_entry &entry : fs::directory_iterator(output))
        if (entry.is_symlink() && (!fs::exists(entry.path()) || isSource(entry.path().filename())))
            fs::remove(entry.path());
    for (const fs::directory_entry &entry : fs::directory_iterator(assets)) {
        const fs::path link = output / entry.path().filename();
        if (!isSource(entry.path().filename()) && !fs::exists(link))
            fs::create_symlink(fs::absolute(entry.path()), link);
    }
}

int main(int count, char **arguments) {
    if (count != 4) {
        std::fprintf(stderr, "usage: atlas ASSETS OUTPUT EMOJI_FONT\n");
        return 2;
    }
    const fs::path assets = arguments[1], output = arguments[2], sprites = output / "sprites";
    const fs::path drawn = output.parent_path() / "drawnSprites", index = sprites / "atlas.txt";
    const fs::path namesOfStart = assets / "sprites" / "start.txt";
    try {
        fs::create_directories(sprites);
        linkOthers(assets, output);
        std::vector<Picture> pictures = findPictures(assets, arguments[3], drawn);
        if (isFresh(index, pictures, {fs::canonical("/proc/self/exe"), namesOfStart}))
            return 0;
        if (!inParallel(pictures, load))
            return 1;
        std::vector<Page> pages = pack(pictures, readNames(namesOfStart));
        for (const fs::directory_entry &old : fs::directory_iterator(sprites))
            fs::remove(old.path());
        if (!inParallel(pages, [&](const Page &page) { page.write(sprites); }))
            return 1;
        writeIndex(index, pictures, pages);
        std::printf("%zu pictures on %zu pages\n", pictures.size(), pages.size());
    } catch (const std::exception &error) {
        std::fprintf(stderr, "atlas: %s\n", error.what());
        return 1;
    }
}
