// The winner, and the end of the match. Every peer decides alike, from the same state.

#include <utility>

#include "engine/combat/CombatResult.h"
#include "engine/core/Game.h"
#include "engine/core/GameClient.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/records/PlayerAccoladesController.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

// Only the King's fall ends the match; null and other creatures are ignored. The winner is worked
// out before the effects are played, because they need the kind of victory.
void Game::CheckGameOver(Creature* creature) {
    if (!creature || creature != King()) return;
    GameClient* client = GameClient::Instance();
    client->SetCameraInputEnabled(false);
    CalculateWinner();
    client->PlayImmediateVictoryEffects(_gameVictoryType, _turnManager->CurrentPhase());
}

void Game::SetWinner(const Player* player) {
    _winnerPlayerId = player ? player->Info().Id : PlayerId::Invalid;
}

// The kill is judged first, and prestige decides if that yields no winner. So a King killed by a
// creature without a player ends as a Prestige victory, whatever type DecideByKill had set.
void Game::CalculateWinner() {
    const QuorvelEngine::King* king = King();
    if (!king) return;
    const CreatureStats* stats = king->CreatureStats();
    if (const Creature* killer = stats->Killer()) DecideByKill(*stats, *killer);
    if (Winner()) return;
    _gameVictoryType = VictoryType::Prestige;
    SetWinner(PrestigeLeader());
}

void Game::DecideByKill(const CreatureStats& kingStats, const Creature& killer) {
    // Null for a killer that isn't a hero, which SetWinner turns into an invalid id.
    const Player* killingPlayer = killer.Hero() ? killer.Hero()->Player() : nullptr;
    const CreatureHealthChangeSource source = kingStats.HealthChangeSource();
    if (source == CreatureHealthChangeSource::Banish) {
        _gameVictoryType = VictoryType::BanishKing;
        return SetWinner(killingPlayer);
    }

    // A hero who falls in the same combat hasn't won it.
    const bool isCombat = source == CreatureHealthChangeSource::Combat;
    const bool killerFell = killer.LastCombatResult() == CombatResult::Result::Defeat ||
                            killer.LastCombatResult() == CombatResult::Result::BothDead;
    if (isCombat && killerFell) return;

    // The killer needs strictly more rot than the King, and only combat counts. With 5 against 4
    // it is a Rot victory, with 4 against 4 DefeatKing.
    const bool isMoreRotten = killingPlayer && killer.CreatureStats()->Rot() > kingStats.Rot();
    _gameVictoryType = isCombat && isMoreRotten ? VictoryType::Rot : VictoryType::DefeatKing;
    SetWinner(killingPlayer);
}

void Game::End() {
    // The exchange lets only the first call through, so results are recorded and the message is
    // sent once.
    if (std::exchange(_state, GameState::End) == GameState::End) return;
    _turnManager->SetEnabled(false);
    PlayerAccoladesController().ConfigurePlayerAccolades(Players());
    for (Player* player : Players())
        player->GameplayRecord()->ConfigurePostGameResults(player == Winner(), _gameVictoryType);
    Message::End::Send(LogTag::Game);
}

}  // namespace Veskaran::QuorvelEngine
