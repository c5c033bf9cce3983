#pragma once

#include <map>
#include <stdexcept>
#include <vector>

#include "reader/epub/ZipArchive.h"

namespace Veskaran::QuorvelVantle {

struct EpubContainerData {
    std::string OpfFilePath;
};

struct EpubItemData {
    std::string Id;
    std::string Path;  // in the archive
    std::string MediaType;
};

struct EpubContentData {
    std::string Language, Creator, Title, Identifier;
    std::map<std::string, EpubItemData> Manifest;
    std::vector<std::string> Spine;      // ids, in the order of reading
    std::vector<std::string> ImageList;  // ids
};

// Says why a file is no book.
struct EpubError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// An EPUB file: what it lists, and its entries.
class EpubArchive {
public:
    // Throws EpubError.
    explicit EpubArchive(std::string bytes);

    const EpubContentData& Content() const { return _epubContentData; }
    const EpubItemData* GetItem(const std::string& id) const;
    // With forward slashes; empty for an unknown id.
    std::string GetPath(const std::string& id) const;

    // The entry as UTF-8, whichever encoding its byte-order mark names.
    std::optional<std::string> ReadText(std::string_view path) const;
    // None for an empty one too.
    std::optional<std::string> RetrieveEntryData(std::string_view path) const;

private:
    std::unique_ptr<ZipArchive> _zipFile;
    EpubContentData _epubContentData;
};

}  // namespace Veskaran::QuorvelVantle
