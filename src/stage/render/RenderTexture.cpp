/*
 * Makes textures that can be drawn into and lends temporary ones from a pool. GetTemporary returns
 * a shared pointer, and letting go of it is enough to give the texture back. TrimPool ages the
 * free ones and is meant to run once a frame, as it counts its own calls. OpenGL's framebuffer is
 * made when it is first asked for.
 */
#include "stage/render/RenderTexture.h"

#include <epoxy/gl.h>

#include "stage/render/Gl.h"

namespace Vantle {

namespace {

constexpr int FramesKeptInPool = 120;

struct PooledTexture {
    RenderTexturePtr Texture;
    int IdleFrames = 0;

    // The one pointer left is the pool's own.
    bool IsFree() const { return Texture.use_count() == 1; }
};

std::vector<PooledTexture> texturePool;

}  // namespace

RenderTexture::RenderTexture(int width, int height, bool hasDepth)
    : Texture(width, height, TextureFormat::Rgba8, WithoutPixels()) {
    if (!hasDepth) return;
    _depth.reset(new Texture(width, height, TextureFormat::Depth, WithoutPixels()));
    _depth->SetFilter(FilterMode::Point);
}

RenderTexture::RenderTexture(int size, ForShadows)
    : Texture(size, size, TextureFormat::Shadow, WithoutPixels()) {}

RenderTexturePtr RenderTexture::GetTemporary(int width, int height, bool hasDepth) {
    for (PooledTexture& pooled : texturePool) {
        const RenderTexture& texture = *pooled.Texture;
        if (pooled.IsFree() && texture.Width() == width && texture.Height() == height &&
            (texture._depth != nullptr) == hasDepth) {
            // The texture still holds what its last user drew, as nothing is cleared here.
            pooled.IdleFrames = 0;
            return pooled.Texture;
        }
    }
    return texturePool.emplace_back(std::make_shared<RenderTexture>(width, height, hasDepth)).Texture;
}

void RenderTexture::TrimPool() {
    for (PooledTexture& pooled : texturePool) pooled.IdleFrames = pooled.IsFree() ? pooled.IdleFrames + 1 : 0;
    // A texture goes at the 121st call in a row that finds it free; being in use starts the count
    // anew.
    std::erase_if(texturePool,
                  [](const PooledTexture& pooled) { return pooled.IdleFrames > FramesKeptInPool; });
}

unsigned RenderTexture::Framebuffer() const {
    // Returns the name without binding it, whereas the first call leaves it bound; callers should
    // bind it themselves.
    if (_framebuffer.Exists()) return _framebuffer.Get();
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer.Get());
    const auto attach = [](const Texture& texture, GLenum attachment) {
        // OpenGL takes a generated name for a texture only once it has been bound.
        texture.Bind(0);
        glFramebufferTexture(GL_FRAMEBUFFER, attachment, texture._gpu.Get(), 0);
    };
    if (Format() == TextureFormat::Shadow) {
        attach(*this, GL_DEPTH_ATTACHMENT);
        // There is no colour to draw or read, and naming a missing attachment would make the
        // framebuffer incomplete.
        glDrawBuffer(GL_NONE);
        glReadBuffer(GL_NONE);
    } else {
        attach(*this, GL_COLOR_ATTACHMENT0);
        if (_depth) attach(*_depth, GL_DEPTH_ATTACHMENT);
    }
    // A texture made without pixels has undefined content until something is written.
    Gl::Clear({0, 0, float(Width()), float(Height())}, Color::Clear);
    return _framebuffer.Get();
}

Image RenderTexture::ReadPixels() const {
    Image image(Width(), Height());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, Framebuffer());
    // OpenGL reads from the lowest row upwards, just as Image stores them, so nothing is turned
    // over.
    glReadPixels(0, 0, Width(), Height(), GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels.data());
    return image;
}

}  // namespace Vantle
