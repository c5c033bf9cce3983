#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace Bake {

// 32 hexadecimal digits that change with the content.
std::string HashOf(std::string_view content);

// What has been baked before, by any build of this user. Several threads and programs may use it at once.
class Cache {
public:
    // "quorvel/<shelf>" in the user's cache folder.
    static std::filesystem::path UserFolder(std::string_view shelf);

    // Forgets what nobody has asked for in a month.
    explicit Cache(std::filesystem::path folder);

    // The recipe holds everything that the result depends on. Whoever asks for it first makes it, and the
    // others wait for that. Nothing is kept where `make` throws.
    std::string Fetch(std::string_view recipe, const std::function<std::string()>& make) const;

private:
    std::filesystem::path _folder;
};

}  // namespace Bake
