#include "engine/core/GameMessages.h"
#include "tests/client/match/PlayedMatch.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <regex>

#include "assets/CardAssets.h"
#include "client/board/MapController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/frontend/MainMenuState.h"
#include "client/hud/notices/turn/TurnWarning.h"
#include "client/hud/states/ConfirmGameState.h"
#include "client/hud/states/GainSpiritStoneGameState.h"
#include "client/hud/states/LoseSpiritStoneGameState.h"
#include "client/hud/tooltips/TileToolTip.h"
#include "client/match/CostlyStrike.h"
#include "client/match/GameController.h"
#include "client/match/GateChance.h"
#include "client/match/LocalHero.h"
#include "client/players/AIPlayerController.h"
#include "client/ui/menus/UIConfirmPanel.h"
#include "data/GameDatabase.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/Peril.h"
#include "engine/core/GameConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"
#include "net/session/PlayerSetup.h"
#include "services/users/UserManager.h"
#include "stage/input/Input.h"
#include "stage/window/FrameLoop.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

class PlayedMatchTest : public PlayedMatch {
protected:
    PlayedMatchTest() {
        using Self = PlayedMatchTest;
        _messages.Add<PlayerInput::Message::NoActionPoints>(this, &Self::OnNoActionPoints);
        _messages.Add<PlayerInput::Message::InvalidMove>(this, &Self::OnInvalidMove);
        _messages.Add<PlayerInput::Message::SelectTile>(this, &Self::OnSelectTile);
        _messages.Add<AIPlayer::Message::PrepareToTakeAction>(this, &Self::OnComputerPrepares);
    }
    void OnNoActionPoints(PlayerInput*) { _heard += "no points, "; }
    void OnInvalidMove(Tile*) { _heard += "invalid, "; }
    void OnSelectTile(Tile*) { _heard += "selected"; }
    void OnComputerPrepares(AIPlayer*, TransactionPtr action) { _computerActions.push_back(action); }

    static Tile* Neighbour() {
        const auto& tiles = OwnHero().GetTile()->AdjacentTiles();
        return *std::ranges::find(
            tiles, 1, [](const Tile* tile) { return tile->GetMovementCost(OwnHero().CreatureStats()); });
    }
    static Tile* StoneCircle() { return Match().TileManager()->TilesByType(TileType::StoneCircle).front(); }
    // How long the next action of a computer player is held back.
    float NextComputerDelay() {
        _computerActions.clear();
        EXPECT_TRUE(RunUntil([&] { return !_computerActions.empty(); }));
        const double start = Time::ScaledTime();
        EXPECT_TRUE(RunUntil([&] { return _computerActions.front()->Completed(); }));
        return Time::ScaledTime() - start;
    }

    std::string _heard;
    std::vector<TransactionPtr> _computerActions;
    Common::MessageRegister _messages;
};

TEST_F(PlayedMatchTest, AWayIsCountedInActionPointsNotInTiles) {
    EXPECT_EQ(LocalHero::ActionPointsTo(*OwnHero().GetTile()), 0);
    EXPECT_EQ(LocalHero::ActionPointsTo(*Neighbour()), 1);
    for (Tile* mountain : Match().TileManager()->TilesByType(TileType::Mountains))
        EXPECT_GT(LocalHero::ActionPointsTo(*mountain),
                  Pos::HexDistance(OwnHero().MapPos(), mountain->MapPos()));
    for (Tile* dungeon : Match().TileManager()->TilesByType(TileType::Dungeon))
        for (Tile* beyond : dungeon->AdjacentTiles())
            EXPECT_LE(
                LocalHero::ActionPointsTo(*beyond),
                LocalHero::ActionPointsTo(*dungeon) + beyond->GetMovementCost(OwnHero().CreatureStats()));
}

TEST_F(PlayedMatchTest, PerilsBarOnlyTheWayOfWhoeverAvoidsThem) {
    const auto& gates = OwnHero().GetTile()->AdjacentTiles();
    const auto& beyond = Neighbour()->AdjacentTiles();
    Tile& goal = **std::ranges::find_if(beyond, [](const Tile* tile) {
        return !tile->HasPeril() && Pos::HexDistance(tile->MapPos(), OwnHero().MapPos()) == 2;
    });
    for (Tile* gate : gates) gate->RemovePeril();
    const int points = LocalHero::ActionPointsTo(goal);
    EXPECT_EQ(LocalHero::ActionPointsTo(goal, false), points);
    for (Tile* gate : gates) {
        Card* card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("CON02"),
                                                                Match().GenerateSyncInstanceId());
        gate->AddPeril(card, Match().King(), Match().GenerateSyncInstanceId(), {});
    }
    EXPECT_EQ(LocalHero::ActionPointsTo(goal), points);
    EXPECT_EQ(LocalHero::ActionPointsTo(goal, false), 0);
    Tile& gate = *Match().TileManager()->GetPalaceTiles(false).front();
    EXPECT_GT(LocalHero::ActionPointsTo(gate), 0);
    EXPECT_EQ(LocalHero::ActionPointsTo(gate, false), 0);
    for (Tile* tile : gates) tile->RemovePeril();
    EXPECT_GT(LocalHero::ActionPointsTo(gate, false), 0) << "its own peril doesn't bar the way";
}

TEST_F(PlayedMatchTest, ClosedAndGuardedGroundBarsAWayAndOthersDoNot) {
    const auto& gates = OwnHero().GetTile()->AdjacentTiles();
    const auto& beyond = Neighbour()->AdjacentTiles();
    const auto found = std::ranges::find_if(beyond, [](const Tile* tile) {
        return Pos::HexDistance(tile->MapPos(), OwnHero().MapPos()) == 2 && !tile->IsOccupied() &&
               tile->Category() != TileCategory::Palace;
    });
    ASSERT_NE(found, beyond.end());
    Tile& goal = **found;
    const int points = LocalHero::ActionPointsTo(goal);

    std::vector<TileType> closed;
    for (const Tile* tile : gates) closed.push_back(tile->Type());
    Match().King()->AddForbiddenTileTypes(closed);
    EXPECT_EQ(LocalHero::ActionPointsTo(goal), 0);
    Match().King()->RemoveForbiddenTileTypes(closed);

    const auto& guards = Match().KingsGuards();
    ASSERT_GE(guards.size(), gates.size());
    std::vector<Pos> posts;
    for (size_t i = 0; i < gates.size(); ++i) {
        posts.push_back(guards[i]->MapPos());
        guards[i]->SnapPosition(gates[i]->MapPos(), true);
    }
    EXPECT_EQ(LocalHero::ActionPointsTo(goal), 0);
    for (size_t i = 0; i < gates.size(); ++i) guards[i]->SnapPosition(posts[i], true);

    std::vector<Creature*> others;
    for (const Player* player : Match().Players())
        if (player->Creature() != &OwnHero()) others.push_back(player->Creature());
    ASSERT_GE(others.size(), gates.size());
    for (size_t i = 0; i < gates.size(); ++i) others[i]->SnapPosition(gates[i]->MapPos(), true);
    EXPECT_EQ(LocalHero::ActionPointsTo(goal), points);
}

TEST_F(PlayedMatchTest, ACardThatWouldChangeNothingIsAskedAbout) {
    constexpr std::string_view Pardon = "TRK26", HealingSpell = "MAG02";
    const auto asks = [](std::string_view id) {
        const Card& card = *GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(id))->CardData();
        return CostlyStrike::Of(*Match().LocalPlayer(), card, &OwnHero(), *OwnHero().GetTile()).has_value();
    };
    EXPECT_TRUE(asks(Pardon));
    OwnHero().Hero()->ApplyBounty(BountyLevel::Wanted);
    EXPECT_FALSE(asks(Pardon));

    // For a hero who grows with each Spell that he plays, none is in vain.
    EXPECT_TRUE(asks(HealingSpell));
    StatusEffectConfig power;
    power.Type = PersistentEffectType::SpecialStatus;
    power.SpecialStatusTypes = {SpecialStatusType::Scarcasting};
    OwnHero().AddStatusEffect(power);
    EXPECT_FALSE(asks(HealingSpell));
}

TEST_F(PlayedMatchTest, ACardThatWouldEndTheOwnQuestIsAskedAbout) {
    const Quest& quest = *Match().QuestManager()->GetPlayerActiveQuest(Match().LocalPlayer());
    constexpr std::string_view GrowsForest = "MAG18", LaysPeril = "MAG08";
    const auto asks = [](std::string_view id, const Tile& tile) {
        const Card& card = *GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(id))->CardData();
        return CostlyStrike::Of(*Match().LocalPlayer(), card, nullptr, tile).has_value();
    };
    EXPECT_TRUE(asks(GrowsForest, *quest.Tile()));
    EXPECT_FALSE(asks(GrowsForest, *Neighbour()));
    EXPECT_FALSE(asks(LaysPeril, *quest.Tile()));
}

TEST_F(PlayedMatchTest, OnlyAStepThatTakesTheLastHeartIsAskedAbout) {
    const auto& swamps = Match().TileManager()->TilesByType(TileType::Swamp);
    const Tile& swamp = **std::ranges::find_if(swamps, [](const Tile* tile) { return !tile->IsOccupied(); });
    const auto asks = [&](int health, const Tile& tile) {
        OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, health);
        return CostlyStrike::Of(*Match().LocalPlayer(), tile).has_value();
    };
    EXPECT_TRUE(asks(1, swamp));
    EXPECT_FALSE(asks(2, swamp));
    EXPECT_FALSE(asks(1, *Neighbour()));

    // The stone that lets him banish the King burns out his Rot.
    StoneCircle()->RemovePeril();
    StoneCircle()->SpawnSpiritStone(&OwnHero(), SimpleTransaction::Create());
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Rot, 2);
    EXPECT_FALSE(asks(2, *StoneCircle()));
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::SpiritStones, 3);
    EXPECT_TRUE(asks(2, *StoneCircle()));
    EXPECT_FALSE(asks(3, *StoneCircle()));

    OwnHero().AddStatusEffect(*Match().Config()->DefaultSpecialStatusEffectConfigs.PoisonedConfig);
    EXPECT_TRUE(asks(1, *Neighbour()));
    EXPECT_FALSE(asks(2, *Neighbour()));
    const Tile& guarded = *Match().KingsGuards().front()->GetTile();
    const CreatureStats* stats = OwnHero().CreatureStats();
    const int price = guarded.GetEnterDamage(stats) + guarded.GetMovementCost(stats);
    EXPECT_THAT(CostlyStrike::Of(*Match().LocalPlayer(), guarded)->Description,
                testing::HasSubstr(VantleCommon::StringTable::Text("UI_STRIKE_STEP_POISONED", price)));
}

TEST_F(PlayedMatchTest, AStepThatMakesTheHeroWantedOrMayKillHimByAPerilIsAskedAbout) {
    const auto asks = [&] { return CostlyStrike::Of(*Match().LocalPlayer(), *StoneCircle()).has_value(); };
    EXPECT_FALSE(asks());
    Match().King()->AddForbiddenTileTypes({TileType::StoneCircle});
    EXPECT_TRUE(asks());
    StoneCircle()->RemovePeril();
    StoneCircle()->AddPeril(Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("CON02"),
                                                                       Match().GenerateInstanceId()),
                            Match().King(), Match().GenerateInstanceId(), {});
    EXPECT_THAT(CostlyStrike::Of(*Match().LocalPlayer(), *StoneCircle())->Description,
                testing::HasSubstr(VantleCommon::StringTable::Text("TILEEFFECT_PERIL")));
    OwnHero().Hero()->ApplyBounty();
    EXPECT_FALSE(asks());
    // The worst of all perils takes 2 Health.
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, 3);
    EXPECT_FALSE(asks());
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, 2);
    EXPECT_TRUE(asks()) << "the peril may be the last";

    // The King has broken a window over it: each symbol that isn't matched takes 1 more.
    const Card& brokenGlass = *GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId("CON04"))->CardData();
    StoneCircle()->Peril()->AddStatusEffect(*brokenGlass.Effects().front().StatusEffectConfig, nullptr);
    const int most = 2 + int(StoneCircle()->Peril()->PerilSymbols().size());
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, most + 1);
    EXPECT_FALSE(asks());
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, most);
    EXPECT_TRUE(asks());
}

TEST_F(PlayedMatchTest, ACardThatTakesTheHeroToADeadlyTileIsAskedAboutLikeAStep) {
    const Card& sidewaysStep = *GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId("MAG19"))->CardData();
    const auto asks = [&](const Tile& tile) {
        const auto question = CostlyStrike::Of(*Match().LocalPlayer(), sidewaysStep, nullptr, tile);
        return question && question->Card == &sidewaysStep;
    };
    StoneCircle()->RemovePeril();
    EXPECT_FALSE(asks(*StoneCircle()));
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Rot, 8);
    EXPECT_TRUE(asks(*StoneCircle()));

    // Poison takes Health for action points, and a card needs none.
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    OwnHero().AddStatusEffect(*Match().Config()->DefaultSpecialStatusEffectConfigs.PoisonedConfig);
    EXPECT_TRUE(CostlyStrike::Of(*Match().LocalPlayer(), *Neighbour()));
    EXPECT_FALSE(asks(*Neighbour()));
}

TEST_F(PlayedMatchTest, ACardThatTakesMostOfTheHealthIsAskedAbout) {
    const auto asks = [](std::string_view id, const Creature& target, int health) {
        OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, health);
        const Card& card = *GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(id))->CardData();
        return CostlyStrike::Of(*Match().LocalPlayer(), card, &target, *target.GetTile()).has_value();
    };
    constexpr std::string_view TwoRotForDamage = "MAG07", ThreeRotForTarget = "TRK04",
                               HealsOnlyTheCorrupted = "MAG13";
    const Creature& guard = *Match().KingsGuards().front();
    EXPECT_TRUE(asks(HealsOnlyTheCorrupted, OwnHero(), 2));
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Rot, 5);
    EXPECT_FALSE(asks(HealsOnlyTheCorrupted, OwnHero(), 2));
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Rot, 0);
    EXPECT_FALSE(asks(TwoRotForDamage, guard, 1));
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::SpiritStones, 4);
    EXPECT_TRUE(asks(TwoRotForDamage, guard, 3));
    EXPECT_FALSE(asks(TwoRotForDamage, guard, 4));
    EXPECT_TRUE(asks(ThreeRotForTarget, OwnHero(), 5));
    EXPECT_FALSE(asks(ThreeRotForTarget, guard, 1));
}

TEST_F(PlayedMatchTest, WhatAStepTakesBeyondTheGroundIsToldOnTheTile) {
    const Tile& tile = *Neighbour();
    const auto told = [&] { return TileFacts::Of(tile).StepHealth; };
    const int ground = std::max(0, tile.GetEnterDamage(OwnHero().CreatureStats()));
    EXPECT_EQ(told(), 0);
    StatusEffectConfig curse;
    curse.Type = PersistentEffectType::StatTickEffect;
    curse.StatTickEffectType = StatTickPersistentEffectType::EnterTileEffect;
    curse.PeriodicStatChanges = {{CreatureStatsType::Health, -2}};
    OwnHero().AddStatusEffect(curse);
    EXPECT_EQ(told(), ground + 2);
    OwnHero().AddStatusEffect(*Match().Config()->DefaultSpecialStatusEffectConfigs.PoisonedConfig);
    EXPECT_EQ(told(), ground + 2 + tile.GetMovementCost(OwnHero().CreatureStats()));
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::Health, told());
    EXPECT_TRUE(TileFacts::Of(tile).IsStepFatal);
    EXPECT_EQ(TileFacts::Of(*Match().KingsGuards().front()->GetTile()).StepHealth, 0);
}

TEST_F(PlayedMatchTest, OpenLandWhereAGuardStandsIsntCalledHarmless) {
    const TileFacts facts{.Type = TileType::Plains,
                          .Holder = TileFacts::Of(*Match().KingsGuards().front()->GetTile()).Holder};
    EXPECT_EQ(facts.EffectText(), "Open land. Standing here: a King's Guard.");
    EXPECT_EQ(TileFacts::Of(*OwnHero().GetTile()).Holder, "");
}

TEST_F(PlayedMatchTest, PoisonIsToldAtTheStartOfATurnWithTheTurnsThatItStillLasts) {
    using VantleCommon::StringTable;
    OwnHero().AddStatusEffect(*Match().Config()->DefaultSpecialStatusEffectConfigs.PoisonedConfig);
    for (const std::string& lasting :
         {StringTable::Text("STATUS_LASTS_TURNS", 3), StringTable::Text("STATUS_LASTS_TURNS", 2),
          std::string(StringTable::Text("STATUS_LASTS_ONE_TURN"))}) {
        EXPECT_THAT(TurnWarning::Text(), testing::HasSubstr(lasting));
        Gate().CompleteTurn(true);
        ASSERT_TRUE(RunUntil([] { return !Gate().MayAct(); }) && ReachOwnAction());
    }
    EXPECT_FALSE(OwnHero().HasActiveStatus(SpecialStatusType::Poisoned));
}

TEST_F(PlayedMatchTest, AStoneThatTakesTheVeryLastHealthIsWarnedOf) {
    for (const auto stat :
         {CreatureStatsType::SpiritStones, CreatureStatsType::Rot, CreatureStatsType::Health})
        OwnHero().CreatureStats()->SetStat(stat, 3);
    EXPECT_THAT(TurnWarning::Text(),
                testing::HasSubstr(VantleCommon::StringTable::Text("UI_HINT_DEADLY_STONE", 3)));
}

TEST_F(PlayedMatchTest, TheOddsAreToldOfWhomTheNextClickAttacks) {
    const Player& player = *Match().LocalPlayer();
    Creature& guard = *Match().KingsGuards().front();
    EXPECT_EQ(OddsOfAttack(player, guard), "");
    const auto isFree = [](const Tile* tile) { return !tile->IsOccupied(); };
    guard.SnapPosition(
        (*std::ranges::find_if(Match().TileManager()->TilesByType(TileType::Mountains), isFree))->MapPos(),
        false);
    OwnHero().SnapPosition((*std::ranges::find_if(guard.GetTile()->AdjacentTiles(), isFree))->MapPos(),
                           false);
    const std::string odds = OddsOfAttack(player, guard);
    EXPECT_THAT(odds, testing::HasSubstr(VantleCommon::StringTable::Text("UI_STRIKE_POINTS", 2)));
    EXPECT_THAT(CostlyStrike::Of(player, *guard.GetTile())->Description, testing::HasSubstr(odds));
    // Every outcome is named, so their chances make up the whole.
    const std::regex chance(R"(\((\d+)%\))");
    int sum = 0;
    for (auto found = std::sregex_iterator(odds.begin(), odds.end(), chance); found != std::sregex_iterator();
         ++found)
        sum += std::stoi((*found)[1]);
    EXPECT_NEAR(sum, 100, 2);

    Card* squire = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("FOL09"),
                                                              Match().GenerateInstanceId());
    guard.EquipCard(squire, {}, guard.PrecalculateCardEffects(squire, Random::DefaultRandom()), 0,
                    SimpleTransaction::Create());
    EXPECT_THAT(OddsOfAttack(player, guard), testing::HasSubstr("Understudy would die for King's Guard."));

    // A shot that kills the defender beforehand leaves no fight to tell of, and no step.
    OwnHero().AddStatusEffect(*Match().Config()->DefaultSpecialStatusEffectConfigs.PoisonedConfig);
    StatusEffectConfig shot;
    shot.Type = PersistentEffectType::PreCombatOpponentEffect;
    shot.PreCombatOpponentEffectDelegateType =
        StatusEffectPreCombatOpponentEffectDelegateType::RiverHeroPower;
    OwnHero().AddStatusEffect(shot);
    EXPECT_THAT(OddsOfAttack(player, guard), testing::HasSubstr("You are poisoned"));
    guard.CreatureStats()->SetStat(CreatureStatsType::Health, 1);
    EXPECT_THAT(OddsOfAttack(player, guard), testing::Not(testing::HasSubstr("You are poisoned")));
    OwnHero().CreatureStats()->ClearActionPoints();
    EXPECT_EQ(OddsOfAttack(player, guard), "");
}

TEST_F(PlayedMatchTest, ATileMovesTheHeroOnlyWhileNothingStandsInTheWay) {
    Tile* tile = Neighbour();
    const auto heardOfClick = [&] {
        Gate().SelectTile(tile);
        return std::exchange(_heard, "");
    };
    Vantle::Hold first = Gate().Block({InputKind::Move}), second = Gate().BlockAll();
    first.Release();
    EXPECT_EQ(heardOfClick(), "selected");
    second.Release();
    Gate().UnfocusCard(nullptr);
    EXPECT_EQ(heardOfClick(), "selected");
    EXPECT_FALSE(Gate().MayAct());
    Seconds(0.4f);
    // A sheet that closes by itself uncovers the tile at once.
    GameController::Instance()->States().OnHeroShelfOpen();
    EXPECT_EQ(heardOfClick(), "selected");
    ASSERT_NE(OwnHero().GetTile(), tile);
    GameController::Instance()->States().OnHeroShelfClose();

    heardOfClick();
    ASSERT_TRUE(ReachOwnAction());
    EXPECT_EQ(OwnHero().GetTile(), tile);
    EXPECT_EQ(Match().LocalPlayer()->ActionCount(), 1);

    OwnHero().CreatureStats()->ClearActionPoints();
    tile = Neighbour();
    EXPECT_EQ(heardOfClick(), "no points, invalid, selected");
    EXPECT_TRUE(Gate().ReadyToTakeAction);
}

TEST_F(PlayedMatchTest, FastForwardShortensTheWaitsOfOthersButNotTheOwnTurn) {
    SetBriskRivals(false);
    Gate().CompleteTurn(false);
    EXPECT_NEAR(NextComputerDelay(), 2, 0.2);
    EXPECT_EQ(_computerActions.size(), 1u) << "the turn has begun twice";
    Controller().ToggleOffTurnGameplayTimeScaleSpeedup();
    EXPECT_NEAR(NextComputerDelay(), 2 / Controller().OffTurnTimeScaleSpeedUpMultiplier, 0.1);
    ASSERT_TRUE(ReachOwnAction());
    EXPECT_EQ(GameplayTime::Scale(), 1);
}

TEST_F(PlayedMatchTest, WhatConcernsThePlayerGetsItsMomentHoweverFastTheRivalsAre) {
    Controller().ToggleOffTurnGameplayTimeScaleSpeedup();
    Gate().CompleteTurn(false);
    EXPECT_LT(NextComputerDelay(), 0.5);
    Controller().GiveMoment(3);
    EXPECT_GT(NextComputerDelay(), 2);
    EXPECT_LT(NextComputerDelay(), 0.5);
}

TEST_F(PlayedMatchTest, AQuestionBeforeAMoveIsAnsweredOnceHoweverItEnds) {
    const auto answersWhen = [](bool canConfirm, const auto& end) {
        std::vector<bool> answers;
        LocalPlayer::Message::ConfirmMovementOntoTile::Send(
            Neighbour(), "Toll", "Two gold", canConfirm,
            Transaction<bool>::Create([&](bool moves) { answers.push_back(moves); }));
        EXPECT_EQ(Gate().CardInputState(), CardInputState::Inactive);
        end(*Controller().PeekGameState<ConfirmGameState>());
        Seconds(1);
        EXPECT_TRUE(Root().InFocus() && Gate().CardInputState() == CardInputState::Active);
        return answers;
    };
    const auto timeUp = [](ConfirmGameState& state) { state.OnLocalTimerEnded(); };
    EXPECT_EQ(answersWhen(true, timeUp), std::vector{false});
    const auto escape = [](ConfirmGameState&) {
        for (const bool isDown : {true, false}) {
            Vantle::Input::Post(Vantle::InputEvents::KeyChanged{Vantle::Key::Escape, isDown});
            Vantle::FrameLoop::Update();
        }
    };
    EXPECT_EQ(answersWhen(true, escape), std::vector{false});
    EXPECT_EQ(answersWhen(true, [](ConfirmGameState&) { Root().InterruptPushedState("Test", true); }),
              std::vector{false});
    // A press that is meant for a menu opened meanwhile answers nothing.
    const auto useChatBefore = [&](ConfirmGameState& state) {
        Controller().States().PushModalGameState(ModalState::ChatGameState);
        escape(state);
        Controller().States().PopModalGameState();
        Vantle::World::Find<UIConfirmPanel>()->ConfirmSelected();
    };
    EXPECT_EQ(answersWhen(true, useChatBefore), std::vector{true});
    // The King falls.
    EXPECT_EQ(answersWhen(true, [](ConfirmGameState&) { GameController::Message::BoardCleared::Send(); }),
              std::vector{false});
}

TEST_F(PlayedMatchTest, TheKingIsAttackedNeitherByOneClickNorByWaiting) {
    CreatureStats& stats = *OwnHero().CreatureStats();
    stats.SetStat(CreatureStatsType::Prestige, 13);
    Tile* throne = Match().King()->GetTile();
    const std::vector<Tile*>& tiles = Match().TileManager()->Tiles();
    const auto court = std::ranges::find_if(tiles, [=](const Tile* tile) {
        return tile->Category() == TileCategory::Palace && tile->IsAdjacentTo(throne) && !tile->IsOccupied();
    });
    ASSERT_NE(court, tiles.end());
    OwnHero().SnapPosition((*court)->MapPos(), false);

    const auto hasAsked = [&] {
        Gate().SelectTile(throne);
        return Controller().IsGameState<ConfirmGameState>() && !Gate().ReadyToTakeAction;
    };
    ASSERT_TRUE(hasAsked());
    Controller().PeekGameState<ConfirmGameState>()->OnLocalTimerEnded();
    Seconds(1);
    EXPECT_TRUE(Gate().MayAct());
    EXPECT_EQ(stats.Prestige(), 13);

    ASSERT_TRUE(hasAsked());
    Gate().CompleteTurn(true);
    EXPECT_FALSE(Gate().ReadyToTakeAction) << "the question's end gives the turn back";
    ASSERT_TRUE(RunUntil([] { return Match().TurnManager()->Current() != Match().LocalPlayer(); }, 30));
    EXPECT_EQ(stats.Prestige(), 13);

    ASSERT_TRUE(ReachOwnAction());
    OwnHero().SnapPosition((*court)->MapPos(), false);
    ASSERT_TRUE(hasAsked());
    Vantle::World::Find<UIConfirmPanel>()->ConfirmSelected();
    EXPECT_TRUE(RunUntil([&] { return stats.Prestige() == 0; }, 10));
}

TEST_F(PlayedMatchTest, FourSpiritStonesLeadThroughAFreeGateToTheThrone) {
    EXPECT_FALSE(LocalHero::WayToThrone());
    OwnHero().CreatureStats()->SetStat(CreatureStatsType::SpiritStones, 4);
    const Tile* gate = LocalHero::WayToThrone();
    ASSERT_TRUE(gate && gate->Category() == TileCategory::Palace && !gate->IsOccupied());
    Match().KingsGuards().front()->SnapPosition(gate->MapPos(), false);
    const Tile* other = LocalHero::WayToThrone();
    ASSERT_TRUE(other && other != gate && !other->IsOccupied());
    for (const int dice : {1, 2, 3, 4}) {
        for (const auto stat : {CreatureStatsType::Fight, CreatureStatsType::Wits, CreatureStatsType::Spirit})
            OwnHero().CreatureStats()->SetStat(stat, dice);
        double best = 0;
        for (const Tile* free : Match().TileManager()->GetPalaceTiles(false))
            if (!free->IsOccupied()) best = std::max(best, GateChance(*free));
        EXPECT_GE(GateChance(*LocalHero::WayToThrone()), best / 2) << dice;
    }
    OwnHero().SnapPosition(other->MapPos(), false);
    EXPECT_EQ(LocalHero::WayToThrone(), Match().King()->GetTile());
}

TEST_F(PlayedMatchTest, NoArrowLeadsToWhatWouldMostLikelyBeTheLastStep) {
    CreatureStats& stats = *OwnHero().CreatureStats();
    stats.SetStat(CreatureStatsType::SpiritStones, 4);
    while (!Match().LocalPlayer()->Cards().empty())
        Match().LocalPlayer()->RemoveCard(Match().LocalPlayer()->Cards().front());
    for (const auto stat : {CreatureStatsType::Wits, CreatureStatsType::Spirit}) stats.SetStat(stat, 5);
    const auto& beside = LocalHero::WayToThrone()->AdjacentTiles();
    const auto outside = std::ranges::find_if(beside, [](const Tile* tile) {
        return tile->Category() != TileCategory::Palace && !tile->IsOccupied();
    });
    ASSERT_NE(outside, beside.end());
    OwnHero().SnapPosition((*outside)->MapPos(), false);
    for (const auto& [health, isLed] : {std::pair(5, true), std::pair(2, false)}) {
        stats.SetStat(CreatureStatsType::Health, health);
        EXPECT_EQ(LocalHero::GoalBeside() != nullptr, isLed) << health << " hearts";
    }
}

TEST_F(PlayedMatchTest, AGuardAtTheGateIsAskedAboutOnceAndNotAttackedByWaiting) {
    const std::vector<Tile*> gates = Match().TileManager()->GetPalaceTiles(false);
    Tile* gate = *std::ranges::find_if(gates, [](const Tile* tile) { return !tile->IsOccupied(); });
    Match().KingsGuards().front()->SnapPosition(gate->MapPos(), false);
    const auto& beside = gate->AdjacentTiles();
    const auto outside = std::ranges::find_if(beside, [](const Tile* tile) {
        return tile->Category() != TileCategory::Palace && !tile->IsOccupied();
    });
    ASSERT_NE(outside, beside.end());
    OwnHero().SnapPosition((*outside)->MapPos(), false);
    const auto isAsked = [] { return Controller().IsGameState<ConfirmGameState>(); };

    Gate().SelectTile(gate);
    ASSERT_TRUE(RunUntil(isAsked, 5));
    Controller().PeekGameState<ConfirmGameState>()->OnLocalTimerEnded();
    ASSERT_TRUE(RunUntil([] { return Gate().MayAct(); }, 5));
    EXPECT_FALSE(Match().Combat()->InCombat());

    Gate().SelectTile(gate);
    ASSERT_TRUE(RunUntil(isAsked, 5));
    Vantle::World::Find<UIConfirmPanel>()->ConfirmSelected();
    ASSERT_TRUE(RunUntil([&] { return isAsked() || Match().Combat()->InCombat(); }, 10));
    EXPECT_FALSE(isAsked());
}

TEST_F(PlayedMatchTest, TheNightsStoneComesEvenIfItsVisitIsInterrupted) {
    const TransactionPtr spawn = SimpleTransaction::Create();
    BaseGame::Message::SpawnNightSpiritStone::Send(StoneCircle(), spawn);
    Seconds(0.3f);
    ASSERT_FALSE(StoneCircle()->StoneCircleHasSpiritStone());
    Root().InterruptPushedState("Test", true);
    EXPECT_TRUE(StoneCircle()->StoneCircleHasSpiritStone());
    EXPECT_TRUE(RunUntil([&] { return spawn->Completed(); }));
}

TEST_F(PlayedMatchTest, AHeroOnTheCircleLiftsTheNightsStoneWithinItsVisit) {
    OwnHero().SnapPosition(StoneCircle()->MapPos(), false);
    const TransactionPtr spawn = SimpleTransaction::Create();
    BaseGame::Message::SpawnNightSpiritStone::Send(StoneCircle(), spawn);
    ASSERT_TRUE(RunUntil([] { return Controller().IsGameState<GainSpiritStoneGameState>(); }, 5));
    EXPECT_FALSE(spawn->Completed());
    EXPECT_TRUE(RunUntil([&] { return spawn->Completed() && Root().InFocus(); }, 10));
}

TEST_F(PlayedMatchTest, ALostStoneIsShownForAMomentAndGivesTheBoardBack) {
    Root().PushGameState<LoseSpiritStoneGameState>();
    Seconds(1);
    EXPECT_FALSE(Gate().MoveActionInputEnabled());
    EXPECT_TRUE(RunUntil([] { return Gate().MoveActionInputEnabled(); }, 1));
}

TEST_F(PlayedMatchTest, AComputerPlayerWaitsForABusyBoardOnlySoLong) {
    AIPlayer* rival = Match().PlayerManager()->AIPlayers().front();
    const TransactionPtr action = SimpleTransaction::Create();
    OwnHero().StartTakingDamage();
    AIPlayer::Message::WaitForBusyCreature::Send(rival, OwnHero().MapPos(), action);
    Seconds(6.5f);
    EXPECT_FALSE(action->Completed());
    Seconds(1);
    EXPECT_TRUE(action->Completed());
}

TEST_F(PlayedMatchTest, AHeroWhoDiesOnHisTurnLosesItTwoSecondsLater) {
    OwnHero().Kill(CreatureHealthChangeSource::EnvironmentEffect);
    Seconds(1.5f);
    EXPECT_TRUE(Match().LocalPlayer()->IsOnTurn());
    Seconds(1);
    EXPECT_FALSE(Match().LocalPlayer()->IsOnTurn());
}

TEST_F(PlayedMatchTest, ALostGamepadStopsTheMatchEachTime) {
    using namespace Vantle;
    const auto send = [](InputEvent event) {
        Input::Post(std::move(event));
        for (int frame = 0; frame < 2; ++frame) FrameLoop::Update();
    };
    const auto press = [&](PadControl control) {
        for (const float value : {1.f, 0.f}) send(InputEvents::PadChanged{0, control, value});
    };
    for (const bool hasNews : {false, true, false}) {
        send(InputEvents::PadAttached{0, "Pad", PadFamily::XboxOne});
        press(PadControl::DPadDown);
        send(InputEvents::PadAttached{1, "Spare", PadFamily::XboxOne});
        send(InputEvents::PadDetached{1});
        ASSERT_FALSE(Time::Paused()) << "nobody has used that one";
        send(InputEvents::PadDetached{0});
        EXPECT_TRUE(Time::Paused());
        if (hasNews) Hub().ShowMessage("News");
        send(InputEvents::PadAttached{0, "Pad", PadFamily::XboxOne});
        press(PadControl::DPadDown);
        for (int box = 0; box < 1 + int(hasNews); ++box) {
            for (int frame = 0; frame < 70; ++frame) FrameLoop::Update();
            press(PadControl::Action1);
        }
    }
    Input::Reset();
}

TEST_F(PlayedMatchTest, TheUsersLostControllerStopsTheMatchAndALostUserEndsIt) {
    VantleCommon::UserManager& users = VantleCommon::UserManager::Current();
    users.OnCurrentControllerDisconnected();
    EXPECT_TRUE(Time::Paused());
    FrontendScreen::ShowUserEngagement = true;
    users.EventCurrentUserChanged.Raise(nullptr);
    EXPECT_TRUE(Controller().IsQuitting());
    EXPECT_FALSE(std::exchange(FrontendScreen::ShowUserEngagement, false)) << "a desktop has no such step";
}

TEST_F(PlayedMatchTest, ASeatThatAComputerPlayerTakesOverChangesItsController) {
    const auto computerControllers = [] {
        return Controller().SceneObject().ComponentsBelow<AIPlayerController>().size();
    };
    ASSERT_EQ(computerControllers(), 3u);
    PlayerManager::Message::ConvertPlayerToAI::Send(Match().LocalPlayer()->Info().Id);
    Frames(2);
    EXPECT_EQ(computerControllers(), 4u);
    EXPECT_EQ(Controller().SceneObject().ComponentsBelow<PlayerController>().size(), 4u);
}

TEST_F(PlayedMatchTest, AMatchThatIsQuitGoesOnFromTheStartOfItsTurn) {
    const Pos start = OwnHero().MapPos();
    EXPECT_EQ(SaveData().GetSaveGameMapAsset(), MapController::Instance()->MapAsset());
    Match().NetworkGameEventManager()->SetEnableJournal(true);
    Gate().SelectTile(Neighbour());
    ASSERT_TRUE(ReachOwnAction());
    Controller().QuitToMainMenu(MetaGame::GameExitReason::GameExit);
    Controller().RestartPrologueAct(PrologueAct::Act1);
    ASSERT_TRUE(Reach(Scenes::Frontend));
    EXPECT_FALSE(BaseGame::HasInstance() || Time::Paused());
    const std::filesystem::directory_iterator journal(VantleCommon::App::WorkingDir() + "/journals");
    ASSERT_NE(journal, end(journal));
    EXPECT_NE(Vantle::ReadFile(journal->path()).value_or("").find("\n    \"Params\": [\n"),
              std::string::npos);

    Hub().ContinueSingleplayerGame();
    Hub().PlayerSetup().LaunchGame();
    ASSERT_TRUE(Reach(Scenes::Board) && ReachOwnAction());
    EXPECT_EQ(OwnHero().MapPos(), start);
    EXPECT_TRUE(Gate().PlayCardInputEnabled() && Gate().CameraInputEnabled());
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
