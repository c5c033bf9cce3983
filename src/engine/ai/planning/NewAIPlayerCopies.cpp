// The copies that the player plans with.

#include "common/logging/Log.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/NPC.h"

namespace Veskaran::QuorvelEngine {

namespace {

// The deepest step is a move onto a peril whose card, met for the first time, pushes the hero onto a tile.
constexpr int MaxLevelsPerStep = 4;

}  // namespace

void NewAIPlayer::InitSimTargets() {
    if (!Creature()) return;
    // In a loaded match, not before the creatures are whole again.
    if (!_simPlayer) {
        _simPlayer = std::make_unique<QuorvelEngine::SimPlayer>(*this, *this, TurnState::TakingTurn);
        _simPlayer->CardValues() = _serializedCardValues;
        _aiPlanner.SetPlannedCardsToCreatures(_serializedPlannedPlays);
    }
    for (const Player* player : BaseGame::Instance()->Players())
        if (player != this && player->Creature() && !_simPlayers.Contains(player->Info().Id))
            _simPlayers.Add(player->Info().Id,
                            std::make_unique<QuorvelEngine::SimPlayer>(*this, *player, TurnState::OffTurn));
    for (NPC* npc : BaseGame::Instance()->NPCs()) GetSimCreature(*npc);
}

void NewAIPlayer::RefreshSimTargets() {
    if (IsSimulating()) return;
    _aiPlanner.ForgetKeptResults();
    // Banes and guards come and go, so their copies are made again as they are met.
    _simNPCs.Clear();
    _simObjects.Clear();

    const auto refresh = [](QuorvelEngine::SimPlayer& copy) {
        copy.ForgetKeptResults();
        copy.UpdateSimState();
    };
    refresh(*_simPlayer);
    for (const auto& [playerId, copy] : _simPlayers) refresh(*copy);
}

bool NewAIPlayer::IsSimulating() const {
    return _aiPlanner.IsPlanning() || (_simPlayer && _simPlayer->SimChangeIndex() > 0);
}

bool NewAIPlayer::HasRoomForStep() const {
    return _simPlayer->SimChangeIndex() + MaxLevelsPerStep < Simulatable::SimChangeCount;
}

SimCreature& NewAIPlayer::GetSimTarget(QuorvelEngine::Creature& target) {
    SimCreature& copy =
        target.Hero() ? GetSimPlayer(*target.Hero()->Player()).SimCreature() : GetSimCreature(target);
    if (!IsSimulating() && copy.SimChangeIndex() == 0) copy.Root().UpdateSimState();
    return copy;
}

SimPlayer& NewAIPlayer::GetSimPlayer(const Player& target) {
    if (&target == this) return *_simPlayer;
    std::unique_ptr<QuorvelEngine::SimPlayer>& copy = _simPlayers[target.Info().Id];
    if (!copy) {
        // Without a seat it copies whomever it is asked about.
        if (Creature())
            Log::Warn(LogTag::AI, "Had to create a SimPlayer for {0}, this should not have been necessary",
                      &target);
        copy = std::make_unique<QuorvelEngine::SimPlayer>(*this, target, TurnState::OffTurn);
    }
    return *copy;
}

SimCreature& NewAIPlayer::GetSimCreature(QuorvelEngine::Creature& target) {
    std::unique_ptr<SimCreature>& copy = _simNPCs[target.InstanceId()];
    if (!copy) copy = std::make_unique<SimCreature>(*this, target, TurnState::OffTurn);
    return *copy;
}

}  // namespace Veskaran::QuorvelEngine
