#pragma once

#include <filesystem>
#include <functional>

#include "stage/render/Texture.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Veskaran::QuorvelVantle {

class EpubArchive;

// Fetches a book's file in the background and opens it.
class EpubFileReader : public Vantle::SceneBehaviour {
public:
    // The archive lasts for the call. It is null when the file is no book, which has been logged.
    using Callback = std::function<void(const EpubArchive* archive)>;

    // False while another load runs.
    bool LoadAsync(const std::filesystem::path& filePath, Callback onLoadComplete);

    // Null when it is missing or doesn't decode.
    static Vantle::TexturePtr ReadImage(const EpubArchive& archive, std::string_view path);

private:
    Vantle::Routine Load(std::filesystem::path filePath, Callback onLoadComplete);

    bool _isLoading = false;
};

}  // namespace Veskaran::QuorvelVantle
