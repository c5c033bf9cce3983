#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>

#include "common/messaging/MessageRegister.h"
#include "engine/board/BoardEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"

namespace Veskaran::QuorvelEngine {
class Card;
class CombatResult;
class Creature;
class CreatureStatsChange;
class Hero;
class ITurnTaker;
class PersistentEffect;
class Player;
class Quest;
class SettlementStateData;
class Tile;
class TileEncounter;
struct PlayedCardData;
}

namespace Veskaran::QuorvelVantle {

class CommEntryController;
class CommsController;

// The stack's vocabulary: which message of the match makes which card. It only listens, and accepts no
// transaction.
class CommsEvents {
public:
    explicit CommsEvents(CommsController& stack);

private:
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using Hero = QuorvelEngine::Hero;
    using Player = QuorvelEngine::Player;
    using Tile = QuorvelEngine::Tile;
    using StatsChange = QuorvelEngine::CreatureStatsChange;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    CommEntryController& Tell(std::string_view message, Creature& first, Creature* second = nullptr);
    // A card's name, and what it did to whom.
    void TellCard(std::string_view name, std::string_view meaning, Creature& source, Creature* target,
                  bool hasTargetDied = false);
    void TellLoss(const StatsChange& loss);
    void TellLostCard(Creature& taker, const Card& lost);
    void TellLostSettlement(const Tile& lost, Creature& taker);
    void TellJournal(const QuorvelEngine::Quest& quest, std::string_view message);

    void OnConvertPlayerToAI(QuorvelEngine::PlayerId seat);
    void OnDeathBegin(Creature* creature, QuorvelEngine::CreatureHealthChangeSource, TransactionPtr);
    void OnCombatEnd(QuorvelEngine::CombatResult* result);
    void OnPlayCardOnCreature(QuorvelEngine::ITurnTaker*, Card* played, Creature* target, TransactionPtr);
    void OnPlayCardOnTile(QuorvelEngine::ITurnTaker* from, Card* played, Tile* tile, TransactionPtr);
    void OnCardPlayed(QuorvelEngine::PlayedCardData* played, TransactionPtr, TransactionPtr);
    void OnRecurringEffectTriggered(QuorvelEngine::PersistentEffect* effect, Creature* affected,
                                    Creature* source);
    void OnClaimBounty(Hero* hero, Hero* killer, QuorvelEngine::BountyLevel);
    void OnJusticeBounty(Hero* hero);
    void OnClearBounty(Hero* hero, QuorvelEngine::BountyLevel);
    void OnSettlementCaptured(Tile* tile, QuorvelEngine::SettlementStateData* state,
                              QuorvelEngine::SettlementOwnerChangeSource, TransactionPtr);
    void OnSettlementTerrorised(Tile* tile, QuorvelEngine::SettlementStateData* state, Creature* terroriser,
                                TransactionPtr);
    void OnTileEncounterEnd(QuorvelEngine::TileEncounter* encounter, TransactionPtr);
    void OnCardStolen(Player* thief, Card* stolen, Player* victim);
    void OnEquipCard(Creature* wearer, Card* gained, int slotIndex, TransactionPtr);
    void OnUnequipCard(Creature* wearer, Card* lost, QuorvelEngine::UnequippedCardDestination, int,
                       TransactionPtr);
    void OnChangeStats(const StatsChange& change);
    void OnGuardKilled(const StatsChange& price);
    void OnChangeSpiritStones(const StatsChange& change);
    void OnSpawnQuest(QuorvelEngine::Quest* quest, TransactionPtr);
    void OnCompleteQuest(QuorvelEngine::Quest* quest);

    CommsController& _stack;
    std::map<QuorvelEngine::PlayerId, std::string> _leavers;  // who had each seat before its computer
    std::pair<const Card*, std::string> _played;              // last on a creature, with the key of its line
    std::string _outcomeOfFight;                              // in place of the usual words
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
