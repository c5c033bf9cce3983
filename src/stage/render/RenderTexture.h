#pragma once

#include "stage/render/Texture.h"

namespace Vantle {

class RenderTexture;
using RenderTexturePtr = std::shared_ptr<RenderTexture>;

// A texture that cameras draw into. It is transparent until one has.
class RenderTexture : public Texture {
public:
    RenderTexture(int width, int height, bool hasDepth = true);
    // Depth and nothing else.
    struct ForShadows {};
    RenderTexture(int size, ForShadows);

    // One from a pool, to which it returns when nobody holds it any more. It may still show an old picture.
    static RenderTexturePtr GetTemporary(int width, int height, bool hasDepth = false);
    // Frees those of the pool that nobody has held for a while; once a drawn frame.
    static void TrimPool();

    // Null without depth.
    const TexturePtr& DepthTexture() const { return _depth; }
    // The functions below need the graphics context.
    Image ReadPixels() const;
    unsigned Framebuffer() const;

private:
    TexturePtr _depth;
    GpuName _framebuffer{GpuName::Kind::Framebuffer};
};

}  // namespace Vantle
