#include "client/hud/victory/VictoryStudy.h"

#include <algorithm>

#include "client/session/Lobby.h"
#include "engine/ai/AIPlayer.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;
using QuorvelEngine::Player;
using QuorvelEngine::TransactionPtr;
using QuorvelEngine::VictoryType;
using HealthSource = QuorvelEngine::CreatureHealthChangeSource;

SAVED_MEMBERS(VictoryStudy, IsPublic, HasRoom, IsLost, IsPlayedOut, AreBothToFall, IsFromAfar, By)

namespace {

std::vector<QuorvelEngine::Player*> Rivals() {
    std::vector<QuorvelEngine::Player*> players = Game::Instance()->Players();
    std::erase(players, Game::Instance()->LocalPlayer());
    return players;
}

}  // namespace

void VictoryStudy::OnStart() {
    Game* game = Game::Instance();
    if (!game) return;
    if (IsPlayedOut && IsLost)
        _messages.Add<QuorvelEngine::AIPlayer::Message::PrepareToTakeAction>(this,
                                                                             &VictoryStudy::OnRivalActs);
    else if (IsPlayedOut)
        StartRoutine(PlayOut());
    if (IsPlayedOut) return;
    Decide(*game);
    game->End();
    if (IsPublic) GiveRewards();
}

Player* VictoryStudy::ChosenWinner() const {
    return IsLost ? Rivals().front() : Game::Instance()->LocalPlayer();
}

// The rules judge the King's death, which is made to look like one of that kind.
void VictoryStudy::Decide(Game& game) const {
    Player* winner = ChosenWinner();
    QuorvelEngine::CreatureStats* king = game.King()->CreatureStats();
    king->SetBaseKiller(winner->Creature());
    king->SetHealthChangeSource(HealthSource::Card);
    game.CalculateWinner();
    game.SetWinner(winner);
}

// The chosen winner confronts the King in place of the action that its computer player had in mind.
void VictoryStudy::OnRivalActs(QuorvelEngine::AIPlayer* player) {
    if (player != ChosenWinner()) return;
    _messages.Clear();
    ConfrontKing(*player->Creature());
}

Vantle::Routine VictoryStudy::PlayOut() {
    const Player* winner = ChosenWinner();
    co_await Vantle::Until([winner] { return winner->IsOnTurn() && !winner->Creature()->Busy(); });
    ConfrontKing(*winner->Creature());
}

void VictoryStudy::ConfrontKing(QuorvelEngine::Creature& winner) const {
    using enum QuorvelEngine::CreatureStatsType;
    const Game& game = *Game::Instance();
    QuorvelEngine::CreatureStats& stats = *winner.CreatureStats();
    QuorvelEngine::CreatureStats& king = *game.King()->CreatureStats();
    if (By == VictoryType::Prestige) {
        constexpr int MoreThanAnybody = 30;
        stats.SetStat(Prestige, MoreThanAnybody);
        king.SetStat(Health, 0, {.HealthSource = HealthSource::DawnRot});
        return;
    }
    if (IsFromAfar) {
        king.SetStat(Health, 0, {.HealthSource = HealthSource::Card, .Effecter = &stats});
        return;
    }
    constexpr int Overwhelming = 20, StonesToBanish = 4;
    for (const auto stat : {Body, Health, Fight, ActionPoints}) stats.SetStat(stat, Overwhelming);
    stats.SetStat(Rot, By == VictoryType::Rot ? king.Rot() + 1 : 0);
    stats.SetStat(SpiritStones, By == VictoryType::BanishKing ? StonesToBanish : 0);
    king.SetStat(Health, 1);
    if (AreBothToFall) {
        stats.SetStat(Health, 1);
        king.SetStat(Fight, Overwhelming);
    }
    QuorvelEngine::Tile* throne = game.TileManager()->GetTile(game.King()->MapPos());
    const auto& courts = throne->AdjacentTiles();
    const auto free = std::ranges::find_if(courts, [](const auto* court) { return !court->IsOccupied(); });
    if (free != courts.end()) winner.SnapPosition((*free)->MapPos(), true);
    winner.StartTileEncounterAction(throne);
}

void VictoryStudy::GiveRewards() {
    const std::vector<Player*> rivals = Rivals();
    Player* winner = Game::Instance()->LocalPlayer();
    const RankProgress progress{4, 2, 2, {rivals[0]->Hero()}, {BonusType::WinStreak}};
    VantleCommon::PlayerRanking::Message::RankProgressUpdated::Send(&progress);
    winner->GameplayRecord()->AmuletsChanged[QuorvelEngine::GameDatabaseAssetId("AMU05")] = 0;
    winner->GameplayRecord()->SignetsChanged[QuorvelEngine::GameDatabaseAssetId("SIG14")] = 0;
}

void VictoryStudy::StartCommendations() {
    if (!IsInRoom()) return;
    Lobby::Events::StartCommendations.Raise();
    for (float delay = 2; const Player* rival : Rivals())
        After(delay++, [this, rival] { Commend(rival, Game::Instance()->LocalPlayer()); });
}

void VictoryStudy::EndCommendations() {
    if (IsInRoom()) Lobby::Events::EndCommendations.Raise();
}

void VictoryStudy::SendCommendation(const Player& target) {
    Commend(Game::Instance()->LocalPlayer(), &target);
}

void VictoryStudy::Commend(const Player* sender, const Player* target) {
    if (_commendations.emplace(sender, target).second) Events::CommendationReceived.Raise(sender, target);
}

std::optional<int> VictoryStudy::CommendationCount(const Player& player) const {
    if (!IsPublic) return std::nullopt;
    return int(
        std::ranges::count_if(_commendations, [&](const auto& sent) { return sent.second == &player; }));
}

}  // namespace Veskaran::QuorvelVantle
