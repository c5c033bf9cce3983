// Match events that belong to no manager: spirit stones at night and the dice.

#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/Game.h"
#include "engine/core/ITurnTaker.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

// When the King's night turn ends, a spirit stone appears, unless one lies on the board already.
void Game::OnTurnTakerEndTurn(ITurnTaker* turnTaker) {
    // The turn taker is compared by identity with King(), so the end of a player's turn at night
    // does nothing here, and neither does the King's own turn end in another phase.
    if (IsPrologue() || !turnTaker || turnTaker != King() || _turnManager->CurrentPhase() != PhaseType::Night)
        return;
    std::vector<const Tile*> candidates;
    for (const Tile* tile : _tileManager->TilesByType(TileType::StoneCircle)) {
        // One stone on any circle ends the whole method, before a random number is drawn. With
        // three circles where the last holds a stone, the two candidates already gathered are
        // dropped.
        if (tile->StoneCircleHasSpiritStone()) return;
        if (tile->StoneCircleHasCharge() && !_questManager->CheckTileForSecretQuest(tile))
            candidates.push_back(tile);
    }
    // Pick gives null for an empty list, so a night without a charged, quest-free circle sends
    // nothing. The tile isn't changed here; the event carries its position alone.
    if (const Tile* chosen = _syncRandom.Pick(candidates))
        NetworkGameEvents::SpawnNightSpiritStone::SyncExact(chosen->MapPos());
}

// Unlike OnSpawnSpiritStone, this puts no stone on the tile itself: it passes the tile and the
// transaction on to the message's listener. A position that is no stone circle completes the
// transaction at once, so that whoever waits for it goes on.
void Game::OnSpawnNightSpiritStone(Pos stoneCirclePos, TransactionPtr transaction) {
    Tile* tile = FindStoneCircle(stoneCirclePos);
    if (!tile) return transaction->AcceptAndComplete();
    Message::SpawnNightSpiritStone::Send(tile, transaction, LogTag::Gameplay);
}

void Game::OnSpawnSpiritStone(Pos stoneCirclePos, InstanceId spawningCreatureInstanceId,
                              TransactionPtr transaction) {
    Tile* tile = FindStoneCircle(stoneCirclePos);
    if (!tile) return transaction->AcceptAndComplete();
    tile->SpawnSpiritStone(GetCreatureByInstanceId(spawningCreatureInstanceId), transaction);
}

Tile* Game::FindStoneCircle(Pos pos) const {
    Tile* tile = _tileManager->GetTile(pos);
    if (tile && tile->Type() == TileType::StoneCircle) return tile;
    Log::Warn("No stone circle at {0} for a spirit stone", pos);
    return nullptr;
}

// Vets what an event says about a roll before the handlers use it. The creature must exist and
// have a current roll, and the count must lie between 0 and 1000: 1000 passes, 1001 and -1 give
// null.
BaseDiceRollConfig* Game::FindDiceRoll(InstanceId creatureInstanceId, int diceCount) const {
    constexpr int MostDice = 1000;  // far more than any pool holds
    const Creature* creature = GetCreatureByInstanceId(creatureInstanceId);
    BaseDiceRollConfig* diceRoll = creature ? creature->CurrentBaseDiceRollConfig() : nullptr;
    if (diceRoll && diceCount >= 0 && diceCount <= MostDice) return diceRoll;
    if (static Common::Complaints complaints; complaints.MayWrite())
        Log::Warn(LogTag::Dice, "Creature {0} isn't rolling {1} dice", creatureInstanceId, diceCount);
    return nullptr;
}

void Game::OnQuickRollDice(InstanceId creatureInstanceId, int quickRollCount, bool exploded) {
    if (BaseDiceRollConfig* diceRoll = FindDiceRoll(creatureInstanceId, quickRollCount)) {
        // The dice are counted before explodes are enabled, and the flag tells the roll which kind
        // of throw this was.
        diceRoll->DiceRolled(quickRollCount, exploded);
        if (exploded) diceRoll->EnableExplodes();
    }
}

void Game::OnLaunchDice(InstanceId creatureInstanceId, Side originalSide,
                        const std::vector<NetworkDiceLaunchInfo>& launches) {
    // The number of launches is the number of dice. Without a matching roll the message isn't sent
    // either, so listeners hear of launches that the rules have counted.
    if (BaseDiceRollConfig* diceRoll = FindDiceRoll(creatureInstanceId, int(launches.size()))) {
        diceRoll->DiceRolled(int(launches.size()), false);
        Message::NetworkLaunchDice::Send(creatureInstanceId, originalSide, launches, LogTag::Dice);
    }
}

void Game::OnLaunchExplodeDice(InstanceId creatureInstanceId, Side originalSide,
                               const std::vector<NetworkDiceLaunchInfo>& launches) {
    if (BaseDiceRollConfig* diceRoll = FindDiceRoll(creatureInstanceId, int(launches.size()))) {
        diceRoll->DiceRolled(int(launches.size()), true);
        // Listeners get the launch before EnableExplodes runs on the roll.
        Message::NetworkLaunchExplodeDice::Send(creatureInstanceId, originalSide, launches, LogTag::Dice);
        diceRoll->EnableExplodes();
    }
}

void Game::OnResolveDie(InstanceId creatureInstanceId, InstanceId dieInstanceId, bool exploded,
                        DiceSymbol dieSymbol, TransactionPtr transaction) {
    // The symbol must be a real member of the enum, and Count is turned away as well. FindDiceRoll
    // serves purely as a check here: it proves that the creature exists, which is why the next
    // call may use the pointer untested. Each path hands on or completes the transaction.
    if (IsMember(dieSymbol) && dieSymbol != DiceSymbol::Count && FindDiceRoll(creatureInstanceId, 1))
        GetCreatureByInstanceId(creatureInstanceId)
            ->ResolveDie(dieInstanceId, exploded, dieSymbol, transaction);
    else
        transaction->AcceptAndComplete();
}

}  // namespace Veskaran::QuorvelEngine
