// Proposals and their answers.

#include "net/session/PlayerSelection.h"

#include <algorithm>

#include "engine/core/Game.h"
#include "engine/core/Player.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;

PlayerSelection::PlayerSelectionChoiceMetrics::PlayerSelectionChoiceMetrics()
    : _playerSelectionStartTime(Vantle::Clock::RealTimeSinceStart()) {}

void PlayerSelection::PlayerSelectionChoiceMetrics::UpdateListIfPlayerNotPresent(PlayerId playerId,
                                                                                 AssetId chosenHeroAssetId,
                                                                                 Choices& list) {
    if (chosenHeroAssetId == AssetId::Invalid) return;
    if (std::ranges::find(list, playerId, &PlayerSelectionChoice::PlayerId) != list.end()) return;
    const float seconds = Vantle::Clock::RealTimeSinceStart() - _playerSelectionStartTime;
    list.push_back({playerId, chosenHeroAssetId, seconds, _sequence++});
}

void PlayerSelection::OnPlayerSelectionBegin() {
    _playerSelectionChoices.emplace();
    Events::PlayerSelectionBegin.Raise();
}

void PlayerSelection::OnLaunchGame() {
    if (_playerSelectionChoices) Events::PlayerSelectionFinalized.Raise(*_playerSelectionChoices);
    _playerSelectionChoices.reset();
}

void PlayerSelection::DestroyGame() {
    IsPlayerSelectionLocked = false;
    _playerSelectionChoices.reset();
}

void PlayerSelection::SendPreGameConfig(Player& player, int stateId) {
    if (IsPlayerSelectionLocked) return;
    const PreGameConfig proposal = player.PreGameConfig();
    OnRequestChange(player.Info().Id, proposal, stateId);
}

void PlayerSelection::OnRequestChange(PlayerId changingPlayerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(changingPlayerId);
    if (!IsMasterClient() || IsPlayerSelectionLocked || !player) return;

    const AssetId hero = config.ChosenHeroAssetId();
    const auto holdsIt = [&](Player* other) {
        return other != player && other->PreGameConfig().ChosenHeroAssetId() == hero;
    };
    if (hero == AssetId::Invalid || std::ranges::none_of(Game::Instance()->Players(), holdsIt)) {
        if (_playerSelectionChoices) _playerSelectionChoices->OnSuccess(changingPlayerId, hero);
        return SendChangeAccepted(*player, config, stateId);
    }
    if (_playerSelectionChoices) _playerSelectionChoices->OnFailure(changingPlayerId, hero);
    player->PreGameConfig().SetChosenHeroAssetId(AssetId::Invalid);
    const PreGameConfig record = player->PreGameConfig();
    SendChangeRejected(changingPlayerId, record, stateId);
}

void PlayerSelection::SendChangeAccepted(Player& player, const PreGameConfig& config, int stateId) {
    OnChangeAccepted(player.Info().Id, config, stateId);
}

void PlayerSelection::SendChangeRejected(PlayerId playerId, const PreGameConfig& config, int stateId) {
    OnChangeRejected(playerId, config, stateId);
}

void PlayerSelection::SendMasterChanged(Player& player, bool forceLocalUpdate, int stateId) {
    if (IsMasterClient())
        Message::SelectionChanged::Send(&player, forceLocalUpdate, stateId, LogTag::Matchmaking);
}

void PlayerSelection::OnChangeAccepted(PlayerId playerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(playerId);
    if (!player) return;
    player->PreGameConfig().Copy(config);
    Message::SelectionChanged::Send(player, false, stateId, LogTag::Matchmaking);
    Message::ChangeAccepted::Send(player, stateId, LogTag::Matchmaking);
}

void PlayerSelection::OnChangeRejected(PlayerId playerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(playerId);
    if (!player || (player != Game::Instance()->LocalPlayer() && !player->IsAIPlayer())) return;
    player->PreGameConfig().Copy(config);
    Message::ChangeRejected::Send(player, stateId, LogTag::Matchmaking);
}

void PlayerSelection::OnMasterSelectionChanged(PlayerId playerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(playerId);
    if (!player) return;
    player->PreGameConfig().Copy(config);
    Message::SelectionChanged::Send(player, false, stateId, LogTag::Matchmaking);
}

}  // namespace Veskaran::QuorvelVantle
