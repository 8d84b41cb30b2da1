#include "engine/draw/rendering/GraphicsCard.h"

#include "engine/base/Log.h"
#include "engine/device/Window.h"
#include "engine/text/GlyphAtlas.h"

#include <GLES3/gl3.h>
#include <cstddef>
#include <stdexcept>

#ifdef __SANITIZE_ADDRESS__
// The graphics driver now and then loses some memory of its own. The search for leaks passes over that.
extern "C" const char *__lsan_default_suppressions() {
    return "leak:libgallium";
}
#endif

namespace engine {

namespace {

// Masks with a picture or a turn that lie within one another. Upright rectangles don't count.
constexpr int nestedMasks = 4;

constexpr const char *vertexShader = R"(
uniform vec2 screen;

layout(location = 0) in vec2 position;
layout(location = 1) in vec2 window;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 clip;
layout(location = 4) in uvec4 looks; // texture, grey, distance field, smooth edges
layout(location = 5) in vec2 edge;   // of a distance field: where it lies, how softly it fades; see the list for others

out vec2 place;
out vec2 texel;
out vec2 across;
out vec4 tint;
flat out vec4 bounds;
flat out int slot;
flat out float grey;
flat out vec3 field;
flat out int smoothEdges;

void main() {
    place = position;
    texel = window;
    across = edge;
    tint = vec4(colour.rgb * colour.a, colour.a);
    bounds = clip / 4.0;
    slot = int(looks.x);
    grey = float(looks.y) / 255.0;
    field = vec3(float(looks.z), edge);
    smoothEdges = int(looks.w);
    gl_Position = vec4(position / screen * 2.0 - 1.0, 0.0, 1.0);
}
)";

constexpr const char *fragmentShader = R"(
uniform sampler2D textures[8];

in vec2 place;
in vec2 texel;
in vec2 across;
in vec4 tint;
flat in vec4 bounds;
flat in int slot;
flat in float grey;
flat in vec3 field;
flat in int smoothEdges;

out vec4 result;

vec4 picture() {
#ifdef ONE_TEXTURE
    return slot < 8 ? texture(textures[0], texel) : vec4(1.0);
#else
    switch (slot) {
        case 0: return texture(textures[0], texel);
        case 1: return texture(textures[1], texel);
        case 2: return texture(textures[2], texel);
        case 3: return texture(textures[3], texel);
        case 4: return texture(textures[4], texel);
        case 5: return texture(textures[5], texel);
        case 6: return texture(textures[6], texel);
        case 7: return texture(textures[7], texel);
    }
    return vec4(1.0);
#endif
}

// How much of this pixel lies between two corners.
float covered(vec2 fromLow, vec2 fromHigh) {
    vec2 part = clamp(fromLow + 0.5, 0.0, 1.0) * clamp(fromHigh + 0.5, 0.0, 1.0);
    return part.x * part.y;
}

#ifdef MASKED
uniform int maskCount;
uniform mat3x2 maskToLocal[4];
uniform vec2 maskSize[4];
uniform vec4 maskWindow[4];       // no width: a plain rectangle
uniform vec4 maskBorder[4];       // left, bottom, right, top in the mask's units
uniform vec4 maskWindowBorder[4]; // the same in parts of the picture
uniform sampler2D masks[4];

// Where a nine-slice shows what, along one axis.
float sliced(float at, float size, float low, float high, float lowPart, float highPart) {
    if (at < low)
        return at / low * lowPart;
    if (at > size - high)
        return 1.0 - (size - at) / high * highPart;
    return mix(lowPart, 1.0 - highPart, (at - low) / max(size - low - high, 0.001));
}

float maskPicture(int i, vec2 part) {
    vec2 at = maskWindow[i].xy + vec2(part.x, 1.0 - part.y) * maskWindow[i].zw;
    switch (i) {
        case 0: return texture(masks[0], at).a;
        case 1: return texture(masks[1], at).a;
        case 2: return texture(masks[2], at).a;
    }
    return texture(masks[3], at).a;
}

float masked() {
    float open = 1.0;
    for (int i = 0; i < maskCount; ++i) {
        vec2 at = maskToLocal[i] * vec3(place, 1.0);
        vec2 size = maskSize[i], unit = vec2(length(maskToLocal[i][0]), length(maskToLocal[i][1]));
        open *= covered(at / unit, (size - at) / unit);
        if (maskWindow[i].z > 0.0) {
            vec4 border = maskBorder[i], parts = maskWindowBorder[i];
            at = clamp(at, vec2(0.0), size);
            open *= maskPicture(i, vec2(sliced(at.x, size.x, border.x, border.z, parts.x, parts.z),
                                        sliced(at.y, size.y, border.y, border.w, parts.y, parts.w)));
        }
    }
    return open;
}
#endif

#ifdef PICTURE
void main() {
    result = picture() * tint;
}
#else
void main() {
    vec4 colour = picture();
    if (field.x > 0.0) {
        // How much the field changes over one pixel. Its own slope would be wrong halfway between two strokes.
        float sharp = max(length(vec2(dFdx(texel.x), dFdy(texel.x))) * FIELD_SLOPE, 0.0001);
        // A soft edge fades outwards, at most to where the field ends: else the quad would show as a box.
        float soft = clamp(field.y - sharp * 0.5, 0.0, field.z);
        colour = vec4(clamp((colour.a - field.y + sharp * 0.5 + soft) / (sharp + soft), 0.0, 1.0));
    }
    if (smoothEdges != 0) {
        vec2 perPixel = dFdx(across) * dFdx(across) + dFdy(across) * dFdy(across);
        vec2 inside = min(min(across, 1.0 - across) * inversesqrt(max(perPixel, 1e-12)), 1.0);
        colour *= max(inside.x, 0.0) * max(inside.y, 0.0);
    }
    colour *= tint;
    colour.rgb = mix(colour.rgb, vec3(dot(colour.rgb, vec3(0.299, 0.587, 0.114))), grey);
    colour *= covered(place - bounds.xy, bounds.zw - place);
#ifdef MASKED
    colour *= masked();
#endif
    result = colour;
}
#endif
)";

unsigned compile(GLenum kind, const char *source, const char *defines) {
    const char *const parts[] = {"#version 300 es\nprecision highp float;\nprecision highp int;\n", defines, source};
    const unsigned shader = glCreateShader(kind);
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    return shader;
}

// Sampler names are set once: the calls' textures first, then the masks'.
void nameUnits(unsigned program, const char *samplers, int first, int count) {
    std::vector<GLint> units;
    for (int i = 0; i < count; ++i)
        units.push_back(first + i);
    glUniform1iv(glGetUniformLocation(program, samplers), count, units.data());
}

void bind(int unit, const Ref<Texture> &texture) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, texture ? texture->name() : 0);
}

} // namespace

GraphicsCard &GraphicsCard::get() {
    static std::unique_ptr<GraphicsCard> card;
    if (!card || card->_life != Window::contextLife())
        card.reset(new GraphicsCard);
    return *card;
}

static bool isDrawnByProcessor() {
    const auto *const name = reinterpret_cast<const char *>(glGetString(GL_RENDERER));
    return name && std::string_view(name).find("llvmpipe") != std::string_view::npos;
}

GraphicsCard::GraphicsCard() : _life(Window::contextLife()), _isProcessor(isDrawnByProcessor()), _plain(link("PLAIN")) {
    if (_isProcessor)
        _picture = link("PICTURE");
    glGenVertexArrays(1, &_arrangement);
    glGenBuffers(1, &_vertices);
    glGenBuffers(1, &_indices);
    glBindVertexArray(_arrangement);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);

    using Vertex = DrawList::Vertex;
    const auto at = [](std::size_t offset) { return reinterpret_cast<const void *>(offset); };
    for (unsigned i = 0; i < 6; ++i)
        glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, window)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, colour)));
    glVertexAttribPointer(3, 4, GL_SHORT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, clip)));
    glVertexAttribIPointer(4, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), at(offsetof(Vertex, texture)));
    glVertexAttribPointer(5, 2, GL_UNSIGNED_SHORT, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, edge)));
}

GraphicsCard::Program GraphicsCard::link(const char *kind) const {
    const std::string defines = "#define FIELD_SLOPE " + std::to_string(GlyphAtlas::slope) + "\n#define " + kind +
                                "\n" + (_isProcessor ? "#define ONE_TEXTURE\n" : "");
    const unsigned program = glCreateProgram();
    for (const unsigned shader : {compile(GL_VERTEX_SHADER, vertexShader, defines.c_str()),
                                  compile(GL_FRAGMENT_SHADER, fragmentShader, defines.c_str())}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) {
        std::string message(2000, ' ');
        glGetProgramInfoLog(program, GLsizei(message.size()), nullptr, message.data());
        throw std::runtime_error("the shader doesn't suit this device: " + message);
    }
    const auto uniform = [program](const char *name) { return glGetUniformLocation(program, name); };
    glUseProgram(program);
    nameUnits(program, "textures", 0, _isProcessor ? 1 : DrawList::texturesPerCall);
    nameUnits(program, "masks", DrawList::texturesPerCall, nestedMasks);
    return {program,
            uniform("screen"),
            uniform("maskCount"),
            uniform("maskToLocal"),
            uniform("maskSize"),
            uniform("maskWindow"),
            uniform("maskBorder"),
            uniform("maskWindowBorder")};
}

void GraphicsCard::growIndices(std::size_t quads) {
    if (quads <= _indexedQuads)
        return;
    _indexedQuads = std::max<std::size_t>(quads * 3 / 2, 4096);
    std::vector<std::uint32_t> indices;
    indices.reserve(_indexedQuads * 6);
    for (std::uint32_t corner = 0; corner < _indexedQuads * 4; corner += 4)
        for (const std::uint32_t index : {0, 1, 2, 0, 2, 3})
            indices.push_back(corner + index);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(indices[0])), indices.data(),
                 GL_STATIC_DRAW);
}

bool GraphicsCard::show(const DrawList &list, const DrawList *shown, glm::ivec2 size) {
    if (_isProcessor)
        return _processorScreen.show(*this, list, shown, size);
    if (shown && list.matches(*shown))
        return false;
    glViewport(0, 0, size.x, size.y);
    draw(list, size);
    return true;
}

void GraphicsCard::draw(const DrawList &list, glm::ivec2 size) {
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    if (list.vertices().empty())
        return;
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(_arrangement);
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    growIndices(list.vertices().size() / 4);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(list.vertices().size_bytes()), list.vertices().data(), GL_STREAM_DRAW);

    _screen = size;
    _inUse = nullptr;
    int mask = -1;
    for (const DrawList::Call &call : list.calls()) {
        if (call.quads == 0)
            continue;
        if (call.mask >= 0 && !_masked.name)
            _masked = link("MASKED");
        use(call.mask >= 0 ? _masked : _plain);
        if (call.mask != mask && call.mask >= 0)
            setMasks(list, call.mask);
        mask = call.mask;
        if (_isProcessor) {
            drawByKind(list, call);
            continue;
        }
        for (int i = 0; i < call.textureCount; ++i)
            bind(i, call.textures[std::size_t(i)]);
        drawQuads(call.firstQuad, call.quads);
    }
    Texture::finishDrawing();
}

void GraphicsCard::use(const Program &program) {
    if (std::exchange(_inUse, &program) == &program)
        return;
    glUseProgram(program.name);
    glUniform2f(program.screen, _screen.x, _screen.y);
}

// Neither a letter nor grey, turned or cut: the shader has no more to do than to look the picture up.
bool GraphicsCard::isMerePicture(const DrawList::Vertex *corners) const {
    if (corners->distanceField || corners->smoothEdges || corners->grey)
        return false;
    // What is cut fades over half a pixel; the screen's own border cuts nothing.
    const glm::vec2 low = corners->clip.low(), high = corners->clip.high();
    return std::all_of(corners, corners + 4, [&](const DrawList::Vertex &corner) {
        const glm::vec2 at = corner.position;
        return (low.x <= 0 || at.x >= low.x + 0.5f) && (low.y <= 0 || at.y >= low.y + 0.5f) &&
               (high.x >= _screen.x || at.x <= high.x - 0.5f) && (high.y >= _screen.y || at.y <= high.y - 0.5f);
    });
}

// A processor that plays the graphics card would read all eight textures for every pixel, but doesn't mind many calls.
void GraphicsCard::drawByKind(const DrawList &list, const DrawList::Call &call) {
    const auto cornersOf = [&](std::uint32_t quad) { return &list.vertices()[std::size_t(quad) * 4]; };
    const auto isPicture = [&](std::uint32_t quad) { return call.mask < 0 && isMerePicture(cornersOf(quad)); };
    const std::uint32_t end = call.firstQuad + call.quads;
    for (std::uint32_t quad = call.firstQuad; quad < end;) {
        const std::uint32_t first = quad;
        const bool arePictures = isPicture(first);
        std::uint8_t texture = DrawList::plain;
        do {
            const std::uint8_t next = cornersOf(quad)->texture;
            if (next != DrawList::plain && texture != DrawList::plain && next != texture)
                break;
            texture = std::min(texture, next);
        } while (++quad < end && isPicture(quad) == arePictures);
        if (texture != DrawList::plain)
            bind(0, call.textures[texture]);
        use(arePictures ? _picture : call.mask < 0 ? _plain : _masked);
        drawQuads(first, quad - first);
    }
}

void GraphicsCard::drawQuads(std::uint32_t first, std::uint32_t count) {
    const std::size_t firstIndex = std::size_t(first) * 6;
    glDrawElements(GL_TRIANGLES, GLsizei(count * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void *>(firstIndex * sizeof(std::uint32_t)));
}

void GraphicsCard::setMasks(const DrawList &list, int innermost) {
    glm::mat3x2 toLocal[nestedMasks];
    glm::vec2 sizes[nestedMasks];
    glm::vec4 windows[nestedMasks], borders[nestedMasks], windowBorders[nestedMasks];
    int count = 0;
    for (int index = innermost; index >= 0; index = list.masks()[std::size_t(index)].above) {
        if (count == nestedMasks) {
            log::warning("more than four turned or shaped masks lie within one another: the outer ones don't clip");
            break;
        }
        const DrawList::MaskPlace &mask = list.masks()[std::size_t(index)];
        toLocal[count] = mask.toLocal;
        sizes[count] = mask.size;
        windows[count] = borders[count] = windowBorders[count] = glm::vec4(0);
        if (const Sprite *sprite = mask.sprite.get(); sprite && sprite->texture) {
            const glm::vec4 border = sprite->border;
            const glm::vec2 together(border.x + border.z, border.y + border.w);
            const glm::vec2 shrink = glm::min(glm::vec2(1), mask.size / glm::max(together, 0.001f));
            windows[count] = {sprite->window.x, sprite->window.y, sprite->window.width, sprite->window.height};
            borders[count] = border * glm::vec4(shrink, shrink);
            windowBorders[count] = border / glm::max(glm::vec4(sprite->size, sprite->size), 0.001f);
            bind(DrawList::texturesPerCall + count, sprite->texture);
        }
        ++count;
    }
    glUniform1i(_masked.maskCount, count);
    glUniformMatrix3x2fv(_masked.maskToLocal, count, GL_FALSE, &toLocal[0][0][0]);
    glUniform2fv(_masked.maskSize, count, &sizes[0][0]);
    glUniform4fv(_masked.maskWindow, count, &windows[0][0]);
    glUniform4fv(_masked.maskBorder, count, &borders[0][0]);
    glUniform4fv(_masked.maskWindowBorder, count, &windowBorders[0][0]);
}

Pixels GraphicsCard::drawToPixels(const DrawList &list, glm::ivec2 size) {
    unsigned frame = 0, colours = 0;
    glGenFramebuffers(1, &frame);
    glGenRenderbuffers(1, &colours);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glBindRenderbuffer(GL_RENDERBUFFER, colours);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, colours);
    glViewport(0, 0, size.x, size.y);
    draw(list, size);

    Pixels pixels{size.x, size.y, 4, {}};
    const std::size_t row = std::size_t(size.x) * 4;
    pixels.bytes.resize(row * std::size_t(size.y));
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
    for (std::size_t top = 0, bottom = std::size_t(size.y) - 1; top < bottom; ++top, --bottom)
        std::swap_ranges(&pixels.bytes[top * row], &pixels.bytes[top * row] + row, &pixels.bytes[bottom * row]);

    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDeleteRenderbuffers(1, &colours);
    glDeleteFramebuffers(1, &frame);
    return pixels;
}

} // namespace engine
