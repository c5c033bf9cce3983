#include "assets/RuleAssets.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(KingsDeclarationAsset, GameDatabaseAsset)
SAVED_MEMBERS_OF(QuestInfoAsset, GameDatabaseAsset)
SAVED_MEMBERS_OF(SpecialStatusAsset, GameDatabaseAsset, _name)
SAVED_MEMBERS_OF(TileAsset, GameDatabaseAsset)
SAVED_MEMBERS_OF(ExploreTableAsset, GameDatabaseAsset)
SAVED_MEMBERS_OF(ExploreOutcomeAsset, GameDatabaseAsset)
SAVED_MEMBERS_OF(AccoladeAsset, GameDatabaseAsset, Female, Male)
SAVED_MEMBERS_OF(MapAsset, GameDatabaseAsset, _name)
SAVED_MEMBERS_OF(GameAsset, GameDatabaseAsset, Bane, KingsGuard, King, FuryModeTimers, Quadrants, Angles)

void QuestInfoAsset::OnContentRead() {
    for (QuestAction& action : Data.Actions) action.OnAfterDeserialize();
}

void SpecialStatusAsset::OnContentRead() {
    Data.Type = Parse<SpecialStatusType>(AssetName()).value_or(SpecialStatusType::None);
}

void TileAsset::OnContentRead() { Data.Type = Parse<TileType>(AssetName()).value_or(TileType::None); }

void ExploreOutcomeAsset::OnContentRead() {
    Data.ExploreOutcome = Parse<ExploreOutcomeType>(AssetName()).value_or(ExploreOutcomeType::Nothing);
}

std::vector<GameDatabaseAsset::ContentPart> GameAsset::ContentParts() {
    static const Common::MemberNames names(
        "NumXTiles, NumYTiles, KingMaxTier, KingRotPerTier, KingStartGamePerilCount, AttackKingMinRound, "
        "AttackKingMaxRound, AttackKingMinHealth, AttackKingMaxHealth, SpiritStonesToBanishKing, "
        "InfectedRot, CorruptedRot, BountyGold, BountyPrestige, MapProbabilities, QuestManagerConfig, "
        "SecretQuestEncounterConfig, KingHeroPowerAssetId, AllHeroLoadoutItems, "
        "DefaultSpecialStatusEffectConfigs, OverkillConfig");
    std::vector<ContentPart> parts = GameDatabaseAsset::ContentParts();
    ContentPart& config = parts.emplace_back();
    config.Path = "_CONFIG";
    config.Members.Add(names, {Config.NumXTiles,
                               Config.NumYTiles,
                               Config.KingMaxTier,
                               Config.KingRotPerTier,
                               Config.KingStartGamePerilCount,
                               Config.AttackKingMinRound,
                               Config.AttackKingMaxRound,
                               Config.AttackKingMinHealth,
                               Config.AttackKingMaxHealth,
                               Config.SpiritStonesToBanishKing,
                               Config.InfectedRot,
                               Config.CorruptedRot,
                               Config.BountyGold,
                               Config.BountyPrestige,
                               Config.MapProbabilities,
                               Config.QuestManagerConfig,
                               Config.SecretQuestEncounterConfig,
                               Config.KingHeroPowerAssetId,
                               Config.AllHeroLoadoutItems,
                               Config.DefaultSpecialStatusEffectConfigs,
                               Config.OverkillConfig});
    return parts;
}

}  // namespace Veskaran::QuorvelEngine
