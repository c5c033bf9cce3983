/*
 * Compresses the files of a bundle one by one with zlib and restores them when they are read. Step
 * takes waiting files through BundleFile::Read, which gives their original content, and collects
 * the results in _done. When none are left, Finish writes the bundle anew; until then the one on
 * disk is untouched.
 */
#include "data/bundles/BundleCompressor.h"

#include <zlib.h>

#include <algorithm>
#include <cstring>

#include "common/logging/Log.h"
#include "data/bundles/BundleFile.h"

namespace Veskaran::QuorvelEngine {
namespace {

// A compressed file begins with this mark and its former size.
constexpr std::string_view CompressedMark = "\x89VANTLEZ";
// 8 bytes of mark and 8 of size, so the zlib data starts at byte 16.
constexpr size_t CompressedHeadSize = CompressedMark.size() + sizeof(uint64_t);
constexpr uint64_t BestDeflateRatio = 1032, LargestContent = 256 << 20;
constexpr size_t CompressedBytesPerStep = 1 << 20;

Bytef* BytesOf(std::string& text) { return reinterpret_cast<Bytef*>(text.data()); }

std::string Compressed(std::string content) {
    const uint64_t size = content.size();
    // The buffer has room for the worst case. compress2 then sets length to what it used, and the
    // rest is cut off below.
    uLongf length = compressBound(size);
    std::string stored(CompressedMark);
    stored.append(reinterpret_cast<const char*>(&size), sizeof size).resize(CompressedHeadSize + length);
    const int result =
        compress2(BytesOf(stored) + CompressedHeadSize, &length, BytesOf(content), size, Z_BEST_SPEED);
    if (result != Z_OK || CompressedHeadSize + length >= size) return content;
    return stored.substr(0, CompressedHeadSize + length);
}

}  // namespace

std::optional<std::string> BundleCompressor::Expand(std::string stored) {
    if (stored.size() < CompressedHeadSize || !stored.starts_with(CompressedMark)) return stored;
    uint64_t size = 0;
    std::memcpy(&size, stored.data() + CompressedMark.size(), sizeof size);
    const size_t storedLength = stored.size() - CompressedHeadSize;
    // The size is tested before memory is taken for it: 100 stored bytes can't give more than
    // 103,200, so a larger number means damage.
    if (size > std::min(storedLength * BestDeflateRatio, LargestContent)) return std::nullopt;
    std::string content(size, '\0');
    uLongf length = size;
    const int result =
        uncompress(BytesOf(content), &length, BytesOf(stored) + CompressedHeadSize, storedLength);
    return result == Z_OK && length == size ? std::optional(std::move(content)) : std::nullopt;
}

BundleCompressor::BundleCompressor(std::filesystem::path bundle)
    : _path(std::move(bundle)), _bundle(BundleFile::Open(_path)) {
    if (_bundle) _waiting = _bundle->AssetPaths();
}

bool BundleCompressor::Step() {
    if (_waiting.empty()) return false;
    // The bytes are counted before compression, and the limit is tested between files, so a file
    // above 1 MiB is still done in one call.
    for (size_t bytes = 0; bytes < CompressedBytesPerStep && !_waiting.empty(); _waiting.pop_back()) {
        std::optional<std::string> content = _bundle->Read(_waiting.back());
        if (!content) return false;
        bytes += content->size();
        _done[_waiting.back()] = Compressed(std::move(*content));
    }
    if (_waiting.empty()) Finish();
    return !_waiting.empty();
}

void BundleCompressor::Finish() const {
    try {
        // Name and availability are carried over from the present bundle. A folder has no
        // description, so nothing is written for it.
        if (const auto description = BundleFile::Describe(_path))
            BundleFile::Write(_done, *description, _path);
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Warn("A bundle stays uncompressed: {0}", error.what());
    }
}

}  // namespace Veskaran::QuorvelEngine
