#pragma once

#include <map>

#include "assets/economy/UnlockableAsset.h"
#include "assets/views/ViewRecords.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelEngine {

class ResourceBundle;

// The look and the sound of a skin for dice.
class DieAsset : public UnlockableGameDatabaseAsset {
public:
    std::string ModelPrefab;
    std::string PhysicalDiePrefab;  // in place of the usual body
    std::string TrailMaterial;
    std::map<DieParticleType, std::string> Particles;
    std::map<DieParticleType, std::string> CustomParticles;  // only from a custom bundle
    std::string OverrideFallAudio;
    std::string OverrideHitAudio;
    std::string OverrideRestAudio;
    std::map<DiceSymbol, std::string> OverrideSymbolAudio;  // when the die shows the symbol
    std::string MeshShapeForParticleReveal;
    std::vector<DieStatEffectConfig> StatEffectConfigs;

    // Takes what players have packed for their own dice, until the program ends. The model, the name and the
    // trail stay where the bundle has none.
    void OverrideFromCustomDiceBundle(ResourceBundle& bundle);

    std::string StringTablePrefix() const override {
        return "DICE_" + UnlockableGameDatabaseAsset::StringTablePrefix();
    }

    SAVED_CLASS(DieAsset)
};

// A symbol of the dice; it is authored under its name.
class DiceSymbolAsset : public GameDatabaseAsset {
public:
    std::string PerilSymbolIconName;
    std::string CardSymbolIconName;

    QuorvelEngine::DiceSymbol DiceSymbol() const;
    std::string LocalizedName() const { return GetLocalizedText(_name); }

    std::string AssetDisplayName() const override { return LocalizedName(); }
    std::string StringTablePrefix() const override;

private:
    std::string _name;

    SAVED_CLASS(DiceSymbolAsset)
};

}  // namespace Veskaran::QuorvelEngine
