// Walking the hero, and ending the turn.

#include <algorithm>

#include "client/board/camera/MapCameraController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/menus/UIConfirmPanel.h"
#include "common/core/Platform.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "engine/board/Tile.h"
#include "engine/cards/MoveValidators.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/StatusEffectConfig.h"
#include "engine/effects/TileStatusEffectManager.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "piloting/Pilot.h"
#include "piloting/moves/Moves.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/scene/World.h"

namespace Piloting {
namespace {

using namespace Veskaran::QuorvelEngine;
using Veskaran::QuorvelVantle::MapCameraController;
using Veskaran::QuorvelVantle::PlayerInput;
using Veskaran::QuorvelVantle::UIConfirmPanel;

// Not while the tiles still slide under the pointer.
bool IsAskedToAct() {
    if (MapCameraController::HasInstance() && MapCameraController::Instance()->IsMoving()) return false;
    // A busy creature counts as not being asked, even if the input would allow an act. The moves
    // below also watch for this to turn false as the sign that a turn has ended.
    return PlayerInput::HasInstance() && PlayerInput::Instance()->MayAct() &&
           !BaseGame::Instance()->LocalPlayer()->Creature()->Busy();
}

// In the prologue, whose first act refuses dungeons, the way leads along a road.
int StepsAlongRoad(const Tile* from, const Tile* goal) {
    const bool avoidsDungeons = BaseGame::Instance()->PrologueConfig()->PrologueAct == PrologueAct::Act1;
    // Searches breadth first from the goal outwards, so the first entry that matches the start has
    // the fewest steps. The list is both the queue and the record of tiles already seen. The goal
    // goes in unchecked, so even a dungeon can be one.
    std::vector<std::pair<const Tile*, int>> reached{{goal, 0}};
    for (size_t i = 0; i < reached.size(); ++i) {
        // This has to be a copy, since emplace_back below may move the entries.
        const auto [tile, steps] = reached[i];
        if (tile == from) return steps;
        for (const Tile* next : tile->AdjacentTiles())
            if (!next->IsPrologueBlocked() && !(avoidsDungeons && next->Type() == TileType::Dungeon) &&
                std::ranges::count(reached, next, [](const auto& entry) { return entry.first; }) == 0)
                reached.emplace_back(next, steps + 1);
    }
    // Out of reach. The largest number sorts such a tile behind those that have a road.
    return std::numeric_limits<int>::max();
}

bool CanPayToll(const Tile& tile, const Creature& hero) {
    const StatusEffectTileEntryCost* toll = tile.TileStatusEffectManager()->GetEntryCost(&hero);
    // A tile without a toll can be entered for nothing.
    return !toll || toll->CanAfford(hero);
}

// Mostly towards the quest, but now and then anywhere, so that no obstacle stops the hero for good. A lesson
// has nowhere else to go.
std::vector<Tile*> StepsByPreference() {
    static const ActiveMoveValidator validator;
    const Player* player = BaseGame::Instance()->LocalPlayer();
    const PlayerQuestData* quests = BaseGame::Instance()->LocalPlayerQuestData();
    const Tile* goal = quests && quests->ActiveQuest ? quests->ActiveQuest->Tile() : nullptr;
    if (!goal && BaseGame::Instance()->IsPrologue()) return {};
    std::vector<Tile*> tiles = player->Creature()->GetTile()->AdjacentTiles();
    // Tiles that the move rules refuse, or whose toll the hero can't pay, go before the sorting,
    // so an empty list means that no step is possible.
    std::erase_if(tiles, [&](const Tile* tile) {
        const int cost = tile->GetMovementCost(player->Creature()->CreatureStats());
        return !validator.IsValid({cost, tile->MapPos()}, ActiveMoveValidator::MakeContext(player)) ||
               !CanPayToll(*tile, *player->Creature());
    });
    // The shuffle settles ties: the sorts below are stable, so tiles equally far from the goal
    // keep their random order.
    Random random(Time::FrameCount());
    random.Shuffle(tiles);
    // If this draw gives 0, the next branch still has its turn and sorts by plain distance, roads
    // or not. Only when that draws 0 as well does the shuffled order stand.
    if (goal && BaseGame::Instance()->IsPrologue() && random.Next(0, 8) != 0)
        std::ranges::stable_sort(tiles, {}, [&](const Tile* tile) { return StepsAlongRoad(tile, goal); });
    else if (goal && random.Next(0, 4) != 0)
        std::ranges::stable_sort(
            tiles, {}, [&](const Tile* tile) { return Pos::HexDistance(tile->MapPos(), goal->MapPos()); });
    return tiles;
}

bool HoldEndTurnButton(Pilot& pilot) {
    pilot.SetPadButton(Vantle::PadControl::Action2, true);
    const bool hasEnded = pilot.WaitUntil([] { return !IsAskedToAct(); }, 3);
    // Let go whether or not the turn has ended, or the button would stay down during the moves
    // that follow.
    pilot.SetPadButton(Vantle::PadControl::Action2, false);
    return hasEnded;
}

}  // namespace

bool AnswerConfirmation(Pilot& pilot) {
    const auto* panel = Vantle::World::Find<UIConfirmPanel>();
    if (!panel || panel->PanelState() != UIConfirmPanel::State::Open) return false;
    Vantle::UIButton* confirm = panel->ConfirmButton;
    // A panel that can't be confirmed now is answered with its cancel button, so that it doesn't
    // stay open.
    const bool canConfirm = confirm->IsActiveAndEnabled() && confirm->IsInteractive();
    return pilot.TryClick(
        Target::Object((canConfirm ? confirm : panel->CancelButton.Target())->SceneObject()));
}

bool StepOntoTile(Pilot& pilot) {
    if (!IsAskedToAct()) return false;
    const std::vector<Tile*> steps = StepsByPreference();
    if (steps.empty()) return false;
    const auto click = [&](const Tile* tile) {
        return pilot.TryClick(Target::Tile(tile->MapPos().x, tile->MapPos().y));
    };
    // The preferred tile is tried alone first. The others get their turn only after the camera has
    // been called back, since the best one may merely be out of sight.
    if (click(steps.front())) return true;
    if (pilot.HasOnlyGamepad()) return false;
    // The camera may be elsewhere.
    pilot.PressKeys({Vantle::Key::Space});
    // The camera needs a moment to set off. Without these frames the wait could be met at once,
    // before the tiles begin to slide.
    pilot.Frames(2);
    pilot.WaitUntil(IsAskedToAct);
    // If the hero still can't act, nothing is clicked and the move counts as made. Otherwise the
    // tiles are tried in order until one takes the click.
    return !IsAskedToAct() || std::ranges::any_of(steps, click);
}

bool EndTurn(Pilot& pilot) {
    // On a gamepad the button is held instead of clicked, and the result tells whether the turn
    // really ended.
    if (pilot.HasOnlyGamepad()) return IsAskedToAct() && HoldEndTurnButton(pilot);
    if (!IsAskedToAct() || !pilot.TryClick(Target::Named("TurnCorner/EndTurn"))) return false;
    if (!Veskaran::Common::Platform::IsMobilePlatform()) return true;
    // A tap isn't enough there.
    pilot.SetButton(Vantle::MouseButton::Left, true);
    // The press lasts until the player is no longer asked to act, and is released even if that
    // doesn't happen.
    pilot.WaitUntil([] { return !IsAskedToAct(); }, 3);
    pilot.SetButton(Vantle::MouseButton::Left, false);
    return true;
}

}  // namespace Piloting
