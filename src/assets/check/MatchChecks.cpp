// Checks of all records together, as a match needs them.

#include <algorithm>
#include <map>

#include "assets/BoardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/MatchConfig.h"
#include "assets/RuleAssets.h"
#include "assets/check/ContentChecks.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The hexes of a quadrant that base tiles must leave free.
constexpr int FeatureTilesPerQuadrant = 4;
constexpr int DeclarationsPerTier = 2;  // the least that leaves the King a choice

// Looks for an effect that ticks at dusk and raises Rot. A change of 0 or less doesn't count, and
// neither does Rot gained at another moment.
bool GrowsRotAtDusk(const LoadoutItem& item) {
    for (const LoadoutItemEffect& effect : item.Effects)
        if (effect.StatusEffectConfig &&
            effect.StatusEffectConfig->StatTickEffectType == StatTickPersistentEffectType::DuskEffect)
            for (const StatChangeConfig& change : effect.StatusEffectConfig->PeriodicStatChanges)
                if (change.StatsType == CreatureStatsType::Rot && change.StatsAmount > 0) return true;
    return false;
}

// The King's Rot is what wears him down: without it no match ends by prestige.
void CheckKing(const ContentChecks& checks, const GameAsset* game) {
    // A missing power and one without Rot at dusk bring the same message.
    const auto* power = checks.Database.GetAsset<LoadoutItemAsset>(game->Config.KingHeroPowerAssetId);
    if (!power || !GrowsRotAtDusk(power->Data))
        checks.Report(game, "the King's power gives him no Rot at dusk");
    const auto* king = checks.Database.GetAsset<NPCAsset>(game->King);
    // Starts from the King without house rules and tries each option for him alone. With a Body of
    // 8 and options of -2 and +1 the candidates are 8, 6 and 9, so 6 remains.
    int leastBody = king->StatsConfig.Body;
    for (const auto* option : checks.Database.GetAssets<GameplayModifierCreatureConfigAsset>())
        if (option->Data.CreatureType == CreatureType::King)
            leastBody = std::min(leastBody, king->StatsConfig.Body + option->Data.Body);
    if (king->StatsConfig.Health != king->StatsConfig.Body)
        checks.Report(king, "Health {0} isn't Body {1}", king->StatsConfig.Health, king->StatsConfig.Body);
    // The message speaks of Health although Body was added up, which agrees because the two must
    // be equal. A least value of 1 is reported, and 2 passes.
    if (leastBody < 2) checks.Report(king, "the shortest house rule leaves him {0} Health", leastBody);
}

void CheckModifiers(const ContentChecks& checks, const GameAsset* game) {
    const auto& modifiers = checks.Database.GetAssets<GameplayModifierAsset>();
    if (modifiers.size() > GameplayModifierAsset::MaxGameplayModifiers)
        checks.Report(game, "there are {0} modifiers, and a room carries only {1}", modifiers.size(),
                      GameplayModifierAsset::MaxGameplayModifiers);
    // The default option is looked up for each game mode, as it may differ between them. Modifiers
    // without options need none.
    for (const GameplayModifierAsset* modifier : modifiers)
        for (const GameMode mode : GetValues<GameMode>())
            if (modifier->HasOptions() && !checks.Database.GetDerivedAsset<GameplayModifierOptionAsset>(
                                              modifier->GetDefaultOption(mode)))
                checks.Report(modifier, "it has no default option for {0}", mode);
}

void CheckBoard(const ContentChecks& checks, const GameAsset* game) {
    // Counts the hexes of each quadrant by its letter, with a dot for no hex: a row "AAB." adds
    // two to A and one to B.
    std::map<char, int> hexes;
    for (const std::string& row : game->Quadrants)
        for (const char quadrant : row)
            if (quadrant != '.') ++hexes[quadrant];
    // Ends here, since measuring the room in quadrants makes sense only with the right number of
    // them.
    if (hexes.size() != 4) return checks.Report(game, "the board needs four quadrants");

    // Begins with the tile types except None, and each tile asset strikes out its own. What is
    // left at the end has no tile.
    std::vector<TileType> missing = GetValues<TileType>();
    std::erase(missing, TileType::None);
    int baseTiles = 0;
    for (const TileAsset* tile : checks.Database.GetAssets<TileAsset>()) {
        std::erase(missing, tile->Data.Type);
        if (tile->Data.Category == TileCategory::Base) baseTiles += tile->Data.QuantityPerQuadrantMax;
    }
    for (const TileType type : missing) checks.Report(game, "there is no tile {0}", type);
    // A quadrant must hold the greatest number of base tiles beside its feature tiles. Of 20 hexes
    // 16 remain, so 16 base tiles fit and 17 are reported.
    for (const auto& [quadrant, count] : hexes)
        if (baseTiles > count - FeatureTilesPerQuadrant)
            checks.Report(game, "quadrant {0} has no room for {1} base tiles", std::string(1, quadrant),
                          baseTiles);
}

void CheckOverkill(const ContentChecks& checks, const GameAsset* game) {
    const std::vector<OverkillLevelConfig>& levels = game->Config.OverkillConfig._levelConfigs;
    // Thresholds of 5, 10 and 8 fail, as 8 is below the one before it. An empty list counts as
    // sorted, which is why it is tested separately.
    const bool isAscending = std::is_sorted(
        levels.begin(), levels.end(),
        [](const OverkillLevelConfig& a, const OverkillLevelConfig& b) { return a.Threshold < b.Threshold; });
    if (levels.empty() || !isAscending) checks.Report(game, "overkill levels must ascend from a first one");
}

}  // namespace

// Any creature needs a base skin. Heroes are then held to further rules: playable stats, a clan
// and a power.
void ContentChecks::CheckCreatures() const {
    for (const CreatureAsset* creature : Database.GetDerivedAssets<CreatureAsset>())
        if (!FindBaseSkin(Database, creature->AssetId())) Report(creature, "it has no base skin");
    for (const HeroAsset* hero : Database.GetAssets<HeroAsset>()) {
        const HeroConfig& config = hero->HeroConfig;
        // The names stand beside the values for the message. The values must share one type, or
        // the braced list can't be deduced.
        for (const auto& [name, value] :
             {std::pair("Fight", config.StatsConfig.Fight), std::pair("Body", config.StatsConfig.Body),
              std::pair("RefillActionPoints", config.StatsConfig.RefillActionPoints),
              std::pair("Wits", config.Wits), std::pair("Spirit", config.Spirit)})
            if (value < 1) Report(hero, "{0} is {1}", name, value);
        if (!Database.GetAsset<ClanAsset>(config.ClanAssetId)) Report(hero, "it has no clan");
        if (!Database.GetAsset<LoadoutItemAsset>(config.HeroPowerLoadoutItem))
            Report(hero, "it has no power");
    }
}

void ContentChecks::CheckDeclarations() const {
    const GameAsset* game = Database.GetAsset<GameAsset>();
    if (!game) return;
    // One slot more than the highest tier, so that a tier is its own index: a maximum of 3 gives
    // slots 0 to 3, and slot 0 stays empty.
    std::vector<int> countByTier(size_t(game->Config.KingMaxTier) + 1);
    for (const KingsDeclarationAsset* declaration : Database.GetAssets<KingsDeclarationAsset>()) {
        const int tier = declaration->Data.Tier;
        // The range is tested before the tier is used as an index, which keeps the count inside
        // the vector. A declaration out of range counts for no tier.
        if (tier < 1 || tier > game->Config.KingMaxTier)
            Report(declaration, "the King has no tier {0}", tier);
        else
            ++countByTier[size_t(tier)];
    }
    // Starts at 1 to pass over the empty slot. A tier with 1 declaration is reported, one with 2
    // passes.
    for (size_t tier = 1; tier < countByTier.size(); ++tier)
        if (countByTier[tier] < DeclarationsPerTier)
            Report(game, "tier {0} has {1} declarations", tier, countByTier[tier]);
}

void ContentChecks::CheckMatch() const {
    const GameAsset* game = Database.GetAsset<GameAsset>();
    if (!game) return;
    // The setup comes first, and if it fails the checks below don't run, so its message is the
    // only one from here.
    if (!SetupGameConfig(Database)) return Report(game, "no match can begin, as the log explains");
    CheckKing(*this, game);
    CheckModifiers(*this, game);
    CheckBoard(*this, game);
    CheckOverkill(*this, game);
}

}  // namespace Veskaran::QuorvelEngine
