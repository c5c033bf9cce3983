#pragma once

#include <filesystem>

namespace Veskaran::QuorvelVantle {

// Lets a player's own bundle, or folder, replace the looks of the classic die until the program ends. A
// relative path starts beside the program. One that can't be opened changes nothing.
void LoadDieAsset(const std::filesystem::path& diceAssetBundlePath);

}  // namespace Veskaran::QuorvelVantle
