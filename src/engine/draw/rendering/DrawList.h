#pragma once

#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace engine {

// Everything that one frame draws, in order: quads in pixels, and the few calls that draw them. Filled anew each frame
// from the elements' kept meshes.
class DrawList {
public:
    // An upright rectangle that clips, in quarters of a pixel.
    struct Clip {
        static constexpr float units = 4; // a pixel
        std::int16_t left, bottom, right, top;
        glm::vec2 low() const { return glm::vec2(left, bottom) / units; } // in pixels
        glm::vec2 high() const { return glm::vec2(right, top) / units; }
        friend bool operator==(const Clip &, const Clip &) = default;
    };
    struct Vertex {
        glm::vec2 position;
        glm::vec2 window;
        std::uint32_t colour;
        Clip clip;
        std::uint8_t texture; // its place in the call; `plain` for none
        std::uint8_t grey;
        std::uint8_t distanceField;
        std::uint8_t smoothEdges; // of a picture or plain rectangle that is turned: its own would be jagged
        // From 0 to 65535. With smooth edges the two say instead how far across and up the picture the corner lies.
        std::uint16_t edge;
        std::uint16_t softness;
    };
    static constexpr int texturesPerCall = 8;
    static constexpr std::uint8_t plain = texturesPerCall;

    // A mask that is turned or has a picture.
    struct MaskPlace {
        glm::mat3x2 toLocal; // from the screen to units from the rectangle's lower left corner
        glm::vec2 size;
        Ref<Sprite> sprite;
        int above; // the next mask outwards, or -1
        friend bool operator==(const MaskPlace &, const MaskPlace &) = default;
    };
    struct Call {
        std::uint32_t firstQuad = 0;
        std::uint32_t quads = 0;
        int mask = -1;
        int textureCount = 0;
        std::array<Ref<Texture>, texturesPerCall> textures;
        friend bool operator==(const Call &, const Call &) = default;
    };

    void fill();

    std::span<const Vertex> vertices() const { return {_vertices.data(), _count}; }
    const std::vector<Call> &calls() const { return _calls; }
    const std::vector<MaskPlace> &masks() const { return _masks; }

    // Whether both draw the same.
    bool matches(const DrawList &other) const;

private:
    // What an object's parents do to its looks.
    struct Surroundings {
        float alpha;
        Clip clip;
        int mask;
    };

    void clear();
    void add(const SceneObject &object, const Surroundings &around);
    void addContent(const SceneObject &object, Surroundings around);
    void add(Graphic &graphic, const Surroundings &around);
    void add(const Mesh &mesh, const Mesh::Run &run, const glm::mat4 &toWorld, Vertex looks, Colour tint);
    // Whether anything is left to see below the mask.
    bool narrow(Surroundings &around, Mask &mask);
    Vertex *extend(std::size_t count);
    void beginCall(int mask);
    std::uint8_t place(const Ref<Texture> &texture);

    Clip _screen{};
    std::vector<Vertex> _vertices;
    std::size_t _count = 0; // of them in use
    std::vector<Call> _calls;
    std::vector<MaskPlace> _masks;
};

} // namespace engine
