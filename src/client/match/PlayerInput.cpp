#include "client/match/PlayerInput.h"

#include <utility>
#include <vector>

#include "client/input/InputController.h"
#include "client/match/CostlyStrike.h"
#include "common/logging/Log.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/MoveValidators.h"
#include "engine/cards/ValidationCode.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/presenter/LocalPlayerAnswers.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::InputController;

void PlayerInput::InitSingletonInstance() {
    using Self = PlayerInput;
    const BaseGame* game = BaseGame::Instance();
    if (!game) return;
    _messageRegister.Add<PlayerMessages::StartTurn>(this, &Self::OnLocalPlayerStartTurn);
    _messageRegister.Add<PlayerMessages::EndTurn>(this, &Self::OnLocalPlayerEndTurn);
    _messageRegister.Add<PlayerMessages::TakeAction>(this, &Self::OnPlayerAction);
    _messageRegister.Add<LocalPlayer::Message::TakeAction>(this, &Self::ReadyTakeAction);
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &Self::OnInputControlSchemesChanged);

    const bool isFresh = game->LoadState() == GameLoadState::Fresh;
    _activatePlayCardInputOnStartTurn = isFresh;
    if (isFresh) SetInputEnabled(InputKind::PlayCard, false);
    const Creature* first = isFresh && game->King() ? game->King() : Player()->Creature();
    if (InputController::Instance()->IsController()) SetSelectedTilePos(first->MapPos());
}

Player* PlayerInput::Player() const {
    return BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
}

void PlayerInput::OnLocalPlayerStartTurn(QuorvelEngine::Player* player) {
    if (player == Player() && std::exchange(_activatePlayCardInputOnStartTurn, false))
        SetInputEnabled(InputKind::PlayCard, true);
}

// The rules may end the turn while they wait for an action.
void PlayerInput::OnLocalPlayerEndTurn(QuorvelEngine::Player* player) {
    if (player == Player()) ReadyToTakeAction = false;
}

void PlayerInput::OnPlayerAction(QuorvelEngine::Player* player, PlayerActionType action) {
    if (player == Player() && action != PlayerActionType::EndTurn)
        player->SetActionCount(player->ActionCount() + 1);
}

// The blocks.

void PlayerInput::SetInputEnabled(InputKind kind, bool inputEnabled) {
    const bool wasEnabled = IsEnabled(kind);
    const int blocks = _blocks[size_t(kind)] += inputEnabled ? -1 : 1;
    if (kind == InputKind::Camera && blocks < 0)
        Log::Warn("SetCameraInputEnabled - _disableCameraInputRefCount getting set to < 0: {0}", blocks);
    if (IsEnabled(kind) == wasEnabled) return;
    if (kind == InputKind::Camera) Message::CameraInputStateChanged::Send(inputEnabled);
    if (kind == InputKind::Dialog) Message::DialogInteractionStateChanged::Send(this);
}

Vantle::Hold PlayerInput::Shift(InputKinds kinds, bool inputEnabled) {
    for (const InputKind kind : kinds) SetInputEnabled(kind, inputEnabled);
    return Vantle::Hold(this, [this, taken = std::vector(kinds), inputEnabled] {
        for (const InputKind kind : taken) SetInputEnabled(kind, !inputEnabled);
    });
}

Vantle::Hold PlayerInput::BlockAll() {
    const auto setAll = [this](bool inputEnabled) {
        _covers += inputEnabled ? -1 : 1;
        _uncoveredAt = Vantle::Clock::UnscaledTime();
        for (int kind = 0; kind < int(InputKind::Count); ++kind)
            SetInputEnabled(InputKind(kind), inputEnabled);
    };
    setAll(false);
    return Vantle::Hold(this, [setAll] { setAll(true); });
}

float PlayerInput::SecondsUncovered() const {
    return IsCovered() ? 0 : Vantle::Clock::UnscaledTime() - _uncoveredAt;
}

QuorvelVantle::CardInputState PlayerInput::CardInputState() const {
    using enum QuorvelVantle::CardInputState;
    return _cardInputSuspensions.IsHeld() ? Inactive : _cardsInHand.IsHeld() ? UnfocusOnly : Active;
}

bool PlayerInput::MayAct() const { return Player() && !WhyTurnCantEnd(false) && IsHeroFree(); }

bool PlayerInput::MayActOnceRead() const {
    return Player() && ReadyToTakeAction && _blocks[size_t(InputKind::Move)] <= Readings.Count() &&
           BaseGame::Instance()->GameplayState() != GameplayState::EndingTurn && IsHeroFree();
}

bool PlayerInput::IsHeroFree() const {
    if (Player()->Creature()->IsShownBusy()) return false;
    static Vantle::LastFound<ILocalHeroView> views;
    const auto* view = views.Find();
    return !view || !view->IsPlayingSpecialAnimation();
}

// Moving.

void PlayerInput::SelectTile(Tile* tile) {
    if (!tile) return;
    if (MayAct()) TryMove(tile);
    Message::SelectTile::Send(tile, LogTag::Input);
}

void PlayerInput::SelectCreature(Creature* creature) {
    SelectTile(BaseGame::Instance()->TileManager()->GetTile(creature->MapPos()));
    Message::SelectCreature::Send(creature, LogTag::Input);
}

ValidationCode PlayerInput::ValidateStep(const QuorvelEngine::Player& player, const Tile& tile) {
    static const ActiveMoveValidator validator;
    return validator.Validate({tile.GetMovementCost(player.Creature()->CreatureStats()), tile.MapPos()},
                              ActiveMoveValidator::MakeContext(&player));
}

void PlayerInput::TryMove(Tile* tile) {
    Creature* hero = Player()->Creature();
    const ValidationCode code = ValidateStep(*Player(), *tile);
    if (code == ValidationCode::DisabledForPrologue)
        Message::MoveDisabledForPrologue::Send(tile, LogTag::Input);
    if (code == ValidationCode::IsOccupiedByInvalidBattler)
        Message::InvalidBattler::Send(tile, LogTag::Input);
    if (code == ValidationCode::NoActionPoints) Message::NoActionPoints::Send(this, LogTag::Input);
    if (code != ValidationCode::IsValid) return Message::InvalidMove::Send(tile, LogTag::Input);

    // Before the move, which may ask for the next action at once.
    ReadyToTakeAction = false;
    const auto permission = Transaction<bool>::Create(
        [self = Vantle::WeakReference<PlayerInput>(this), hero, tile](bool mayMove) {
            if (mayMove)
                hero->StartTileEncounterAction(tile);
            else if (self)
                self->ReadyToTakeAction = true;
        });
    if (BaseGame::Instance()->IsPrologue())
        Message::ProloguePrepareToMove::Send(tile, permission, LogTag::GameplayVisualization);
    else if (const auto strike = CostlyStrike::Of(*Player(), *tile); strike && !EntersPalace(*hero, *tile))
        CostlyStrike::Message::Confirm::Send(*strike, permission, LogTag::Input);
    CompleteUnlessAccepted(permission, true);
}

// Ending the turn.

const char* PlayerInput::WhyTurnCantEnd(bool force) const {
    if (!force && !ReadyToTakeAction) return "PlayerInput.CompleteTurn: !ReadyToTakeAction";
    if (!force && !MoveActionInputEnabled()) return "PlayerInput.CompleteTurn: !MoveActionInputEnabled";
    if (!force && _playerMoveActionTemporarilyBlocked)
        return "PlayerInput.CompleteTurn: _playerMoveActionTemporarilyBlocked";
    if (BaseGame::Instance()->GameplayState() == GameplayState::EndingTurn)
        return "PlayerInput.CompleteTurn called, but Game.Instance.GameplayState already equals "
               "GameplayState.EndingTurn - not allowing a second PrepareToEndTurn to occur.";
    return nullptr;
}

void PlayerInput::CompleteTurn(bool force) {
    if (const char* reason = WhyTurnCantEnd(force)) return Log::Warn("{0}", reason);
    if (!force) PlayerMessages::TakeAction::Send(Player(), PlayerActionType::EndTurn);
    ReadyToTakeAction = false;
    LocalPlayerAnswers::CompleteTurn();
    Message::CompleteTurn::Send(force);
    // A player who was still asked about a step has been told to stay, which would have given the turn back.
    ReadyToTakeAction = false;
}

// Cards.

void PlayerInput::DragCardStart(Card* card) {
    _draggedCard = card;
    Message::DragCardStart::Send(card, LogTag::Input);
}

void PlayerInput::DragCardEnd(Card* card) {
    _draggedCard = nullptr;
    Message::DragCardEnd::Send(card, LogTag::Input);
}

void PlayerInput::UnfocusCard(Card* card) {
    constexpr float MoveBlockSeconds = 0.25f;
    Message::UnfocusCard::Send(Player(), card, LogTag::Input);
    _playerMoveActionTemporarilyBlocked = true;
    After(MoveBlockSeconds, [this] { _playerMoveActionTemporarilyBlocked = false; });
}

// The gamepad.

void PlayerInput::SetSelectedTilePos(Pos pos) {
    if (pos == _selectedTilePos) return;
    Message::SelectedTilePosChanged::Send(pos);
    _selectedTilePos = pos;
}

void PlayerInput::OnUpdate() {
    if (!InputController::Instance()->IsController() || _draggedCard || !BaseGame::HasInstance()) return;
    if (!MoveActionInputEnabled()) return;  // the press is for what lies in front of the board
    const auto& actions = InputController::Actions();
    if (actions.SelectTile().WasPressed() && !actions.FocusLocalPlayer().IsPressed())
        SelectTile(BaseGame::Instance()->TileManager()->GetTile(_selectedTilePos));
}

void PlayerInput::OnInputControlSchemesChanged() {
    if (!InputController::Instance()->IsController()) SetSelectedTilePos(Pos::InvalidPos);
}

}  // namespace Veskaran::QuorvelVantle
