#include "client/hud/shelf/MatchButtons.h"

#include <algorithm>
#include <cmath>

#include "client/board/camera/MapCameraController.h"
#include "client/fx/GameplayTime.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/quests/QuestManager.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIFastForwardButton, Button, ShowHideTween, ActiveEffect, EngagedSprite, EngagedEffect,
              RumourGlance)
SAVED_MEMBERS(UICameraFocusButton, EngagedSprite, DisengagedSprite, OwnGlyph)
SAVED_MEMBERS(UIActionPointsDisplay, Paws, Caption, LeftSprite, SpentSprite, Pitch, Width)

void UIFastForwardButton::OnWake() {
    Button->Clicked.Add(this, &UIFastForwardButton::Toggle);
    if (auto* engaged = EngagedSprite->Component<Vantle::UIButton>())
        engaged->Clicked.Add(this, &UIFastForwardButton::Toggle);
    _messageRegister.Add<QuestManager::Message::NewRumoursGenerated>(
        this, &UIFastForwardButton::OnNewRumoursGenerated);
}

bool UIFastForwardButton::IsAvailable() {
    const BaseGame& game = *BaseGame::Instance();
    return game.IsSingleplayer() && game.State() == QuorvelEngine::GameState::Play;
}

bool UIFastForwardButton::ShouldShow() const {
    const BaseGame& game = *BaseGame::Instance();
    const RootGameState* root = GameController::Instance()->PlayGameState();
    if (!IsAvailable() || IsUp(Foreground::Encounter) || !root || !root->InFocus()) return false;
    const Creature* current = game.TurnManager()->CurrentCreature();
    if (!current || current == Hud::LocalCreature() || current->IsKing()) return false;
    return game.LocalPlayer()->SelfTurnCount() > 0 &&
           !game.QuestManager()->PlayerShouldSelectRumour(game.LocalPlayer());
}

bool UIFastForwardButton::IsAwayForRumours() const {
    const BaseGame& game = *BaseGame::Instance();
    return !game.LocalPlayer()->IsOnTurn() && game.LocalPlayer()->SelfTurnCount() > 0 &&
           game.QuestManager()->PlayerShouldSelectRumour(game.LocalPlayer());
}

void UIFastForwardButton::OnUpdate() {
    if (!Hud::LocalCreature()) return;
    if (ShouldShow() != _shown) {
        _shown = !_shown;
        Button->SetInteractive(_shown);
        _shown ? ShowHideTween->Show() : ShowHideTween->Hide();
    }
    if (IsAvailable() && !PlayerInput::Instance()->IsCovered() &&
        VantleCommon::InputController::Actions().ToggleOffTurnTimeScaleSpeedup().WasPressed())
        Toggle();
    if (VantleCommon::InputController::Instance()->IsController()) FollowStick();
    const bool isEngaged = GameController::Instance()->OffTurnGameplayTimeScale() != 1;
    EngagedSprite->SetActive(!_shown && IsAvailable() && (isEngaged || IsAwayForRumours()));
    EngagedEffect->SetActive(isEngaged);
    ActiveEffect->SetActive(std::abs(GameController::Instance()->OffTurnTimeScaleSpeedUpMultiplier -
                                     GameplayTime::Scale()) < .25f);
}

// The same stick zooms: the stronger direction counts.
void UIFastForwardButton::FollowStick() {
    using VantleCommon::InputController;
    const float speed = InputController::Actions().ScaleOffTurnTimeSpeed().Value();
    if (speed != 0 && std::abs(speed) <= std::abs(InputController::Actions().CameraZoom().Value())) return;
    GameController& controller = *GameController::Instance();
    controller.SetOffTurnGameplayTimeScale(
        Vantle::Lerp(1.f, controller.OffTurnTimeScaleSpeedUpMultiplier, Vantle::Clamp01(speed)));
}

void UIFastForwardButton::Toggle() {
    StopRoutine(_resumption);
    GameController::Instance()->ToggleOffTurnGameplayTimeScaleSpeedup();
}

// New rumours get a glance. Then the others hurry on, as the player has asked for.
void UIFastForwardButton::OnNewRumoursGenerated(PlayerId playerId) {
    if (playerId != BaseGame::Instance()->LocalPlayerId() ||
        !GameController::Instance()->OffTurnGameplayTimeScaleSpedUp())
        return;
    Toggle();
    _resumption = After(RumourGlance, [this] {
        if (!GameController::Instance()->OffTurnGameplayTimeScaleSpedUp()) Toggle();
    });
}

void UICameraFocusButton::OnWake() {
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(this, &UICameraFocusButton::Focus);
    _messageRegister.Add<BaseGame::Message::End>(this, &UICameraFocusButton::OnEndGame);
}

void UICameraFocusButton::OnUpdate() {
    const bool isEngaged = MapCameraController::HasInstance() && MapCameraController::Instance()->IsEngaged();
    EngagedSprite->SetActive(isEngaged);
    DisengagedSprite->SetActive(!isEngaged);
    const BaseGame* game = BaseGame::Instance();
    OwnGlyph->SetActive(game && game->LocalPlayer() && game->LocalPlayer()->IsOnTurn());
}

void UICameraFocusButton::Focus() {
    if (BaseGame::Instance())
        MapCameraController::Instance()->FollowCreature(
            BaseGame::Instance()->TurnManager()->CurrentCreature());
}

namespace {

// A gate of the palace takes all that are left. So does an attack on the King.
bool IsSpentAtGate(const CreatureStatsChange& change) {
    const bool isLongStep =
        change.Change() <= -2 && change.ResourceChangeSource() == CreatureResourceChangeSource::Movement;
    const TileEncounter* step = isLongStep ? Hud::LocalCreature()->CurrentTileEncounter() : nullptr;
    const Tile* goal = step ? BaseGame::Instance()->TileManager()->GetTile(step->EndPos()) : nullptr;
    return goal && goal->Category() == TileCategory::Palace && goal->Type() != TileType::King;
}

}  // namespace

void UIActionPointsDisplay::OnWake() {
    _messageRegister.Add<CreatureStats::Message::ChangeActionPoints>(this, &UIActionPointsDisplay::OnChange);
}

void UIActionPointsDisplay::OnChange(const CreatureStatsChange& change) {
    if (!change.AffectsLocalPlayer()) return;
    if (IsSpentAtGate(change)) Caption->SetText("UI_POINTS_SPENT_AT_GATE");
    if (change.Change() > 0) Caption->SetText("STAT_ACTIONPOINTS");
}

int UIActionPointsDisplay::PointsOfNextTurn() const {
    const TurnManager& turns = *BaseGame::Instance()->TurnManager();
    const bool isInNextPhase = _phaseOfTurn == turns.PhaseCount();
    return Hud::LocalCreature()->ActionPointsInTurnOf(isInNextPhase ? turns.NextPhase()
                                                                    : turns.CurrentPhase());
}

void UIActionPointsDisplay::OnUpdate() {
    const Creature* hero = Hud::LocalCreature();
    if (!hero) return;
    const TurnManager& turns = *BaseGame::Instance()->TurnManager();
    if (turns.HasHadTurn(BaseGame::Instance()->LocalPlayer())) _phaseOfTurn = turns.PhaseCount();
    const bool isOnTurn = BaseGame::Instance()->LocalPlayer()->IsOnTurn();
    const int left = isOnTurn ? hero->CreatureStats()->ActionPoints() : PointsOfNextTurn();
    // Points that an item adds during the turn are there from the next turn on, and shown from then on.
    if (!isOnTurn) _given = left;
    if (_given == 0) _given = hero->CreatureStats()->RefillActionPoints();
    _given = std::max(_given, left);
    const int total = std::min(_given, int(Paws.size()));
    if (left == _left && total == _total) return;
    _left = left;
    _total = total;
    constexpr int LongestRow = 4;
    constexpr float TwoRowScale = 0.66f;
    const int rows = total > LongestRow ? 2 : 1, columns = std::max((total + rows - 1) / rows, 1);
    const float pitch = std::min(rows > 1 ? Pitch * TwoRowScale : Pitch, Width / float(columns));
    for (int i = 0; i < int(Paws.size()); ++i) {
        Paws[i]->SceneObject().SetActive(i < total);
        Paws[i]->SetSprite(i < left ? LeftSprite : SpentSprite);
        const Vantle::Vector3 cell{float(i % columns) - float(columns - 1) / 2,
                                   float(rows - 1) / 2 - float(i / columns), 0};
        Paws[i]->Transform().SetLocalPosition(cell * pitch);
        Paws[i]->Transform().SetLocalScale(Vantle::Vector3::One * (pitch / Pitch));
    }
}

}  // namespace Veskaran::QuorvelVantle
