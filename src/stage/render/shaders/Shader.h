#pragma once

#include <memory>
#include <string>

#include "common/core/Enum.h"
#include "stage/render/shaders/ShaderProperties.h"

namespace Vantle {

class ShaderProgram;

// Shaders put out colours that are multiplied by their opacity. Brighten multiplies what is there by 1 +
// colour.
ENUM(BlendMode, int, Opaque, Alpha, Additive, Multiply, Brighten)
ENUM(CullMode, int, Off, Back, Front)
ENUM(DepthMode, int, Off, Test, Write)  // Write tests too

// Lower queues are drawn first.
struct RenderQueue {
    static constexpr int Background = 1000, Geometry = 2000, Transparent = 3000, Overlay = 4000;
    static constexpr int LastOpaque = 2500;
};

struct RenderState {
    BlendMode Blend = BlendMode::Opaque;
    CullMode Cull = CullMode::Back;  // a triangle's front is the side from which it runs clockwise
    DepthMode Depth = DepthMode::Write;
    int Queue = RenderQueue::Geometry;
};

// Keywords that the drawing code defines for shaders, beside a material's own.
enum class ShaderFeatures : unsigned {
    None = 0,
    Fine = 1,       // FINE: the quality level can afford more
    GlobalFog = 2,  // GLOBALFOG
    Outdoors = 4,   // OUTDOORS: the camera has an Atmosphere
    Posed = 8,      // POSED: bones bend the mesh
    Piece = 16,     // PIECE: the model is no scenery
    Small = 32,     // SMALL: and isn't seen from near
};
ENUM_FLAGS(ShaderFeatures)

// The GLSL file content/shaders/NAME.glsl, which holds both stages; Unlit.glsl is the example. Beyond GLSL:
//     #pragma Blend Alpha              also Cull, Depth and Queue: the state that its materials start with
//     #include "lib/Mesh.glsl"
//     uniform vec4 _Color = vec4(1);   a property: one a line, its name beginning with "_"
// VERTEX is defined for the vertex stage, and so is each keyword of the material.
class Shader {
public:
    Shader(std::string name, std::string_view source);
    ~Shader();

    // Lasts for the whole run. Null when there is none.
    static const Shader* Find(std::string_view name);
    // Values for all materials that don't set their own: Shader::Globals().SetFloat("_TimeOfDayBlend", 1).
    static ShaderProperties& Globals();

    const std::string& Name() const { return _name; }
    const RenderState& State() const { return _state; }
    const ShaderProperties& Defaults() const { return _defaults; }

    // Compiled on first use. For the drawing code.
    ShaderProgram& Program(const std::vector<std::string>& keywords, ShaderFeatures features) const;

private:
    void ReadSource(std::string_view source, int depth);
    void ReadPragma(std::string_view line);
    void ReadProperty(std::string_view line);

    std::string _name, _text;
    RenderState _state;
    ShaderProperties _defaults;
    ShaderFeatures _usedFeatures = ShaderFeatures::None;
    mutable std::vector<std::unique_ptr<ShaderProgram>> _programs;
};

}  // namespace Vantle
