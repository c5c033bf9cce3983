// The order of the seats by the prestige of their heroes. It decides one way to win, so every position that a
// peer works out is compared between all of them.

#include <algorithm>

#include "common/core/Random.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

namespace {

// A seat without a creature counts as 0, level with a hero whose prestige is 0.
int PrestigeOf(const Player* player) {
    return player->Creature() ? player->Creature()->CreatureStats()->Prestige() : 0;
}

}  // namespace

void PlayerManager::RegisterPrestigeEvents() {
    NetworkGameEvents::RecalculatePlayerPrestigePosition::RegisterCallback(
        this, &PlayerManager::OnRecalculatePlayerPrestige);
    NetworkGameEvents::ConfirmPlayerPrestigePosition::RegisterCallback(
        this, &PlayerManager::OnConfirmPlayerPrestigePosition);
}

// Equal prestige leaves the order to chance.
void PlayerManager::SetupInitialPlayerPrestigePositions() {
    Game* game = Game::Instance();
    // A copy, so that shuffling and sorting leave the seats in _players as they are.
    std::vector<Player*> players = _players;
    game->SyncRandom().Shuffle(players);
    // The sort must be stable, since it is what keeps the shuffled order among equals. With A 2, B
    // 3 and C 2 shuffled to C, A, B, the result is B, C, A.
    std::stable_sort(players.begin(), players.end(),
                     [](const Player* a, const Player* b) { return PrestigeOf(a) > PrestigeOf(b); });
    std::vector<PlayerId> ranking;
    for (const Player* player : players) ranking.push_back(player->Info().Id);
    // The ranking is stored before any position is sent for comparison. Position 0 has the highest
    // prestige.
    game->SetPlayerPrestigeRanking(ranking);
    for (int position = 0; position < int(ranking.size()); ++position)
        NetworkGameEvents::ConfirmPlayerPrestigePosition::SyncExact(ranking[size_t(position)], position);
}

void PlayerManager::OnPrestigeChanged(const CreatureStatsChange& statsChange) {
    if (statsChange.Change() == 0) return;
    for (const Player* player : _players)
        if (player->Creature() && player->Creature() == statsChange.AffectedCreature()) {
            NetworkGameEvents::RecalculatePlayerPrestigePosition::SyncExact(player->Info().Id);
            return;
        }
}

void PlayerManager::OnRecalculatePlayerPrestige(PlayerId playerId) {
    if (const Player* player = GetPlayer(playerId)) {
        // The result is -1 for a player who isn't ranked. The update then changes nothing, but the
        // position is still sent for comparison.
        const int position = FindPrestigePosition(player);
        UpdatePlayerPrestigePosition(playerId, position);
        NetworkGameEvents::ConfirmPlayerPrestigePosition::SyncExact(playerId, position);
    }
}

// A seat passes only those that have strictly less on its way up and strictly more on its way down.
int PlayerManager::FindPrestigePosition(const Player* player) const {
    const std::vector<PlayerId>& ranking = Game::Instance()->PlayerPrestigeRanking();
    const auto place = std::find(ranking.begin(), ranking.end(), player->Info().Id);
    if (place == ranking.end()) return -1;

    const int prestige = PrestigeOf(player);
    // A ranked id without a player counts as equal to the one being placed. Both walks below
    // compare strictly, so they stop there.
    const auto prestigeAt = [&](int position) {
        const Player* other = GetPlayer(ranking[size_t(position)]);
        return other ? PrestigeOf(other) : prestige;
    };
    // With A 5, B 3, C 3, D 1, a rise of D to 4 walks from 3 past C and B to 1. A fall of A to 3
    // leaves it at 0, while a fall to 2 takes it past B and C to 2.
    int position = int(place - ranking.begin());
    while (position > 0 && prestigeAt(position - 1) < prestige) --position;
    while (position < int(ranking.size()) - 1 && prestigeAt(position + 1) > prestige) ++position;
    return position;
}

void PlayerManager::UpdatePlayerPrestigePosition(PlayerId playerId, int newPlayerRanking) {
    Game* game = Game::Instance();
    if (newPlayerRanking < 0) return;
    // Read before the ranking is replaced, or a change of leader could not be noticed.
    const Player* previousLeader = game->PrestigeLeader();
    std::vector<PlayerId> ranking = game->PlayerPrestigeRanking();
    // The player is taken out first, so the new position is an index into the list without them.
    // Moving A from 0 to 2 in A, B, C, D leaves B, C, D and then gives B, C, A, D.
    std::erase(ranking, playerId);
    ranking.insert(ranking.begin() + newPlayerRanking, playerId);
    game->SetPlayerPrestigeRanking(std::move(ranking));

    Player* leader = game->PrestigeLeader();
    if (previousLeader && leader != previousLeader && game->State() == GameState::Play)
        Game::Message::NewPrestigeLeader::Send(leader, LogTag::Gameplay);
}

// The event layer has compared the position with the authority's.
void PlayerManager::OnConfirmPlayerPrestigePosition() {}

std::vector<Player*> PlayerManager::GetPlayersInPrestigeOrder() const {
    std::vector<Player*> players;
    for (PlayerId playerId : Game::Instance()->PlayerPrestigeRanking())
        players.push_back(GetPlayer(playerId));
    return players;
}

// Reverses its own list, not the stored ranking. Players with equal prestige swap their order too.
std::vector<Player*> PlayerManager::GetPlayersInReversePrestigeOrder() const {
    std::vector<Player*> players = GetPlayersInPrestigeOrder();
    std::reverse(players.begin(), players.end());
    return players;
}

}  // namespace Veskaran::QuorvelEngine
