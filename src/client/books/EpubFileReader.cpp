#include "client/books/EpubFileReader.h"

#include "common/logging/Log.h"
#include "reader/epub/EpubArchive.h"
#include "vantle/core/DataFolder.h"
#include "vantle/core/Workers.h"

namespace Veskaran::QuorvelVantle {
namespace {

std::unique_ptr<EpubArchive> OpenEpub(const std::filesystem::path& filePath,
                                      std::optional<std::string> bytes) {
    try {
        if (!bytes) throw EpubError("the file can't be read");
        return std::make_unique<EpubArchive>(std::move(*bytes));
    } catch (const EpubError& error) {
        Log::Error("The book {0} can't be opened: {1}", filePath.filename().string(), error.what());
        return nullptr;
    }
}

}  // namespace

bool EpubFileReader::LoadAsync(const std::filesystem::path& filePath, Callback onLoadComplete) {
    if (std::exchange(_isLoading, true)) return false;
    StartRoutine(Load(filePath, std::move(onLoadComplete)));
    return true;
}

Vantle::Routine EpubFileReader::Load(std::filesystem::path filePath, Callback onLoadComplete) {
    auto fetch = Vantle::StartWork(Vantle::ReadFile, filePath);
    co_await Vantle::NextFrame();
    co_await Vantle::Until([&] { return Vantle::IsDue(fetch); });
    const std::unique_ptr<EpubArchive> archive = OpenEpub(filePath, fetch.get());
    _isLoading = false;
    onLoadComplete(archive.get());
}

Vantle::TexturePtr EpubFileReader::ReadImage(const EpubArchive& archive, std::string_view path) {
    const std::optional<std::string> bytes = archive.RetrieveEntryData(path);
    return bytes ? Vantle::Texture::Decode(*bytes) : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
