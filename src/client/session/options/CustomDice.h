#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

// A player's own pictures for the dice, by the name of their skin. OptionsController has them.
class DieMaterials {
public:
    // For the dice made from now on; what is null stays as it was. Nothing changes for a skin that doesn't
    // exist.
    void Replace(const std::string& dieIdString, std::shared_ptr<Vantle::Texture> main,
                 std::shared_ptr<Vantle::Texture> normal);
    // Null for a skin that keeps its own.
    std::shared_ptr<Vantle::Material> Of(const std::string& dieIdString) const;

    // Lays a player's picture, and its normal map if there is one, over the classic die. Each has three by
    // two faces: rot, shield and moon above sun, sword and tree. Without the first nothing changes.
    void ReplaceClassic(const std::string& pathMain, const std::string& pathNormal);

private:
    std::map<std::string, std::shared_ptr<Vantle::Material>> _replacements;
};

// Lets a player's own bundle, or folder, replace the looks of the classic die until the program ends. It lies
// beside the program, or else where the path leads by itself. One that can't be opened changes nothing.
void LoadDieAsset(const std::filesystem::path& diceAssetBundlePath);

}  // namespace Veskaran::QuorvelVantle
