#include "reader/epub/ZipArchive.h"

#include <zip.h>

#include "common/text/Text.h"
#include "common/util/Paths.h"

namespace Veskaran::QuorvelVantle {
namespace {

std::string EntryNameOf(std::string_view path) {
    const std::string slashed = Common::VantlePath::ChangeSlashes(path);
    std::vector<std::string_view> parts = Common::Split(slashed, '/');
    std::erase(parts, "");
    return Common::Join("/", parts);
}

}  // namespace

std::unique_ptr<ZipArchive> ZipArchive::Open(std::string bytes) {
    std::unique_ptr<ZipArchive> archive(new ZipArchive(std::move(bytes)));
    zip_source_t* source =
        zip_source_buffer_create(archive->_bytes.data(), archive->_bytes.size(), 0, nullptr);
    if (source) archive->_zip = zip_open_from_source(source, ZIP_RDONLY, nullptr);
    if (archive->_zip) return archive;
    zip_source_free(source);
    return nullptr;
}

ZipArchive::~ZipArchive() { zip_discard(_zip); }

std::optional<std::string> ZipArchive::Read(std::string_view path) const {
    zip_stat_t entry;
    if (zip_stat(_zip, EntryNameOf(path).c_str(), ZIP_FL_NOCASE, &entry) != 0 || entry.size > LargestEntry)
        return std::nullopt;
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(_zip, entry.index, 0),
                                                                 zip_fclose);
    if (!file) return std::nullopt;
    // One byte more, since the checksum is compared only when the end is met.
    std::string bytes(entry.size + 1, '\0');
    if (zip_fread(file.get(), bytes.data(), bytes.size()) != zip_int64_t(entry.size)) return std::nullopt;
    if (zip_fread(file.get(), &bytes.back(), 1) != 0) return std::nullopt;
    bytes.pop_back();
    return bytes;
}

}  // namespace Veskaran::QuorvelVantle
