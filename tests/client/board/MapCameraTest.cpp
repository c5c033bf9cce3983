#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraPostEffects.h"
#include "client/board/tiles/TileController.h"
#include "client/creatures/KingController.h"
#include "client/fx/CameraFade.h"
#include "client/input/InputController.h"
#include "client/session/options/OptionsController.h"
#include "engine/board/MapManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "engine/king/King.h"
#include "engine/presenter/CombatOutcome.h"
#include "stage/animation/CameraPathAnimator.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelPicking.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/render/post/PostProcessing.h"
#include "stage/ui/events/UIForwardEvents.h"
#include "stage/window/Screen.h"
#include "tests/client/board/WatchedBoard.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using namespace Vantle::InputEvents;
using Vantle::Key;
using Vantle::MouseButton;
using Vantle::Vector2;
using Vantle::Vector3;

class MapCameraTest : public WatchedBoard {
protected:
    MapCameraTest() { Camera().SetZoomLevelNow(0); }

    static Vector3 PlaceOf(const Creature* creature) {
        return MapController::Instance()->GetWorldPos(creature->MapPos());
    }
    static bool Shows(const Vector3& point) {
        return Approx(Camera().LookAtPos(), Camera().Framed(point), .01f);
    }
    // To the last bit, or the renderer would draw the scenery again.
    static bool ComesToRest() {
        Wait(4);
        const unsigned version = Camera().Transform().Version();
        Wait(.5f);
        return version == Camera().Transform().Version();
    }
    static void Tap(Key key) {
        Post(KeyChanged{key, true});
        Post(KeyChanged{key, false});
    }
    // Leaves the button down.
    static Vector2 Drag(Vector2 step, int steps) {
        Vector2 pointer = Vantle::Screen::Size() / 2;
        Post(MouseMoved{pointer});
        Post(MouseButtonChanged{MouseButton::Left, true});
        while (steps-- > 0) Post(MouseMoved{pointer += step});
        return pointer;
    }
    static void LetGo() { Post(MouseButtonChanged{MouseButton::Left, false}); }
};

TEST_F(MapCameraTest, ItLooksFromTheOwnCastleAndKeysSendItToHeroesAndThePalace) {
    const Vector3 castle = MapController::Instance()->GetWorldPos(LocalHero()->CastlePos());
    EXPECT_TRUE(Approx(Camera().Transform().Forward().ToGround().Normalized(), -castle.Normalized(), .001f));

    const Creature* second = Match().TurnManager()->PlayersInOrder()[1]->Creature();
    const std::pair<Key, Vector3> jumps[] = {
        {Key::Space, PlaceOf(LocalHero()->Creature())},
        {Key::Digit5, MapController::Instance()->GetWorldPos(Match().MapManager()->HexGrid()->MiddlePos())},
        {Key::Digit2, PlaceOf(second)},
        {Key::Digit6, PlaceOf(second)},  // there is no bane
    };
    for (const auto& [key, place] : jumps) {
        Tap(key);
        EXPECT_TRUE(ComesToRest());
        EXPECT_TRUE(Shows(place)) << place.ToString();
    }

    Camera().SetLookAtScreenOffset(CameraLookAtOffset::Top);
    const auto placeOnScreen = [&](const Vector3& point) {
        Camera().LookAt(point);
        EXPECT_TRUE(ComesToRest());
        return Camera().Camera().WorldToViewportPoint(point);
    };
    // Beyond the own castle there is only sea, so that one stays lower.
    EXPECT_NEAR(placeOnScreen(-castle).y, .667f, .002f);
    EXPECT_LT(placeOnScreen(castle).y, .5f);
    EXPECT_NEAR(placeOnScreen(Camera().Transform().Right() * -5).x, .62f, .002f) << "beside a card";
}

TEST_F(MapCameraTest, APortraitOfTwoHasThemSideBySide) {
    const MapController& map = *MapController::Instance();
    const Vector3 throne = map.GetWorldPos(Match().MapManager()->HexGrid()->MiddlePos());
    for (const Tile* court : Match().TileManager()->GetTile(Match().King()->MapPos())->AdjacentTiles()) {
        const Vector3 killer = map.GetWorldPos(court->MapPos());
        Camera().MakePortraitOf(throne, killer, .5f);
        Seconds(2);
        const Vector3 one = Camera().Camera().WorldToViewportPoint(throne),
                      other = Camera().Camera().WorldToViewportPoint(killer);
        EXPECT_NEAR(one.y, other.y, .02f);
        EXPECT_NEAR(one.x + other.x, 1, .02f);
    }
}

TEST_F(MapCameraTest, WhatIsToldAboveAFarFigureStaysClearOfTheDial) {
    for (const auto& tile : MapController::Instance()->TileControllers()) {
        const Vector3 place = tile->Transform().Position();
        Camera().SetLookAtPos(Camera().Framed(place));
        EXPECT_LE(Camera().Camera().WorldToViewportPoint(place).y, .67f) << tile->Tile()->MapPos().ToString();
    }
}

TEST_F(MapCameraTest, TheSignAtTheGoalIsNeverBehindTheDial) {
    const Vector3 hero = PlaceOf(LocalHero()->Creature()).ToGround();
    for (const auto& tile : MapController::Instance()->TileControllers()) {
        const Vector3 goal = tile->Transform().Position();
        Camera().Goal = [goal] { return std::optional(goal); };
        Camera().SetLookAtPos(Camera().Framed(hero));
        const Vector3 sign = Camera().Camera().WorldToViewportPoint(goal);
        const bool isInPicture = sign.y < 1;
        EXPECT_TRUE(!isInPicture || sign.y < .685f || std::abs(sign.x - .5f) > .1f)
            << tile->Tile()->MapPos().ToString();
    }
    Camera().Goal = nullptr;
}

TEST_F(MapCameraTest, HoweverFarTheGoalIsTheHeroAndHisNeighboursStayInSight) {
    Creature* hero = LocalHero()->Creature();
    for (const auto& from : MapController::Instance()->TileControllers()) {
        hero->SetMapPos(from->Tile()->MapPos());
        for (const auto& to : MapController::Instance()->TileControllers()) {
            const Vector3 goal = to->Transform().Position();
            Camera().Goal = [goal] { return std::optional(goal); };
            Camera().SetLookAtPos(Camera().Framed(PlaceOf(hero).ToGround()));
            for (const Tile* tile : Match().TileManager()->GetAdjacentTiles(hero->MapPos())) {
                const Vector3 place =
                    Camera().Camera().WorldToViewportPoint(MapController::Instance()->GetWorldPos(tile));
                ASSERT_TRUE(place.x > .03f && place.x < .8f && place.y > .15f && place.y < .85f)
                    << hero->MapPos().ToString() << " to " << to->Tile()->MapPos().ToString() << ": "
                    << place.ToString();
            }
            const Vector3 own = Camera().Camera().WorldToViewportPoint(PlaceOf(hero));
            ASSERT_TRUE(own.x > .35f || own.y > .51f) << "below the notices: " << own.ToString();
        }
    }
    Camera().Goal = nullptr;
}

TEST_F(MapCameraTest, AMarkedTileBesideTheHeroComesOutFromUnderThePanels) {
    Creature* hero = LocalHero()->Creature();
    const Vector3 goal = Camera().Transform().Right() * 6;
    Camera().Goal = [goal] { return std::optional(goal.ToGround()); };
    for (const auto& from : MapController::Instance()->TileControllers()) {
        hero->SetMapPos(from->Tile()->MapPos());
        for (const Tile* tile : Match().TileManager()->GetAdjacentTiles(hero->MapPos())) {
            const Vector3 marked = MapController::Instance()->GetWorldPos(tile);
            Camera().SetLookAtPos(Camera().BesidePanels(Camera().Framed(PlaceOf(hero).ToGround()), marked));
            const Vector3 place = Camera().Camera().WorldToViewportPoint(marked);
            const Vector3 own = Camera().Camera().WorldToViewportPoint(PlaceOf(hero));
            ASSERT_TRUE(place.x > .35f || place.y > .5f) << tile->MapPos().ToString() << place.ToString();
            ASSERT_GT(place.y, .3f) << "the hand covers its tile";
            ASSERT_TRUE(own.x > .1f && own.x < .85f && own.y < .85f) << own.ToString();
        }
    }
    Camera().Goal = nullptr;
}

TEST_F(MapCameraTest, ThePalaceHidesNoPerilsFlagFromAnySide) {
    const auto& palace = *MapController::Instance()->Palace()->Component<Vantle::ModelRenderer>();
    int behind = 0;
    for (const float yaw : {0.f, 90.f, 180.f, 270.f}) {
        const Vector3 side = Vantle::Quaternion::Euler(0, yaw, 0) * Vector3::Forward;
        Camera().RotateAround(side, side, 0, 0);
        Frames(2);
        const Vector3 eye = Camera().Transform().Position();
        for (const auto& tile : MapController::Instance()->TileControllers()) {
            if (!tile->Tile()->HasPeril()) continue;
            const Vantle::Transform& flag = tile->GetPerilFlagTransform();
            const Vector3 cloth = flag.Position() + Vector3::Up * .7f;
            const auto distance = Vantle::Meet(palace, {eye, (cloth - eye).Normalized()}, {});
            const float depth = Distance(eye, cloth) - distance.value_or(Distance(eye, cloth));
            if (depth <= 0) continue;
            ++behind;
            EXPECT_GT(flag.SceneObject().Component<Vantle::ModelRenderer>()->Lift, depth);
        }
    }
    EXPECT_GT(behind, 0);
}

TEST_F(MapCameraTest, TheBracketsGoThroughTheTurnOrderAndBack) {
    const auto players = Match().TurnManager()->PlayersInOrder();
    Camera().FollowCreature(players[1]->Creature());
    Tap(Key::LeftBracket);
    EXPECT_TRUE(Camera().IsFollowingCreature(players[2]->Creature()));
    Tap(Key::RightBracket);
    Tap(Key::RightBracket);
    EXPECT_TRUE(Camera().IsFollowingCreature(players[0]->Creature()));
    for (const Key idle : {Key::F, Key::Q}) Tap(idle);  // nobody has a turn, or a quest
    EXPECT_TRUE(Camera().IsFollowingCreature(players[0]->Creature()));
}

TEST_F(MapCameraTest, TheGroundSticksToADragAndAFlickCoastsToRestOnTheBoard) {
    const Vector2 step{20, 8};
    const Vector3 grabbed = Camera().ScreenPointToGroundPlanePoint(Vantle::Screen::Size() / 2 + step);
    const Vector2 pointer = Drag(step, 5);
    EXPECT_TRUE(Approx(Camera().ScreenPointToGroundPlanePoint(pointer), grabbed, .01f));
    Vector3 released = Camera().LookAtPos();
    LetGo();
    EXPECT_TRUE(ComesToRest());
    EXPECT_GT(Distance(Camera().LookAtPos(), released), .2f);

    Drag(-step, 5);
    Wait(.5f);
    released = Camera().LookAtPos();
    LetGo();
    Wait(1);
    EXPECT_LT(Distance(Camera().LookAtPos(), released), .01f) << "held still before it was let go";

    for (const float level : {-1.f, 1.f}) {
        Camera().SetZoomLevelNow(level);
        Post(KeyChanged{Key::W, true});
        Wait(6);
        Post(KeyChanged{Key::W, false});
        EXPECT_TRUE(ComesToRest());
        EXPECT_TRUE(Approx(Camera().LookAtPos().Abs(), MapController::Instance()->MapBounds().Extents, .02f));
    }
}

TEST_F(MapCameraTest, TheEdgeScrollsOnlyInFullScreenAndIfThePlayerWantsIt) {
    const bool wanted = MapCameraController::EnableSideScrolling;
    const auto scrolledRight = [](bool isFullScreen, bool isWanted) {
        Vantle::Screen::SetFullScreen(isFullScreen);
        MapCameraController::EnableSideScrolling = isWanted;
        const Vector3 before = Camera().LookAtPos();
        Post(MouseMoved{{Vantle::Screen::Size().x - 1, Vantle::Screen::Size().y / 2}});
        Wait(.2f);
        Post(MouseMoved{Vantle::Screen::Size() / 2});
        EXPECT_TRUE(ComesToRest());
        return (Camera().LookAtPos() - before).Dot(Camera().Transform().Right());
    };
    ASSERT_TRUE(ComesToRest());
    EXPECT_GT(scrolledRight(true, true), 1);
    EXPECT_EQ(scrolledRight(true, false), 0);
    EXPECT_EQ(scrolledRight(false, true), 0);
    MapCameraController::EnableSideScrolling = wanted;
}

TEST_F(MapCameraTest, TiltShiftComesWithTheZoomAndMotionBlurWithAShake) {
    const auto preset = QuorvelEngine::GraphicsOptions::CreateCustom();
    preset->EnableTiltShift = preset->EnableMotionBlur = true;
    ViewOptions::Apply(*preset);
    const Vantle::PostProcessingProfile& profile = MapCameraPostEffects::Instance()->Profile();
    for (const float level : {.5f, 0.f}) {
        Camera().SetZoomLevelNow(level);
        Frames(2);
        EXPECT_EQ(profile.TiltShift.Enabled, level > 0);
    }
    Camera().StartShake({});
    EXPECT_TRUE(profile.MotionBlur.Enabled);
    Wait(3);
    EXPECT_FALSE(profile.MotionBlur.Enabled);
    ViewOptions::Apply(OptionsController::Instance()->CurrentGraphicsOptions());
}

TEST_F(MapCameraTest, SpreadingTwoFingersZoomsIn) {
    const Vector2 centre = Vantle::Screen::Size() / 2;
    Post(FingerChanged{0, centre, true});
    for (float gap = 60; gap < 160; gap += 10) Post(FingerChanged{1, centre + Vector2{gap, 0}, true});
    Wait(1);
    EXPECT_GT(Camera().ZoomLevel(), .4f);
}

TEST_F(MapCameraTest, BlockingTheInputEndsADrag) {
    Drag({20, 0}, 3);
    ASSERT_EQ(Camera().CameraState(), CameraState::Dragging);
    const Vantle::Hold block = PlayerInput::Instance()->Block({InputKind::Camera});
    EXPECT_EQ(Camera().CameraState(), CameraState::None);
    Post(WheelTurned{{0, 1}});
    EXPECT_EQ(Camera().TargetZoomLevel(), 0);
}

TEST_F(MapCameraTest, NotchesAddUpAndALaterZoomCancelsTheWayBack) {
    Post(MouseMoved{Vantle::Screen::Size() / 2});
    Post(WheelTurned{{0, 1}});
    Post(WheelTurned{{0, 1}});
    EXPECT_TRUE(ComesToRest());
    EXPECT_EQ(Camera().ZoomLevel(), .5f);

    Camera().ZoomInOut(0, .5f, 1, .5f);
    Wait(1);
    EXPECT_EQ(Camera().ZoomLevel(), 1);
    Wait(2);
    EXPECT_EQ(Camera().ZoomLevel(), 0);

    Camera().ZoomInOut(0, .5f, 1, .5f);
    Camera().ZoomToLevel(-2, 0, 0);
    Wait(3);
    EXPECT_EQ(Camera().ZoomLevel(), -1);
}

TEST(ZoomAnimationTest, ItsPaceIsTheSameAtAnyFrameRate) {
    const auto afterASecond = [](int framesPerSecond) {
        ZoomAnimation zoom;
        zoom.Start(1, 5, 0, false);
        float level = -1;
        for (int i = 0; i < framesPerSecond; ++i) level = zoom.Step(level, 1 / float(framesPerSecond));
        return level;
    };
    EXPECT_NEAR(afterASecond(30), afterASecond(240), .06f);
}

TEST_F(MapCameraTest, AShakeLeavesPlaceLensAndZoomAsTheyWouldBe) {
    const Vector3 place = Camera().Transform().Position();
    const float lens = Camera().Camera().FieldOfView;
    Camera().StartShake({});
    Wait(.5f);
    EXPECT_NE(Camera().Transform().Position(), place);
    EXPECT_LT(Camera().Camera().FieldOfView, lens);
    EXPECT_TRUE(ComesToRest());
    EXPECT_TRUE(Approx(Camera().Transform().Position(), place, .001f));
    EXPECT_EQ(Camera().Camera().FieldOfView, lens);

    Camera().ZoomIn(1, 0);
    Camera().StartShake({});
    Wait(2);
    EXPECT_EQ(Camera().ZoomLevel(), 1);
}

TEST_F(MapCameraTest, ItFollowsTurnsUntilThePlayerTakesItAndAgainAfterHisOwn) {
    Player* own = Match().LocalPlayer();
    std::vector<Player*> others = Match().TurnManager()->PlayersInOrder();
    std::erase(others, own);
    const auto isFollowedAtStart = [](Player* player) {
        Match().TurnManager()->SetCurrent(player);
        TurnManager::Message::TurnTakerStartTurn::Send(player);
        return Camera().IsFollowingCreature(player->Creature());
    };
    EXPECT_TRUE(isFollowedAtStart(own));
    EXPECT_TRUE(isFollowedAtStart(others[0]));
    Tap(Key::D);
    EXPECT_FALSE(isFollowedAtStart(others[1]));
    EXPECT_TRUE(isFollowedAtStart(own));
    Tap(Key::D);
    TurnManager::Message::TurnTakerEndTurn::Send(own);
    EXPECT_TRUE(isFollowedAtStart(others[2]));
}

TEST_F(MapCameraTest, ACardThatIsTakenUpOnItsWayOnlyInterruptsIt) {
    using Input = PlayerInput::Message;
    Player* own = Match().LocalPlayer();
    Card* card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("MAG28"),
                                                            Match().GenerateSyncInstanceId());
    const Vector2 middle = Vantle::Screen::Size() / 2, edge{2, middle.y};  // where the board scrolls
    for (const Vector2 place : {middle, edge}) {
        Post(MouseMoved{middle});
        Camera().LookAt(Vector3::Zero);
        Wait(3);
        Camera().FollowCreature(own->Creature());
        Wait(.1f);
        Input::FocusCard::Send(own, card);
        Input::DragCardStart::Send(card);
        Input::UnfocusCard::Send(own, card);
        Post(MouseMoved{place});
        Wait(1);
        const Vector3 seen = Camera().LookAtPos();
        Input::DragCardEnd::Send(card);
        Wait(1);
        EXPECT_EQ(Approx(Camera().LookAtPos(), seen, .01f), place == edge) << "where the card does something";
        Wait(3);
        EXPECT_TRUE(Shows(PlaceOf(own->Creature())));
    }
}

TEST_F(MapCameraTest, TheOwnTurnShowsTheLastFightAndThenTheOwnHeroWhateverTheCardsDoMeanwhile) {
    using Input = PlayerInput::Message;
    TurnManager& turns = *Match().TurnManager();
    Player *own = Match().LocalPlayer(), *rival = turns.PlayersInOrder().back();
    Card* card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("MAG28"),
                                                            Match().GenerateSyncInstanceId());
    Post(MouseMoved{Vantle::Screen::Size() / 2});
    turns.SetCurrent(rival);
    Camera().FollowCreature(rival->Creature());
    Wait(3);
    CombatResult fight(rival->Creature(), Match().King(), CombatResult::Result::Victory,
                       CombatResult::Result::Victory);
    Combat::Message::End::Send(&fight);
    turns.SetCurrent(own);
    own->SetTurnState(TurnState::StartingTurn);
    TurnManager::Message::TurnTakerStartTurn::Send(own);
    Wait(.5f);
    EXPECT_TRUE(Shows(PlaceOf(rival->Creature())));
    Input::DragCardStart::Send(card);
    Wait(2);
    Input::DragCardEnd::Send(card);
    Wait(3);
    EXPECT_TRUE(Shows(PlaceOf(own->Creature())));
}

TEST_F(MapCameraTest, APhaseGivesTheCameraBackEvenWithoutATurnOfTheKing) {
    TurnManager::Message::PrepareToChangePhase::Send(PhaseType::Day, SimpleTransaction::Create());
    EXPECT_TRUE(Camera().IsFollowingCreature(Match().King()));
    EXPECT_FALSE(PlayerInput::Instance()->CameraInputEnabled());
    TurnManager::Message::TurnTakerStartTurn::Send(Match().LocalPlayer());
    EXPECT_TRUE(PlayerInput::Instance()->CameraInputEnabled());
}

TEST_F(MapCameraTest, OrbitsKeepTheirCentreAndCompleteEveryTransaction) {
    const Vector3 centre = Camera().LookAtPos();
    const TransactionPtr replaced = SimpleTransaction::Create(), sweep = SimpleTransaction::Create();
    Camera().RotateAround(Vector3::Right, Vector3::Forward, 9, 1, replaced);
    Camera().RotateAround(Vector3::Forward, Vector3::Right, 2, 1, sweep);
    EXPECT_TRUE(replaced->Completed());
    EXPECT_FALSE(sweep->Completed());
    Wait(2.2f);
    EXPECT_TRUE(sweep->Completed());
    EXPECT_TRUE(
        Approx((Camera().Transform().Position() - centre).ToGround().Normalized(), Vector3::Right, .01f));

    Camera().LoopingRotateAroundPoint(centre, 8);
    EXPECT_FALSE(ComesToRest());
    Camera().StartRoutine(Camera().StopLoopingRotate());
    Wait(2);
    EXPECT_TRUE(ComesToRest());
    EXPECT_TRUE(Approx(Camera().LookAtPos(), centre, .01f));
}

TEST_F(MapCameraTest, APathOwnsItUntilGameplayIsActivated) {
    const Vector3 usual = Camera().Transform().Position();
    auto& path = Vantle::World::NewObject("Path").AddComponent<Vantle::CameraPathAnimator>();
    const TransactionPtr flight = SimpleTransaction::Create();
    Camera().PlayCameraSequence(path, flight);
    Camera().ZoomIn(.5f, 0);
    Wait(path.Duration + .2f);
    EXPECT_TRUE(flight->Completed());
    EXPECT_EQ(Camera().Transform().Position(), Vector3::Zero);

    Camera().ActivateGameplayCamera(Pos::KingPos, 1, true);
    Wait(1.2f);
    EXPECT_TRUE(Approx(Camera().Transform().Position(), usual, .01f));
    EXPECT_EQ(Camera().CameraState(), CameraState::None);
    EXPECT_TRUE(Camera().FollowsGameplay());
}

TEST_F(MapCameraTest, TheStickStepsTheSelectionByATileAndThenGlides) {
    const auto selected = [] {
        return MapController::Instance()->GetWorldPos(PlayerInput::Instance()->SelectedTilePos());
    };
    const auto push = [](Vantle::PadControl control, float seconds) {
        Post(PadChanged{0, control, 1});
        Wait(seconds);
        Post(PadChanged{0, control, 0});
    };
    EXPECT_FALSE(Camera().IsSelectedTileMarkerVisible());
    Post(PadAttached{0, "Pad", {}});
    push(Vantle::PadControl::DPadUp, .2f);
    EXPECT_TRUE(Camera().IsSelectedTileMarkerVisible());
    Camera().FollowCreature(LocalHero()->Creature());
    Wait(2);

    const Vector3 castle = selected(), ahead = Camera().Transform().Forward().ToGround().Normalized();
    push(Vantle::PadControl::LeftStickUp, .1f);
    EXPECT_NEAR(Distance(selected(), castle), 1.732f, .01f);
    push(Vantle::PadControl::LeftStickUp, 1);
    EXPECT_GT((selected() - castle).Dot(ahead), 6);
    EXPECT_TRUE(ComesToRest());
    EXPECT_TRUE(Shows(selected()));

    // While a rival is shown, the own turn's first step starts at the own hero.
    Match().LocalPlayer()->SetTurnState(TurnState::TakingTurn);
    Camera().FollowCreature(Match().TurnManager()->PlayersInOrder()[1]->Creature());
    Wait(1);
    push(Vantle::PadControl::LeftStickUp, .1f);
    EXPECT_NEAR(Distance(selected(), PlaceOf(LocalHero()->Creature())), 1.732f, .01f);
}

TEST_F(MapCameraTest, TheWorldIsSwitchedOffAndBackToItsOwnLayers) {
    const Vantle::LayerMask layers = Camera().Camera().CullingMask;
    CameraManager::Instance()->SetWorldRenderingEnabled(false);
    EXPECT_EQ(Camera().Camera().CullingMask, Vantle::LayerMask());
    CameraManager::Instance()->SetWorldRenderingEnabled(true);
    EXPECT_EQ(Camera().Camera().CullingMask, layers);
}

TEST_F(MapCameraTest, AFadeRunsDuringAPauseAndReplacesAnOlderOne) {
    const Vantle::Color black{0, 0, 0, 1};
    CameraFade& fade = *CameraFade::Instance();
    EXPECT_FALSE(fade.Enabled());
    Vantle::Clock::SetTimeScale(0);
    const Vantle::RoutineHandle older = fade.StartFade(black, Vantle::Color::Clear, 5);
    float progress = -1;
    fade.StartFade(Vantle::Color::Clear, black, .5f, [&](float fraction) { progress = fraction; });
    Wait(1);
    Vantle::Clock::SetTimeScale(1);
    EXPECT_TRUE(older->IsComplete());
    EXPECT_EQ(progress, 1);
    EXPECT_EQ(fade.Color(), black);
    fade.StartFade(black, Vantle::Color::Clear, 0);
    EXPECT_FALSE(fade.Enabled());
}

class WatchedFigures : public WatchedBoard {
protected:
    WatchedFigures() : WatchedBoard(R"("Creatures": {"From": "creatures/Creatures"})") {}
    ~WatchedFigures() override { HeldTransaction::AbandonAll(); }
};

TEST_F(WatchedFigures, ThePalaceStandsInForTheKing) {
    const auto* wall = MapController::Instance()->PalaceWalls()->ComponentBelow<Vantle::UIForwardEvents>();
    EXPECT_EQ(wall->Target.Target(), &KingController::Find()->SceneObject());
}

TEST_F(WatchedFigures, TheCameraCirclesAKingWhoFallsInCombat) {
    Creature *slayer = LocalHero()->Creature(), *king = Match().King();
    Match().Combat()->Start(slayer, king,
                            FlowTransaction<CombatResult*>::Create(GameFlowTransactionType::Combat, nullptr),
                            PhaseType::Day);
    Wait(4);
    EXPECT_EQ(Camera().ZoomLevel(), Camera().EndGameZoomLevel);

    CombatResult result(slayer, king, CombatResult::Result::Victory, CombatResult::Result::Defeat);
    CombatOutcome::Message::Result::Send(&result);
    const Vector3 side = Camera().Transform().Forward().ToGround().Normalized();
    Wait(Camera().EndGameLoopingRotateDuration / 4);
    EXPECT_NEAR(Camera().Transform().Forward().ToGround().Normalized().Dot(side), 0, .02f);
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
