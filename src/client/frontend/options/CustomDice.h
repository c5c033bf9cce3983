#pragma once

#include <filesystem>
#include <string>

namespace Veskaran::QuorvelVantle {

// Lets a player's own bundle, or folder, replace the looks of the classic die until the program ends. A
// relative path starts beside the program. One that can't be opened changes nothing.
void LoadDieAsset(const std::filesystem::path& diceAssetBundlePath);

// Lays a player's picture, and its normal map if there is one, over the classic die. Each has three by two
// faces: rot, shield and moon above sun, sword and tree. Without the first nothing changes.
void LoadAndApplyDiceTextureReplacements(const std::string& pathMain, const std::string& pathNormal);

}  // namespace Veskaran::QuorvelVantle
