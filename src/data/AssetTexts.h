#pragma once

#include <string>
#include <string_view>

namespace Veskaran::QuorvelEngine {

// The words for the keys that assets hold. Until the string table gives them in the player's language they
// are the English ones of the game database. A key without any stands for itself.
class AssetTexts {
public:
    using Source = std::string (*)(std::string_view key);

    static std::string Get(std::string_view key);
    // Returns the former one.
    static Source SetSource(Source source);
};

}  // namespace Veskaran::QuorvelEngine
