#include <set>

#include "assets/BoardAssets.h"
#include "client/board/DayNightControllers.h"
#include "client/board/MapController.h"
#include "client/board/highlights/HighlightRules.h"
#include "client/board/tiles/FortificationWalls.h"
#include "client/board/tiles/TileController.h"
#include "client/board/tiles/TileModificationEffect.h"
#include "client/fx/ParticleSystemController.h"
#include "client/play/PlayGameState.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/Peril.h"
#include "engine/core/Game.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/King.h"
#include "engine/presenter/LocalPlayerAnswers.h"
#include "net/session/PlayerSetup.h"
#include "stage/render/Light.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/models/ModelRenderer.h"
#include "tests/client/hub/RunningGame.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using Names = std::vector<std::string>;

// The board of a match that has been set up and doesn't start.
class BoardViewTest : public RunningGame {
protected:
    BoardViewTest() {
        Vantle::RegisterTemplateText("scenes/Main", R"({"Children": {"Map": {"From": "board/Map"}}})");
        StartProgram();
        Hub().StartQuickMatch(1);
        EXPECT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    }

    static BaseGame& Match() { return *BaseGame::Instance(); }
    static Tile* First(TileType type) { return Match().TileManager()->TilesByType(type).front(); }
    static TileController& View(const Tile* tile) {
        return *MapController::Instance()->GetTileController(tile);
    }
    static void Wait(float seconds) {
        bool isOver = false;
        MapController::Instance()->After(seconds, [&] { isOver = true; });
        ASSERT_TRUE(RunUntil([&] { return isOver; }));
    }
    // As when a match is continued.
    static void Rebuild() {
        MapController::Instance()->Clear();
        MapController::Instance()->Init();
        Frames();
    }
    // The models on a tile whose names hold this word.
    static Names Shown(const Tile* tile, std::string_view word) {
        Names names;
        for (const auto* model : View(tile).SceneObject().ComponentsBelow<Vantle::ModelRenderer>())
            if (model->ModelName().find(word) != std::string::npos) names.push_back(model->ModelName());
        return names;
    }
    static void ExpectSixFlagsAtHeight(const Tile* tile, float height) {
        const std::vector<Vantle::Transform*> flags = View(tile).GetSettlementFlagTransforms();
        ASSERT_EQ(flags.size(), 6u);
        EXPECT_EQ(Shown(tile, "Flag").size(), 6u);
        for (const Vantle::Transform* flag : flags) {
            EXPECT_NEAR(flag->Position().y, height, 0.01f);
            EXPECT_EQ(flag->Parent()->Children().size(), 1u);
        }
    }
    static void Capture(Tile* tile, Hero* hero) {
        tile->CaptureSettlement(hero, SettlementOwnerChangeSource::Card, SimpleTransaction::Create());
    }
    static Card* NewCard(const char* id) {
        return Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId(id),
                                                          Match().GenerateSyncInstanceId());
    }
    static void Enchant(Tile* tile, const char* cardId) {
        PlayedCardData played;
        played.SourceBaseCreature = LocalHero()->Creature();
        played.Card = NewCard(cardId);
        tile->AddStatusEffect(*played.Card->Effects().front().StatusEffectConfig, &played);
    }

    static constexpr float TowerHeight = 0.295f;
};

TEST_F(BoardViewTest, AContinuedMatchHasTheSameSeasonModelsAndNames) {
    Vantle::RegisterTemplateText("scenes/Main", R"({"Children": {
        "Match": {"From": "match/Match"},
        "Map": {"From": "board/Map"}, "Camera": {"From": "board/Camera"}}})");
    const auto look = [] {
        Names names;
        for (const TileController* view : MapController::Instance()->TileControllers()) {
            names.push_back(view->LocalizedDisplayName());
            if (const auto* model = view->TileModel()->Component<Vantle::ModelRenderer>())
                names.push_back(model->ModelName());
        }
        return names;
    };
    PlayGameState::BlockTutorialPopups = true;
    Hub().StartQuickMatch(900001);
    ASSERT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
    // One that has changed since takes no other's name.
    Match().TileManager()->SwitchTileType(First(TileType::Plains)->MapPos(), TileType::Swamp);
    const Names fresh = look();
    EXPECT_TRUE(fresh[1].ends_with(":Winter"));
    ASSERT_TRUE(RunUntil([] { return SaveData().IsValidSaveGame() && !SaveData().IsSaving(); }));

    StartProgram();
    ASSERT_TRUE(Hub().LoadSaveGame());
    Hub().ContinueSingleplayerGame();
    Hub().PlayerSetup().LaunchGame();
    ASSERT_TRUE(Reach(Scenes::Board));
    EXPECT_EQ(look(), fresh);
}

TEST_F(BoardViewTest, TheGatesHaveTheSameNamesForAllPlayers) {
    const PlayerId seat = Match().LocalPlayerId();
    std::set<std::string> names;
    for (const Player* player : Match().Players()) {
        Game::Instance()->SetLocalPlayerId(player->Info().Id);
        Rebuild();
        std::string gates;
        for (const TileType type : PalaceTileTypes)
            gates += MapController::Instance()->GetTileName(First(type)) + "\n";
        names.insert(gates);
    }
    Game::Instance()->SetLocalPlayerId(seat);
    EXPECT_EQ(names, std::set<std::string>{"The Petitioners' Gate\nThe Mourners' Gate\n"
                                           "The Kitchen Gate\nThe Garden Gate\n"});
}

TEST_F(BoardViewTest, PlainsSideBySideDoNotLookTheSame) {
    const auto modelOn = [](const Tile* tile) {
        return View(tile).TileModel()->Component<Vantle::ModelRenderer>()->ModelName();
    };
    int pairs = 0;
    for (const Tile* tile : Match().TileManager()->TilesByType(TileType::Plains))
        for (const Tile* neighbour : tile->AdjacentTiles()) {
            if (neighbour->Type() != TileType::Plains) continue;
            EXPECT_NE(modelOn(tile), modelOn(neighbour));
            ++pairs;
        }
    EXPECT_GT(pairs, 0);
}

TEST_F(BoardViewTest, AnOldOwnersFlagsLeaveBeforeTheRulesNameTheNewOne) {
    Tile* settlement = First(TileType::Settlement);
    Capture(settlement, Match().Heroes()[0]);
    Wait(0.2f);  // not all of them have come
    Capture(settlement, Match().Heroes()[1]);
    EXPECT_EQ(settlement->SettlementOwner(), Match().Heroes()[0]);
    Wait(3);
    EXPECT_EQ(settlement->SettlementOwner(), Match().Heroes()[1]);
    ExpectSixFlagsAtHeight(settlement, 0);

    settlement->TerroriseSettlement(nullptr, SettlementOwnerChangeSource::Card, SimpleTransaction::Create());
    Wait(2);
    EXPECT_EQ(Shown(settlement, "Flag"), Names{});
}

TEST_F(BoardViewTest, WallsCarryTheFlagsUpAndDownWhileTheRulesWait) {
    Tile* settlement = First(TileType::Settlement);
    Capture(settlement, LocalHero());
    for (const auto type :
         {SettlementFortificationType::UntilNextCapture, SettlementFortificationType::Permanent}) {
        const TransactionPtr rising = SimpleTransaction::Create();
        settlement->FortifySettlement(LocalHero()->Creature(), type, rising);
        EXPECT_FALSE(rising->Completed());
        Wait(5);
        EXPECT_TRUE(rising->Completed());
        ExpectSixFlagsAtHeight(settlement, TowerHeight);
        EXPECT_EQ(View(settlement).SceneObject().ComponentsBelow<FortificationWalls>().size(), 1u);
    }
    Rebuild();
    ExpectSixFlagsAtHeight(settlement, TowerHeight);

    const TransactionPtr sinking = SimpleTransaction::Create();
    settlement->UnfortifySettlement(nullptr, sinking);
    EXPECT_FALSE(sinking->Completed());
    Wait(3);
    EXPECT_TRUE(sinking->Completed());
    ExpectSixFlagsAtHeight(settlement, 0);
    EXPECT_EQ(Shown(settlement, "Walls"), Names{});
}

TEST_F(BoardViewTest, APerilsFlagTellsItsOwnerAndItsStrengthAndGoesWithIt) {
    Tile* plains = First(TileType::Plains);
    const auto lay = [&](ITurnTaker* owner) {
        plains->AddPeril(NewCard("CON02"), owner, Match().GenerateSyncInstanceId(), {});
    };
    lay(Match().King());
    EXPECT_EQ(Shown(plains, "Peril"), Names{"KingPerilFlag"});
    plains->RemovePeril();
    lay(Match().LocalPlayer());
    plains->Peril()->AddPerilSymbol(DiceSymbol::Sun);
    Wait(2);
    EXPECT_EQ(Shown(plains, "Peril"), Names{"PerilFlagBuffed"});
    Rebuild();
    EXPECT_EQ(Shown(plains, "Peril"), Names{"PerilFlagBuffed"});

    // The peril goes while its flag is being swapped.
    plains->Peril()->RemovePerilSymbol();
    plains->RemovePeril();
    Wait(2);
    EXPECT_EQ(Shown(plains, "Peril"), Names{});
}

TEST_F(BoardViewTest, ASwitchedTileShowsItsNewTypeWithOrWithoutATransition) {
    for (const TileType type : {TileType::Forest, TileType::Mountains}) {
        Tile* tile = First(TileType::Swamp);
        Match().TileManager()->SwitchTileType(tile->MapPos(), type);
        Wait(2);
        EXPECT_EQ(Shown(tile, "Swamp"), Names{});
        EXPECT_EQ(Shown(tile, NameOf(type)).size(), 1u);
        EXPECT_EQ(View(tile).TileAsset()->Data.Type, type);
        EXPECT_EQ(View(tile).TileModel()->Transform().LocalPosition().y, 0);
    }
}

TEST_F(BoardViewTest, WhatSpellsAndOmensPutOnATileIsThereOnceAndLeavesAgain) {
    Tile* dungeon = First(TileType::Dungeon);
    for (int twice = 0; twice < 2; ++twice) {
        dungeon->SetBaneSpawn(true);
        for (const char* card : {"MAG30", "MAG36", "MAG46"}) Enchant(dungeon, card);
    }
    Wait(2);
    EXPECT_EQ(Shown(dungeon, "Ward").size() + Shown(dungeon, "Hedge").size(), 2u);
    const auto shown = View(dungeon).SceneObject().ComponentsBelow<ParticleSystemController>();
    const auto standsStill = [](auto* effect) { return effect->ParticleCount() > 0 && !effect->IsPlaying(); };
    EXPECT_EQ(std::ranges::count_if(shown, standsStill), 1) << "the hedge's leaves";

    dungeon->SetBaneSpawn(false);
    StatusEffectManager& effects = *dungeon->StatusEffectManager();
    for (int left = 6; left > 0; --left) effects.RemoveEffect(*effects.StatusEffects().begin());
    Wait(5);
    EXPECT_FALSE(View(dungeon).SceneObject().ComponentBelow<TileModificationEffect>());
    EXPECT_FALSE(View(dungeon).SceneObject().ComponentBelow<ParticleSystemController>());
}

TEST_F(BoardViewTest, ASpiritStoneCrystallisesAndGoesWhenNoViewTakesIt) {
    Tile* circle = First(TileType::StoneCircle);
    circle->SpawnSpiritStone(nullptr, SimpleTransaction::Create());
    EXPECT_TRUE(View(circle).SpawningSpiritStone());
    EXPECT_FALSE(View(circle).SpiritStoneObject()->ActiveSelf());
    Wait(4.2f);
    EXPECT_FALSE(View(circle).SpawningSpiritStone());
    EXPECT_TRUE(View(circle).SpiritStoneObject()->ActiveSelf());
    circle->CollectSpiritStone(LocalHero()->Creature(), nullptr);
    Wait(0.1f);
    EXPECT_EQ(Shown(circle, "Spirit"), Names{});
}

TEST_F(BoardViewTest, AStolenStoneShowsUnderItsVictimAndIsPaidOnce) {
    Creature *victim = Match().Heroes()[0]->Creature(), *thief = Match().Heroes()[1]->Creature();
    victim->CreatureStats()->SetStat(CreatureStatsType::SpiritStones, 2);
    victim->CreatureStats()->StealStatViaCard(1, CreatureStatsType::SpiritStones, thief->CreatureStats(),
                                              NewCard("CON02"), CreatureStealType::Steal);
    EXPECT_EQ(Shown(victim->GetTile(), "Spirit").size(), 1u);
    Wait(0.2f);
    EXPECT_EQ(Shown(victim->GetTile(), "Spirit"), Names{});
    EXPECT_EQ(thief->CreatureStats()->SpiritStones(), 1);
}

TEST_F(BoardViewTest, ATintPulsesOnlyWhileLessonsAskForIt) {
    const Tile* plains = First(TileType::Plains);
    for (const bool pulses : {false, true}) {
        TileHighlighter::Instance()->ClearHighlights();
        TileHighlighter::Instance()->PulseValidSelectedTiles = pulses;
        TileHighlighter::Instance()->SetHighlight(
            {plains->MapPos(), TileHighlightType::Card, TileHighlightState::Valid});
        const auto* sheet = View(plains).SceneObject().ComponentBelow<Vantle::MeshRenderer>();
        Wait(3);
        const Vantle::Color before = sheet->SharedMaterial().GetColor("_HighlightColor");
        Wait(0.13f);
        EXPECT_EQ(sheet->SharedMaterial().GetColor("_HighlightColor").a != before.a, pulses);
    }
}

TEST_F(BoardViewTest, OnlyCardsTintTilesAwayFromTheHero) {
    TileHighlighter& highlighter = *TileHighlighter::Instance();
    const Pos near = LocalHero()->Creature()->GetTile()->AdjacentTiles().front()->MapPos();
    const Pos far = First(TileType::KingsPalaceNorth)->MapPos();
    const auto valid = [](Pos pos, TileHighlightType type) {
        return TileHighlight{pos, type, TileHighlightState::Valid};
    };
    highlighter.SetHighlights(
        {valid(near, TileHighlightType::Movement), valid(far, TileHighlightType::Movement)});
    EXPECT_FALSE(highlighter.SetHighlights({}));
    EXPECT_TRUE(highlighter.GetHighlight(near));
    EXPECT_FALSE(highlighter.GetHighlight(far));

    highlighter.SetHighlights({valid(far, TileHighlightType::Card)});
    EXPECT_FALSE(highlighter.GetHighlight(near));
    EXPECT_TRUE(highlighter.GetHighlight(far));
}

TEST_F(BoardViewTest, TheKingIsMarkedForWhoeverStandsInHisPalace) {
    TileHighlighter& highlighter = *TileHighlighter::Instance();
    const TileHighlight king{Pos::KingPos, TileHighlightType::Combat, TileHighlightState::Valid};
    highlighter.SetHighlights({king});
    EXPECT_FALSE(highlighter.GetHighlight(Pos::KingPos));

    LocalHero()->Creature()->SetMapPos(First(TileType::KingsPalaceNorth)->MapPos());
    highlighter.SetHighlights({king});
    EXPECT_TRUE(highlighter.GetHighlight(Pos::KingPos));
}

TEST_F(BoardViewTest, TheReachEndsWithTheActionPointsAndAtThePalace) {
    const LocalPlayerAnswers answers(Hub().Pump(), nullptr);
    Match().NetworkGameEventManager()->ResumeProcessing();
    QuorvelEngine::Game::Instance()->Start();
    const Player& player = *Match().LocalPlayer();
    Creature& hero = *player.Creature();
    ASSERT_TRUE(RunUntil([&] { return !CalculateMovementHighlights(player).empty(); }));
    const auto typeAt = [&](const Tile* tile) {
        for (const TileHighlight& highlight : CalculateMovementHighlights(player))
            if (highlight.Pos == tile->MapPos()) return highlight.Type;
        return TileHighlightType::None;
    };
    const Tile* neighbour = hero.GetTile()->AdjacentTiles().front();
    Match().TileManager()->SwitchTileType(neighbour->MapPos(), TileType::Mountains);
    hero.CreatureStats()->SetStat(CreatureStatsType::ActionPoints, 1);
    EXPECT_EQ(typeAt(neighbour), TileHighlightType::None);
    hero.CreatureStats()->SetStat(CreatureStatsType::ActionPoints, 2);
    EXPECT_EQ(typeAt(neighbour), TileHighlightType::Movement);
    Creature* foe = Match().Heroes()[Match().Heroes()[0] == LocalHero() ? 1 : 0]->Creature();
    foe->SetMapPos(neighbour->MapPos());
    EXPECT_EQ(typeAt(neighbour), TileHighlightType::Combat);

    // Two steps from the palace, which takes whatever is left.
    const Tile* court = First(TileType::KingsPalaceWest);
    const Pos outwards{MapController::Instance()->GetWorldPos(court).x > 0 ? 1 : -1, 0};
    Match().TileManager()->SwitchTileType(court->MapPos() + outwards, TileType::Plains);
    hero.SetMapPos(court->MapPos() + outwards + outwards);
    hero.CreatureStats()->SetStat(CreatureStatsType::ActionPoints, 3);
    EXPECT_NE(typeAt(court), TileHighlightType::None);
    EXPECT_EQ(typeAt(First(TileType::KingsPalaceEast)), TileHighlightType::None);
}

TEST_F(BoardViewTest, AFadeDoesNotLightByDayWhatShinesByNight) {
    Vantle::SceneObject& lamp = Vantle::World::NewObject("Lamp");
    Vantle::Light& light = lamp.AddComponent<Vantle::Light>();
    light.Intensity = 2;
    auto& controller = lamp.AddComponent<DayNightLightController>();
    auto& beam = *Vantle::World::Find<DayNightMaterialColorController>();
    const auto beamAlpha = [&] {
        return beam.SceneObject()
            .Component<Vantle::Renderer>()
            ->SharedMaterial()
            .GetColor(beam.MaterialParameter)
            .a;
    };
    TurnManager::Message::DayPhaseStart::Send(false);
    controller.SetIntensity(0.5f);
    beam.SetIntensity(0.5f);
    EXPECT_EQ(light.Intensity, 0);
    EXPECT_EQ(beamAlpha(), 0);
    TurnManager::Message::NightPhaseStart::Send(false);
    EXPECT_EQ(light.Intensity, 1);
    EXPECT_EQ(beamAlpha(), 0.5f);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
