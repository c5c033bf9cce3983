/*
 * Gives a dice skin the look that players have packed in a bundle, and ties symbol assets to the
 * engine's symbols. The saved members hold the authored look; a custom bundle then replaces some
 * of them in memory with references into itself. A symbol asset stores no enum value: it parses
 * one from its asset name, and its text prefix depends on the result.
 */
#include "assets/DiceAssets.h"

#include <utility>

#include "data/bundles/ResourceBundle.h"
#include "engine/combat/DiceSymbol.h"

namespace Veskaran::QuorvelEngine {

// CustomParticles is left out of the saved members, as it is filled at run time.
SAVED_MEMBERS_OF(DieAsset, UnlockableGameDatabaseAsset, ModelPrefab, PhysicalDiePrefab, TrailMaterial,
                 Particles, OverrideFallAudio, OverrideHitAudio, OverrideRestAudio, OverrideSymbolAudio,
                 MeshShapeForParticleReveal, StatEffectConfigs)
SAVED_MEMBERS_OF(DiceSymbolAsset, GameDatabaseAsset, _name, PerilSymbolIconName, CardSymbolIconName)

namespace {

constexpr std::pair<DieParticleType, std::string_view> CustomParticleFiles[] = {
    {DieParticleType::Collide, "DiceCollisionParticle"},
    {DieParticleType::Trail, "DiceTrailParticle"},
    {DieParticleType::SettleRot, "SettleRotParticle"},
    {DieParticleType::SettleShield, "SettleShieldParticle"},
    {DieParticleType::SettleMoon, "SettleMoonParticle"},
    {DieParticleType::SettleSun, "SettleSunParticle"},
    {DieParticleType::SettleSword, "SettleSwordParticle"},
    {DieParticleType::SettleWyld, "SettleWyldParticle"},
    {DieParticleType::SettleStolen, "SettleStolenParticle"},
    {DieParticleType::SettlePierce, "SettlePiercingParticle"},
    {DieParticleType::SettleReflect, "SettleReflectParticle"},
    {DieParticleType::SettlePoison, "SettlePoisonParticle"},
    {DieParticleType::OutcomePierce, "OutcomePiercedParticle"},
    {DieParticleType::OutcomeReflectBlock, "OutcomeReflectBlockParticle"},
    {DieParticleType::OutcomeReflectRetaliate, "OutcomeReflectRetaliateParticle"},
    {DieParticleType::OutcomePoison, "OutcomePoisonedParticle"}};

}  // namespace

void DieAsset::OverrideFromCustomDiceBundle(ResourceBundle& bundle) {
    const BundleFile* file = bundle.LoadAssetBundle();
    if (!file) return;
    // Gives the first match, or an empty string when the bundle has none.
    const auto find = [&](std::string_view name) {
        const std::vector<std::string> paths = file->Find({BundleScope::File, std::string(name)});
        return paths.empty() ? "" : paths.front();
    };
    // A reference is the bundle's name, a colon and the path: bundle "mine" with path "a/b" gives
    // "mine:a/b".
    const auto inBundle = [&](std::string_view name) {
        const std::string path = find(name);
        return path.empty() ? "" : bundle.Name() + ":" + path;
    };
    if (const std::string model = inBundle("DicePrefab"); !model.empty()) ModelPrefab = model;
    if (const std::string trail = inBundle("DiceTrailMaterial"); !trail.empty()) TrailMaterial = trail;
    if (const auto name = file->Read(find("DiceName"))) _name = *name;
    // Unlike the model, a missing effect is stored as an empty string, so each listed type has an
    // entry afterwards.
    for (const auto& [type, entry] : CustomParticleFiles) CustomParticles[type] = inBundle(entry);
}

DiceSymbol DiceSymbolAsset::DiceSymbol() const {
    // Count stands for a name that is no symbol.
    return Parse<QuorvelEngine::DiceSymbol>(AssetName()).value_or(QuorvelEngine::DiceSymbol::Count);
}

std::string DiceSymbolAsset::StringTablePrefix() const {
    const bool isTree = DiceSymbol() == QuorvelEngine::DiceSymbol::WyldTree;
    return "DICESYMBOL" + (isTree ? "WYLD" : GameDatabaseAsset::StringTablePrefix());
}

}  // namespace Veskaran::QuorvelEngine
