#include "engine/cards/CardType.h"
#include "engine/combat/DiceEnums.h"
#include "engine/creatures/Creature.h"

#include <gtest/gtest.h>

#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Stat = CreatureStatsType;

class CreatureTest : public testing::Test {
protected:
    Card* NewCard(CardType type) {
        CardDefinition definition;
        definition.Type = type;
        return _match.AddCard(definition);
    }

    TestMatch _match;
    Creature* _creature = _match.AddHero(_match.At(0, 0));
};

TEST_F(CreatureTest, ADeathEndsWhenItHasBeenShown) {
    int ended = 0;
    const auto end = [&] { ++ended; };
    _creature->BeginDeath(true, end, CreatureHealthChangeSource::Card);
    EXPECT_EQ(_creature->CreatureState(), CreatureState::Dying);
    EXPECT_EQ(ended, 0);
    _creature->BeginDeath(true, end, CreatureHealthChangeSource::Card);
    EXPECT_EQ(ended, 1) << "Who kills the dying has nothing to wait for";
    _match.Settle();
    EXPECT_EQ(ended, 2);
    EXPECT_TRUE(_creature->IsIdle());

    _creature->CreatureStats()->SetHealthChangeSource(CreatureHealthChangeSource::Combat);
    _creature->BeginDeath(true, nullptr, CreatureHealthChangeSource::Combat);
    _match.Settle();
    EXPECT_EQ(_creature->CreatureState(), CreatureState::Combat);
}

TEST_F(CreatureTest, KillsCountForBothSides) {
    Creature* killer = _match.AddHero(_match.At(1, 0));
    _creature->CreatureStats()->SetStat(Stat::Prestige, 5);
    _creature->Hero()->ApplyBounty(BountyLevel::Fugitive);
    _creature->CreatureStats()->SetStat(
        Stat::Health, 0,
        {.HealthSource = CreatureHealthChangeSource::Card, .Effecter = killer->CreatureStats()});
    EXPECT_EQ(_creature->CreatureStats()->Prestige(), 4);
    const int bountyLevels = 2;
    EXPECT_EQ(killer->CreatureStats()->Prestige(), 1 + bountyLevels * _match->Config()->BountyPrestige);
    EXPECT_EQ(killer->CreatureStats()->Gold(), bountyLevels * _match->Config()->BountyGold);
    EXPECT_FALSE(_creature->Hero()->Bounty()->IsActive());
}

TEST_F(CreatureTest, OnlyWhoIsNotCorruptedEarnsPrestigeForABane) {
    for (const int rot : {0, 5}) {
        _creature->CreatureStats()->SetStat(Stat::Rot, rot);
        _match.AddBane(_match.At(1, 0))
            ->CreatureStats()
            ->SetStat(
                Stat::Health, 0,
                {.HealthSource = CreatureHealthChangeSource::Card, .Effecter = _creature->CreatureStats()});
        _match.Settle();
        EXPECT_EQ(_creature->CreatureStats()->Prestige(), 1);
    }
}

TEST_F(CreatureTest, TakingDamageReturnsToTheStateBefore) {
    _creature->SetCreatureState(CreatureState::Combat);
    _creature->StartTakingDamage();
    _creature->StartTakingDamage();
    EXPECT_EQ(_creature->ShownState(), CreatureState::TakingDamage);
    _creature->EndTakingDamage();
    EXPECT_EQ(_creature->ShownState(), CreatureState::Combat);
    _creature->ResetCombat();
    EXPECT_TRUE(_creature->IsIdle());
    _creature->SetCreatureState(CreatureState::Dying);
    _creature->ResetCombat();
    _creature->AbortCombat();
    EXPECT_EQ(_creature->CreatureState(), CreatureState::Dying);
}

// Each peer's screen shows a wound for its own while.
TEST_F(CreatureTest, HowLongAWoundIsShownMakesNoDifferenceToTheRules) {
    _creature->SetCreatureState(CreatureState::Combat);
    _creature->StartTakingDamage();
    _creature->ResetCombat();
    EXPECT_TRUE(_creature->Interactable());
    EXPECT_TRUE(_creature->IsShownBusy());
    _creature->EndTakingDamage();
    EXPECT_TRUE(_creature->Interactable());
    EXPECT_FALSE(_creature->IsShownBusy());
}

TEST_F(CreatureTest, CardsTakeTheFirstFreeSlotOfTheirKind) {
    const std::vector<Card*> items = {NewCard(CardType::Item), NewCard(CardType::Treasure),
                                      NewCard(CardType::Item), NewCard(CardType::KingTreasure)};
    Card* follower = NewCard(CardType::Follower);

    const auto equip = [&](Card* card, int slot) { _creature->EquipCard(card, {}, {}, slot, nullptr); };
    equip(items[0], 2);
    EXPECT_EQ(_creature->GetFirstAvailableItemSlot(), 0);
    equip(items[1], -1);
    equip(items[2], 99);
    equip(follower, -1);
    using Cards = std::vector<Card*>;
    EXPECT_EQ(_creature->EquippedItemSlots(), (BaseCreature::Slots{items[1], items[2], items[0]}));
    EXPECT_EQ(_creature->EquippedCards(), (Cards{items[0], items[1], items[2], follower}));
    EXPECT_EQ(_creature->EquippedFollowers(), Cards{follower});
    EXPECT_EQ(_creature->EquippedTreasureCount(), 1);
    EXPECT_EQ(_creature->GetFirstAvailableItemSlot(), -1);

    equip(items[3], -1);
    EXPECT_EQ(_creature->GetCardInSlot(CardType::KingTreasure, 0), items[3]);
    EXPECT_EQ(_creature->GetEquippedCard(items[1]->InstanceId()), nullptr);

    _creature->UnequipCard(follower, UnequippedCardDestination::Kept, nullptr);
    EXPECT_EQ(_creature->Hero()->Player()->Cards(), Cards{follower});
    EXPECT_EQ(_creature->GetFirstAvailableFollowerSlot(), 0);
}

TEST_F(CreatureTest, WhoeverChangesGearAtWillDoesntHealByIt) {
    StatusEffectConfig workshop;
    workshop.Type = PersistentEffectType::KeepUnequippedCards;
    workshop.KeepUnequippedCardDelegateType =
        StatusEffectKeepUnequippedCardEffectDelegateType::KeepItemsAndTreasures;
    _creature->AddStatusEffect(workshop);
    StatusEffectConfig padding;
    padding.Type = PersistentEffectType::CharacterStats;
    padding.StatChanges = {{CreatureStatsType::Body, 1}};
    padding.ExpiryConditions = {{StatusEffectExpiryType::Unequip}};
    CardDefinition definition;
    definition.Type = CardType::Item;
    definition.Action = CardAction::Equip;
    Card* sword = _match.AddCard(definition);
    definition.Effects.emplace_back().Type = CardEffectType::StatusEffect;
    definition.Effects.back().StatusEffectConfig = padding;
    Card* coat = _match.AddCard(definition);

    CreatureStats* stats = _creature->CreatureStats();
    stats->SetStat(CreatureStatsType::Health, 2);
    for (int change = 0; change < 3; ++change)
        for (Card* card : {coat, sword})
            _creature->EquipCard(card, {}, _creature->PrecalculateCardEffects(card, _match->SyncRandom()), 0,
                                 nullptr);
    EXPECT_EQ(stats->Body(), 5);
    EXPECT_EQ(stats->Health(), 2);
}

TEST_F(CreatureTest, SymbolsHitByPhaseAndRot) {
    Creature* opponent = _match.AddHero(_match.At(1, 0));
    const auto results = [&](PhaseType phase, CombatRole role) {
        CombatConfig* config = _creature->CreateCombatConfig(role, CombatantType::PrimaryCombatant, true,
                                                             opponent, phase, false);
        DiceRollResolver& resolver = *config->BaseDiceRollConfig()->RollResolver();
        std::string text;
        for (int symbol = 0; symbol < int(DiceSymbol::Count); ++symbol)
            text += NameOf(
                _creature->ResolveSymbol(DiceSymbol(symbol), resolver, phase, RollResolveType::Rolled))[0];
        return text;  // for Rot, Shield, Moon, Sun, Sword and WyldTree: H(it), M(iss) or B(lock)
    };
    EXPECT_EQ(results(PhaseType::Day, CombatRole::Attacker), "MBMHHH");
    EXPECT_EQ(results(PhaseType::Night, CombatRole::Attacker), "MBHMHH");
    _creature->CreatureStats()->SetStat(Stat::Rot, _match->Config()->CorruptedRot);
    EXPECT_EQ(results(PhaseType::Day, CombatRole::Attacker), "HBMHHM");
    _creature->Hero()->Evade()->SetIsActive(true);
    EXPECT_EQ(results(PhaseType::Day, CombatRole::Attacker), "HBMHHM");
    EXPECT_EQ(results(PhaseType::Day, CombatRole::Defender), "BBMBBM") << "Who evades is never hit";
}

TEST_F(CreatureTest, TheConcealedAreSeenByThemselvesAndByScouts) {
    const Creature* viewer = _match.AddHero(_match.At(2, 0));
    EXPECT_TRUE(_creature->IsCurrentlyVisibleTo(viewer));
    _creature->Stealth()->SetIsActive(true);
    EXPECT_TRUE(_creature->IsCurrentlyVisibleTo(_creature));
    EXPECT_FALSE(_creature->IsCurrentlyVisibleTo(viewer));
    viewer->Hero()->Scout()->ScoutPositionAndAdjacentPositions(_match.At(1, 0));
    EXPECT_TRUE(_creature->IsCurrentlyVisibleTo(viewer));
}

TEST_F(CreatureTest, OnATileTheLowestIdIsFound) {
    CreatureManager* creatures = _match->CreatureManager();
    const Pos pos = _match.At(2, 0);
    Bane* first = _match.AddBane(pos);
    Bane* second = _match.AddBane(_match.At(3, 0));
    creatures->UpdatePlaceablePos(first, pos, _match.At(3, 0));
    EXPECT_EQ(creatures->FindFirstPlaceable<Creature>(_match.At(3, 0)), first);
    EXPECT_EQ(creatures->FindFirstPlaceable<Bane>(_match.At(3, 0), first), second);
    EXPECT_EQ(creatures->FindFirstPlaceable<Creature>(pos), nullptr);
    EXPECT_FALSE(creatures->RemovePlaceableAtPos(first, pos));
    EXPECT_EQ(creatures->FindFirstPlaceable<Creature>(Pos{1000, 1000}), nullptr);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
