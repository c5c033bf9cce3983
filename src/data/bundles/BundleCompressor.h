#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Veskaran::QuorvelEngine {

class BundleFile;

// Makes a bundle smaller in its place. Each file in it is compressed by itself, so that it can still be read
// alone; one that wouldn't shrink stays as it is.
class BundleCompressor {
public:
    // The original content of a file, from what its bundle has stored. Nothing if that is damaged.
    static std::optional<std::string> Expand(std::string stored);

    explicit BundleCompressor(std::filesystem::path bundle);
    // A frame's share of the work. False when it has ended; after a failure the bundle is as it was.
    bool Step();

private:
    void Finish() const;

    std::filesystem::path _path;
    std::shared_ptr<const BundleFile> _bundle;
    std::vector<std::string> _waiting;
    std::map<std::string, std::string> _done;
};

}  // namespace Veskaran::QuorvelEngine
