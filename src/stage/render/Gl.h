#pragma once

#include <optional>

#include "stage/render/Graphics.h"
#include "stage/render/RenderTexture.h"
#include "stage/render/shaders/Shader.h"
#include "vantle/math/Rect.h"

// The few things that the drawing code asks of OpenGL again and again.
namespace Vantle::Gl {

// A window or a texture that can be drawn into.
struct Surface {
    unsigned Framebuffer = 0;
    int Width = 0, Height = 0;

    static Surface Of(const RenderTexture& t) { return {t.Framebuffer(), t.Width(), t.Height()}; }
    Rect Whole() const { return {0, 0, float(Width), float(Height)}; }
};

void Bind(const Surface& surface, const Rect& viewport);
inline void Bind(const Surface& surface) { Bind(surface, surface.Whole()); }
// The depth of that part of the bound surface, and its colour too if there is one.
void Clear(const Rect& area, std::optional<Color> color);
// Colour and depth. It leaves the second one bound.
void Copy(const Surface& from, const Surface& to);

void Apply(const RenderState& state);
void SetColorWriting(bool isOn);
// Pushes depths away, so that a surface doesn't shade itself.
void SetDepthBias(bool isOn);
// An index has two or four bytes.
void DrawTriangles(size_t firstIndex, size_t indexCount, size_t indexSize = sizeof(uint32_t));
// Lets a software rasteriser begin while more is being sent.
void Flush();

// The uniforms that the drawing code sets, whose names don't begin with "_".
ShaderProperties& Values();
Graphics::FrameFacts& Counts();

// A surface with several samples a pixel, to be copied into a texture.
class SampledSurface {
public:
    // Made anew when the size or the count changes.
    Surface Prepare(int width, int height, int samples);

private:
    GpuName _framebuffer{GpuName::Kind::Framebuffer};
    GpuName _color{GpuName::Kind::Renderbuffer}, _depth{GpuName::Kind::Renderbuffer};
    std::array<int, 3> _shape{};
};

}  // namespace Vantle::Gl
