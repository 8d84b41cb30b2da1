#include "tests/programs/Desktop.h"

#include <X11/Xlib.h>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <glm/common.hpp>
#include <stdexcept>
#include <sys/mman.h>
#include <unistd.h>

// Xvfb takes a number that no other display has, and prints it when it is ready.
Desktop::Desktop(const std::string &folder)
    : _server({"Xvfb", "-displayfd", "1", "-screen", "0", std::to_string(size.x) + "x" + std::to_string(size.y) + "x24",
               "-fbdir", folder, "-nolisten", "tcp", "-noreset"}) {
    // Before it may come complaints, such as one about each number that is taken.
    std::optional<std::string> line;
    do
        line = _server.nextLine();
    while (line && (line->empty() || line->find_first_not_of("0123456789") != std::string::npos));
    if (!line)
        throw std::runtime_error("there is no display: " + _server.printed());
    _name = ":" + *line;
    const std::string screen = folder + "/Xvfb_screen0";
    const int file = ::open(screen.c_str(), O_RDONLY | O_CLOEXEC);
    _length = std::filesystem::file_size(screen);
    void *const memory = ::mmap(nullptr, _length, PROT_READ, MAP_SHARED, file, 0);
    ::close(file);
    if (memory == MAP_FAILED)
        throw std::runtime_error("the display can't be seen");
    _screen = static_cast<const std::uint8_t *>(memory);
}

Desktop::~Desktop() {
    ::munmap(const_cast<std::uint8_t *>(_screen), _length);
}

void Desktop::click(glm::ivec2 point) const {
    use({"mousemove", std::to_string(point.x), std::to_string(point.y), "click", "1"});
}

void Desktop::closeWindow() const {
    ::Display *const display = ::XOpenDisplay(_name.c_str());
    if (!display)
        throw std::runtime_error("the display is gone");
    ::Window root{}, parent{}, *windows = nullptr;
    unsigned count = 0;
    ::XQueryTree(display, DefaultRootWindow(display), &root, &parent, &windows, &count);
    ::XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.message_type = ::XInternAtom(display, "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = long(::XInternAtom(display, "WM_DELETE_WINDOW", False));
    for (unsigned i = 0; i < count; ++i) {
        event.xclient.window = windows[i];
        ::XSendEvent(display, windows[i], False, NoEventMask, &event);
    }
    ::XFree(windows);
    ::XCloseDisplay(display);
}

void Desktop::use(std::vector<std::string> words) const {
    words.insert(words.begin(), "xdotool");
    if (Process mouse(words, {{"DISPLAY", _name}}); mouse.end() != 0)
        throw std::runtime_error("the mouse doesn't move: " + mouse.printed());
}

Desktop::Colour Desktop::colourAt(glm::ivec2 point) const {
    const std::uint8_t *const pixel =
        _screen + _length - 4 * std::size_t(size.x * size.y) + 4 * std::size_t(point.y * size.x + point.x);
    return {pixel[2], pixel[1], pixel[0]};
}

std::vector<Desktop::Shape> Desktop::find(Palette palette) const {
    constexpr int grid = 5; // pixels from one that is looked at to the next
    constexpr glm::ivec2 places = size / grid;
    std::vector<bool> counts(std::size_t(places.x * places.y));
    const auto at = [&](glm::ivec2 place) -> std::vector<bool>::reference {
        return counts[std::size_t(place.y * places.x + place.x)];
    };
    for (glm::ivec2 place{0, 0}; place.x < places.x; ++place.x)
        for (place.y = 0; place.y < places.y; ++place.y)
            at(place) = palette(colourAt(place * grid));

    std::vector<Shape> shapes;
    for (glm::ivec2 start{0, 0}; start.x < places.x; ++start.x)
        for (start.y = 0; start.y < places.y; ++start.y) {
            Shape shape{start * grid, start * grid};
            std::vector<glm::ivec2> open;
            const auto add = [&](glm::ivec2 place) {
                if (place.x < 0 || place.y < 0 || place.x >= places.x || place.y >= places.y || !at(place))
                    return;
                at(place) = false;
                open.push_back(place);
            };
            for (add(start); !open.empty();) {
                const glm::ivec2 place = open.back();
                open.pop_back();
                shape.low = glm::min(shape.low, place * grid);
                shape.high = glm::max(shape.high, place * grid);
                for (const glm::ivec2 step : {glm::ivec2(1, 0), {-1, 0}, {0, 1}, {0, -1}})
                    add(place + step);
            }
            if (shape.low != shape.high)
                shapes.push_back(shape);
        }
    return shapes;
}
