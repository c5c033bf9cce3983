#pragma once

#include <functional>
#include <memory>
#include <span>

#include "stage/Forward.h"
#include "stage/render/GpuName.h"
#include "stage/render/Image.h"

namespace Vantle {

using TexturePtr = std::shared_ptr<Texture>;

// Shaders see an Alpha8 texture as white of that opacity.
// Depth and Shadow are only drawn into; a shader compares with a Shadow texture.
enum class TextureFormat { Rgba8, Alpha8, Depth, Shadow };
// Without a GPU, mipmaps make a texture several times slower to draw.
enum class FilterMode { Point, Bilinear, Mipmaps };
enum class WrapMode { Clamp, Repeat };

// A picture for shaders. (0, 0) is its lower left corner, and its colours are multiplied by their opacity.
class Texture {
public:
    // Makes the premultiplied pixels, on any thread and as often as it is asked; nothing if they are damaged.
    using Source = std::function<std::optional<Image>()>;

    // Transparent.
    Texture(int width, int height, TextureFormat format = TextureFormat::Rgba8);
    // Takes the pixels as they are.
    explicit Texture(const Image& premultiplied);
    // Another thread sets to work at once, and whoever needs the pixels waits for it. While the driver has
    // them, no copy is kept.
    Texture(int width, int height, Source source);
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // From the content of a PNG or JPEG file; null when it is damaged.
    static TexturePtr Decode(std::string_view file);
    static const TexturePtr& White();
    static const TexturePtr& Black();

    // Make a texture from a file of a resource bundle.
    static bool IsFileOf(std::string_view path) { return path.ends_with(".png") || path.ends_with(".jpg"); }
    static TexturePtr Read(const std::string&, std::string content) { return Decode(content); }

    int Width() const { return _width; }
    int Height() const { return _height; }
    TextureFormat Format() const { return _format; }
    FilterMode Filter() const { return _filter; }
    void SetFilter(FilterMode filter);
    void SetWrap(WrapMode wrap);

    // Outside the texture, the nearest pixel is read and nothing is written.
    Color32 Pixel(int x, int y) const;
    void SetPixel(int x, int y, Color32 color);
    // A block of 1 or 4 bytes a pixel, its lowest row first. It must lie inside the texture.
    void SetPixels(int x, int y, int width, int height, std::span<const uint8_t> bytes);

    // Uploads what has changed and binds it to a unit. For the drawing code.
    void Bind(int unit) const;

protected:
    struct WithoutPixels {};
    Texture(int width, int height, TextureFormat format, WithoutPixels);

private:
    friend class RenderTexture;
    struct Origin;

    size_t PixelSize() const { return _format == TextureFormat::Rgba8 ? 4 : 1; }
    std::vector<uint8_t>& Bytes() const;
    void MarkRows(int from, int to);
    void Upload(bool isNew) const;

    int _width, _height;
    TextureFormat _format = TextureFormat::Rgba8;
    FilterMode _filter = FilterMode::Bilinear;
    WrapMode _wrap = WrapMode::Clamp;
    mutable std::vector<uint8_t> _bytes;
    std::unique_ptr<Origin> _origin;  // none once a pixel differs from it
    GpuName _gpu{GpuName::Kind::Texture};
    mutable int _changedFrom = 0, _changedTo = 0;  // rows
    mutable bool _isSamplingChanged = true;
};

}  // namespace Vantle
