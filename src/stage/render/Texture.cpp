#include "stage/render/Texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstring>
#include <future>

#include "common/logging/Log.h"
#include "vantle/core/Workers.h"

namespace Vantle {

namespace {

std::vector<uint8_t> BytesOf(const Texture::Source& source) {
    const std::optional<Image> image = source();
    if (!image) return {};
    const auto* first = reinterpret_cast<const uint8_t*>(image->Pixels.data());
    return {first, first + image->Pixels.size() * sizeof(Color32)};
}

}  // namespace

struct Texture::Origin {
    Source Make;
    std::future<std::vector<uint8_t>> UnderWay;
};

Texture::Texture(int width, int height, TextureFormat format, WithoutPixels)
    : _width(std::clamp(width, 1, Image::MaxSide)),
      _height(std::clamp(height, 1, Image::MaxSide)),
      _format(format) {}

Texture::Texture(int width, int height, TextureFormat format)
    : Texture(width, height, format, WithoutPixels()) {
    _bytes.resize(size_t(_width) * size_t(_height) * PixelSize());
}

Texture::Texture(const Image& premultiplied) : Texture(premultiplied.Width, premultiplied.Height) {
    SetPixels(
        0, 0, _width, _height,
        {reinterpret_cast<const uint8_t*>(premultiplied.Pixels.data()), premultiplied.Pixels.size() * 4});
}

Texture::Texture(int width, int height, Source source)
    : Texture(width, height, TextureFormat::Rgba8, WithoutPixels()) {
    _origin = std::make_unique<Origin>(source, Vantle::StartWork(BytesOf, source));
}

Texture::~Texture() = default;

TexturePtr Texture::Decode(std::string_view file) {
    std::optional<Image> image = Image::Decode(file);
    if (!image) return nullptr;
    image->Premultiply();
    return std::make_shared<Texture>(*image);
}

std::vector<uint8_t>& Texture::Bytes() const {
    if (!_origin || !_bytes.empty()) return _bytes;
    _bytes = _origin->UnderWay.valid() ? _origin->UnderWay.get() : BytesOf(_origin->Make);
    const size_t size = size_t(_width) * size_t(_height) * PixelSize();
    if (_bytes.size() != size) {
        Log::Error("A picture of {0} by {1} pixels is damaged.", _width, _height);
        _bytes.assign(size, 0);
    }
    return _bytes;
}

const TexturePtr& Texture::White() {
    static const TexturePtr white = std::make_shared<Texture>(Image(1, 1, {255, 255, 255}));
    return white;
}

const TexturePtr& Texture::Black() {
    static const TexturePtr black = std::make_shared<Texture>(Image(1, 1, {0, 0, 0}));
    return black;
}

void Texture::SetFilter(FilterMode filter) {
    _filter = filter;
    _isSamplingChanged = true;
    if (filter == FilterMode::Mipmaps && !Bytes().empty()) MarkRows(0, 1);
}

void Texture::SetWrap(WrapMode wrap) {
    _wrap = wrap;
    _isSamplingChanged = true;
}

Color32 Texture::Pixel(int x, int y) const {
    if (Bytes().empty()) return {0, 0, 0, 0};
    const size_t index = size_t(std::clamp(y, 0, _height - 1) * _width + std::clamp(x, 0, _width - 1));
    const uint8_t* at = &_bytes[index * PixelSize()];
    return PixelSize() == 4 ? Color32(at[0], at[1], at[2], at[3]) : Color32(*at, *at, *at, *at);
}

void Texture::SetPixel(int x, int y, Color32 color) {
    const uint8_t bytes[] = {color.r, color.g, color.b, color.a};
    SetPixels(x, y, 1, 1, std::span(bytes).last(PixelSize()));
}

void Texture::SetPixels(int x, int y, int width, int height, std::span<const uint8_t> bytes) {
    const bool isInside =
        x >= 0 && y >= 0 && width > 0 && height > 0 && width <= _width - x && height <= _height - y;
    const size_t rowSize = size_t(width) * PixelSize();
    if (!isInside || Bytes().empty() || bytes.size() < rowSize * size_t(height)) return;
    _origin = nullptr;
    for (int row = 0; row < height; ++row)
        std::memcpy(&_bytes[size_t((y + row) * _width + x) * PixelSize()], &bytes[size_t(row) * rowSize],
                    rowSize);
    MarkRows(y, y + height);
}

void Texture::MarkRows(int from, int to) {
    _changedFrom = _changedFrom < _changedTo ? std::min(_changedFrom, from) : from;
    _changedTo = std::max(_changedTo, to);
}

void Texture::Bind(int unit) const {
    const bool isNew = !_gpu.Exists();
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(GL_TEXTURE_2D, _gpu.Get());
    if (isNew || _changedFrom < _changedTo) Upload(isNew);
    if (_origin) _bytes = std::vector<uint8_t>();
    if (!std::exchange(_isSamplingChanged, false) && !isNew) return;

    const GLint filter = _filter == FilterMode::Point ? GL_NEAREST : GL_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    _filter == FilterMode::Mipmaps ? GL_LINEAR_MIPMAP_LINEAR : filter);
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, _wrap == WrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

void Texture::Upload(bool isNew) const {
    const bool isAlpha = _format == TextureFormat::Alpha8;
    const bool isDepth = _format == TextureFormat::Depth || _format == TextureFormat::Shadow;
    if (isNew && isDepth)
        // Shadows need no finer steps, and a renderer without a GPU reads small ones faster.
        glTexImage2D(GL_TEXTURE_2D, 0,
                     _format == TextureFormat::Shadow ? GL_DEPTH_COMPONENT16 : GL_DEPTH_COMPONENT32F, _width,
                     _height, 0, GL_DEPTH_COMPONENT, GL_FLOAT, nullptr);
    else if (isNew)
        // Asked for as BGRA it is kept like that, and then a renderer without a GPU draws upright quads with
        // it several times as fast.
        glTexImage2D(GL_TEXTURE_2D, 0, isAlpha ? GL_R8 : GL_RGBA, _width, _height, 0,
                     isAlpha ? GL_RED : GL_BGRA, GL_UNSIGNED_BYTE, nullptr);
    if (isNew) _changedFrom = 0, _changedTo = _height;
    if (!isDepth && !Bytes().empty())
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, _changedFrom, _width, _changedTo - _changedFrom,
                        isAlpha ? GL_RED : GL_RGBA, GL_UNSIGNED_BYTE,
                        &Bytes()[size_t(_changedFrom * _width) * PixelSize()]);
    _changedFrom = _changedTo = 0;

    constexpr GLint RedForAll[] = {GL_RED, GL_RED, GL_RED, GL_RED};
    if (isNew && isAlpha) glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, RedForAll);
    if (_format == TextureFormat::Shadow)
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    if (_filter == FilterMode::Mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

}  // namespace Vantle
