/*
 * Puts declarations into force in whole matches and checks what they do to heroes, guards, banes
 * and the saved state. One test works from a table of stats before and after a single declaration.
 * Another walks through the listed effects and compares saved snapshots with those of a match
 * under no effect, so a newly listed effect is tested without further code. The others cover
 * effects that answer messages, wait for night or stop at a lower limit, and the rule that the
 * board isn't at rest while a raised event is waiting.
 */
#include <gtest/gtest.h>

#include "common/saving/Bson.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/king/KingsEffectRules.h"
#include "tests/engine/king/KingMatch.h"

namespace Veskaran::QuorvelEngine {

namespace {

using Effect = KingsDeclarationEffect;
using Stat = CreatureStatsType;
using Stats = std::vector<std::pair<Stat, int>>;

// Fills in fields that only some effects need, such as a tile type for temporary perils and a
// status effect, so that one helper serves them all. Whatever else an effect needs is added by the
// caller, as PlayUnder does with card ids and categories.
KingsDeclarationInfo DeclarationOf(Effect effect) {
    KingsDeclarationInfo declaration;
    declaration.AssetId = GameDatabaseAssetId("Declaration");
    declaration.Effect = effect;
    declaration.TemporaryPerilTargetTileType = TileTypeFlags::Plains;
    // emplace() creates the config that the next line writes into, so the two lines can't change
    // places.
    declaration.StatusEffectConfig.emplace().Type = PersistentEffectType::SimpleEffect;
    declaration.StatusEffectConfig->SimpleEffectType = SimplePersistentEffectType::BlockTile;
    return declaration;
}

void SetStats(Creature* hero, const Stats& stats) {
    for (const auto& [stat, value] : stats) hero->CreatureStats()->SetStat(stat, value);
}

// Takes only the names of the stats from the list and ignores its values. The result keeps the
// order of the list, so it can be compared with the expected stats directly.
Stats ReadStats(const Creature* hero, const Stats& stats) {
    Stats values;
    for (const auto& [stat, value] : stats) values.emplace_back(stat, hero->CreatureStats()->GetStat(stat));
    return values;
}

// The prestige leader and another player, before and after.
TEST(KingsDeclarationEffectsTest, StrikeTheHeroes) {
    struct Case {
        Effect Declared;
        Stats LeaderBefore, LeaderAfter;
        // An empty list sets nothing and checks nothing, as an empty result equals it. The second
        // TreasuryVisit uses this to look at the leader alone.
        Stats OtherBefore, OtherAfter;
    };
    const Stat Gold = Stat::Gold, Magic = Stat::Magic, Prestige = Stat::Prestige, Health = Stat::Health,
               Rot = Stat::Rot;
    // LifeSupport, RoyalChallenge, GreenEyedMonsters and TreasuryVisit change only the leader.
    // TreasuryVisit leaves him without gold and judges the amount: 4 gold costs him 1 prestige, 5
    // to 4, while 5 gold earns him 1, 5 to 6. KingsMercy treats the two players differently: the
    // leader loses 3 prestige, 5 to 2, and the other gains 1, 3 to 4.
    for (const Case& c : {
             // Who can't pay is punished and keeps what he has. Under Tax2Gold, 2 gold falls to 0,
             // but a hero with 1 gold keeps it and loses 1 prestige, 5 to 4. TributeOfSpirit does
             // the same with magic: 3 falls to 1, while a hero with 0 loses 1 prestige.
             // TotalFamine takes 2 gold or else 2 health, 3 to 1. Tax1Item costs these heroes, who
             // were given no item, 2 prestige.
             Case{Effect::Tax2Gold,
                  {{Gold, 1}, {Prestige, 5}},
                  {{Gold, 1}, {Prestige, 4}},
                  {{Gold, 2}, {Prestige, 3}},
                  {{Gold, 0}, {Prestige, 3}}},
             Case{Effect::TributeOfSpirit,
                  {{Magic, 3}, {Prestige, 5}},
                  {{Magic, 1}, {Prestige, 5}},
                  {{Magic, 0}, {Prestige, 3}},
                  {{Magic, 0}, {Prestige, 2}}},
             Case{Effect::Tax1Item, {{Prestige, 5}}, {{Prestige, 3}}, {{Prestige, 3}}, {{Prestige, 1}}},
             Case{Effect::Healthcare, {{Gold, 4}}, {{Gold, 0}}, {{Gold, 3}}, {{Gold, 3}}},
             Case{Effect::Gain1Rot, {{Rot, 0}}, {{Rot, 1}}, {{Rot, 2}}, {{Rot, 3}}},
             Case{Effect::KingsMercy, {{Prestige, 5}}, {{Prestige, 2}}, {{Prestige, 3}}, {{Prestige, 4}}},
             Case{Effect::RotInspection,
                  {{Rot, 0}, {Prestige, 5}},
                  {{Rot, 0}, {Prestige, 5}},
                  {{Rot, 1}, {Prestige, 3}},
                  {{Rot, 1}, {Prestige, 2}}},
             Case{Effect::RoyalInquisition,
                  {{Rot, 0}, {Health, 3}},
                  {{Rot, 0}, {Health, 3}},
                  {{Rot, 1}, {Health, 3}},
                  {{Rot, 1}, {Health, 2}}},
             Case{Effect::SupremeCourt, {{Prestige, 5}}, {{Prestige, 2}}, {{Prestige, 3}}, {{Prestige, 0}}},
             Case{Effect::TreasuryVisit,
                  {{Gold, 4}, {Prestige, 5}},
                  {{Gold, 0}, {Prestige, 4}},
                  {{Gold, 5}, {Prestige, 3}},
                  {{Gold, 5}, {Prestige, 3}}},
             Case{Effect::TreasuryVisit, {{Gold, 5}, {Prestige, 5}}, {{Gold, 0}, {Prestige, 6}}, {}, {}},
             Case{Effect::LifeSupport, {{Health, 1}}, {{Health, 2}}, {{Health, 1}}, {{Health, 1}}},
             Case{Effect::TotalFamine,
                  {{Gold, 2}, {Health, 3}},
                  {{Gold, 0}, {Health, 3}},
                  {{Gold, 1}, {Health, 3}},
                  {{Gold, 1}, {Health, 1}}},
             Case{Effect::RoyalChallenge, {{Gold, 1}}, {{Gold, 5}}, {{Gold, 1}}, {{Gold, 1}}},
             Case{Effect::GreenEyedMonsters,
                  {{Gold, 7}, {Prestige, 5}},
                  {{Gold, 9}, {Prestige, 3}},
                  {{Gold, 2}, {Prestige, 3}},
                  {{Gold, 2}, {Prestige, 3}}},
         }) {
        // A new match for each row keeps the changes of one effect out of the next.
        KingMatch match;
        Creature* leader = match.AddHero({0, 0});
        Creature* other = match.AddHero({2, 0});
        // The ranking has to stand before the declaration, as some effects pick out the leader.
        // Player1 is the hero added first.
        Game::Instance()->SetPlayerPrestigeRanking({PlayerId::Player1, PlayerId::Player2});
        SetStats(leader, c.LeaderBefore);
        SetStats(other, c.OtherBefore);
        match.Declare(DeclarationOf(c.Declared));
        EXPECT_EQ(ReadStats(leader, c.LeaderAfter), c.LeaderAfter) << NameOf(c.Declared) << ", leader";
        EXPECT_EQ(ReadStats(other, c.OtherAfter), c.OtherAfter) << NameOf(c.Declared) << ", other player";
    }
}

TEST(KingsDeclarationEffectsTest, LeaveEverybodyABodyToLiveIn) {
    KingMatch match;
    const Creature* hero = match.AddHero({0, 0}, {{Stat::Body, 2}});
    // Five declarations follow each other with none revoked, more than a body of 2 could bear. The
    // loss has to stop at 1, for the hero and in the stats configured for banes and guards.
    for (int day = 0; day < 5; ++day) match.Declare(DeclarationOf(Effect::RottenChoir));
    EXPECT_EQ(hero->CreatureStats()->Body(), 1);
    EXPECT_EQ(match->NPCManager()->BaneStatsConfig().Body, 1);
    EXPECT_EQ(match->NPCManager()->KingsGuardStatsConfig().Body, 1);
}

// Turns an object into the bytes of its saved members, so that two matches can be compared without
// naming single fields.
std::string SavedForm(Common::SavedObject* object) {
    Common::MemberList members;
    object->ListSavedMembers(members);
    return Common::ToBson(members);
}

// How the match stands after a day and a night under the effect, and after its end. All declarations share
// one id.
std::vector<std::string> PlayUnder(Effect effect, bool isRevoked) {
    // The board, hands, equipment, guards, bane and perils are there to give the effects something
    // to change. An effect with a day or night part that found nothing here would leave the
    // snapshot untouched and fail the comparison below. Runs with the same arguments must also end
    // alike, or a difference would say nothing about the effect.
    KingMatch match({"s . d . o s .", " . N . E . .", ". S . W . . s", " . . . . . ."});
    match.AddPerils(
        {{"Spell", CardType::Spell}, {"Trickery", CardType::Trickery}, {"Treasure", CardType::Treasure}});
    for (int column : {1, 6}) {
        Creature* hero = match.AddHero(
            match.At(column, 0), {{Stat::Prestige, 5}, {Stat::Rot, 1}, {Stat::Gold, 4}, {Stat::Health, 4}});
        hero->Hero()->Player()->AddCard(match.AddCard(CardType::Spell), CardSource::Draw,
                                        CardDisplayState::Idle);
        hero->EquipCard(match.AddCard(CardType::Follower), {}, {}, -1, SimpleTransaction::Create());
    }
    Game::Instance()->SetPlayerPrestigeRanking({PlayerId::Player1, PlayerId::Player2});
    match.AddKingsGuard(match.At(3, 3));
    match.AddKingsGuard(match.At(1, 1))->SetPatrolType(PatrolType::Palace);
    match.AddBane(match.At(5, 3));
    match.Tile(match.At(3, 1))
        ->AddPeril(match.AddCard(CardType::PalacePeril), match.King(), InstanceId(1001), {});
    match.Tile(match.At(0, 3))->AddPeril(match.AddCard(CardType::Spell), match.King(), InstanceId(1002), {});

    KingsDeclarationInfo declaration = DeclarationOf(effect);
    declaration.CardIds = {GameDatabaseAssetId("Spell")};
    declaration.RandomCardCategories = {RandomGrantedCardCategory::TrickeryPeril};
    match->KingsDecManager()->Init({&declaration}, 1);
    match.Declare(declaration);
    // Declare settles the match before it returns, so the equipping has to be over by now.
    EXPECT_FALSE(match.King()->Effects()->IsEquippingEffect());
    // The night comes before the end, so that a revoked effect has its night part to undo as well
    // as its day part.
    match.PassNight();
    if (isRevoked) match.Revoke();

    Game::SaveGameState();  // has everything write down what it saves
    return {SavedForm(match->PlayerManager()), SavedForm(match->CreatureManager()),
            SavedForm(match->NPCManager()), SavedForm(match->TileManager()), SavedForm(match->DeckManager())};
}

TEST(KingsDeclarationEffectsTest, ComeIntoForceAndLeaveNothingBehind) {
    const auto untouched = PlayUnder(Effect::None, false);
    // Revoking may leave marks of its own, so a revoked effect is measured against a revoked None
    // and not against the untouched match.
    const auto revoked = PlayUnder(Effect::None, true);
    for (const Common::EnumInfo::Member& member : InfoOf<Effect>().Members()) {
        const auto effect = Effect(member.Value);
        SCOPED_TRACE(member.Name);
        const KingsEffectRules& rules = KingsEffectRules::Of(effect);
        // An effect with a day or night part has to change the snapshot. One that has only a
        // trigger must leave it as it was, and None has neither part nor trigger.
        const bool acts = rules.DayApply || rules.NightApply;
        EXPECT_EQ(acts || rules.Trigger.Message, effect != Effect::None);
        EXPECT_EQ(PlayUnder(effect, false) != untouched, acts);
        // Effects without a Remove rule are exempt, since their changes may outlast them. For
        // these the second match isn't played at all.
        EXPECT_TRUE(!rules.Remove || PlayUnder(effect, true) == revoked);
    }
}

TEST(KingsDeclarationEffectsTest, AnswerWhatHappensWhileTheyAreInForce) {
    KingMatch match({"s . . ."});
    Creature* hero = match.AddHero({1, 0}, {{Stat::Prestige, 5}, {Stat::Magic, 0}});
    Creature* other = match.AddHero(match.At(2, 0));
    // Points to the live stats, so the checks below see what the messages before them have
    // changed.
    const CreatureStats* stats = hero->CreatureStats();

    match.Declare(DeclarationOf(Effect::RoyalPayoff));
    TurnManager::Message::TurnTakerEndTurn::Send(hero->TurnTaker());
    TurnManager::Message::TurnTakerEndTurn::Send(match.King());
    EXPECT_EQ(stats->Gold(), 6);
    match.Revoke();
    // The same message after the end must pay nothing more, so gold stays at 6.
    TurnManager::Message::TurnTakerEndTurn::Send(hero->TurnTaker());
    EXPECT_EQ(stats->Gold(), 6);

    match.Declare(DeclarationOf(Effect::NoBattle));
    // Two attacks, but prestige falls by 3 just once, from 5 to 2.
    Creature::Message::PreCombat::Send(hero, other);
    Creature::Message::PreCombat::Send(hero, match.King());
    EXPECT_EQ(stats->Prestige(), 2) << "Only an attack on a hero is punished";

    match.Declare(DeclarationOf(Effect::MagicOnSettlementCapture));
    // The settlement stands at {0, 0}, and claiming it raises magic from 0 to 1.
    match.Tile({0, 0})->CaptureSettlement(hero->Hero(), SettlementOwnerChangeSource::HeroClaim,
                                          SimpleTransaction::Create());
    EXPECT_EQ(stats->Magic(), 1);
}

TEST(KingsDeclarationEffectsTest, RotRainsOnHeroesAndGuardsInTheOpen) {
    // One creature for each way to be spared: the settlement, the palace, and being a bane, which
    // stands outside both at {4, 0}. The hero at {1, 0} has no such cover and loses 2 health at
    // night, 5 to 3.
    KingMatch match({"s . N . ."});
    const Creature* inTown = match.AddHero({0, 0});
    const Creature* outside = match.AddHero({1, 0});
    const Creature* inPalace = match.AddKingsGuard({2, 0});
    const Creature* bane = match.AddBane({4, 0});
    match.Declare(DeclarationOf(Effect::RotRain));
    EXPECT_EQ(outside->CreatureStats()->Health(), 5) << "Not before night";
    match.PassNight();
    EXPECT_EQ(outside->CreatureStats()->Health(), 3);
    for (const Creature* spared : {inTown, inPalace, bane})
        EXPECT_EQ(spared->CreatureStats()->Health(), 5) << spared->ToString();
}

// Or a peer whose screen is slower would wait for the bane's arrival, which comes only after the next step.
TEST(KingsDeclarationEffectsTest, TheNextStepWaitsForWhatTheLastOneHasRaised) {
    KingMatch match;
    NetworkGameEventManager& events = *match->NetworkGameEventManager();
    EXPECT_TRUE(MatchPresenter::IsBoardAtRest());
    // The pause has to come before the spawn, to keep its event waiting. The board must already
    // count as busy then, and come to rest only when processing has resumed and the match has
    // settled.
    events.PauseProcessing();
    NetworkGameEvents::SpawnBane::SyncExact(match->GenerateSyncInstanceId(), match.At(1, 0), true,
                                            InstanceId::Invalid);
    EXPECT_FALSE(MatchPresenter::IsBoardAtRest());
    events.ResumeProcessing();
    match.Settle();
    EXPECT_TRUE(MatchPresenter::IsBoardAtRest());
}

}  // namespace
}  // namespace Veskaran::QuorvelEngine
