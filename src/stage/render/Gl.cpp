/*
 * Wraps the OpenGL state, clears, copies and draws that the drawing code repeats. Colours are
 * taken as premultiplied by their alpha, in blending as in clearing. Draws add to the shared frame
 * counts, which also decide when a flush is due.
 */
#include "stage/render/Gl.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <utility>

#include "vantle/core/Device.h"

namespace Vantle::Gl {

namespace {

void Switch(GLenum capability, bool isOn) { isOn ? glEnable(capability) : glDisable(capability); }

void ApplyBlend(BlendMode mode) {
    Switch(GL_BLEND, mode != BlendMode::Opaque);
    switch (mode) {
        case BlendMode::Opaque: break;
        // The source already contains its alpha: half clear red (.5, 0, 0, .5) over white gives
        // (1, .5, .5).
        case BlendMode::Alpha: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        // The separate factors for alpha here and below keep what the target has.
        case BlendMode::Additive: glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE); break;
        case BlendMode::Multiply:
            // Gives target * (source + 1 - alpha), so a fully clear source changes nothing.
            glBlendFuncSeparate(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
            break;
        // Gives target * (1 + source): black changes nothing and white doubles.
        case BlendMode::Brighten: glBlendFuncSeparate(GL_DST_COLOR, GL_ONE, GL_ZERO, GL_ONE); break;
    }
}

}  // namespace

void Bind(const Surface& surface, const Rect& viewport) {
    glBindFramebuffer(GL_FRAMEBUFFER, surface.Framebuffer);
    glViewport(int(viewport.x), int(viewport.y), int(viewport.width), int(viewport.height));
    glDisable(GL_SCISSOR_TEST);
}

void Clear(const Rect& area, std::optional<Color> color) {
    // A clear ignores the viewport and obeys the scissor and the depth mask, which Apply may have
    // left off.
    glEnable(GL_SCISSOR_TEST);
    glScissor(int(area.x), int(area.y), int(area.width), int(area.height));
    glDepthMask(true);
    if (color) glClearColor(color->r * color->a, color->g * color->a, color->b * color->a, color->a);
    glClear(GL_DEPTH_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
    glDisable(GL_SCISSOR_TEST);
}

void Copy(const Surface& from, const Surface& to) {
    // Must come first, since it binds the target for reading too. It also turns off the scissor,
    // which would clip the copy.
    Bind(to);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.Framebuffer);
    // OpenGL allows no other filter than nearest when depth is copied.
    glBlitFramebuffer(0, 0, from.Width, from.Height, 0, 0, to.Width, to.Height,
                      GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT, GL_NEAREST);
}

void Apply(const RenderState& state) {
    ApplyBlend(state.Blend);
    Switch(GL_CULL_FACE, state.Cull != CullMode::Off);
    glCullFace(state.Cull == CullMode::Front ? GL_FRONT : GL_BACK);
    Switch(GL_DEPTH_TEST, state.Depth != DepthMode::Off);
    glDepthMask(state.Depth == DepthMode::Write);
}

void SetColorWriting(bool isOn) { glColorMask(isOn, isOn, isOn, isOn); }

void SetDepthBias(bool isOn) {
    Switch(GL_POLYGON_OFFSET_FILL, isOn);
    glPolygonOffset(2, 2);
}

void DrawTriangles(size_t firstIndex, size_t indexCount, size_t indexSize) {
    // The offset is in bytes: index 300 of two bytes each starts at 600. The bound vertex array
    // supplies the index buffer.
    glDrawElements(GL_TRIANGLES, GLsizei(indexCount),
                   indexSize == sizeof(uint16_t) ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(firstIndex * indexSize));
    ++Counts().DrawCalls;
    const int before = std::exchange(Counts().Triangles, Counts().Triangles + int(indexCount / 3));
    // A renderer without a GPU paints these while the next are being sent, and keeps them all until then.
    constexpr int TrianglesToFlush = 8'000;
    // True when the count passes a multiple: from 7,900 to 8,100 the quotient goes from 0 to 1.
    if (before / TrianglesToFlush != Counts().Triangles / TrianglesToFlush) Flush();
}

void Flush() {
    if (!Device::Current().Graphics.IsSoftware) return glFlush();
    // Each batch that waits to be painted keeps some megabytes, and more than two make nothing faster.
    static GLsync last = nullptr, oneBefore = nullptr;
    const GLsync now = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    // Moves the fences along by one, so due is the one from two calls ago, and null in the first
    // two calls.
    const GLsync due = std::exchange(oneBefore, std::exchange(last, now));
    // Sends the new fence and the work before it on their way before this thread waits.
    glFlush();
    constexpr GLuint64 LongestWait = 1'000'000'000;
    // The limit is in nanoseconds, so a stuck batch holds up the caller for a second at most.
    if (due) glClientWaitSync(due, 0, LongestWait);
    glDeleteSync(due);
}

ShaderProperties& Values() {
    static ShaderProperties values;
    return values;
}

Graphics::FrameFacts& Counts() {
    static Graphics::FrameFacts counts;
    return counts;
}

Surface SampledSurface::Prepare(int width, int height, int samples) {
    const std::array shape{width, height, samples};
    if (!_framebuffer.Exists() || shape != _shape) {
        // Keeps the count that was asked for, not the one cut to the driver's limit; otherwise a
        // request above the limit would rebuild the buffers each time.
        _shape = shape;
        GLint most = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        // Stays bound after a rebuild but isn't bound otherwise, so callers must bind the result
        // themselves.
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer.Get());
        const auto attach = [&](const GpuName& buffer, GLenum attachment, GLenum format) {
            glBindRenderbuffer(GL_RENDERBUFFER, buffer.Get());
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(samples, most), format, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Get());
        };
        attach(_color, GL_COLOR_ATTACHMENT0, GL_RGBA8);
        attach(_depth, GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT32F);
    }
    return {_framebuffer.Get(), width, height};
}

}  // namespace Vantle::Gl
