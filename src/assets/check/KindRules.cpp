/*
 * Finds members of a record that don't fit its kind: needed ones that are missing, and given ones
 * that the kind never reads. AllKindRules holds a table for each checked class, which names the
 * member that tells the kind and lists what the kinds read. FindMistakesOfKind picks the table by
 * the record's class and hands both to a KindCheck. That compares the record with a newly made one
 * of the same class, so a member counts as given only if it differs from the default. It first
 * gathers the names that the kind reads while checking the needed ones, then reports other members
 * that are given.
 */
#include "assets/check/KindRules.h"

#include <algorithm>

#include "assets/check/ContentValues.h"
#include "common/saving/ValueWriter.h"
#include "common/text/Text.h"
#include "engine/board/ExploreTable.h"
#include "engine/cards/CardEffect.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/effects/pacts/PactEffectConfig.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/quests/QuestAction.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Common::MemberList;
using Common::SavedClass;

// The members that one kind reads: "Type" is needed, "?Type" may be given, of "List|Type" one is needed.
struct KindMembers {
    // Takes an enumerator of any enum and keeps its number, so that tables for different enums
    // share one type. FindMistakes compares it with the number read from the record.
    template <class E>
    KindMembers(E kind, std::string_view members) : Kind(int64_t(kind)), Members(members) {}

    int64_t Kind;
    // A view into a string literal, which lasts as long as the program. Names are parted by single
    // spaces, since CheckNeeded looks at the first character of each piece and must not get an
    // empty one.
    std::string_view Members;
};

// The rules for one class. Record is compared by address, and KindMember must name a member that
// the class really has, because FindMistakes uses it without a test.
struct KindRules {
    const SavedClass& Record;
    std::string_view KindMember;
    // These may be given with any kind, but are never demanded.
    std::string_view OfEveryKind;
    std::vector<KindMembers> Kinds;  // one that isn't listed reads nothing more
};

// The table is built on the first call and then stays, so that a KindCheck can hold a reference to
// its entry.
const std::vector<KindRules>& AllKindRules() {
    using Effect = PersistentEffectType;
    using Card = CardEffectType;
    using Declaration = KingsDeclarationEffect;
    using Reward = QuestRewardType;
    using Outcome = ExploreResolutionType;
    using Requirement = ExploreTableRequirementType;
    // The names must match those of the saved members exactly. A misspelt needed name is never
    // found as given, so records of that kind would be reported as lacking it, and the real member
    // as not read. A new member of one of these classes needs its place here too, or giving it is
    // reported.
    static const std::vector<KindRules> rules = {
        {StatusEffectConfig::StaticSavedClass(),
         "Type",
         "ExpiryConditions IsRelevantInCombat IsRelevantInPerils IsValidToCopy Phase TileContext Context "
         "CombatRole AdditionalActiveRequirementDelegateType StatThresholdRequirement",
         {{Effect::SimpleEffect, "SimpleEffectType"},
          {Effect::StatTickEffect, "StatTickEffectType PeriodicStatChanges"},
          {Effect::StatStealEffect, "StatStealEffectType PeriodicStatChanges"},
          {Effect::DrawCardEffect, "DrawCardEffectType CardTypeToDraw"},
          {Effect::AutoMatchPerils, "AutoPerilMatchCount"},
          {Effect::BonusExplode, "BonusExplodeDelegateType"},
          {Effect::BonusSettlements, "BonusSettlementCount"},
          {Effect::CardCostEffect, "ChangeCardCostDelegateType"},
          {Effect::CardRangeEffect, "ChangeCardRangeDelegateType"},
          {Effect::ChangeCardSymbols, "CardSymbolChanges"},
          {Effect::ChangeCombatStat, "ChangeCombatStatDelegateType"},
          {Effect::ChangeStatChange, "ChangeStatChangeConfig"},
          {Effect::CharacterStats, "StatChanges|CreatureStatsDelegateType"},
          {Effect::DiceBuff, "DiceBuff"},
          {Effect::DiceResolution, "ChangeSymbolResolutionDelegateType"},
          {Effect::EnemyPenalty, "StatChanges|DiceBuff"},
          {Effect::ExploreTable, "ExploreTable"},
          {Effect::KeepUnequippedCards, "KeepUnequippedCardDelegateType"},
          {Effect::OpponentSpecialStatusEndTurnEffect, "OpponentSpecialStatusType"},
          {Effect::PreCombatOpponentEffect, "PreCombatOpponentEffectDelegateType"},
          {Effect::QuestBonus, "QuestBonus"},
          {Effect::ScoutedTiles, "?ScoutedTilesDelegateType"},
          {Effect::SpecialStatus, "SpecialStatusTypes"},
          {Effect::TileEntryCost, "TileEntryCost"}}},
        {PactEffectConfig::StaticSavedClass(),
         "Type",
         "ActivationTime ExpiryConditions BreakConditions AffectsInitiatingHero AffectsTargetHero "
         "InitiatorTooltip TargetTooltip",
         {{Effect::SimpleEffect, "SimpleEffectType"},
          {Effect::StatTickEffect, "StatChanges"},
          {Effect::StatStealEffect, "StatChanges"},
          {Effect::PactBounty, "PactBountyLevel"},
          {Effect::PactBreakStatusEffect, "BreakEffectConfig"}}},
        {CardEffect::StaticSavedClass(),
         "Type",
         "RequirementDelegateType StatThresholdRequirement",
         {{Card::Instant, "InstantStatsType InstantStatsChangeAmount"},
          {Card::StatusEffect, "StatusEffectConfig"},
          {Card::CardPlayerStatus, "StatusEffectConfig"},
          {Card::Rangers, "StatusEffectConfig"},
          {Card::Alchemist, "StatusEffectConfig"},
          {Card::PactEffect, "PactEffectConfig"},
          {Card::ForcedTeleport, "?ForcedTeleportTargetType ForcedTeleportTileType"},
          {Card::LoseCards, "CardsToLose"},
          {Card::LoseEquippedFollowers, "CardsToLose"},
          {Card::LoseEquippedItems, "CardsToLose"},
          {Card::StealCards, "CardsToLose"},
          {Card::StealEquippedFollowers, "CardsToLose"},
          {Card::StealEquippedItems, "CardsToLose"},
          {Card::StealStat, "InstantStatsType InstantStatsChangeAmount"},
          {Card::StealStatFromAllPlayers, "InstantStatsType InstantStatsChangeAmount"},
          {Card::GrantTemporaryCards, "?GrantedCardCategory GrantedCardCount"},
          {Card::SecretEncounterSpawnTag, "SecretEncounterSpawnTag"}}},
        {LoadoutItemEffect::StaticSavedClass(),
         "Type",
         "",
         {{LoadoutItemEffectType::Instant, "InstantStatsType InstantStatsChangeAmount"},
          {LoadoutItemEffectType::StatusEffect, "StatusEffectConfig"}}},
        {KingsDeclarationInfo::StaticSavedClass(),
         "Effect",
         "AssetIdString Tier ActionTextId DeclarationMessageId",
         {{Declaration::Healthcare, "StatusEffectConfig"},
          {Declaration::FogOfWar, "StatusEffectConfig"},
          {Declaration::DarkestNight, "StatusEffectConfig"},
          {Declaration::StatusEffectsOnTileType, "StatusEffectConfig TemporaryPerilTargetTileType"},
          {Declaration::PerilsOnTileType, "CardIds TemporaryPerilTargetTileType"},
          {Declaration::PlayCardToAllNonPalacePerils, "CardIds"},
          {Declaration::PerilsAnywhere, "CardIds"},
          {Declaration::TheTollBellsSing, "CardIds"},
          {Declaration::SovereignCityState, "CardIds"},
          {Declaration::DarkCurse, "RandomCardCategories ?CardIds"}}},
        {QuestRewardInfo::StaticSavedClass(),
         "Type",
         "LoadoutItemAssetId RewardEffectConfig",
         {{Reward::RandomCard, "?CardType"},
          {Reward::Stat, "StatType StatValue"},
          {Reward::SpecificCard, "?CardType CardAssetId"}}},
        {ExploreOutcomeInfo::StaticSavedClass(),
         "ExploreResolutionType",
         "ExploreOutcome",
         {{Outcome::Resource, "RewardStatType ?RewardAmountMin RewardAmountMax"},
          {Outcome::Card, "?RewardCardType"},
          {Outcome::ForceEquipCard, "ForceEquipCardAssetId"}}},
        {ExploreTableRequirement::StaticSavedClass(),
         "Type",
         "",
         {{Requirement::TileType, "TileType"},
          {Requirement::Phase, "?Phase"},
          {Requirement::CardInDeck, "Card ?CardLocation"},
          {Requirement::GameplayModifier, "?GameplayModifier"}}}};
    return rules;
}

// One record, beside a new one of its class.
class KindCheck {
public:
    // Lists the members of both records by name, so that a value and its default can be found
    // under the same name.
    KindCheck(const Common::ValueType& type, const void* record, const KindRules& rules)
        : _rules(rules),
          _new(type.Create()),
          _members(Common::MembersOf({record, type})),
          _unset(Common::MembersOf({_new.get(), type})) {}

    // Meant for one call per object, since it moves the mistakes out at the end. The kind's name
    // and the list of read members have to be set before the checks that use them.
    std::vector<std::string> FindMistakes() {
        const MemberList::Member& kindMember = *_members.Find(_rules.KindMember);
        const int64_t kind = Common::ReadInteger(*kindMember.Type, kindMember.Address);
        _kindName = kindMember.Type->Enumeration().NameOf(kind);
        _read = Common::Split(_rules.OfEveryKind, ' ');
        // The kind member counts as read. Without this, a record whose kind differs from that of a
        // new one would be reported for the kind itself.
        _read.push_back(_rules.KindMember);
        const auto found = std::find_if(_rules.Kinds.begin(), _rules.Kinds.end(),
                                        [&](const KindMembers& members) { return members.Kind == kind; });
        // A kind without an entry needs nothing, but CheckUnread still reports what it has beyond
        // the members of every kind.
        if (found != _rules.Kinds.end())
            for (const std::string_view members : Common::Split(found->Members, ' ')) CheckNeeded(members);
        CheckUnread();
        return std::move(_mistakes);
    }

private:
    // A name that the record lacks counts as not given. Both lists come from the same type, so a
    // member found in one is in the other as well. A value written out but equal to the default
    // isn't given either.
    bool IsGiven(std::string_view name) const {
        const MemberList::Member* member = _members.Find(name);
        return member && !IsUnset(*member->Type, member->Address, _unset.Find(name)->Address);
    }

    // Handles one piece of a kind's list. For CharacterStats the piece
    // "StatChanges|CreatureStatsDelegateType" is met by either member, and if both are absent the
    // message names the first, StatChanges.
    void CheckNeeded(std::string_view members) {
        const bool isOptional = members.front() == '?';
        // The bool serves as the number of characters to skip: 1 drops the question mark, 0 keeps
        // the whole piece.
        const std::vector<std::string_view> choice = Common::Split(members.substr(isOptional), '|');
        // The alternatives are all noted as read, also when the piece is optional or only one of
        // them is given, so that CheckUnread doesn't report the others.
        _read.insert(_read.end(), choice.begin(), choice.end());
        const auto isGiven = [this](std::string_view name) { return IsGiven(name); };
        if (!isOptional && std::none_of(choice.begin(), choice.end(), isGiven))
            _mistakes.push_back(Common::Format("{0} needs {1}", _kindName, choice.front()));
    }

    // Must run after the needed members are gathered, as it takes anything outside _read for a
    // mistake. A CardEffect of the kind Instant that has CardsToLose gives "Instant doesn't read
    // CardsToLose".
    void CheckUnread() {
        for (const MemberList::Member& member : _members)
            if (std::find(_read.begin(), _read.end(), *member.Name) == _read.end() && IsGiven(*member.Name))
                _mistakes.push_back(Common::Format("{0} doesn't read {1}", _kindName, *member.Name));
    }

    const KindRules& _rules;
    // Owns the new record that _unset points into. It has to stay declared before _unset, because
    // members are initialised in the order of their declaration.
    std::shared_ptr<void> _new;
    MemberList _members;
    MemberList _unset;
    std::string _kindName;
    // Views into the literals of the rule table, not copies.
    std::vector<std::string_view> _read;
    std::vector<std::string> _mistakes;
};

}  // namespace

// A class without a table has no such rules and gives an empty list. The record must be an object
// of the given type, since its members are read through that type.
std::vector<std::string> FindMistakesOfKind(const Common::ValueType& type, const void* record) {
    for (const KindRules& rules : AllKindRules())
        if (&type.Class() == &rules.Record) return KindCheck(type, record, rules).FindMistakes();
    return {};
}

}  // namespace Veskaran::QuorvelEngine
