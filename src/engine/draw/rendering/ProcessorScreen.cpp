#include "engine/draw/rendering/ProcessorScreen.h"

#include "engine/base/Time.h"
#include "engine/draw/rendering/ChangedParts.h"
#include "engine/draw/rendering/GraphicsCard.h"

#include <GLES3/gl3.h>

namespace engine {

bool ProcessorScreen::show(GraphicsCard &card, const DrawList &list, const DrawList *shown, glm::ivec2 size) {
    ChangedParts parts(shown, list, size);
    if (const int pixel = pixelFor(parts.area(), size); pixel != _pixel || size != _size) {
        resize(size, pixel);
        parts = ChangedParts(nullptr, list, size);
    } else if (parts.area() == 0) {
        return false;
    }

    const glm::ivec2 own = ownSize();
    glBindFramebuffer(GL_FRAMEBUFFER, _frame);
    glViewport(0, 0, own.x, own.y);
    glEnable(GL_SCISSOR_TEST);
    double pixels = 0;
    for (const ChangedParts::Part &part : parts) {
        if (part.isEmpty())
            continue;
        // One more around it is for what the larger ones cut off.
        const glm::ivec2 low = glm::max(glm::ivec2(glm::floor(part.low / float(_pixel))) - 1, 0);
        const glm::ivec2 extent = glm::min(glm::ivec2(glm::ceil(part.high / float(_pixel))) + 1, own) - low;
        glScissor(low.x, low.y, extent.x, extent.y);
        card.draw(list, size);
        pixels += double(extent.x) * double(extent.y);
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
int ProcessorScreen::pixelFor(double change, glm::ivec2 size) {
    constexpr double longestDrawing = 0.025; // the game's own work and the way to the display come on top
    constexpr double rest = 0.5, patience = 2.5;
    const double now = Time::sinceStart();
    const auto takesLonger = [&](double time) { return change * _seconds > time * _pixels; };
    // What moves in the lobby is larger at one time than at another. So that the screen doesn't change to and fro, a
    // sharp movement may take a little longer, and a coarse one that could be sharp has to stay so small for a while.
    const bool isTooLarge = takesLonger(_pixel == 1 ? longestDrawing * 1.2 : longestDrawing);
    const bool isLarge = isTooLarge || (_pixel > 1 && takesLonger(longestDrawing * 0.7));
    if (std::exchange(_wasLarge, isLarge) && isLarge) {
        if (isTooLarge)
            _coarseUntil = now + patience;
        _sharpFrom = std::min(now + rest, _coarseUntil);
    }
    const int coarse = std::max(2, std::min(size.x / 960, size.y / 540)); // as large as text allows
    return now < _sharpFrom ? coarse : 1;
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
