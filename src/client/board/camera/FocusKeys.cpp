#include "client/board/camera/FocusKeys.h"

#include <algorithm>
#include <limits>

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/highlights/HighlightRules.h"
#include "client/input/InputController.h"
#include "client/match/PlayerInput.h"
#include "engine/board/MapManager.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "vantle/input/Keyboard.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::BaseGame;
using QuorvelEngine::Creature;
using VantleCommon::InputActionsBase;
using VantleCommon::InputController;

namespace {

Creature* OwnCreature() {
    const QuorvelEngine::Player* player = BaseGame::Instance()->LocalPlayer();
    return player ? player->Creature() : nullptr;
}

Creature* CreatureOnTurn() { return BaseGame::Instance()->TurnManager()->CurrentCreature(); }

Creature* CycleCreatures(const Creature* from, int step) {
    const auto order = BaseGame::Instance()->TurnManager()->TurnTakerOrderList();
    const int count = int(order.size());
    const int start =
        int(std::ranges::find(order, from, &QuorvelEngine::ITurnTaker::Creature) - order.begin());
    const bool skipsLesserNpcs = InputController::Instance()->IsController();
    for (int distance = 1; start < count && distance < count - 1; ++distance) {
        Creature* candidate = order[size_t((start + distance * step + count) % count)]->Creature();
        if (!candidate || (skipsLesserNpcs && !candidate->IsHero() && !candidate->IsKing())) continue;
        if (candidate->IsVisibleToLocalPlayer()) return candidate;
    }
    return OwnCreature();
}

// Aiming a card goes on from whoever is marked, to those on whom it may be played.
Creature* CycleTargets(const QuorvelEngine::Card& card, int step) {
    CardHighlights marked;
    CalculateCardHighlights(*OwnCreature(), card, std::nullopt, marked);
    const QuorvelEngine::Pos aim = PlayerInput::Instance()->SelectedTilePos();
    const auto& all = BaseGame::Instance()->Creatures();
    const int count = int(all.size());
    const auto at = std::ranges::find(all, aim, [](const Creature* each) { return each->MapPos(); });
    const int start = at != all.end() ? int(at - all.begin()) : step > 0 ? -1 : count;
    for (int distance = 1; distance <= count; ++distance) {
        Creature* candidate = all[size_t((start + distance * step + 2 * count) % count)];
        if (candidate->MapPos() != aim && candidate->IsVisibleToLocalPlayer() &&
            std::ranges::count(marked.Targets, candidate->MapPos(), &TileHighlight::Pos) > 0)
            return candidate;
    }
    return nullptr;
}

void FollowNearestCreature(MapCameraController& camera,
                           bool (QuorvelEngine::BaseCreature::*isOfKind)() const) {
    Creature* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (Creature* creature : BaseGame::Instance()->Creatures()) {
        if (!(creature->*isOfKind)()) continue;
        const float distance = Distance(MapController::Instance()->GetWorldPos(creature->MapPos()),
                                        camera.Transform().Position());
        if (distance < least) least = distance, nearest = creature;
    }
    camera.FollowCreature(nearest);
}

void LookAtActiveQuest(MapCameraController& camera) {
    const QuorvelEngine::PlayerQuestData* quests = BaseGame::Instance()->LocalPlayerQuestData();
    if (quests && quests->ActiveQuest && quests->ActiveQuest->Tile())
        camera.LookAt(quests->ActiveQuest->Tile()->MapPos());
}

void FollowPlayerByNumber(MapCameraController& camera, const InputActionsBase& actions) {
    const bool pressed[] = {actions.FocusTurnTaker1().WasPressed(), actions.FocusTurnTaker2().WasPressed(),
                            actions.FocusTurnTaker3().WasPressed(), actions.FocusTurnTaker4().WasPressed()};
    const auto index = size_t(std::ranges::find(pressed, true) - pressed);
    if (index == std::size(pressed)) return;
    const auto players = BaseGame::Instance()->TurnManager()->PlayersInOrder();
    Creature* creature = index < players.size() ? players[index]->Creature() : nullptr;
    if (creature && creature->CreatureState() != QuorvelEngine::CreatureState::Teleport)
        camera.FollowCreature(creature);
}

}  // namespace

Creature* CalculateNextCreature(const Creature* from) { return CycleCreatures(from, 1); }
Creature* CalculatePreviousCreature(const Creature* from) { return CycleCreatures(from, -1); }

void FocusByKeyboard(MapCameraController& camera) {
    const InputActionsBase& actions = InputController::Actions();
    if (actions.FocusLocalPlayer().WasPressed())
        camera.FollowCreature(OwnCreature());
    else if (actions.FocusCurrentTurnTaker().WasPressed())
        camera.FollowCreature(CreatureOnTurn());
    else if (actions.FocusNextCreature().WasPressed())
        camera.FollowCreature(CalculateNextCreature(camera.TargetCreature()));
    else if (actions.FocusPreviousCreature().WasPressed())
        camera.FollowCreature(CalculatePreviousCreature(camera.TargetCreature()));
    else if (actions.FocusPalace().WasPressed())
        camera.LookAt(BaseGame::Instance()->MapManager()->HexGrid()->MiddlePos());
    else if (actions.FocusActiveQuest().WasPressed())
        LookAtActiveQuest(camera);
    else if (actions.FocusClosestBane().WasPressed())
        FollowNearestCreature(camera, &Creature::IsBane);
    else if (actions.FocusClosestKingsGuard().WasPressed())
        FollowNearestCreature(camera, &Creature::IsKingsGuard);
    else if (!Vantle::Keyboard::IsAltDown())
        FollowPlayerByNumber(camera, actions);
}

bool FocusByGamepad(MapCameraController& camera) {
    const InputActionsBase& actions = InputController::Actions();
    const Vantle::InputAction &next = actions.FocusNextCreature(),
                              &previous = actions.FocusPreviousCreature();
    if (actions.FocusLocalPlayer().IsPressed() && PlayerInput::Instance()->MoveActionInputEnabled()) {
        if (actions.FocusLocalPlayer().WasPressed()) camera.FollowCreature(OwnCreature());
    } else if (actions.FocusCurrentTurnTaker().WasPressed() || (next.IsPressed() && previous.IsPressed())) {
        camera.FollowCreature(CreatureOnTurn());
    } else if (const QuorvelEngine::Card* card = PlayerInput::Instance()->DraggedCard();
               card && (next.WasPressedOrRepeated() || previous.WasPressedOrRepeated())) {
        camera.FollowCreature(CycleTargets(*card, next.WasPressedOrRepeated() ? 1 : -1));
    } else if (next.WasPressedOrRepeated()) {
        camera.FollowCreature(CalculateNextCreature(camera.TargetCreature()));
    } else if (previous.WasPressedOrRepeated()) {
        camera.FollowCreature(CalculatePreviousCreature(camera.TargetCreature()));
    } else {
        return false;
    }
    return true;
}

}  // namespace Veskaran::QuorvelVantle
