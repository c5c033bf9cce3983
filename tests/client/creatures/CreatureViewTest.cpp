#include <algorithm>
#include <cmath>
#include <set>

#include "assets/CardAssets.h"
#include "assets/views/SoundAssets.h"
#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/highlights/TileHighlightController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/FortificationWalls.h"
#include "client/board/tiles/TileController.h"
#include "client/board/tiles/TilePickColliders.h"
#include "client/creatures/CoatFade.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/HeroController.h"
#include "client/creatures/KingController.h"
#include "client/creatures/animation/CreatureAnimationController.h"
#include "client/creatures/animation/CreatureAnimator.h"
#include "client/creatures/effects/GameplayEffectAdapter.h"
#include "client/creatures/effects/GameplayEffectConfig.h"
#include "client/fx/ParticleSystemController.h"
#include "client/match/PlayerInput.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/ConsumableCardEffects.h"
#include "engine/cards/DeckManager.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/combat/CombatEnums.h"
#include "engine/core/Game.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "engine/presenter/CombatOutcome.h"
#include "stage/input/Input.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/ui/events/UIEventCamera.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/hub/RunningGame.h"
#include "tests/engine/MessageLog.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// The figures of a match that has been set up and doesn't start.
class CreatureViewTest : public RunningGame {
protected:
    explicit CreatureViewTest(std::vector<GameDatabaseAssetId> heroes = {}, bool hasGamepad = false) {
        Vantle::RegisterTemplateText(
            "scenes/Main", R"({"Children": {"Input": {"PlayerInput": {}}, "Map": {"From": "board/Map"},
            "Creatures": {"From": "creatures/Creatures"}, "Camera": {"From": "board/Camera"}}})");
        StartProgram();
        if (hasGamepad) {
            Vantle::Input::Post(Vantle::InputEvents::PadAttached{0, "Pad", {}});
            Vantle::Input::Post(Vantle::InputEvents::PadChanged{0, Vantle::PadControl::RightTrigger, 1});
            for (int frame = 0; frame < 3; ++frame) Vantle::FrameLoop::Update();
        }
        Hub().StartQuickMatch(1, std::move(heroes));
        EXPECT_TRUE(Reach(Scenes::Loading) && Reach(Scenes::Board));
        Game::Instance()->InitGameplayMessageRegisters();
        for (Hero* hero : Game::Instance()->Heroes())
            (hero->Player() == Game::Instance()->LocalPlayer() ? Own : Other) = hero->Creature();
        Frames(2);
    }

    static CreatureController& View(const Creature* creature) {
        return *CreatureControllerManager::ViewOf(creature);
    }
    static bool IsPickable(const Creature* creature) {
        return View(creature).SceneObject().Component<Vantle::PickCollider>()->Enabled();
    }
    static bool IsOnItsTile(const Creature* creature) {
        return Approx(View(creature).Transform().Position(), View(creature).WorldPos(), 1e-3f);
    }
    static Pos Plain(size_t index) {
        return Game::Instance()->TileManager()->TilesByType(TileType::Plains).at(index)->MapPos();
    }
    static void Hurt(const Creature* creature, int damage) {
        creature->CreatureStats()->ChangeStatRelative(
            CreatureStatsType::Health, -damage,
            {.HealthSource = CreatureHealthChangeSource::Combat, .TriggersDeath = false});
    }
    static void Conceal(Creature* creature) {
        StatusEffectConfig stealth;
        stealth.Type = PersistentEffectType::SpecialStatus;
        stealth.SpecialStatusTypes = {SpecialStatusType::Stealth};
        creature->AddStatusEffect(stealth);
    }
    // Counts its completions.
    TransactionPtr Counted() {
        return SimpleTransaction::Create([this] { ++Completions; });
    }
    bool Completes(int count) {
        return RunUntil([&] { return Completions == count; }, 10);
    }

    Creature *Own = nullptr, *Other = nullptr;
    int Completions = 0;
};

class RootedHeroTest : public CreatureViewTest {
protected:
    RootedHeroTest() : CreatureViewTest({GameDatabaseAssetId("Bear01")}) {}
};

class MonkTest : public CreatureViewTest {
protected:
    MonkTest() : CreatureViewTest({GameDatabaseAssetId("Bear02")}) {}
};

class GamepadViewTest : public CreatureViewTest {
protected:
    GamepadViewTest() : CreatureViewTest({}, true) {}
    ~GamepadViewTest() override { Vantle::Input::Reset(); }
};

class UmbrellaTest : public CreatureViewTest {
protected:
    UmbrellaTest()
        : CreatureViewTest({GameDatabaseAssetId("Bear01"), GameDatabaseAssetId("Wolf01"),
                            GameDatabaseAssetId("Rabbit01"), GameDatabaseAssetId("Rat04")}) {}
};

}  // namespace

TEST_F(CreatureViewTest, AGiantBeforeALitTileIsFaintAsLongAsItShines) {
    const auto& plains = Game::Instance()->TileManager()->TilesByType(TileType::Plains);
    const auto place = std::ranges::find_if(
        plains, [](const Tile* tile) { return !tile->IsOccupied() && tile->AdjacentTiles().size() == 6; });
    ASSERT_NE(place, plains.end());
    Vantle::World::Find<TileHighlightController>()->SetEnabled(false);  // it marks nothing out of turn
    Other->SnapPosition((*place)->MapPos(), true);
    View(Other).Transform().SetLocalScale(Vantle::Vector3::One * 2);
    Seconds(1.5f);
    EXPECT_EQ(View(Other).LastActualAlpha(), 1);
    for (const Tile* beside : (*place)->AdjacentTiles())
        TileHighlighter::Instance()->SetHighlight(
            {beside->MapPos(), TileHighlightType::Card, TileHighlightState::Valid});
    Seconds(1.5f);
    EXPECT_LT(View(Other).LastActualAlpha(), 1);
    EXPECT_GT(View(Other).LastActualAlpha(), 0.4f);
    TileHighlighter::Instance()->ClearHighlights();
    Seconds(1.5f);
    EXPECT_EQ(View(Other).LastActualAlpha(), 1);
}

TEST_F(CreatureViewTest, EveryKindOfMoveEndsOnTheTileInFullSight) {
    using enum CreatureMoveType;
    int moves = 0;
    for (const CreatureMoveType type : {Move, Evade, Bamf, Teleport}) {
        SCOPED_TRACE(NameOf(type));
        Own->SnapPosition(Plain(size_t(moves)), false);
        Creature::Message::MoveStart::Send(Own, type, Counted());
        EXPECT_EQ(Completions, moves);
        ASSERT_TRUE(Completes(++moves));
        EXPECT_TRUE(IsOnItsTile(Own));
        EXPECT_EQ(View(Own).CreatureAnimator().Animator().GetInteger("Bamfing"), 0);
        Seconds(1);
        EXPECT_EQ(View(Own).LastActualAlpha(), 1);
    }
}

TEST_F(CreatureViewTest, WaitsThatOverlapAllComplete) {
    CreatureAnimationController& animation = View(Own).AnimationController();
    animation.Taunt(Counted());
    animation.Taunt(Counted());
    animation.Advance(Plain(0), Counted());
    animation.Retreat(Counted());
    animation.InitiateCombatAnim(CombatRole::Attacker, false, Plain(0), Counted());
    Hurt(Own, 1);
    EXPECT_TRUE(Completes(5));
    Seconds(5);
    EXPECT_EQ(Completions, 5);
    EXPECT_TRUE(Own->IsIdle() && IsOnItsTile(Own));
}

TEST_F(CreatureViewTest, AStolenStoneLiesUnderItsVictimUntilTheThiefHasIt) {
    CreatureStats& victim = *Other->CreatureStats();
    victim.SetStat(CreatureStatsType::SpiritStones, 2);
    const TileController& tile = *MapController::Instance()->GetTileController(Other->GetTile());
    int stolen = 0;
    for (const bool isOfAll : {false, true}) {
        SCOPED_TRACE(isOfAll);
        if (isOfAll)
            victim.StealStatCumulative(1, CreatureStatsType::SpiritStones, Own->CreatureStats(), nullptr,
                                       stolen);
        else
            victim.StealStatViaCard(1, CreatureStatsType::SpiritStones, Own->CreatureStats(), nullptr,
                                    CreatureStealType::Steal);
        Seconds(.5f);
        EXPECT_TRUE(tile.SpiritStoneObject());
        EXPECT_TRUE(RunUntil([&] { return !tile.SpiritStoneObject(); }, 10));
    }

    victim.SetStat(CreatureStatsType::SpiritStones, 1);
    Conceal(Other);
    victim.StealStatViaCard(1, CreatureStatsType::SpiritStones, Own->CreatureStats(), nullptr,
                            CreatureStealType::Steal);
    Seconds(.5f);
    EXPECT_FALSE(tile.SpiritStoneObject()) << "it would lead to whoever hides";
}

TEST_F(CreatureViewTest, TheFirstTowerRisesBehindItsBuildersBack) {
    Tile* settlement = Game::Instance()->TileManager()->TilesByType(TileType::Settlement).front();
    for (const float yaw : {0.f, 120.f}) {
        View(Own).Transform().SetRotation(Vantle::Quaternion::Euler(0, yaw, 0));
        settlement->FortifySettlement(Own, SettlementFortificationType::UntilNextCapture, Counted());
        const auto walls = Vantle::World::FindAll<FortificationWalls>();
        ASSERT_EQ(walls.size(), 1u);
        EXPECT_LT(walls[0]->Transform().Forward().Dot(View(Own).Transform().Forward()), -.8f);
        settlement->UnfortifySettlement(Own, Counted());
        Seconds(5);
    }
}

TEST_F(CreatureViewTest, AStrikeHurtsWhenItLandsAndEndsAfterTheFlinch) {
    CombatOutcome::Message::Attack::Send(Own, Other, -1, Counted(),
                                         SimpleTransaction::Create([&] { Hurt(Other, 1); }));
    EXPECT_TRUE(Other->IsIdle());
    EXPECT_TRUE(RunUntil([&] { return Other->ShownState() == CreatureState::TakingDamage; }));
    EXPECT_EQ(Completions, 0);
    EXPECT_TRUE(Completes(1));
    EXPECT_TRUE(Other->IsIdle());
}

TEST_F(MonkTest, APowerThatReplacesTheStrikeIsForgottenWithAFightWithoutBlows) {
    for (const bool isSameFight : {true, false}) {
        SCOPED_TRACE(isSameFight);
        CreatureStatusEffectManager::Message::StatusEffectCombatStatChanged::Send(
            Own, Own->Hero()->HeroPowerStatusEffectList());
        if (!isSameFight) View(Own).AnimationController().EndFight();
        CombatOutcome::Message::Attack::Send(Own, Other, -1, Counted(), SimpleTransaction::Create());
        EXPECT_EQ(RunUntil([&] { return View(Own).IsPlayingSpecialAnimation(); }, 1), isSameFight);
        EXPECT_TRUE(Completes(isSameFight ? 1 : 2));
    }
}

TEST_F(CreatureViewTest, ThePowersThatTheRulesWaitForAllEnd) {
    const std::function<void(TransactionPtr)> powers[] = {
        [&](auto end) { Creature::Message::BowStrike::Send(Own, Other, end, SimpleTransaction::Create()); },
        [&](auto end) { Creature::Message::NinjaStealth::Send(Own, PhaseType::Night, end); },
        [&](auto end) { Creature::Message::SwapTile::Send(Own, Other, end); },
        [&](auto end) { Player::Message::BrewCard::Send(Own->Hero()->Player(), nullptr, end); },
        [&](auto end) { View(Own).AnimationController().TriggerPickpocketAnimation(end); },
    };
    for (int ended = 0; const auto& power : powers) {
        power(Counted());
        EXPECT_TRUE(RunUntil([&] { return View(Own).IsPlayingSpecialAnimation(); }, 2)) << ended;
        EXPECT_EQ(Completions, ended);
        ASSERT_TRUE(Completes(++ended)) << ended;
        Seconds(1);
        EXPECT_FALSE(View(Own).IsPlayingSpecialAnimation());
    }
}

TEST_F(CreatureViewTest, TheDeadFadeAndComeBackAtTheirCastleWhateverStrikesThemMeanwhile) {
    Other->SnapPosition(Plain(0), true);
    Hurt(Other, Other->CreatureStats()->Health() - 1);
    Other->BeginDeath(
        false, [&] { ++Completions; }, CreatureHealthChangeSource::None);
    Hurt(Other, 1);
    EXPECT_EQ(Other->CreatureState(), CreatureState::Dying);
    EXPECT_TRUE(RunUntil([&] { return View(Other).LastActualAlpha() < 0.2f; }));
    EXPECT_EQ(Other->MapPos(), Plain(0));

    ASSERT_TRUE(Completes(1));
    Frames(2);
    EXPECT_EQ(Other->MapPos(), Other->Hero()->CastlePos());
    EXPECT_TRUE(IsOnItsTile(Other) && View(Other).CreatureAnimator().IsIn("Idle"));
    EXPECT_EQ(View(Other).LastActualAlpha(), 1);
}

TEST_F(CreatureViewTest, WhoDiesAgainOnComingBackFallsOnceMore) {
    const auto die = [&](std::function<void()> then) {
        Other->BeginDeath(false, std::move(then), CreatureHealthChangeSource::None);
    };
    die([&] { die([&] { ++Completions; }); });
    EXPECT_TRUE(Completes(1));
}

TEST_F(CreatureViewTest, TheHeroOfOneWhoHasLeftFallsAtOnceAndEndsHisStep) {
    Other->SnapPosition(Plain(0), false);
    Creature::Message::MoveStart::Send(Other, CreatureMoveType::Move, Counted());
    Frames(3);
    Other->BeginDeath(
        false, [&] { ++Completions; }, CreatureHealthChangeSource::Disconnect);
    Frames(3);
    EXPECT_EQ(Completions, 1);
    EXPECT_TRUE(Completes(2));
}

TEST_F(RootedHeroTest, HerBoughsStayThroughOtherClipsUntilSheLeavesTheForest) {
    const auto goTo = [&](Pos pos) {
        Own->SnapPosition(pos, false);
        Creature::Message::MoveStart::Send(Own, CreatureMoveType::Move, SimpleTransaction::Create());
        Seconds(3);
    };
    const auto sizeOf = [&](const char* part) { return View(Own).Figure().Node(part)->LocalScale().y; };
    goTo(Game::Instance()->TileManager()->TilesByType(TileType::Forest).front()->MapPos());
    View(Own).AnimationController().Taunt();
    Seconds(0.6f);
    EXPECT_FLOAT_EQ(sizeOf("BearM03:x_Ghor_HeadArmour_MESH"), 1);
    EXPECT_FLOAT_EQ(sizeOf("RootL"), 1);
    goTo(Plain(0));
    EXPECT_LT(sizeOf("RootL"), 0.02f);
}

TEST_F(CreatureViewTest, ARemovedViewLeavesNobodyWaiting) {
    Creature* guard = *std::ranges::find_if(Game::Instance()->NPCs(), &Creature::IsKingsGuard);
    View(guard).AnimationController().Taunt(Counted());
    View(guard).AnimationController().Advance(Plain(0), Counted());
    Hurt(guard, 1);
    CreatureControllerManager::Instance()->DestroyCreature(guard);
    Frames(2);
    EXPECT_EQ(Completions, 2);
    EXPECT_TRUE(guard->IsIdle());
}

TEST_F(CreatureViewTest, StealthDimsTheOwnHeroAndHidesOthersUntilTheyAreRevealed) {
    for (Creature* creature : {Own, Other}) Conceal(creature);
    Seconds(1);
    EXPECT_FLOAT_EQ(View(Own).Figure().Tint.a, 0.4f);
    EXPECT_EQ(View(Other).Figure().Tint.a, 0);
    EXPECT_TRUE(IsPickable(Own));
    EXPECT_FALSE(IsPickable(Other));

    Other->RevealTemporarilyTo(Game::Instance()->LocalPlayer());
    Seconds(1);
    EXPECT_FLOAT_EQ(View(Other).LastActualAlpha(), 0.4f);
    Seconds(1.5f);
    EXPECT_EQ(View(Other).LastActualAlpha(), 0);
}

TEST_F(CreatureViewTest, WhoeverHidesFromThePlayerAloneIsSeenOnceThatIsBroken) {
    PlayedCardData cup;
    cup.Card = Game::Instance()->DeckManager()->CreateTemporaryCard(
        GameDatabaseAssetId("BRW04"), Game::Instance()->GenerateSyncInstanceId());
    cup.SourceBaseCreature = Other;
    Own->Hero()->AddPact(*cup.Card->Effects().front().PactEffectConfig, &cup, nullptr);
    Seconds(1);
    EXPECT_EQ(View(Other).LastActualAlpha(), 0);
    Other->Stealth()->BreakStealth();
    Seconds(1);
    EXPECT_EQ(View(Other).LastActualAlpha(), 1);
    Other->BeginMove(Plain(0), CreatureMoveType::Teleport, Counted());
    ASSERT_TRUE(Completes(1));
    Seconds(1);
    EXPECT_EQ(View(Other).LastActualAlpha(), 0);
}

TEST_F(CreatureViewTest, WhoeverDiesInStealthIsSeenAgainAtHome) {
    for (Creature* creature : {Own, Other}) {
        Conceal(creature);
        Seconds(1);
        ASSERT_LT(View(creature).LastActualAlpha(), 1);
        Hurt(creature, creature->CreatureStats()->Health());
        creature->BeginDeath(false, nullptr, CreatureHealthChangeSource::EnvironmentEffect);
        ASSERT_TRUE(RunUntil([&] { return !creature->CreatureStats()->IsDead(); }, 10));
        Seconds(1);
        EXPECT_EQ(View(creature).LastActualAlpha(), 1);
        EXPECT_TRUE(IsPickable(creature));
    }
}

TEST_F(CreatureViewTest, ATeleportOutOfScoutedLandIsNoLongerSeen) {
    Conceal(Other);
    Scout& scout = *Own->Hero()->Scout();
    scout.ScoutPositionAndAdjacentPositions(Other->MapPos());
    Seconds(1);
    ASSERT_GT(View(Other).LastActualAlpha(), 0);
    size_t place = 0;
    while (scout.HasScoutedPos(Plain(place))) ++place;
    Other->BeginMove(Plain(place), CreatureMoveType::Teleport, Counted());
    ASSERT_TRUE(Completes(1));
    Seconds(1);
    EXPECT_EQ(View(Other).LastActualAlpha(), 0);
}

TEST_F(CreatureViewTest, WhoeverSwapsTilesMakesWayFirst) {
    const Common::MessageLog<HeroController::Message::HeroPowerActivated> powers;
    Other->SnapPosition(Own->GetTile()->AdjacentTiles().front()->MapPos(), true);
    Creature::Message::SwapTile::Send(Own, Other, Counted());
    ASSERT_TRUE(Completes(1));
    EXPECT_GT(Distance(View(Own).Transform().Position(), View(Own).WorldPos()), .7f);
    EXPECT_TRUE(powers.Names.empty());
}

TEST_F(CreatureViewTest, TheKingsJawDropsWithHisWordsAndClosesAfterThem) {
    KingController& king = *KingController::Find();
    const Vantle::Transform& jaw = *king.Figure().Node("Jaw");
    const Vantle::Vector3 closed = jaw.LocalPosition();
    king.IntroKing(true, Counted());
    EXPECT_TRUE(RunUntil([&] { return jaw.LocalPosition().y < closed.y - .01f; }, 3));
    ASSERT_TRUE(Completes(1));
    EXPECT_EQ(jaw.LocalPosition(), closed);
}

TEST_F(CreatureViewTest, AGuardTauntsBeforeHuntingABounty) {
    Game::Instance()->NPCManager()->SpawnInitialKingsGuards();
    ASSERT_TRUE(RunUntil([] { return !Game::Instance()->KingsGuards().empty(); }));
    KingsGuard* guard = Game::Instance()->KingsGuards().front();
    guard->SetPatrolType(PatrolType::World);
    Own->SnapPosition(Plain(0), true);
    guard->SnapPosition(Own->GetTile()->AdjacentTiles().front()->MapPos(), true);
    Own->Hero()->ApplyBounty(BountyLevel::Wanted);
    Seconds(3);
    ASSERT_FALSE(View(guard).IsPlayingSpecialAnimation());
    const auto start = GameFlowTransaction::Create(GameFlowTransactionType::PlayerStartTurn);
    guard->StartTurn(start);
    ASSERT_EQ(guard->TargetPlaceable(), Own);
    EXPECT_TRUE(RunUntil([&] { return View(guard).IsPlayingSpecialAnimation(); }, 1));
    EXPECT_FALSE(start->Completed());
    HeldTransaction::AbandonAll();
}

TEST_F(CreatureViewTest, TheKingShowsWhileAnyReasonHoldsAndRots) {
    KingController& king = *KingController::Find();
    EXPECT_EQ(king.LastActualAlpha(), 0);
    king.RevealKing(KingRevealReason::Tooltip);
    std::vector<float> alphas;
    for (const Tile* gate : Game::Instance()->TileManager()->GetPalaceTiles(false)) {
        if (gate->IsOccupied()) continue;
        Own->SnapPosition(gate->MapPos(), true);
        king.HideKing(KingRevealReason::Tooltip);
        Seconds(1);
        alphas.push_back(king.LastActualAlpha());
    }
    EXPECT_EQ(std::ranges::max(alphas), 1);
    EXPECT_EQ(std::ranges::min(alphas), 0.8f) << "he hides the hero behind him";
    Own->SnapPosition(Plain(0), true);
    EXPECT_FALSE(king.Revealed());

    king.Creature()->CreatureStats()->ChangeStatRelative(CreatureStatsType::Rot, 5);
    EXPECT_EQ(king.Figure().ModelName(),
              "King01:Rot" + std::to_string(Game::Instance()->King()->RotTier() / 2));
}

TEST_F(GamepadViewTest, TheKingWaitsForHisIntroductionThoughTheMarkerStandsOnHisTile) {
    ASSERT_EQ(PlayerInput::Instance()->SelectedTilePos(), Pos::KingPos);
    EXPECT_FALSE(KingController::Find()->Revealed());
}

TEST_F(CreatureViewTest, TheKingsBanishmentTakesItsTimeAndAfterHisDeathNothingOfHimIsPicked) {
    King* king = Game::Instance()->King();
    Creature::Message::Banished::Send(king, Own->Hero(), Counted());
    Seconds(1.8f);
    EXPECT_TRUE(KingController::Find()->Revealed());
    EXPECT_EQ(Completions, 0);
    ASSERT_TRUE(Completes(1));

    Creature::Message::DeathBegin::Send(king, CreatureHealthChangeSource::None, Counted());
    Seconds(2);
    EXPECT_TRUE(IsPickable(king));
    EXPECT_EQ(Completions, 1) << "nobody steps over him while he can be seen";
    ASSERT_TRUE(Completes(2));
    Creature::Message::DeathEnd::Send(king, SimpleTransaction::Create());
    EXPECT_TRUE(RunUntil([&] { return !IsPickable(king); }, 3));
}

TEST_F(CreatureViewTest, AnOldCoatFadesFromTheFigureAndIsNeverSeenWithoutIt) {
    CreatureController& king = *KingController::Find();
    const auto oldCoat = [&] { return king.SceneObject().ComponentBelow<CoatFade>(); };
    const auto oldAlpha = [&] { return oldCoat()->SceneObject().Component<Vantle::ModelRenderer>()->Tint.a; };
    ASSERT_FALSE(oldCoat());
    king.SwapTexture("Rot3", 2);
    Seconds(0.5f);
    EXPECT_EQ(oldAlpha(), 0);
    king.SetOverrideAlpha(1, 0);
    Seconds(0.5f);
    EXPECT_NEAR(oldAlpha(), 0.5f, 0.1f);
    Seconds(1.2f);
    EXPECT_FALSE(oldCoat());
}

TEST_F(CreatureViewTest, TheCrownedHeroFacesTheCameraWhereverItIs) {
    MapCameraController& camera = *MapCameraController::Instance();
    const Vantle::Vector3 side = camera.Transform().Right();
    camera.RotateAround(side, side, 0, 0, nullptr);
    static_cast<HeroController&>(View(Other)).PlayWinnerCrownSequence(2, Counted());
    ASSERT_TRUE(Completes(1));
    EXPECT_GT(View(Other).Model().Transform().Forward().Dot(side), 0.9f);
}

TEST_F(CreatureViewTest, ALineIsDroppedOrCutsTheRunningOneAndDrawsNothingFromTheMatch) {
    const auto* line = GameDatabase::Lookup<VOAsset>(GameDatabaseAssetId("King_GameStart"));
    const auto first = Counted(), dropped = Counted(), cutting = Counted();
    const std::string before = Game::SaveGameState();
    KingController& king = *KingController::Find();
    king.PlayVOEvent(line, false, nullptr, 1, first);
    king.PlayVOEvent(line, false, nullptr, 1, dropped);
    EXPECT_TRUE(dropped->Completed() && !first->Completed());
    king.PlayVOEvent(line, true, nullptr, 1, cutting);
    EXPECT_TRUE(first->Completed() && !cutting->Completed());
    EXPECT_TRUE(Game::SaveGameState() == before);
    EXPECT_TRUE(RunUntil([&] { return cutting->Completed(); }));
}

TEST_F(CreatureViewTest, TheKingSaysNothingTwiceBeforeHeHasSaidAll) {
    struct Listener {
        void OnLine(CreatureController*, Hero*, const std::string& key) { Said.push_back(key); }
        std::vector<std::string> Said;
        Common::MessageRegister Messages;
    } listener;
    listener.Messages.Add<CreatureController::Message::VoiceOverPlayed>(&listener, &Listener::OnLine);
    const VOAsset* line = GameDatabase::Lookup<VOAsset>(GameDatabaseAssetId("King_DayStart"));
    const size_t count = size_t(line->VariantCount);
    for (size_t i = 0; i < 2 * count; ++i)
        KingController::Find()->PlayVOEvent(line, true, nullptr, 1, nullptr);

    ASSERT_EQ(listener.Said.size(), 2 * count);
    EXPECT_EQ(std::set(listener.Said.begin(), listener.Said.begin() + std::ptrdiff_t(count)).size(), count);
    EXPECT_EQ(std::ranges::adjacent_find(listener.Said), listener.Said.end());
}

TEST_F(CreatureViewTest, AThrownCardTakesEffectWhenItLandsAndAtOnceWithoutAThrower) {
    auto& adapter = *CreatureControllerManager::Instance()->SceneObject().Component<GameplayEffectAdapter>();
    const GameplayEffectConfig& bolt = *GameplayEffectConfig::Records().Find("Firebolt");
    const auto unthrown = Counted();
    adapter.PlayEffect(bolt, Other->GetTile(), nullptr, nullptr, unthrown);
    EXPECT_FALSE(unthrown->Accepted());

    adapter.PlayEffect(bolt, Other->GetTile(), Other, Own, Counted());
    Seconds(bolt.FlyTweenConfig.Duration - 0.2f);
    EXPECT_EQ(Completions, 0);
    Seconds(0.4f);
    EXPECT_EQ(Completions, 1);
}

TEST_F(CreatureViewTest, ACardGivesAwayNeitherAThiefInHidingNorAVictim) {
    Game& game = *Game::Instance();
    Card* cutpurse =
        game.DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("TRK01"), game.GenerateSyncInstanceId());
    const auto effects = [&] {
        size_t count = 0;
        for (const Creature* creature : {Own, Other})
            count += View(creature).SceneObject().ComponentsBelow<ParticleSystemController>().size();
        return count;
    };
    const auto effectsOfTheft = [&](Creature* thief, Creature* victim) {
        PlayedCardData played;
        played.SourceBaseCreature = thief;
        played.Card = cutpurse;
        played.TargetBaseCreature = victim;
        const size_t before = effects();
        ConsumableCardEffects::Message::PreApplyEffectVisualization::Send(&played, Counted());
        return effects() - before;
    };
    EXPECT_EQ(effectsOfTheft(Other, Own), 2);
    EXPECT_EQ(effectsOfTheft(Own, Other), 2);
    Conceal(Other);
    Seconds(3);
    EXPECT_EQ(effectsOfTheft(Other, Own), 0);
    EXPECT_EQ(effectsOfTheft(Own, Other), 0);
}

TEST_F(CreatureViewTest, TheGroundStaysCalmUnderWhoeverHides) {
    const auto effectsUnder = [&](Creature* creature) {
        const auto& tile = MapController::Instance()->GetTileController(creature->GetTile())->SceneObject();
        const size_t before = tile.ComponentsBelow<ParticleSystemController>().size();
        Creature::Message::PurgeRot::Send(creature);
        Creature::Message::SanctifiedWardsActivated::Send(creature);
        return tile.ComponentsBelow<ParticleSystemController>().size() - before;
    };
    EXPECT_EQ(effectsUnder(Other), 2);
    for (Creature* creature : {Own, Other}) Conceal(creature);
    Seconds(3);
    EXPECT_EQ(effectsUnder(Other), 0);
    EXPECT_EQ(effectsUnder(Own), 2);
}

bool IsFoundByHead(const CreatureController& view) {
    const auto& shape = *view.SceneObject().Component<Vantle::PickCollider>();
    const Vantle::Bounds figure =
        Vantle::TransformBounds(view.Figure().Transform().LocalToWorld(), view.Figure().Model()->Bounds);
    Vantle::Vector3 crown = view.Transform().Position();
    crown.y = figure.Center.y + figure.Extents.y - .02f;
    return shape.Enabled() &&
           shape.Intersect({crown - Vantle::Vector3::Forward * 5, Vantle::Vector3::Forward});
}

TEST_F(CreatureViewTest, OnlyACardForCreaturesFindsAFigureByItsHead) {
    const auto isFound = [&] { return IsFoundByHead(View(Other)); };
    for (const auto& [id, isForCreatures] : {std::pair{"TRK11", true}, {"CON01", false}}) {
        SCOPED_TRACE(id);
        Card* card = GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(id))->CardData();
        ASSERT_EQ(card->HasTargetTypeFlag(CardTargetType::Creature), isForCreatures);
        EXPECT_FALSE(isFound());
        PlayerInput::Message::DragCardStart::Send(card);
        EXPECT_EQ(isFound(), isForCreatures);
        PlayerInput::Message::DragCardEnd::Send(card);
        EXPECT_FALSE(isFound());
        EXPECT_TRUE(IsPickable(Other));
    }
}

TEST_F(CreatureViewTest, WhoCanBeAttackedIsOutlined) {
    Vantle::World::Find<TileHighlightController>()->SetEnabled(false);  // it marks nothing out of turn
    TileHighlighter& marks = *TileHighlighter::Instance();
    const auto outline = [this] {
        Frames(2);
        return View(Other).Figure().Aura.a;
    };
    Own->SnapPosition(Plain(0), true);
    Other->SnapPosition(Own->GetTile()->AdjacentTiles().front()->MapPos(), true);
    EXPECT_EQ(outline(), 0);
    marks.SetHighlight({Other->MapPos(), TileHighlightType::Combat, TileHighlightState::Valid});
    EXPECT_GT(outline(), 0);
    EXPECT_EQ(View(Own).Figure().Aura.a, 0);
    marks.ClearHighlights();
    EXPECT_EQ(outline(), 0);
}

// How many of a few places over a tile belong to an object, for the pointer.
int PlacesOf(const Vantle::SceneObject& object, const Tile& over, float height = 0) {
    int places = 0;
    for (const float x : {-.6f, -.4f, -.2f, 0.f, .2f, .4f, .6f})
        for (const float z : {-.4f, -.2f, 0.f, .2f, .4f}) {
            const Vantle::Vector3 place =
                MapController::Instance()->GetWorldPos(&over) + Vantle::Vector3(x, height, z);
            const Vantle::Vector3 pixel = Vantle::Camera::Main()->WorldToScreenPoint(place);
            places += Vantle::UIEventCamera::Pick({pixel.x, pixel.y}).Object == &object;
        }
    return places;
}

TEST_F(CreatureViewTest, AMarkedTileIsFoundBehindThePalaceAndOnItsScenery) {
    Vantle::World::Find<TileHighlightController>()->SetEnabled(false);
    TileManager& tiles = *Game::Instance()->TileManager();
    const auto mark = [&](const Tile& tile) {
        const auto free =
            std::ranges::find_if(tile.AdjacentTiles(), [](const Tile* each) { return !each->IsOccupied(); });
        Own->SnapPosition((*free)->MapPos(), true);
        TileHighlighter::Instance()->SetHighlight(
            {tile.MapPos(), TileHighlightType::Movement, TileHighlightState::Valid});
    };
    const auto viewOf = [](const Tile& tile) -> Vantle::SceneObject& {
        return MapController::Instance()->GetTileController(&tile)->SceneObject();
    };

    const Vantle::SceneObject& king = View(Game::Instance()->King()).SceneObject();
    const Tile& hidden = **std::ranges::max_element(
        tiles.Tiles(), {}, [&](const Tile* tile) { return tile->IsOccupied() ? 0 : PlacesOf(king, *tile); });
    ASSERT_GT(PlacesOf(king, hidden), 5);
    mark(hidden);
    EXPECT_EQ(PlacesOf(king, hidden), 0);

    const Tile& peak = *tiles.TilesByType(TileType::Mountains).front();
    const int ground = PlacesOf(viewOf(peak), peak, .5f);
    mark(peak);
    EXPECT_GT(PlacesOf(viewOf(peak), peak, .5f), ground + 5);
}

TEST_F(CreatureViewTest, AClickWithinAMarkMeansItsTileUnlessABuildingOrAPeakHidesIt) {
    Vantle::World::Find<TileHighlightController>()->SetEnabled(false);
    TileHighlighter& marks = *TileHighlighter::Instance();
    // From so low down, much stands before other tiles.
    constexpr float Pitch = 25, Distance = 10;
    Vantle::Transform& camera = Vantle::Camera::Main()->Transform();
    camera.SetRotation(Vantle::Quaternion::Euler({Pitch, camera.Rotation().EulerAngles().y, 0}));
    int takenByTrees = 0, takenByTheRest = 0;
    for (const Tile* front : Game::Instance()->TileManager()->Tiles()) {
        const Vantle::SceneObject& view = MapController::Instance()->GetTileController(front)->SceneObject();
        camera.SetPosition(view.Transform().Position() - camera.Forward() * Distance);
        for (const Tile* behind : front->AdjacentTiles()) {
            if (front->IsOccupied() || behind->IsOccupied()) continue;
            marks.ClearHighlights();
            const int ground = PlacesOf(view, *behind);
            marks.SetHighlight({front->MapPos(), TileHighlightType::Card, TileHighlightState::Valid});
            const int taken = PlacesOf(view, *behind) - ground;
            marks.SetHighlight({behind->MapPos(), TileHighlightType::Card, TileHighlightState::Valid});
            const bool isHidden =
                front->Category() != TileCategory::Base || front->Type() == TileType::Mountains;
            EXPECT_EQ(PlacesOf(view, *behind) > ground, isHidden && taken > 0)
                << front->ToString() << behind->ToString();
            (isHidden ? takenByTheRest : takenByTrees) += taken;
        }
    }
    EXPECT_GT(takenByTrees, 0) << "what stands on a marked tile counts where no other one is marked";
    EXPECT_GT(takenByTheRest, 0);
}

TEST_F(CreatureViewTest, WhoeverClicksTheKingOrIntoHisMarkMeansHimNotWhatIsBelowOrBehind) {
    Vantle::World::Find<TileHighlightController>()->SetEnabled(false);
    const CreatureController& king = View(Game::Instance()->King());
    const Vantle::Camera& camera = *Vantle::Camera::Main();
    const auto pixelOf = [&](const Vantle::Vector3& place) { return camera.WorldToScreenPoint(place).XY(); };
    const MapController& map = *MapController::Instance();
    const std::vector<Tile*> courts = Game::Instance()->TileManager()->GetPalaceTiles(false);
    const auto hidesOwnHero = [&](const Tile* court) {
        Own->SnapPosition(court->MapPos(), true);
        Seconds(1);
        return king.LastActualAlpha() < 1;
    };
    ASSERT_TRUE(std::ranges::any_of(courts, hidesOwnHero));
    const Vantle::Vector3 middle = map.GetTileController(Pos::KingPos)->Transform().Position();
    const Vantle::Vector3 towardsSeat = -camera.Transform().Forward().ToGround().Normalized();
    const auto hit = [&](float forwards, float aside) {
        const Vantle::Vector3 place = middle + towardsSeat * forwards + camera.Transform().Right() * aside;
        return Vantle::UIEventCamera::Pick(pixelOf(place)).Object;
    };
    const auto isKingHit = [&] {
        return hit(.6f, 0) == &king.SceneObject() && hit(.5f, .35f) == &king.SceneObject() &&
               hit(.5f, -.35f) == &king.SceneObject();
    };
    TileHighlighter& marks = *TileHighlighter::Instance();
    for (const Tile* court : courts)
        marks.SetHighlight({court->MapPos(), TileHighlightType::Movement, TileHighlightState::Valid});
    EXPECT_FALSE(isKingHit()) << "he can't be struck";
    marks.SetHighlight({Pos::KingPos, TileHighlightType::Combat, TileHighlightState::Valid});
    EXPECT_TRUE(isKingHit());
    EXPECT_NE(hit(1.1f, 0), &king.SceneObject());

    int seen = 0;
    for (float height = .2f; height < 3; height += .1f)
        for (float aside = -1; aside < 1; aside += .1f) {
            const Vantle::Vector2 pixel =
                pixelOf(middle + Vantle::Vector3::Up * height + camera.Transform().Right() * aside);
            if (!Vantle::Meet(king.Figure(), camera.ScreenPointToRay(pixel), camera.Transform().Rotation()))
                continue;
            ++seen;
            EXPECT_EQ(Vantle::UIEventCamera::Pick(pixel).Object, &king.SceneObject())
                << aside << ' ' << height;
        }
    EXPECT_GT(seen, 50);
}

TEST_F(UmbrellaTest, AClickOnAFigureMeansItWithAllThatItHoldsAndOneBesideItDoesNot) {
    Vantle::World::Find<TileHighlightController>()->SetEnabled(false);
    const Vantle::Camera& camera = *Vantle::Camera::Main();
    const std::array figures{&View(Own), &View(Other)};
    Own->SnapPosition(Plain(6), true);
    const std::vector<Tile*> around = Own->GetTile()->AdjacentTiles();
    std::array<int, 2> met{};
    int beside = 0;
    const auto tryPixel = [&](const Vantle::Vector2& pixel) {
        const Vantle::Ray ray = camera.ScreenPointToRay(pixel);
        const Vantle::SceneObject* hit = Vantle::UIEventCamera::Pick(pixel).Object;
        const auto isMet = [&](size_t figure) {
            return Vantle::Meet(figures[figure]->Figure(), ray, camera.Transform().Rotation()).has_value();
        };
        const std::array isOver{isMet(0), isMet(1)};
        for (size_t figure = 0; figure < figures.size(); ++figure) {
            if (isOver[1 - figure]) continue;
            if (!isOver[figure] && !ReachableTileAlong(ray)) continue;
            EXPECT_EQ(hit == &figures[figure]->SceneObject(), isOver[figure]) << figure;
            ++(isOver[figure] ? met[figure] : beside);
        }
    };
    for (const Tile* place : around) {
        if (place->IsOccupied()) continue;
        Other->SnapPosition(place->MapPos(), true);
        for (const Tile* tile : around)
            TileHighlighter::Instance()->SetHighlight(
                {tile->MapPos(), tile == place ? TileHighlightType::Combat : TileHighlightType::Movement,
                 TileHighlightState::Valid});
        Frames(2);
        for (const CreatureController* figure : figures)
            for (float height = .1f; height < 3; height += .1f)
                for (float aside = -1; aside < 1; aside += .1f)
                    tryPixel(camera
                                 .WorldToScreenPoint(figure->Transform().Position() +
                                                     Vantle::Vector3::Up * height +
                                                     camera.Transform().Right() * aside)
                                 .XY());
    }
    EXPECT_GT(std::min({met[0], met[1], beside}), 50);
}

}  // namespace Veskaran::QuorvelVantle
