#include "engine/draw/rendering/ProcessorScreen.h"

#include "engine/base/Time.h"
#include "engine/draw/rendering/GraphicsCard.h"

#include <GLES3/gl3.h>

namespace engine {

namespace {

struct Area {
    glm::ivec2 low{0}, high{0};
    double pixels() const { return double(high.x - low.x) * double(high.y - low.y); }
};

// The part in whole pixels. One more around it is for what the larger ones cut off.
Area areaOf(const DrawList::Clip &part, glm::ivec2 size, int pixel) {
    if (part.isEmpty())
        return {};
    const float units = DrawList::clipUnits * float(pixel);
    const glm::vec2 low = glm::vec2(part.left, part.bottom) / units, high = glm::vec2(part.right, part.top) / units;
    return {glm::clamp(glm::ivec2(glm::floor(low)) - 1, glm::ivec2(0), size),
            glm::clamp(glm::ivec2(glm::ceil(high)) + 1, glm::ivec2(0), size)};
}

} // namespace

bool ProcessorScreen::show(GraphicsCard &card, const DrawList &list, const DrawList *shown, glm::ivec2 size) {
    DrawList::Parts parts = shown ? list.differenceTo(*shown) : DrawList::wholeScreen;
    double change = 0;
    for (const DrawList::Clip &part : parts)
        change += areaOf(part, size, 1).pixels();
    if (const int pixel = pixelFor(change); pixel != _pixel || size != _size) {
        resize(size, pixel);
        parts = DrawList::wholeScreen;
    } else if (change == 0) {
        return false;
    }

    const glm::ivec2 own = ownSize();
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    glViewport(0, 0, own.x, own.y);
    glEnable(GL_SCISSOR_TEST);
    double pixels = 0;
    for (const DrawList::Clip &part : parts) {
        const Area area = areaOf(part, own, _pixel);
        if (area.pixels() == 0)
            continue;
        glScissor(area.low.x, area.low.y, area.high.x - area.low.x, area.high.y - area.low.y);
        card.draw(list, size);
        pixels += area.pixels();
    }
    glDisable(GL_SCISSOR_TEST);
    // The driver has only taken notes so far, and draws now.
    const double begun = Time::sinceStart();
    glFinish();
    _seconds = _seconds * 0.9 + Time::sinceStart() - begun;
    _pixels = _pixels * 0.9 + pixels;

    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, own.x, own.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    return true;
}

// A single large change is drawn sharply, however long it takes; a movement has to be fluent.
int ProcessorScreen::pixelFor(double change) {
    constexpr double longestDrawing = 0.025; // the game's own work and the way to the display come on top
    constexpr double rest = 0.5;
    const bool isLarge = change * _seconds > longestDrawing * _pixels;
    if (std::exchange(_wasLarge, isLarge) && isLarge)
        _sharpFrom = Time::sinceStart() + rest;
    return Time::sinceStart() < _sharpFrom ? 2 : 1;
}

void ProcessorScreen::resize(glm::ivec2 size, int pixel) {
    if (!_frame) {
        glGenFramebuffers(1, &_frame);
        glGenRenderbuffers(1, &_colours);
    }
    _size = size;
    _pixel = pixel;
    const glm::ivec2 own = ownSize();
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    glBindRenderbuffer(GL_RENDERBUFFER, _colours);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, own.x, own.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _colours);
}

} // namespace engine
