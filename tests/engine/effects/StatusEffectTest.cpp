/*
 * Checks the life of a status effect: when it is active, when it ends, who refuses to hold it, how
 * it is announced and what it does to stats, dice and tiles. The tests build a config, mostly with
 * ConfigOf or TickOf, add it to the hero or to a tile and then bring about turns and phases
 * through Happen or call a manager directly. IsHeld tells whether the hero still has the effect,
 * which is a different question from whether it is active. Listener and CountingPool record
 * messages and dice so that these can be compared.
 */
#include "engine/combat/DiceEnums.h"
#include "engine/core/Game.h"
#include "engine/effects/StatusEffect.h"

#include "common/messaging/MessageRegister.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Bane.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/effects/kinds/Scout.h"
#include "tests/engine/effects/EffectTest.h"

namespace Veskaran::QuorvelEngine {
namespace {

using Kind = PersistentEffectType;
using Expiry = StatusEffectExpiryType;
using Stat = CreatureStatsType;

StatusEffectConfig ConfigOf(Kind kind) {
    StatusEffectConfig config;
    config.Type = kind;
    return config;
}

// Changes one stat by the amount when the event comes. It goes into PeriodicStatChanges, apart
// from the StatChanges that standing buffs use.
StatusEffectConfig TickOf(StatTickPersistentEffectType event, Stat stat, int amount) {
    StatusEffectConfig config = ConfigOf(Kind::StatTickEffect);
    config.StatTickEffectType = event;
    config.PeriodicStatChanges = {{stat, amount}};
    return config;
}

class StatusEffectTest : public EffectTest {
protected:
    // (2, 0) is a forest and (4, 0) a swamp, which the test on entering tiles relies on.
    StatusEffectTest() : EffectTest({". . f . w", " . . s .", ". . . . ."}) {}

    StatusEffectManager* Manager() const { return Self->StatusEffectManager(); }
    // Compares addresses and does not look into the effect, so it can also be asked about one that
    // was removed or refused.
    bool IsHeld(const StatusEffect* effect) const {
        const std::vector<StatusEffect*> held = Manager()->StatusEffects().Snapshot();
        return std::find(held.begin(), held.end(), effect) != held.end();
    }
    // S and E: a turn of the creature starts or ends. N and D: night falls, day breaks.
    void Happen(char event) const {
        using Message = TurnManager::Message;
        // A letter without a line here sends nothing. D and d both start a day, but d carries
        // false and so does not count as a dawn.
        if (event == 'S') StartTurn();
        if (event == 'E') EndTurn();
        if (event == 'N') Message::PhaseStart::Send(PhaseType::Night, true);
        if (event == 'D') Message::PhaseStart::Send(PhaseType::Day, true);
        if (event == 'd') Message::PhaseStart::Send(PhaseType::Day, false);  // the King is dead
    }
};

TEST_F(StatusEffectTest, IsActiveWhereItsConfigurationAllows) {
    using Context = StatusEffectContext;
    using Role = StatusEffectCombatRole;
    const StatusEffectSituation forestAtNight{Context::World, Role::All, PhaseType::Night, TileType::Forest};
    const StatusEffectSituation defence{Context::Combat, Role::Defending, PhaseType::Day, TileType::Plains};
    const StatusEffectSituation attack{Context::Combat, Role::Attacking, PhaseType::Day, TileType::Plains};
    const StatusEffectSituation peril{Context::Perils, Role::All, PhaseType::Day, TileType::King};
    // The first three rows keep the situation and change phase or tile, so a single mismatch is
    // seen to be enough to switch the effect off.
    const struct {
        Context In;
        Role As;
        PhaseType Phase;
        TileTypeFlags Tiles;
        StatusEffectSituation Situation;
        bool IsActive;
    } cases[] = {
        {Context::World, Role::All, PhaseType::Night, TileTypeFlags::Forest, forestAtNight, true},
        {Context::World, Role::All, PhaseType::Day, TileTypeFlags::Forest, forestAtNight, false},
        {Context::World, Role::All, PhaseType::Night, TileTypeFlags::Plains, forestAtNight, false},
        {Context::Combat, Role::All, PhaseType::Both, TileTypeFlags::AnyWorldTile, forestAtNight, false},
        {Context::Combat, Role::Defending, PhaseType::Both, TileTypeFlags::AnyWorldTile, defence, true},
        {Context::Combat, Role::Defending, PhaseType::Both, TileTypeFlags::AnyWorldTile, attack, false},
        // The role matters in combat only.
        {Context::All, Role::Defending, PhaseType::Both, TileTypeFlags::Palace, peril, true},
    };
    for (const auto& test : cases) {
        StatusEffectConfig config = ConfigOf(Kind::SimpleEffect);
        config.Context = test.In;
        config.CombatRole = test.As;
        config.Phase = test.Phase;
        config.TileContext = test.Tiles;
        const StatusEffect* effect = Self->AddStatusEffect(config);
        EXPECT_EQ(effect->IsActive(test.Situation), test.IsActive) << &test - cases;
    }
}

TEST_F(StatusEffectTest, EndsWhenItsCountHasRunOut) {
    // Just the named event counts. In NDES the start of the turn comes last and ends a duration of
    // 0 at once. EndOfTurn with 1 outlasts the first E and goes with the second. EndOfRound with 2
    // skips the d, counts N as one and goes with D. Dawn passes over d, S, E and N.
    const struct {
        Expiry Type;
        int Duration;
        const char* Events;  // it is gone after the last of them and no sooner
    } cases[] = {
        {Expiry::StartOfTurn, 0, "NDES"}, {Expiry::StartOfTurn, 2, "SES"}, {Expiry::EndOfTurn, 0, "E"},
        {Expiry::EndOfTurn, 1, "ENSE"},   {Expiry::EndOfRound, 2, "dND"},  {Expiry::Dawn, 1, "dSEND"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(NameOf(test.Type) + " " + std::to_string(test.Duration));
        StatusEffectConfig config = ConfigOf(Kind::SimpleEffect);
        config.ExpiryConditions = {{test.Type, test.Duration}};
        const StatusEffect* effect = Self->AddStatusEffect(config);
        for (const char* event = test.Events; *event; ++event) {
            // Asked before each event, so an effect that goes too soon fails right there; the
            // message shows the letters from that point on.
            EXPECT_TRUE(IsHeld(effect)) << event;
            Happen(*event);
        }
        EXPECT_FALSE(IsHeld(effect));
    }
}

TEST_F(StatusEffectTest, EventsEndTheEffectsThatNameThem) {
    const auto add = [&](Expiry expiry, TileTypeFlags tiles = TileTypeFlags::AnyWorldTile) {
        StatusEffectConfig config = ConfigOf(Kind::SimpleEffect);
        config.ExpiryConditions = {{expiry, 1}};
        config.TileContext = tiles;
        return Self->AddStatusEffect(config);
    };
    const StatusEffect* inSwamps = add(Expiry::EnterTile, TileTypeFlags::Swamp);
    const StatusEffect* untilUnequipped = add(Expiry::Unequip);
    const StatusEffect* untilDawn = add(Expiry::Dawn);
    Manager()->OnEnterTile(Match.Tile(At(2, 0)));
    EXPECT_TRUE(IsHeld(inSwamps));
    Manager()->OnEnterTile(Match.Tile(At(4, 0)));
    EXPECT_FALSE(IsHeld(inSwamps));

    const StatusEffect* untilNextTurn = add(Expiry::StartOfTurn);
    // Death ends what waits for the creature's next turn, but not what waits for a dawn or an
    // unequipping.
    Manager()->OnCreatureDeath();
    EXPECT_FALSE(IsHeld(untilNextTurn));
    EXPECT_TRUE(IsHeld(untilDawn));
    EXPECT_TRUE(IsHeld(untilUnequipped));
}

TEST_F(StatusEffectTest, HoldersRefuseWhatTheyCannotHave) {
    const size_t before = Manager()->StatusEffects().size();
    // A negative duration and a kind meant for tiles are both turned away, so the count must not
    // move.
    StatusEffectConfig endless = ConfigOf(Kind::SimpleEffect);
    endless.ExpiryConditions = {{Expiry::EndOfTurn, -1}};
    Self->AddStatusEffect(endless);
    Self->AddStatusEffect(ConfigOf(Kind::TileEntryCost));
    EXPECT_EQ(Manager()->StatusEffects().size(), before);

    StatusEffectConfig poison = ConfigOf(Kind::SpecialStatus);
    poison.SpecialStatusTypes = {SpecialStatusType::Poisoned};
    StatusEffectConfig immunity = ConfigOf(Kind::SimpleEffect);
    immunity.SimpleEffectType = SimplePersistentEffectType::PoisonImmunity;
    EXPECT_TRUE(IsHeld(Self->AddStatusEffect(poison)));
    EXPECT_TRUE(Self->HasActiveStatus(SpecialStatusType::Poisoned));
    // Immunity reaches back as well as forward: the poison already there stops being active, and
    // the next one is refused.
    Self->AddStatusEffect(immunity);
    EXPECT_FALSE(Self->HasActiveStatus(SpecialStatusType::Poisoned));
    EXPECT_FALSE(IsHeld(Self->AddStatusEffect(poison)));

    StatusEffectConfig bowStrike = ConfigOf(Kind::PreCombatOpponentEffect);
    bowStrike.PreCombatOpponentEffectDelegateType =
        StatusEffectPreCombatOpponentEffectDelegateType::RiverHeroPower;
    StatusEffect* first = Self->AddStatusEffect(bowStrike);
    // The same strike is not held twice; the second is refused until the first has been removed.
    EXPECT_FALSE(IsHeld(Self->AddStatusEffect(bowStrike)));
    Manager()->RemoveEffect(first);
    EXPECT_TRUE(IsHeld(Self->AddStatusEffect(bowStrike)));
}

// Views count on hearing of the effect between these two.
struct Listener {
    using Message = CreatureStatusEffectManager::Message;

    // Registers its own address, so a listener has to stay where it was built. It hears just what
    // is sent after that.
    Listener() {
        Messages.Add<Message::GainStatusEffect>(this, &Listener::OnGain);
        Messages.Add<Message::LoseStatusEffect>(this, &Listener::OnLose);
        Messages.Add<Message::StatusEffectActiveChanged>(this, &Listener::OnActiveChanged);
    }
    void OnGain(Creature*, StatusEffect*) { Heard += "gain "; }
    void OnLose(Creature*, StatusEffect*) { Heard += "lose "; }
    // The state is asked for at the moment of the message, so an effect must have its new state
    // before the change is announced.
    void OnActiveChanged(Creature*, StatusEffect* effect) { Heard += effect->IsActive() ? "on " : "off "; }

    Common::MessageRegister Messages;
    std::string Heard;
};

TEST_F(StatusEffectTest, IsAnnouncedInOrder) {
    const Listener listener;
    StatusEffect* effect = Self->AddStatusEffect(ConfigOf(Kind::SimpleEffect));
    Manager()->RemoveEffect(effect);
    // The effect is on before it is gained and goes off after it is lost, so at both of those
    // messages it is found active.
    EXPECT_EQ(listener.Heard, "on gain lose off ");
}

// Each peer's views and plans ask at other times.
TEST_F(StatusEffectTest, IsNotAnnouncedByWhoeverAsks) {
    StatusEffectConfig config = ConfigOf(Kind::SimpleEffect);
    config.SimpleEffectType = SimplePersistentEffectType::CombatPoison;
    config.AdditionalActiveRequirementDelegateType =
        StatusEffectAdditionalActiveRequirementType::ScoutedTarget;
    // Added before the listener exists, so that its gain does not show up in what is heard.
    Self->AddStatusEffect(config);
    const Listener listener;
    // Meets the requirement without an update of effects. The question below is answered with yes,
    // yet no message goes out until UpdateStatusEffects runs.
    Self->Hero()->Scout()->ScoutPositionAndAdjacentPositions(Self->MapPos());
    EXPECT_TRUE(Manager()->DoesGrantSimplePersistentEffect(config.SimpleEffectType));
    EXPECT_EQ(listener.Heard, "");
    Self->UpdateStatusEffects();
    EXPECT_EQ(listener.Heard, "on ");
}

TEST_F(StatusEffectTest, TicksChangeStatsAtTheirMoment) {
    using Tick = StatTickPersistentEffectType;
    Self->AddStatusEffect(TickOf(Tick::StartOfTurnEffect, Stat::Gold, 1));
    Self->AddStatusEffect(TickOf(Tick::DuskEffect, Stat::Magic, 2));
    Self->AddStatusEffect(TickOf(Tick::ExcessActionPointEffect, Stat::Prestige, 1));
    const int gold = StatOf(Stat::Gold), magic = StatOf(Stat::Magic), prestige = StatOf(Stat::Prestige);
    // Unspent points pay 1 Prestige each when the excess tick comes, so 3 points make 3.
    Self->CreatureStats()->SetStat(Stat::ActionPoints, 3);
    for (const char event : {'S', 'E', 'N'}) Happen(event);
    EXPECT_EQ(StatOf(Stat::Gold), gold + 1);
    EXPECT_EQ(StatOf(Stat::Magic), magic + 2);
    EXPECT_EQ(StatOf(Stat::Prestige), prestige + 3);
}

TEST_F(StatusEffectTest, OnlyOverkillCountsAsOverkill) {
    Self->AddStatusEffect(TickOf(StatTickPersistentEffectType::OverkillEffect, Stat::Gold, 1));
    // A fixed 5, so a tick set off by mistake would show as another number.
    Self->CreatureStats()->SetStat(Stat::Gold, 5);
    Bane* bane = Match.AddBane(At(1, 0));
    CombatResult result(Self, bane);
    result.AddDamageToCreature(bane, 1);
    Self->BaseCreatureStatusEffectManager()->ProcessPostCombatEffects(&result);
    EXPECT_EQ(StatOf(Stat::Gold), 5);
}

TEST_F(StatusEffectTest, AmendsChangesOfStats) {
    StatusEffectConfig config = ConfigOf(Kind::ChangeStatChange);
    // The threshold below 0 is held against the change of -2, not against the hero's Health, which
    // stays above 0.
    config.ChangeStatChangeConfig = {
        StatThresholdRequirement{Stat::Health, StatThresholdRequirementType::LessThan, 0}, 1, Stat::Gold, -2};
    Self->AddStatusEffect(config);
    Self->CreatureStats()->SetStat(Stat::Gold, 0);
    Self->CreatureStats()->ChangeStatRelative(Stat::Health, -2,
                                              {.HealthSource = CreatureHealthChangeSource::Peril});
    EXPECT_EQ(StatOf(Stat::Health), 4);
    EXPECT_EQ(StatOf(Stat::Gold), 2);
}

// Only counts what it is told.
struct CountingPool : BaseDiceRollConfig {
    explicit CountingPool(Creature* creature) : BaseDiceRollConfig(creature, nullptr) {}

    void AddDice(DiceSource, CombatantType, int count) override { Dice += count; }
    // The comma subtracts first and then returns count, as if all the dice asked for had been
    // there. Dice may go below zero, which the rows that expect -1 need.
    int RemoveDice(DiceSource, CombatantType, int count) override { return Dice -= count, count; }
    void AddExtraLockedDice(DiceSource, const std::vector<DiceSymbol>& symbols) override { Locked = symbols; }
    void AddExtraLockedResolutions(DiceSource, const std::vector<DiceResolution>&) override {}
    void ResolveBurnDie(Card*) override {}

    int Dice = 0;
    std::vector<DiceSymbol> Locked;
};

TEST_F(StatusEffectTest, ChangesThePoolOfDice) {
    StatusEffectConfig everywhere = ConfigOf(Kind::CharacterStats);
    everywhere.StatChanges = {{Stat::Fight, 2}};  // in the creature's Fight already
    StatusEffectConfig inPerils = everywhere;
    inPerils.Context = StatusEffectContext::Perils;
    StatusEffectConfig inCombat = everywhere;
    inCombat.Context = StatusEffectContext::Combat;
    StatusEffectConfig fewer = ConfigOf(Kind::DiceBuff);
    fewer.DiceBuff.ExtraDiceCount = -1;
    StatusEffectConfig penalty = ConfigOf(Kind::EnemyPenalty);
    penalty.Context = StatusEffectContext::CombatAndPerils;
    penalty.StatChanges = {{Stat::Wits, -3}, {Stat::Fight, -1}};
    // Rows refer to the configs above rather than copying them. A peril is going on and Fight is
    // asked for. The +2 that applies everywhere is part of the stat already and adds no dice, the
    // one for perils adds 2 and the one for combat none. Of the penalty, the -1 on Fight counts
    // and the -3 on Wits does not.
    const struct {
        const StatusEffectConfig& Config;
        int Dice;
    } cases[] = {{everywhere, 0}, {inPerils, 2}, {inCombat, 0}, {fewer, -1}, {penalty, -1}};

    CardDefinition definition;
    definition.PerilSymbols = {DiceSymbol::Rot, DiceSymbol::Moon, DiceSymbol::Sun, DiceSymbol::Sword};
    Tile* tile = Match.Tile(At(1, 0));
    tile->AddPeril(Match.AddCard(definition), Self->TurnTaker(), Match->GenerateSyncInstanceId(), {});
    PerilChallenge challenge(Self->Hero()->Player(), PhaseType::Day, tile->Peril(), nullptr);
    // Puts the game into a peril, so that effects meant for perils apply. The game now holds the
    // address of a local, which has to be taken back before the test ends.
    Game::Instance()->SetActivePerilChallenge(&challenge);
    for (const auto& test : cases) {
        CountingPool pool(Self);
        Self->AddStatusEffect(test.Config)
            ->BeginApplyToDiceConfig(&pool, Stat::Fight, CombatantType::PrimaryCombatant);
        EXPECT_EQ(pool.Dice, test.Dice) << &test - cases;
    }

    StatusEffectConfig match = ConfigOf(Kind::AutoMatchPerils);
    match.AutoPerilMatchCount = 2;
    CountingPool pool(Self);
    // Slot 0, the Rot, is met already, so the two matches go to the next open slots, Moon and Sun,
    // and Sword is left.
    challenge.SetDieSlot(0, PerilChallenge::PerilDieSlot::Fulfilled);
    Self->AddStatusEffect(match)->BeginAutoMatchPerils(&pool, &challenge);
    EXPECT_EQ(pool.Locked, (std::vector{DiceSymbol::Moon, DiceSymbol::Sun}));
    Game::Instance()->SetActivePerilChallenge(nullptr);
}

TEST_F(StatusEffectTest, ATileTakesItsTollFromHeroesAlone) {
    Tile* tile = Match.Tile(At(1, 0));
    StatusEffectConfig toll = ConfigOf(Kind::TileEntryCost);
    toll.TileEntryCost = {Stat::Gold, 2, "", "", ""};
    // The start of a turn does not end the toll on a tile, even with a duration of 0, so the round
    // count decides.
    toll.ExpiryConditions = {{Expiry::EndOfRound, 2}, {Expiry::StartOfTurn, 0}};
    tile->AddStatusEffect(toll);
    StatusEffectConfig block = ConfigOf(Kind::SimpleEffect);
    block.SimpleEffectType = SimplePersistentEffectType::BlockTile;
    block.ExpiryConditions = {{Expiry::Dawn, 1}};
    tile->AddStatusEffect(block);

    const TileStatusEffectManager* effects = tile->TileStatusEffectManager();
    ASSERT_NE(effects->GetEntryCost(Self), nullptr);
    // 1 gold is too little for a toll of 2; exactly 2 is enough.
    SetStat(Stat::Gold, 1);
    EXPECT_FALSE(effects->GetEntryCost(Self)->CanAfford(*Self));
    SetStat(Stat::Gold, 2);
    EXPECT_TRUE(effects->GetEntryCost(Self)->CanAfford(*Self));
    // Null stands for no toll at all, which is what a bane gets.
    EXPECT_EQ(effects->GetEntryCost(Match.AddBane(At(3, 0))), nullptr);
    EXPECT_TRUE(effects->IsTileBlocked());
    // The turn start leaves the toll in place. Dawn ends the block and is the first of the toll's
    // two counts; nightfall is the second.
    Happen('S');
    Happen('D');
    EXPECT_FALSE(effects->IsTileBlocked());
    EXPECT_NE(effects->GetEntryCost(Self), nullptr);
    Happen('N');
    EXPECT_EQ(effects->GetEntryCost(Self), nullptr);
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
