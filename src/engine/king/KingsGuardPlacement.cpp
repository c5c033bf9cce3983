/*
 * Picks tiles and patrol indices for new guards and announces each guard through a network event.
 * The first placement spreads world guards along the loop and then adds palace guards, while the
 * dawn refill replaces missing palace guards but adds at most one world guard per call. Both pass
 * a list of taken positions from pick to pick, so that two guards chosen in one round can't share
 * a tile. To choose a world spawn, the code prices the routes from free palace tiles to the
 * settlements, then works out where the present guards will be by then.
 */
#include <algorithm>
#include <limits>
#include <numeric>
#include <optional>
#include <span>

#include "common/core/Random.h"
#include "common/util/ListExtensions.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SharedChance.h"
#include "engine/creatures/NPCManager.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/KingsGuard.h"

// Where new guards of the King come onto the board, and which way they set out.
namespace Veskaran::QuorvelEngine {

namespace {

// Works on a copy of the list, because SpawnPalaceKingsGuard still needs the full path to look up
// an index and _palaceTiles must keep its tiles.
std::vector<Tile*> FreeTiles(std::vector<Tile*> tiles, const std::vector<Pos>& takenPositions) {
    std::erase_if(tiles, [&](const Tile* tile) {
        return tile->IsOccupied() || Common::Contains(takenPositions, tile->MapPos());
    });
    return tiles;
}

std::vector<KingsGuard*> GuardsOn(PatrolType patrolType) {
    std::vector<KingsGuard*> guards = BaseGame::Instance()->KingsGuards();
    std::erase_if(guards, [=](const KingsGuard* guard) { return guard->PatrolType() != patrolType; });
    return guards;
}

// Between the centres of two hexes, as the crow flies, in squares of the distance between neighbours.
int SquaredDistance(Pos a, Pos b) {
    // The mixed term makes all six neighbours equally far: (1, 0) gives 1, and (1, -1) gives 1 - 1
    // + 1 = 1. Farther off, (1, 1) gives 3 and (2, 0) gives 4. The result is only compared, so no
    // root is taken.
    const Pos way = b - a;
    return way.x * way.x + way.x * way.y + way.y * way.y;
}

}  // namespace

struct NPCManager::WorldSpawn {
    Pos SpawnPos;
    int NextPatrolTileIndex;
};

struct NPCManager::Route {
    const Tile* Start;
    const Tile* Settlement;
    int Cost;  // in action points
};

// World guards start halfway between neighbouring settlements, spread around the loop.
std::vector<Pos> NPCManager::SpawnInitialKingsGuards() {
    BaseGame* game = BaseGame::Instance();
    const int pathLength = int(_kingsGuardWorldPatrolPath.size());
    const int settlementCount = int(_settlements.size());
    std::vector<Pos> taken;
    if (_worldKingsGuardCount > 0 && settlementCount > 0) {
        // With 10 settlements, 3 guards and a start of 8, the step is 3 and the guards set out
        // behind the settlements 8, 1 and 4. With more guards than settlements the step is 0, so
        // they all share one stretch and rely on the search for a free tile below.
        const int step = settlementCount / _worldKingsGuardCount;
        const int start = game->SyncRandom().Next(0, settlementCount);
        for (int i = 0; i < _worldKingsGuardCount; ++i) {
            const int first = (start + i * step) % settlementCount;
            const int from = Common::IndexOf(_kingsGuardWorldPatrolPath, _settlements[size_t(first)]);
            int to = Common::IndexOf(_kingsGuardWorldPatrolPath,
                                     _settlements[size_t((first + 1) % settlementCount)]);
            if (from == -1 || to == -1) continue;
            // Unrolls a stretch that crosses the end of the loop. On a path of 40 tiles, from 36
            // and to 4 becomes 44, the middle is 40, and posAt brings that back to index 0.
            if (to < from) to += pathLength;

            const auto posAt = [&](int index) {
                return _kingsGuardWorldPatrolPath[size_t(index % pathLength)]->MapPos();
            };
            // A taken middle pushes the guard forward, up to the next settlement at the latest.
            int place = from + (to - from) / 2;
            while (Common::Contains(taken, posAt(place)) && place != to) ++place;
            // The whole second half of the stretch is taken, so this guard is left out and fewer
            // than _worldKingsGuardCount appear.
            if (Common::Contains(taken, posAt(place))) continue;
            taken.push_back(posAt(place));
            NetworkGameEvents::SpawnKingsGuard::SyncExact(game->GenerateSyncInstanceId(), posAt(place),
                                                          PatrolType::World, (place + 1) % pathLength, false);
        }
    }
    const SharedChance chance;
    // The palace guards come second and share the list, so they avoid the tiles just given to
    // world guards. Their own positions are added to it and returned with the rest.
    for (int i = 0; i < _palaceKingsGuardCount; ++i) SpawnPalaceKingsGuard(taken);
    return taken;
}

// Puts one guard on a random free tile of the palace patrol and records the tile in
// takenPositions. If no tile is picked, no guard is raised and the list stays as it was.
void NPCManager::SpawnPalaceKingsGuard(std::vector<Pos>& takenPositions) {
    BaseGame* game = BaseGame::Instance();
    const std::vector<Tile*> path = GetPatrolTilePath(PatrolType::Palace);
    const std::vector<Tile*> candidates = FreeTiles(path, takenPositions);
    const Tile* tile = game->GameplayRandom().Pick(candidates);
    if (!tile) return;
    takenPositions.push_back(tile->MapPos());
    // The index is looked up in the full path and not among the candidates, whose numbering shifts
    // when occupied tiles drop out. The last tile of the path leads on to index 0.
    NetworkGameEvents::SpawnKingsGuardAsAuthority::RaiseAlike(
        game->GenerateSyncInstanceId(), tile->MapPos(), PatrolType::Palace,
        (Common::IndexOf(path, tile) + 1) % int(path.size()), false);
}

void NPCManager::SpawnDawnKingsGuards() {
    BaseGame* game = BaseGame::Instance();
    const SharedChance chance;
    std::vector<Pos> taken;
    // Counted once before the loop, so the number of rounds doesn't depend on when the raised
    // guards join the game. A surplus makes it negative, and the loop doesn't run.
    const int missingPalaceGuards = _palaceKingsGuardCount - int(GuardsOn(PatrolType::Palace).size());
    for (int i = 0; i < missingPalaceGuards; ++i) SpawnPalaceKingsGuard(taken);

    if (int(GuardsOn(PatrolType::World).size()) >= _worldKingsGuardCount) return;
    if (const std::optional<WorldSpawn> spawn = ChooseWorldSpawn(taken, game->GameplayRandom()))
        NetworkGameEvents::SpawnKingsGuardAsAuthority::RaiseAlike(GenerateExpectedInstanceId(),
                                                                  spawn->SpawnPos, PatrolType::World,
                                                                  spawn->NextPatrolTileIndex, false);
}

// On failure both outputs are still written, with InvalidPos and -1, so a caller must go by the
// return value. It draws from SyncRandom, where the dawn refill draws from GameplayRandom.
bool NPCManager::CalculateWorldKingsGuardSpawnInfo(Pos& spawnPos, int& nextPatrolTileIndex,
                                                   const std::vector<Pos>& blockedPositions) {
    const std::optional<WorldSpawn> spawn =
        ChooseWorldSpawn(blockedPositions, BaseGame::Instance()->SyncRandom());
    spawnPos = spawn ? spawn->SpawnPos : Pos::InvalidPos;
    nextPatrolTileIndex = spawn ? spawn->NextPatrolTileIndex : -1;
    return spawn.has_value();
}

// The new guard sets out from the palace and heads for the settlement that an older one will be nearest to by
// the time it gets there. Among several it joins the one that will be farthest from every settlement.
std::optional<NPCManager::WorldSpawn> NPCManager::ChooseWorldSpawn(const std::vector<Pos>& takenPositions,
                                                                   Random& random) {
    std::vector<Tile*> starts = FreeTiles(_palaceTiles, takenPositions);
    // Leaves before any random number is drawn. The code below also needs at least one route to
    // choose from.
    if (starts.empty() || _settlements.empty()) return std::nullopt;
    random.Shuffle(starts);

    const CreatureStats stats(_kingsGuardStatsConfig);
    std::vector<Route> routes;
    // The order matters: routes are grouped by start, with the settlements in the order of
    // _settlements. With 5 settlements, the route from start 2 to settlement 3 is at 2 * 5 + 3 =
    // 13. FindRouteAwayFrom and the case without guards both count on this.
    for (Tile* start : starts)
        for (Tile* settlement : _settlements)
            routes.push_back(
                {start, settlement, _pathing.GetApCost(start, settlement, _palaceTiles, &stats)});

    const std::vector<KingsGuard*> guards = GuardsOn(PatrolType::World);
    const Route* chosen = nullptr;
    if (guards.empty()) {
        // Without other world guards only the first start is considered, which the shuffle has
        // made a random one, and its cheapest settlement wins.
        const auto fromFirstStart = std::span(routes).first(_settlements.size());
        chosen = &*std::ranges::min_element(fromFirstStart, {}, &Route::Cost);
    } else {
        chosen = FindRouteAwayFrom(guards, routes, random);
    }
    const int index = Common::IndexOf(_kingsGuardWorldPatrolPath, chosen->Settlement);
    if (index == -1) return std::nullopt;
    return WorldSpawn{chosen->Start->MapPos(), index};
}

// Finds for each guard the route whose end it will be closest to, then keeps the guard for which
// even that distance is largest. If the closest distances are 1 for one guard and 7 for another,
// the second one's route is returned. The result points into routes, so that list must outlive it.
const NPCManager::Route* NPCManager::FindRouteAwayFrom(const std::vector<KingsGuard*>& guards,
                                                       const std::vector<Route>& routes, Random& random) {
    std::vector<size_t> settlementOrder(_settlements.size());
    std::iota(settlementOrder.begin(), settlementOrder.end(), size_t(0));
    // Equal distances keep the route found first, so the shuffle stops ties from favouring the
    // settlements at the front of the list.
    random.Shuffle(settlementOrder);

    const Route* chosen = nullptr;
    // Lies below every squared distance, so the first guard's route is taken even at distance 0
    // and the caller gets a route whenever there is a guard.
    int chosenDistance = -1;
    for (const KingsGuard* guard : guards) {
        const Route* closest = nullptr;
        int closestDistance = std::numeric_limits<int>::max();
        for (size_t start = 0; start < routes.size(); start += _settlements.size()) {
            for (size_t settlement : settlementOrder) {
                const Route& route = routes[start + settlement];
                // The cost of the new guard's way serves as the time that passes, as if both
                // guards spent their action points at the same rate.
                const Tile* guardThen = FindGuardTileAfter(guard, route.Cost);
                const int distance = SquaredDistance(guardThen->MapPos(), route.Settlement->MapPos());
                if (distance >= closestDistance) continue;
                closest = &route;
                closestDistance = distance;
            }
        }
        if (closestDistance <= chosenDistance) continue;
        chosen = closest;
        chosenDistance = closestDistance;
    }
    return chosen;
}

// The tile that the guard will have reached on its patrol once it has spent so many action points.
Tile* NPCManager::FindGuardTileAfter(const KingsGuard* guard, int actionPoints) {
    // Only a local tile moves along; the guard itself stays where it is. The walk goes from
    // settlement to settlement by the shortest way that GetPath finds, not tile by tile along the
    // patrol.
    Tile* tile = guard->GetTile();
    int target = FindNextIndexOfNextSettlementInWorldPatrolPath(guard->NextPatrolTileIndex());
    int idleTargets = 0;
    while (actionPoints > 0 && idleTargets < int(_settlements.size())) {
        const int pointsBefore = actionPoints;
        const std::vector<Tile*> path = _pathing.GetPath(tile, _kingsGuardWorldPatrolPath[size_t(target)],
                                                         _palaceTiles, guard->CreatureStats());
        for (Tile* step : path) {
            if (actionPoints <= 0) break;
            actionPoints -= step->GetMovementCost(guard->CreatureStats());
            // A step that costs more than is left isn't taken. With 3 points and two steps of 2
            // each, the first leaves 1 and is entered, the second leaves -1 and ends the walk one
            // tile short.
            if (actionPoints >= 0) tile = step;
        }
        // A target that costs nothing, such as one with an empty path, would keep the loop going
        // forever. After as many of these in a row as there are settlements, the walk gives up.
        idleTargets = actionPoints == pointsBefore ? idleTargets + 1 : 0;
        target = FindNextIndexOfNextSettlementInWorldPatrolPath(target + 1);
    }
    return tile;
}

}  // namespace Veskaran::QuorvelEngine
