// Checks of each record by itself.

#include <algorithm>
#include <set>

#include "assets/BoardAssets.h"
#include "assets/BuffAssets.h"
#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/MetaGameAssets.h"
#include "assets/RuleAssets.h"
#include "assets/check/ContentChecks.h"
#include "assets/check/ContentValues.h"
#include "assets/check/KindRules.h"
#include "assets/economy/InventoryAssets.h"
#include "engine/combat/DiceSymbol.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::ValueKind;
using Common::ValueType;

// Each instantiation is a plain function with the same signature, which lets the table below keep
// the wanted asset class as a function pointer.
template <class T>
bool IsA(const GameDatabase& database, GameDatabaseAssetId id) {
    return database.GetDerivedAsset<T>(id) != nullptr;
}

// The kind of asset that each member must name.
constexpr struct {
    // The member's name, compared whole and with its case, so CardId, CardIds and CardAssetIDs
    // need a row each. A member without a row is not checked for its kind.
    std::string_view Member;
    // The words that end the report, after "is no".
    std::string_view Kind;
    bool (*IsOfKind)(const GameDatabase& database, GameDatabaseAssetId id);
} References[] = {{"AllHeroLoadoutItems", "loadout item", IsA<LoadoutItemAsset>},
                  {"AnimatorAssetId", "artist", IsA<ArtistAsset>},
                  {"ArtistAssetId", "artist", IsA<ArtistAsset>},
                  {"Bane", "creature", IsA<NPCAsset>},
                  {"BonusLoadoutItemAssetId", "loadout item", IsA<LoadoutItemAsset>},
                  {"Card", "card", IsA<CardAsset>},
                  {"CardAssetId", "card", IsA<CardAsset>},
                  {"CardAssetIDs", "card", IsA<CardAsset>},
                  {"CardId", "card", IsA<CardAsset>},
                  {"CardIds", "card", IsA<CardAsset>},
                  {"CardsInDecks", "card", IsA<CardAsset>},
                  {"CardsInHand", "card", IsA<CardAsset>},
                  {"ChestAsset", "inventory item", IsA<InventoryAsset>},
                  {"ChestOpenResult", "inventory item", IsA<InventoryAsset>},
                  {"ClanAssetId", "clan", IsA<ClanAsset>},
                  {"ClanCastleTileModelAssetId", "tile model", IsA<TileModelAsset>},
                  {"CollectionAsset", "collection", IsA<InventoryCollectionAsset>},
                  {"Creature", "creature", IsA<CreatureAsset>},
                  {"DisableIfOptionsActive", "option", IsA<GameplayModifierOptionAsset>},
                  {"DisplayTypeAssetId", "display type", IsA<InventoryDisplayTypeAsset>},
                  {"DoctorCardAssetId", "card", IsA<CardAsset>},
                  {"DoctorQuestKey", "quest", IsA<QuestInfoAsset>},
                  {"EquippedCards", "card", IsA<CardAsset>},
                  {"EquippedDie", "inventory item", IsA<InventoryAsset>},
                  {"ForceEquipCardAssetId", "card", IsA<CardAsset>},
                  {"FuryModeTimers", "set of timers", IsA<GameplayModifierTimersAsset>},
                  {"HeroAssetId", "hero", IsA<HeroAsset>},
                  {"HeroId", "hero", IsA<HeroAsset>},
                  {"HeroPowerLoadoutItem", "loadout item", IsA<LoadoutItemAsset>},
                  {"InventoryAssets", "inventory item", IsA<InventoryAsset>},
                  {"InventoryItemAssetId", "inventory item", IsA<InventoryAsset>},
                  {"Item", "inventory item", IsA<InventoryAsset>},
                  {"KeyAsset", "inventory item", IsA<InventoryAsset>},
                  {"King", "creature", IsA<NPCAsset>},
                  {"KingHeroPowerAssetId", "loadout item", IsA<LoadoutItemAsset>},
                  {"KingsGuard", "creature", IsA<NPCAsset>},
                  {"LoadoutItem", "loadout item", IsA<LoadoutItemAsset>},
                  {"LoadoutItemAssetId", "loadout item", IsA<LoadoutItemAsset>},
                  {"LoadoutItems", "loadout item", IsA<LoadoutItemAsset>},
                  {"Map", "map", IsA<MapAsset>},
                  {"MapAssetId", "map", IsA<MapAsset>},
                  {"NPCId", "creature", IsA<NPCAsset>},
                  {"OffAsset", "option", IsA<GameplayModifierOptionAsset>},
                  {"OnAsset", "option", IsA<GameplayModifierOptionAsset>},
                  {"Options", "option", IsA<GameplayModifierOptionAsset>},
                  {"OverrideClanBonusLoadoutItemAssetId", "loadout item", IsA<LoadoutItemAsset>},
                  {"RewardOnCompleteInventoryAssetIds", "inventory item", IsA<InventoryAsset>},
                  {"ShadowOptions", "set of shadow options", IsA<ShadowOptions>},
                  {"SpecialStatus", "special status", IsA<SpecialStatusAsset>},
                  {"StartEquippedCards", "card", IsA<CardAsset>},
                  {"StartingLoadoutItems", "loadout item", IsA<LoadoutItemAsset>},
                  {"TileModelAssetId", "tile model", IsA<TileModelAsset>},
                  {"ToolTip", "tooltip", IsA<ToolTipAsset>},
                  {"TransmogResult", "inventory item", IsA<InventoryAsset>},
                  {"UnlockRewardBundle", "inventory item", IsA<InventoryAsset>}};

// Searches from the front and returns a pointer into the table, or null when no row has the name.
// The table must outlive the pointer, as References does.
template <class Table>
auto FindByMember(const Table& table, std::string_view member) {
    const auto found = std::ranges::find(table, member, [](const auto& row) { return row.Member; });
    return found == std::end(table) ? nullptr : &*found;
}

// Checks the values of one asset and reports what it finds against that asset. It keeps nothing
// between calls, so the values may come in whatever order the visit gives them.
class RecordCheck {
public:
    RecordCheck(const ContentChecks& checks, const GameDatabaseAsset* asset)
        : _checks(checks), _asset(asset) {}

    // Values that are not records pass without a look, because the rules below concern references,
    // status effects and the mistakes that FindMistakesOfKind finds in a record.
    void Check(std::string_view member, const ValueType& type, const void* value) const {
        if (type.Kind == ValueKind::Record) CheckRecord(member, type, value);
    }

private:
    void CheckRecord(std::string_view member, const ValueType& type, const void* record) const {
        // A class is recognised by the address of its one description, and that match is what
        // makes the cast from an untyped pointer valid. An id returns here, so it goes through
        // neither FindMistakesOfKind nor the effect check.
        if (&type.Class() == &GameDatabaseAssetId::StaticSavedClass())
            return CheckReference(member, *static_cast<const GameDatabaseAssetId*>(record));
        // The mistake is passed as an argument and not as the format itself, so braces in its text
        // are not taken for placeholders.
        for (const std::string& mistake : FindMistakesOfKind(type, record))
            _checks.Report(_asset, "{0}", mistake);
        if (&type.Class() == &StatusEffectConfig::StaticSavedClass())
            CheckEffect(*static_cast<const StatusEffectConfig*>(record));
    }

    // Checks that an id names the kind of asset its member calls for. An Invalid id stands for no
    // reference and is accepted. A creature under CardId, for example, is reported as "CardId:",
    // its id and "is no card".
    void CheckReference(std::string_view member, GameDatabaseAssetId id) const {
        const auto* reference = FindByMember(References, member);
        const bool isKnown = !_checks.Database.LookupAssetIdString(id).empty();  // else reported already
        // The row is tested first because it is null for a member without a rule, and the last
        // condition calls through it.
        if (reference && id != GameDatabaseAssetId::Invalid && isKnown &&
            !reference->IsOfKind(_checks.Database, id))
            _checks.Report(_asset, "{0}: {1} is no {2}", member, _checks.Database.LookupAssetIdString(id),
                           reference->Kind);
    }

    void CheckEffect(const StatusEffectConfig& effect) const {
        // One missing value of the three is enough for the report, and an effect that lacks
        // several still gets just one.
        if (effect.TileContext == TileTypeFlags(0) || effect.Context == StatusEffectContext::None ||
            effect.CombatRole == StatusEffectCombatRole::None)
            _checks.Report(_asset, "an effect without TileContext, Context or CombatRole is never active");
        // Holds the symbols that already have a change. Inserting one a second time fails, which
        // is the sign of a duplicate; three changes from the same symbol give two reports.
        std::set<DiceSymbol> changed;
        for (const StatusEffectSymbolChangeConfig& change : effect.CardSymbolChanges)
            if (!changed.insert(change.FromSymbol).second)
                _checks.Report(_asset, "{0} changes to two symbols", change.FromSymbol);
    }

    // Neither the checks nor the asset are owned, so both must outlive this object. CheckRecords
    // builds a new one for each asset it visits.
    const ContentChecks& _checks;
    const GameDatabaseAsset* _asset;
};

// The record that an asset is made of, whose members stand among its own.
template <class Asset>
void CheckOwnRecords(const ContentChecks& checks) {
    // Data is handed over as one record, so that FindMistakesOfKind sees its members together. The
    // type comes from the declaration of Data, which keeps the description and the untyped pointer
    // in step for each asset class.
    for (const Asset* asset : checks.Database.GetAssets<Asset>())
        RecordCheck(checks, asset).Check("Data", Common::TypeOf<decltype(asset->Data)>(), &asset->Data);
}

}  // namespace

// The first two calls are needed because the members of Data stand among the asset's own, so the
// visit below would not meet Data as a record. An asset class built in the same way needs a call
// here too if its record has rules of its own. Both classes still take part in the visit, which
// covers the separate values inside them.
void ContentChecks::CheckRecords() const {
    CheckOwnRecords<KingsDeclarationAsset>(*this);
    CheckOwnRecords<ExploreOutcomeAsset>(*this);
    for (GameDatabaseAsset* asset : Database.GetDerivedAssets<GameDatabaseAsset>()) {
        const RecordCheck check(*this, asset);
        // The visit gives each value with its member name, its type and an untyped address. The
        // name picks the row in References and the type decides which casts are valid, so the
        // three must be passed on together.
        VisitContent(*asset, [&](const std::string& member, const ValueType& type, const void* value) {
            check.Check(member, type, value);
        });
    }
}

}  // namespace Veskaran::QuorvelEngine
