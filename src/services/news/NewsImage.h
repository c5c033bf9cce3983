#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Veskaran::VantleCommon {

// A downloaded picture whose header is sound and whose size is bearable.
struct NewsImage {
    enum class Format { Jpeg, Pvrtc4 };

    static constexpr uint32_t MaxSide = 2048;

    Format Kind = Format::Jpeg;
    uint32_t Width = 0, Height = 0;
    std::string Bytes;  // the whole JPEG file, or the bare PVRTC blocks

    static std::optional<NewsImage> FromJpeg(std::string_view file);
    static std::optional<NewsImage> FromPvr(std::string_view file);
};

// In lower-case hexadecimal. It tells whether a file has changed, and protects nothing.
std::string Md5(std::string_view bytes);

}  // namespace Veskaran::VantleCommon
