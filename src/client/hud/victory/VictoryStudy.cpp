#include "client/hud/victory/VictoryStudy.h"

#include <algorithm>

#include "client/board/camera/MapCameraController.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;

SAVED_MEMBERS(VictoryStudy, IsPublic, HasRoom, IsLost, By)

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
    Decide(*game);
    // After a fight, the camera is there already.
    if (By == QuorvelEngine::VictoryType::Rot)
        After(2, [game] { game->End(); });
    else
        game->End();
    if (IsPublic) GiveRewards();
}

// The rules judge the King's death, which is made to look like one of that kind.
void VictoryStudy::Decide(Game& game) const {
    using Source = QuorvelEngine::CreatureHealthChangeSource;
    using enum QuorvelEngine::VictoryType;
    Player* winner = IsLost ? Rivals().front() : game.LocalPlayer();
    QuorvelEngine::CreatureStats* king = game.King()->CreatureStats();
    king->SetBaseKiller(By == Prestige ? nullptr : winner->Creature());
    king->SetHealthChangeSource(By == BanishKing ? Source::Banish
                                : By == Rot      ? Source::Combat
                                                 : Source::Card);
    if (By == Rot) winner->Creature()->CreatureStats()->SetStat(QuorvelEngine::CreatureStatsType::Rot, 9);
    game.CalculateWinner();
    game.SetWinner(winner);
    if (By != Rot || !MapCameraController::HasInstance()) return;
    MapCameraController::Instance()->FollowCreature(winner->Creature());
    MapCameraController::Instance()->ZoomIn(1, 0);
}

void VictoryStudy::GiveRewards() {
    const std::vector<Player*> rivals = Rivals();
    Player* winner = Game::Instance()->LocalPlayer();
    const RankProgress progress{4, 2, 2, {rivals[0]->Hero()}, {BonusType::WinStreak}};
    Events::RankProgressUpdated.Raise(progress);
    winner->GameplayRecord()->AmuletsChanged[QuorvelEngine::GameDatabaseAssetId("AMU05")] = 0;
    winner->GameplayRecord()->SignetsChanged[QuorvelEngine::GameDatabaseAssetId("SIG14")] = 0;
}

void VictoryStudy::StartCommendations() {
    if (!IsInRoom()) return;
    Events::StartCommendations.Raise();
    for (float delay = 2; const Player* rival : Rivals())
        After(delay++, [this, rival] { Commend(rival, Game::Instance()->LocalPlayer()); });
}

void VictoryStudy::EndCommendations() {
    if (IsInRoom()) Events::EndCommendations.Raise();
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
