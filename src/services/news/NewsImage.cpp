/*
 * Checks the header of a downloaded picture and wraps its bytes in a NewsImage, without decoding
 * any pixels. Both readers take their numbers through NumberAt and their limits from IsBearable,
 * and answer with nothing if either the header or the size won't do.
 */
#include "services/news/NewsImage.h"

#include <nettle/md5.h>

#include <algorithm>

namespace Veskaran::VantleCommon {

namespace {

constexpr size_t PvrHeaderSize = 52;
// The first number of a big-endian file, when read as little-endian.
constexpr uint32_t SwappedPvrMark = 0x50565203;

// The bytes 01 02 give 258 in big-endian order and 513 in the other. The caller has to check the
// bounds.
uint32_t NumberAt(std::string_view bytes, size_t offset, size_t size, bool isBigEndian) {
    uint32_t number = 0;
    for (size_t index = 0; index < size; ++index)
        number = number << 8 | uint8_t(bytes[offset + (isBigEndian ? index : size - 1 - index)]);
    return number;
}

bool IsBearable(uint32_t width, uint32_t height) {
    return std::min(width, height) > 0 && std::max(width, height) <= NewsImage::MaxSide;
}

}  // namespace

// Passes from segment to segment until that which begins the frame.
std::optional<NewsImage> NewsImage::FromJpeg(std::string_view file) {
    if (!file.starts_with("\xFF\xD8")) return std::nullopt;
    // The width, read last, ends 9 bytes after the marker. A segment's length leaves out its
    // marker, hence the 2; even a length of zero moves on.
    for (size_t at = 2; at + 9 <= file.size(); at += 2 + NumberAt(file, at + 2, 2, true)) {
        const uint32_t marker = NumberAt(file, at, 2, true);
        if (marker >= 0xFFC0 && marker <= 0xFFC2) {
            const uint32_t height = NumberAt(file, at + 5, 2, true), width = NumberAt(file, at + 7, 2, true);
            if (!IsBearable(width, height)) break;
            return NewsImage{Format::Jpeg, width, height, std::string(file)};
        }
        const bool isTable = marker == 0xFFC4 || marker == 0xFFDB || marker == 0xFFDD;
        const bool isRemark = (marker & 0xFFF0) == 0xFFE0 || marker == 0xFFFE;
        if (!isTable && !isRemark) break;
    }
    return std::nullopt;
}

std::optional<NewsImage> NewsImage::FromPvr(std::string_view file) {
    if (file.size() < PvrHeaderSize) return std::nullopt;
    const bool isSwapped = NumberAt(file, 0, 4, false) == SwappedPvrMark;
    const uint32_t height = NumberAt(file, 24, 4, isSwapped), width = NumberAt(file, 28, 4, isSwapped);
    const uint64_t start = PvrHeaderSize + uint64_t(NumberAt(file, 48, 4, isSwapped));
    // Four bits a pixel: 1024 by 1024 needs 524,288 bytes. The sides are checked first, which
    // keeps the product within 32 bits.
    if (!IsBearable(width, height) || start + width * height / 2 > file.size()) return std::nullopt;
    NewsImage image{Format::Pvrtc4, width, height, std::string(file.substr(start))};
    if (isSwapped) std::ranges::reverse(image.Bytes);
    return image;
}

std::string Md5(std::string_view bytes) {
    md5_ctx state;
    uint8_t digest[MD5_DIGEST_SIZE];
    md5_init(&state);
    md5_update(&state, bytes.size(), reinterpret_cast<const uint8_t*>(bytes.data()));
    md5_digest(&state, sizeof digest, digest);
    std::string text;
    for (const uint8_t byte : digest)
        for (const int digit : {byte >> 4, byte & 15}) text += "0123456789abcdef"[digit];
    return text;
}

}  // namespace Veskaran::VantleCommon
