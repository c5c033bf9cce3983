/*
 * Checks which tiles are marked for the local hero and where the pointer and the peril sign stand.
 * Some tests send pad events, others change tiles, stats and positions directly; in both cases
 * frames must pass before the highlights follow. Marks are looked up by position at the moment of
 * the check, because they appear, change type and vanish as the match goes on.
 */
#include <algorithm>
#include <cmath>

#include "client/board/MapController.h"
#include "client/board/highlights/PerimeterLine.h"
#include "client/board/highlights/TileHighlightController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/board/tiles/TileController.h"
#include "client/match/LocalHero.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/king/KingsGuard.h"
#include "stage/input/Input.h"
#include "stage/render/Camera.h"
#include "stage/render/models/ModelRenderer.h"
#include "stage/window/FrameLoop.h"
#include "tests/client/match/PlayedMatch.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

class TileHighlightsTest : public PlayedMatch {
protected:
    // Input state is global, so a control left held would reach the next test.
    ~TileHighlightsTest() override { Vantle::Input::Reset(); }

    // A control keeps its value until another event changes it, so callers have to send 0 to let
    // go. The frames give the game time to react.
    static void Pad(Vantle::PadControl control, float value) {
        Vantle::Input::Post(Vantle::InputEvents::PadChanged{0, control, value});
        for (int frame = 0; frame < 3; ++frame) Vantle::FrameLoop::Update();
    }
    // Goes through the tiles of the board, since marks are found by position; a tile without one
    // gives null and is passed over.
    static std::vector<Pos> Picked() {
        std::vector<Pos> picked;
        for (const Tile* tile : Match().TileManager()->Tiles())
            if (const TileHighlight* mark = TileHighlighter::Instance()->GetHighlight(tile->MapPos()))
                if (mark->State == TileHighlightState::ValidSelected) picked.push_back(mark->Pos);
        return picked;
    }
};

TEST_F(TileHighlightsTest, TheStickPicksANeighbourWhileTheTriggerIsHeldAndTheReachReturnsAfterTheStep) {
    using enum Vantle::PadControl;
    // The index 0 is the one Pad sends its events for.
    Vantle::Input::Post(Vantle::InputEvents::PadAttached{0, "Pad", {}});
    Pad(RightTrigger, 1);
    Pad(LeftStickDown, 1);
    EXPECT_TRUE(Picked().empty()) << "there is only sea behind the castle";
    // Down and up are separate controls, so the first is let go before the other is pushed.
    Pad(LeftStickDown, 0);
    Pad(LeftStickUp, 1);
    ASSERT_EQ(Picked().size(), 1u);

    // Kept now, because the pick is gone once the step has been taken.
    const Pos goal = Picked().front();
    Pad(Action1, 1);
    // A stick still held with the trigger could pick a neighbour of the new tile, and the picks
    // checked below would not be empty.
    for (const auto control : {Action1, LeftStickUp, RightTrigger}) Pad(control, 0);
    ASSERT_TRUE(ReachOwnAction());
    Frames(2);
    EXPECT_EQ(OwnHero().MapPos(), goal);
    EXPECT_TRUE(Picked().empty());
    EXPECT_TRUE(Vantle::World::Find<PerimeterLine>());
}

TEST_F(TileHighlightsTest, TheArrowStandsOverTheNextTileOnTheWayToTheQuest) {
    TileHighlighter& highlighter = *TileHighlighter::Instance();
    const Vantle::Transform& arrow = *highlighter.Transform().FindChild("Pointer");
    EXPECT_FALSE(arrow.SceneObject().ActiveSelf());
    highlighter.PulseValidSelectedTiles = true;
    {
        // The hold lasts until the end of this inner block: moving is barred for two frames and
        // then allowed again, after which the arrow has to show.
        const Vantle::Hold script = Gate().Block({InputKind::Move});
        Frames(2);
    }
    Frames(2);
    const Tile* next = LocalHero::NextTile();
    ASSERT_TRUE(next);
    EXPECT_TRUE(next->IsAdjacentTo(OwnHero().MapPos()));
    EXPECT_TRUE(arrow.SceneObject().ActiveSelf());
    const Vantle::Vector3 lift = arrow.Position() - MapController::Instance()->GetWorldPos(next);
    // Sideways the arrow may be off by less than 0.5 in total: 0.3 on both axes gives about 0.42
    // and passes, 0.4 on both gives about 0.57 and fails.
    EXPECT_LT(std::hypot(lift.x, lift.z), 0.5f);
    EXPECT_GT(lift.y, 0);
}

TEST_F(TileHighlightsTest, TheArrowLeadsWhoeverCanBanishTheKingThroughAGateAndToHim) {
    TileHighlighter& highlighter = *TileHighlighter::Instance();
    const std::vector<Tile*> gates = Match().TileManager()->GetPalaceTiles(false);
    Tile* gate = gates.front();
    // Cleared on the whole list, as the pointer is free to choose another gate than the first.
    for (Tile* other : gates) other->RemovePeril();
    // A starting place next to the gate but outside the palace, with nobody on it.
    const auto outside = std::ranges::find_if(gate->AdjacentTiles(), [](const Tile* tile) {
        return tile->Category() != TileCategory::Palace && !tile->IsOccupied();
    });
    // Added to what the hero has; these stones are what lets him banish the king.
    OwnHero().CreatureStats()->ChangeStatRelative(CreatureStatsType::SpiritStones, 4);
    OwnHero().SnapPosition((*outside)->MapPos(), true);
    Frames(3);
    const Tile* meant = Match().TileManager()->GetTile(highlighter.MeantTile());
    ASSERT_TRUE(meant);
    // Just the category is checked, because more than one palace tile may be a fair choice from
    // here.
    EXPECT_EQ(meant->Category(), TileCategory::Palace);
    EXPECT_TRUE(highlighter.IsPointedAt(meant->MapPos()));

    // With the hero on the gate itself, the next goal is the king's own tile.
    OwnHero().SnapPosition(gate->MapPos(), true);
    Frames(3);
    EXPECT_TRUE(highlighter.IsPointedAt(Pos::KingPos));
}

TEST_F(TileHighlightsTest, APerilsSignComesBeforeTheFlagsWhileTheHeroMayStepThere) {
    // The controller would otherwise go on setting highlights of its own and disturb the one
    // placed by hand below.
    Vantle::World::Find<TileHighlightController>()->SetEnabled(false);
    TileHighlighter::Instance()->ClearHighlights();
    Tile* settlement = Match().TileManager()->TilesByType(TileType::Settlement).front();
    // Capturing the settlement raises the flags that the sign is compared with.
    settlement->CaptureSettlement(LocalHero(), SettlementOwnerChangeSource::Card,
                                  SimpleTransaction::Create());
    Card* card = Match().DeckManager()->CreateTemporaryCard(GameDatabaseAssetId("CON02"),
                                                            Match().GenerateSyncInstanceId());
    if (!settlement->HasPeril())
        settlement->AddPeril(card, Match().King(), Match().GenerateSyncInstanceId(), {});
    const auto free = std::ranges::find_if(settlement->AdjacentTiles(),
                                           [](const Tile* tile) { return !tile->IsOccupied(); });
    OwnHero().SnapPosition((*free)->MapPos(), true);
    // Flags and sign must have come to rest before the sign's position is recorded.
    Frames(300);
    const TileController& view = *MapController::Instance()->GetTileController(settlement);
    const Vantle::Transform& sign = view.GetPerilFlagTransform();
    const Vantle::Vector3 rest = sign.Position();
    // Greater means further in front: lift counts for a model and depth against it. A lift of 1 at
    // depth 20 gives -19, ahead of no lift at 19.8 by 0.8, which is enough for the margin of .5
    // below.
    const auto nearness = [](const Vantle::Transform& flag) {
        return flag.SceneObject().Component<Vantle::ModelRenderer>()->Lift -
               Vantle::Camera::Main()->WorldToScreenPoint(flag.Position()).z;
    };
    TileHighlighter::Instance()->SetHighlight(
        {settlement->MapPos(), TileHighlightType::Movement, TileHighlightState::Valid});
    Frames(60);
    // Also keeps the loop below from passing on an empty list.
    EXPECT_EQ(view.GetSettlementFlagTransforms().size(), 6u);
    for (const Vantle::Transform* flag : view.GetSettlementFlagTransforms())
        EXPECT_GT(nearness(sign), nearness(*flag) + .5f);
    // Without the highlight the sign has to go back to where it was.
    TileHighlighter::Instance()->ClearHighlights();
    Frames(60);
    EXPECT_LT(Distance(sign.Position(), rest), .01f);
}

TEST_F(TileHighlightsTest, WhoComesOutOfTheGroundBesideTheHeroIsMarkedOnceHeCanBeFought) {
    Frames(2);
    const auto& neighbours = OwnHero().GetTile()->AdjacentTiles();
    const auto free = std::ranges::find_if(neighbours, [](const Tile* tile) { return !tile->IsOccupied(); });
    ASSERT_NE(free, neighbours.end());
    const Pos pos = (*free)->MapPos();
    NetworkGameEvents::SpawnBaneAsAuthority::SendPeer(Match().GenerateInstanceId(), pos, true,
                                                      InstanceId::Invalid);
    // The mark isn't there at first and is looked up again on each try, until it calls for combat
    // or the limit of 10 runs out.
    EXPECT_TRUE(RunUntil(
        [pos] {
            const TileHighlight* mark = TileHighlighter::Instance()->GetHighlight(pos);
            return mark && mark->Type == TileHighlightType::Combat;
        },
        10));
}

TEST_F(TileHighlightsTest, TheTileOfWhoeverACardHasKilledCanBeSteppedOnto) {
    const auto& neighbours = OwnHero().GetTile()->AdjacentTiles();
    const auto free = std::ranges::find_if(neighbours, [](const Tile* tile) { return !tile->IsOccupied(); });
    ASSERT_NE(free, neighbours.end());
    const Pos pos = (*free)->MapPos();
    Creature& guard = *Match().KingsGuards().front();
    guard.SnapPosition(pos, true);
    const auto isMarked = [pos](TileHighlightType type) {
        const TileHighlight* mark = TileHighlighter::Instance()->GetHighlight(pos);
        return mark && mark->Type == type;
    };
    // Waiting for combat first matters: the free tile may have been marked for movement before the
    // guard came, and that old mark would satisfy the last check.
    ASSERT_TRUE(RunUntil([&] { return isMarked(TileHighlightType::Combat); }, 10));
    // Enough to kill, and with a card as the source, so that no fight is involved in the death.
    guard.CreatureStats()->ChangeStatRelative(CreatureStatsType::Health, -99,
                                              {.HealthSource = CreatureHealthChangeSource::Card});
    EXPECT_TRUE(RunUntil([&] { return isMarked(TileHighlightType::Movement); }, 10));
}

}  // namespace
}  // namespace Veskaran::QuorvelVantle
