#pragma once

#include <array>
#include <optional>
#include <vector>

#include "stage/render/Texture.h"
#include "vantle/math/Vector3.h"

namespace Vantle {

// The quads that a widget is made of, in its object's space.
struct UIGeometry {
    struct Vertex {
        Vector3 Position;
        Vector2 Uv;
        Color32 Color;  // without the widget's alpha
    };
    // Quads in a row that show the same texture. Only what is drawn owns it, so that hidden widgets hold no
    // pictures.
    struct Run {
        std::weak_ptr<Vantle::Texture> Texture;
        int FirstVertex = 0, EndVertex = 0;
    };
    // From the lower left to the upper right.
    struct Span {
        Vector2 Min, Max;

        Vector2 Size() const { return Max - Min; }
        // From (0, 0) at Min to (1, 1) at Max.
        Vector2 At(Vector2 fraction) const { return Min + Size().Scaled(fraction); }
        Span Part(const Span& fractions) const { return {At(fractions.Min), At(fractions.Max)}; }
    };

    std::optional<Span> Solid;     // where it hides all behind it
    std::vector<Vertex> Vertices;  // four a quad: lower left, upper left, upper right, lower right
    std::vector<Run> Runs;

    void Clear();
    void AddQuad(const TexturePtr& texture, const std::array<Vertex, 4>& corners);
    // An empty place adds nothing.
    void AddQuad(const TexturePtr& texture, const Span& place, const Span& uv, Color32 color);
};

}  // namespace Vantle
