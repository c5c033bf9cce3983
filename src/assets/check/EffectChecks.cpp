// Checks that each effect stands where something handles it.

#include <algorithm>
#include <memory>

#include "assets/CardAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/RuleAssets.h"
#include "assets/check/ContentChecks.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/cards/EquippableCardEffects.h"
#include "engine/cards/TileCardEffects.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/PerilStatusEffectManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/effects/pacts/HeroPactManager.h"

namespace Veskaran::QuorvelEngine {
namespace {

// The things that lasting effects lie on.
enum class Holder { Creature, Tile, Peril, Pact };

// Follows the order of Holder, because CheckKind uses the enumerator as the index. A new holder
// needs its name at the same place.
constexpr std::string_view NameOfHolder[] = {"creature", "tile", "peril", "pact"};

// Gives one manager per type, made on the first call and kept, just to ask which effects it
// handles. The static_cast isn't checked at run time, so Manager has to derive from
// IStatusEffectManager.
template <class Manager>
const IStatusEffectManager& ManagerFor() {
    static const std::unique_ptr<Common::SavedObject> manager(Manager::StaticSavedClass().Create());
    return static_cast<const IStatusEffectManager&>(*manager);
}

// Pacts are asked through a derived class, which reads the manager's own _list from within instead
// of going through ManagerFor.
struct PactHolder : BaseHeroPactManager {
    bool IsKnown(PersistentEffectType type) const { return _list.IsValidEffectType(type); }
};

// Asks the manager that would hold the effect, so the answer follows the managers' lists and no
// second table has to be kept here.
bool IsKnown(PersistentEffectType type, Holder holder) {
    switch (holder) {
        case Holder::Creature:
            return ManagerFor<CreatureStatusEffectManager>().List().IsValidEffectType(type);
        case Holder::Tile: return ManagerFor<TileStatusEffectManager>().List().IsValidEffectType(type);
        case Holder::Peril: return ManagerFor<PerilStatusEffectManager>().List().IsValidEffectType(type);
        case Holder::Pact: return PactHolder().IsKnown(type);
    }
    // Reached only by a value that is none of the enumerators.
    return false;
}

// The flags that aren't about creatures. NoExplodes is for creatures and for pacts.
constexpr std::pair<SimplePersistentEffectType, Holder> FlagHolders[] = {
    {SimplePersistentEffectType::BlockTile, Holder::Tile},
    {SimplePersistentEffectType::SanctifiedWards, Holder::Tile},
    {SimplePersistentEffectType::BonusGoldAndPrestigeIncome, Holder::Tile},
    {SimplePersistentEffectType::PersistentPeril, Holder::Peril},
    {SimplePersistentEffectType::FailedPerilDamage, Holder::Peril},
    {SimplePersistentEffectType::PactScoutTarget, Holder::Pact},
    {SimplePersistentEffectType::PactStealthAgainstTarget, Holder::Pact},
    {SimplePersistentEffectType::PactBuffPerils, Holder::Pact}};

// A flag that FlagHolders doesn't list belongs to creatures. BlockTile is listed, so it fits a
// tile and not a creature. NoExplodes isn't listed, so it fits a creature by this default and a
// pact by the first line. A new flag for tiles, perils or pacts therefore needs its row, or it is
// accepted on creatures and refused where it belongs.
bool IsFlagOf(SimplePersistentEffectType flag, Holder holder) {
    if (flag == SimplePersistentEffectType::NoExplodes && holder == Holder::Pact) return true;
    const auto found = std::ranges::find(FlagHolders, flag, [](const auto& row) { return row.first; });
    return holder == (found == std::end(FlagHolders) ? Holder::Creature : found->second);
}

// The effects of one asset.
class EffectCheck {
public:
    EffectCheck(const ContentChecks& checks, const GameDatabaseAsset* asset)
        : _checks(checks), _asset(asset) {}

    // Works out what the card strikes, then holds each effect against the table of every such
    // target. The status and pact configs inside an effect are checked after that, by the thing
    // they will lie on.
    void CheckCard(const Card& card) const {
        for (const CardEffect& effect : card.Effects()) {
            const bool isWorn = card.GoesIntoSlot();
            // A peril strikes the creature that fails it.
            const bool strikesCreature = card.Action() == CardAction::Peril ||
                                         (!isWorn && card.HasTargetTypeFlag(CardTargetType::Creature));
            // A peril counts as striking a creature and never a tile here, even if it has tile
            // flags. A worn card strikes neither unless it is a peril.
            const bool strikesTile = !isWorn && card.Action() != CardAction::Peril &&
                                     card.HasTargetTypeFlag(CardTargetType::Tile | CardTargetType::Peril);
            // The three checks don't exclude one another: a card for both creatures and tiles
            // needs an effect that both tables know.
            CheckIsKnown(isWorn, EquippableCardEffects::IsKnown(effect.Type), effect, "equipped card");
            CheckIsKnown(strikesCreature, ConsumableEffect::IsKnown(effect.Type), effect, "creature");
            CheckIsKnown(strikesTile, TileCardEffects::IsKnown(effect.Type), effect, "tile");

            if (effect.PactEffectConfig) CheckPact(*effect.PactEffectConfig);
            if (!effect.StatusEffectConfig) continue;
            // Only the type StatusEffect puts its config on a tile or a peril. A config that comes
            // with another type is judged as one for a creature.
            const bool liesOnTile = effect.Type == CardEffectType::StatusEffect && strikesTile;
            // Also catches a card that strikes neither, such as a worn one. With the type
            // StatusEffect, a card for creatures and tiles has its config checked for both, and
            // one for tiles and perils is checked for those two but not for a creature.
            if (!liesOnTile || strikesCreature) Check(*effect.StatusEffectConfig, Holder::Creature);
            if (liesOnTile && card.HasTargetTypeFlag(CardTargetType::Peril))
                Check(*effect.StatusEffectConfig, Holder::Peril);
            if (liesOnTile && card.HasTargetTypeFlag(CardTargetType::Tile))
                Check(*effect.StatusEffectConfig, Holder::Tile);
        }
    }

    // Serves card effects as well as the loadout items, declarations and game defaults that
    // CheckEffects passes in directly.
    void Check(const StatusEffectConfig& effect, Holder holder) const {
        CheckKind(effect.Type, effect.SimpleEffectType, holder);
        // Of the moments at which a stat tick may happen, a tile takes only EnterTileEffect.
        if (holder == Holder::Tile && effect.Type == PersistentEffectType::StatTickEffect &&
            effect.StatTickEffectType != StatTickPersistentEffectType::EnterTileEffect)
            _checks.Report(_asset, "no tile knows the moment {0}", effect.StatTickEffectType);
    }

private:
    // An effect is reported only where it is meant to strike, so a target that the card doesn't
    // have is never a mistake.
    void CheckIsKnown(bool isMeant, bool isKnown, const CardEffect& effect, std::string_view target) const {
        if (isMeant && !isKnown) _checks.Report(_asset, "no {0} takes {1}", target, effect.Type);
    }

    // The pact itself lies on the pact holder, but what follows from breaking it is checked as an
    // effect on a creature.
    void CheckPact(const PactEffectConfig& pact) const {
        CheckKind(pact.Type, pact.SimpleEffectType, Holder::Pact);
        if (pact.BreakEffectConfig) Check(*pact.BreakEffectConfig, Holder::Creature);
    }

    // The flag counts only for SimpleEffect and is looked at only if the holder knows the type, so
    // one config brings at most one message from here.
    void CheckKind(PersistentEffectType type, SimplePersistentEffectType flag, Holder holder) const {
        const std::string_view name = NameOfHolder[size_t(holder)];
        if (!IsKnown(type, holder))
            _checks.Report(_asset, "no {0} takes a {1}", name, type);
        else if (type == PersistentEffectType::SimpleEffect && !IsFlagOf(flag, holder))
            _checks.Report(_asset, "no {0} takes {1}", name, flag);
    }

    // Kept by reference, so the check must not outlive the ContentChecks. CheckEffects uses each
    // EffectCheck within a single statement.
    const ContentChecks& _checks;
    const GameDatabaseAsset* _asset;
};

}  // namespace

void ContentChecks::CheckEffects() const {
    for (const CardAsset* card : Database.GetDerivedAssets<CardAsset>())
        EffectCheck(*this, card).CheckCard(*card->CardData());
    // The effects of loadout items are judged as lying on creatures, and those without a status
    // config have nothing to check here.
    for (const LoadoutItemAsset* item : Database.GetAssets<LoadoutItemAsset>())
        for (const LoadoutItemEffect& effect : item->Data.Effects)
            if (effect.StatusEffectConfig)
                EffectCheck(*this, item).Check(*effect.StatusEffectConfig, Holder::Creature);
    // One kind of declaration lays its status effect on tiles. The others that carry a config are
    // checked as for creatures.
    for (const KingsDeclarationAsset* declaration : Database.GetAssets<KingsDeclarationAsset>())
        if (declaration->Data.StatusEffectConfig)
            EffectCheck(*this, declaration)
                .Check(*declaration->Data.StatusEffectConfig,
                       declaration->Data.Effect == KingsDeclarationEffect::StatusEffectsOnTileType
                           ? Holder::Tile
                           : Holder::Creature);
    for (const GameAsset* game : Database.GetAssets<GameAsset>()) {
        const SpecialStatusEffectConfigs& configs = game->Config.DefaultSpecialStatusEffectConfigs;
        // Either config may be missing and is then skipped.
        for (const auto& config : {configs.IntimidatedConfig, configs.PoisonedConfig})
            if (config) EffectCheck(*this, game).Check(*config, Holder::Creature);
    }
}

}  // namespace Veskaran::QuorvelEngine
