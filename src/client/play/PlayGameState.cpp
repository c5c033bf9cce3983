#include "client/play/PlayGameState.h"

#include "client/creatures/CreatureController.h"
#include "client/hud/encounters/fights/CombatManager.h"
#include "client/hud/encounters/perils/PerilsManager.h"
#include "client/hud/states/ConfirmGameState.h"
#include "client/hud/victory/barrels/GiftBarrelPost.h"
#include "client/match/CostlyStrike.h"
#include "client/match/PlayerInput.h"
#include "client/prologue/CustomSequence.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/effects/PersistentEffect.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(PlayGameState, VisualizeKingsEffectDefaultStatePrefab, CombatVictoryFireworksPrefab,
              EndGameMoveToLocationDuration, EndGameRotateAroundFrontDuration, CrownDuration,
              VictoryScreenDelay, KingsFallSeconds, MaxWaitForCreaturesReadyTime)

// One line for each event. The handlers stand in the sources of their subjects.
void PlayGameState::OnWake() {
    using Self = PlayGameState;
    Common::MessageRegister& on = _messageRegister;
    on.Add<BaseGame::Message::Start>(this, &Self::HandleStartGame);
    on.Add<BaseGame::Message::Continue>(this, &Self::HandleContinueGame);
    on.Add<Creature::Message::DeathBegin>(this, &Self::OnDeathBegin);
    on.Add<CreatureController::Message::VoiceOverPlayed>(this, &Self::OnVoiceOver);
    on.Add<BaseGame::Message::End>(this, &Self::OnGameEnd);
    on.Add<BaseGame::Message::SpawnNightSpiritStone>(this, &Self::ResolveNightSpiritStoneSpawned);
    on.Add<Tile::Message::SpiritStoneCollected>(this, &Self::HandleCreatureGainSpiritStone);
    on.Add<King::Message::PrepareToPlayCards>(this, &Self::OnKingPrepareToPlayCards);
    on.Add<CustomSequence::Message::Start>(this, &Self::OnCustomSequenceStart);
    on.Add<CustomSequence::Message::Complete>(this, &Self::OnCustomSequenceComplete);
    on.Add<TileEncounter::Message::End>(this, &Self::OnTileEncounterEnd);
    on.Add<BaseGame::Message::RequestSave>(this, &Self::OnRequestSave);
    on.Add<TurnManager::Message::PhaseChangeComplete>(this, &Self::HandlePhaseChangeComplete);
    on.Add<TurnManager::Message::ActivateNewTurnTaker>(this, &Self::OnActivateNewTurnTaker);
    on.Add<BaseGame::Message::StartRound>(this, &Self::OnStartRound);
    on.Add<LocalPlayer::Message::DrawCardsFromDecks>(this, &Self::StartCardDraw);
    on.Add<Player::Message::PlayCardOnCreature>(this, &Self::HandleCardPlayedOnLocalPlayer);
    on.Add<PersistentEffect::Message::RecurringEffectTriggered>(this, &Self::HandleLocalPlayerMisled);
    on.Add<Player::Message::TakePerilEffect>(this, &Self::HandleLocalPlayerTakePerilEffectOffTurn);
    on.Add<Player::Message::ForceEquipCard>(this, &Self::HandleLocalPlayerForcedEquipCard);
    on.Add<Creature::Message::UnequipCard>(this, &Self::HandleLocalPlayerFickleCardUnequipped);
    on.Add<CombatManager::Message::InteractiveCombatStart>(this, &Self::HandleInteractiveCombat);
    on.Add<PerilChallenge::Message::Start>(this, &Self::OnPerilChallengeStart);
    on.Add<LocalPlayer::Message::ConfirmMovementOntoPalace>(this, &Self::ConfirmPalaceMovement);
    on.Add<LocalPlayer::Message::ConfirmMovementOntoTile>(this, &Self::ConfirmTileMovement);
    on.Add<CostlyStrike::Message::Confirm>(this, &Self::ConfirmStrike);
    SubscribeToQuests();
    GiftBarrelPost::Current().BeginMatch();
}

void PlayGameState::Focus() {
    KeepWhileInFocus(
        PlayerInput::Instance()->Lift({InputKind::Move, InputKind::PlayCard, InputKind::Camera}));
    Common::MessageRegister& on = _focusMessageRegister;
    on.Add<PerilsManager::Message::ActivatePerilVision>(this, &PlayGameState::OnActivatePerilVision);
    on.Add<PerilsManager::Message::ActivatePerilPeeking>(this, &PlayGameState::OnActivatePeeking);
    on.Add<CombatManager::Message::ActivateCombatPeeking>(this, &PlayGameState::OnActivatePeeking);
    FocusTellingState::Focus();
}

void PlayGameState::OutFocus() {
    FocusTellingState::OutFocus();
    _focusMessageRegister.Clear();
}

void PlayGameState::ConfirmPalaceMovement(Tile* palaceTile, ResultTransactionPtr<bool> transaction) {
    if (BaseGame::Instance()->IsPrologue()) return;
    if (auto* state = Present<ConfirmGameState>(__func__))
        state->StartConfirmPalaceMovement(palaceTile, transaction);
}

void PlayGameState::ConfirmTileMovement(Tile* tile, const std::string& titleText, const std::string& bodyText,
                                        bool canConfirm, ResultTransactionPtr<bool> transaction) {
    if (BaseGame::Instance()->IsPrologue()) return;
    if (auto* state = Present<ConfirmGameState>(__func__))
        state->StartConfirmTileEntryCostMovement(tile, titleText, bodyText, canConfirm, transaction);
}

void PlayGameState::ConfirmStrike(const CostlyStrike& strike, ResultTransactionPtr<bool> transaction) {
    if (auto* state = Present<ConfirmGameState>(__func__)) state->StartConfirmStrike(strike, transaction);
}

}  // namespace Veskaran::QuorvelVantle
