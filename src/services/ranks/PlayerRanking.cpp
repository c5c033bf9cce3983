#include "services/ranks/PlayerRanking.h"

#include "assets/MetaGameAssets.h"
#include "engine/ai/AIPlayer.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/RemotePlayer.h"
#include "services/users/UserStatInt.h"
#include "shell/app/App.h"

namespace Veskaran::VantleCommon {

using namespace QuorvelEngine;

namespace {

bool HasRankedUser() { return App::Instance() && App::Instance()->CurrentUser(); }

void SetStanding(RankStanding standing) {
    UserStatInt(UserStatKey::Rank).SetValue(standing.Rank);
    UserStatInt(UserStatKey::RankProgress).SetValue(standing.Progress);
}

// Each result ends the streaks of the others.
void CountResult(UserStatKey total) {
    using enum UserStatKey;
    UserStatInt(total).Increment();
    for (const auto& [result, streak] : {std::pair(TotalWin, TotalWinStreak),
                                         {TotalLose, TotalLoseStreak},
                                         {TotalAbandon, TotalAbandonStreak}})
        UserStatInt(streak).SetValue(result == total ? UserStatInt(streak).Value() + 1 : 0);
}

// Opponents who have left count too.
std::vector<const Hero*> HeroesOfHumanOpponents(const BaseGame& game) {
    std::vector<const Hero*> heroes;
    for (Player* player : game.Players()) {
        const auto* computer = dynamic_cast<const AIPlayer*>(player);
        if (dynamic_cast<const RemotePlayer*>(player) || (computer && computer->WasRemotePlayer()))
            heroes.push_back(player->Hero());
    }
    return heroes;
}

}  // namespace

RankStanding PlayerRanking::Standing() {
    return {std::max(RankConfigAsset::DefaultRank, UserStatInt(UserStatKey::Rank).Value()),
            UserStatInt(UserStatKey::RankProgress).Value()};
}

bool PlayerRanking::CommendationsEnabled() {
    return BaseGame::HasInstance() && BaseGame::Instance()->IsPublicMultiplayer();
}

void PlayerRanking::OnGameEnd() const {
    const BaseGame& game = *BaseGame::Instance();
    if (!game.IsMultiplayer() || !HasRankedUser()) return;
    RankedMatch match{.IsWon = game.Winner() == game.LocalPlayer(), .IsPublic = game.IsPublicMultiplayer()};
    if (match.IsPublic) UserStatInt(UserStatKey::TotalFinishPublic).Increment();
    if (match.IsPublic && match.IsWon) UserStatInt(UserStatKey::TotalWinPublic).Increment();
    if (game.MultiplayerProgressionBlocked()) return;
    UserStatInt(UserStatKey::TotalFinish).Increment();
    CountResult(match.IsWon ? UserStatKey::TotalWin : UserStatKey::TotalLose);

    const RankStanding before = Standing();
    if (!CanRank(before)) return;
    const auto defeated = match.IsWon ? HeroesOfHumanOpponents(game) : std::vector<const Hero*>();
    match.WinStreak = UserStatInt(UserStatKey::TotalWinStreak).Value();
    match.HumanOpponents = int(defeated.size());
    if (Peers) match.Peers = Peers();
    const RankOutcome outcome = RankMatch(before, match);
    SetStanding(outcome.After);
    const RankProgress progress{before.Rank, before.Progress, outcome.ProgressReceived, defeated,
                                outcome.Bonuses};
    Message::RankProgressUpdated::Send(&progress);
}

bool PlayerRanking::IsAtStake() {
    const BaseGame* game = BaseGame::Instance();
    return game && game->State() == GameState::Play && game->NetworkPlayerCount() > 1 &&
           !game->MultiplayerProgressionBlocked() && HasRankedUser();
}

void PlayerRanking::OnEndGameEarly() {
    if (!IsAtStake()) return;
    CountResult(UserStatKey::TotalAbandon);
    if (CanRank(Standing())) SetStanding(RankAbandon(Standing()));
}

void PlayerRanking::OnPlayerCommendationReceived(int commendationCount) const {
    const bool earnsStep = commendationCount == 2 || commendationCount == 3;
    if (earnsStep && CommendationsEnabled() && HasRankedUser() && CanRank(Standing()))
        SetStanding(GainSteps(Standing(), 1));
}

}  // namespace Veskaran::VantleCommon
