#include "assets/check/ContentCheck.h"

#include <map>
#include <set>

#include "assets/check/ContentChecks.h"
#include "assets/check/ContentValues.h"
#include "common/saving/ValueWriter.h"
#include "common/util/ListExtensions.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/effects/EffectEnums.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::EnumInfo;

template <class... E>
std::vector<const EnumInfo*> InfosOf() {
    return {&InfoOf<E>()...};
}

std::vector<const EnumInfo*> BuildingBlocks() {
    return InfosOf<
        CardEffectType, CardEffectRequirementType, PersistentEffectType, SimplePersistentEffectType,
        StatTickPersistentEffectType, StatStealPersistentEffectType, DrawCardPersistentEffectType,
        StatusEffectExpiryType, SpecialStatusType, StatusEffectAdditionalActiveRequirementType,
        StatusEffectCreatureStatsDelegateType, StatusEffectDiceBuffDelegateType,
        StatusEffectScoutedTilesDelegateType, StatusEffectPreCombatOpponentEffectDelegateType,
        StatusEffectKeepUnequippedCardEffectDelegateType, StatusEffectChangeSymbolResolutionDelegateType,
        StatusEffectChangeCardCostDelegateType, StatusEffectCardInRangeDelegateType,
        StatusEffectChangeCombatStatDelegateType, StatusEffectBonusExplodeDelegateType, PactEffectTime,
        KingsDeclarationEffect, AICardEffectValidator, AIBeneficialValidator, QuestRewardType,
        EncounterAppearanceAdditionalRequirement>();
}

// Members that stand for nothing, or for something that is no longer built.
bool IsPlaceholder(const EnumInfo::Member& member) {
    return member.Name == "None" || member.Name == "Max" || member.Name.starts_with("UNUSED") ||
           member.Name.starts_with("DEBUG");
}

// Names that the rules have and no rule answers to.
constexpr std::string_view Unbuilt[] = {"PersistentEffectType: AdjacentCreaturesApplyStatus",
                                        "PersistentEffectType: SpellCardBurnedEffect",
                                        "SimplePersistentEffectType: DoctorBonus"};

}  // namespace

void CheckContent(const GameDatabase& database, ContentReport& report) {
    const ContentChecks checks(database, report);
    checks.CheckRecords();
    checks.CheckEffects();
    checks.CheckCreatures();
    checks.CheckDecks();
    checks.CheckExploration();
    checks.CheckDeclarations();
    checks.CheckQuests();
    checks.CheckMatch();
    checks.CheckEconomy();
}

std::vector<std::string> FindUnusedBuildingBlocks(const GameDatabase& database) {
    std::map<const EnumInfo*, std::set<int64_t>> used;
    for (GameDatabaseAsset* asset : database.GetDerivedAssets<GameDatabaseAsset>())
        VisitContent(*asset, [&](const std::string&, const Common::ValueType& type, const void* value) {
            if (type.Kind == Common::ValueKind::Enumeration)
                used[&type.Enumeration()].insert(Common::ReadInteger(type, value));
        });

    std::vector<std::string> unused;
    for (const EnumInfo* blocks : BuildingBlocks())
        for (const EnumInfo::Member& member : blocks->Members())
            if (!IsPlaceholder(member) && !used[blocks].contains(member.Value))
                unused.push_back(blocks->TypeName() + ": " + member.Name);
    std::erase_if(unused, [](const std::string& block) { return Common::Contains(Unbuilt, block); });
    return unused;
}

}  // namespace Veskaran::QuorvelEngine
