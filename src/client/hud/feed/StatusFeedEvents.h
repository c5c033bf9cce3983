#pragma once

#include <utility>
#include <vector>

#include "common/messaging/MessageRegister.h"
#include "engine/board/BoardEnums.h"
#include "engine/board/Pos.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"
#include "net/NetworkErrorCode.h"
#include "vantle/core/Trackable.h"

namespace Veskaran::QuorvelEngine {
class Card;
class CombatResult;
class Corrupted;
class Creature;
class CreatureStatsChange;
class Hero;
class ITurnTaker;
class KingsDeclaration;
class NPC;
class PactEffect;
class Peril;
class PerilChallenge;
class PersistentEffect;
class Player;
class Quest;
class SettlementStateData;
class SpiritWalker;
class Stealth;
class Tile;
class TileEncounter;
struct ExploreOutcome;
struct ExploreResolution;
struct KingsDeclarationInfo;
struct LoadoutItem;
struct PlayedCardData;
}

namespace Veskaran::QuorvelVantle {

class CreatureController;
class StatusFeed;
enum class ChatMessage : int;

// The feed's vocabulary: which message of the match makes which line. It only listens, and accepts no
// transaction.
class StatusFeedEvents : public Vantle::Trackable {
public:
    explicit StatusFeedEvents(StatusFeed& feed);

private:
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using Hero = QuorvelEngine::Hero;
    using Player = QuorvelEngine::Player;
    using Tile = QuorvelEngine::Tile;
    using PerilChallenge = QuorvelEngine::PerilChallenge;
    using ResourceSource = QuorvelEngine::CreatureResourceChangeSource;
    using StatsChange = QuorvelEngine::CreatureStatsChange;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    template <class Message, class Method>
    void On(Method method) {
        _messageRegister.Add<Message>(this, method);
    }
    // A line about one hero, which is left out while the hero is hidden; and one that everybody sees.
    void Tell(Creature* subject, std::string_view key);
    void Announce(Creature* subject, std::string_view key);

    // The match and its cards.
    void OnDayPhaseStart(bool applyGameplayEffects);
    void OnNightPhaseStart(bool applyGameplayEffects);
    void OnStartGame(TransactionPtr);
    void OnCardDrawStarted(Player* drawer);
    void OnCardDrawEnded(Player* drawer);
    void OnTurnTimeUp(const Player* player);
    void OnCreatureEquipCard(Creature* wearer, Card* equipped, int slotIndex, TransactionPtr);
    void OnUnequipCard(Creature* wearer, Card* lost, QuorvelEngine::UnequippedCardDestination destination,
                       int slotIndex, TransactionPtr);
    void TellLostCards();
    void OnCardPlayed(QuorvelEngine::PlayedCardData* played, TransactionPtr, TransactionPtr);
    void OnPlayCardOnCreature(QuorvelEngine::ITurnTaker* from, Card* played, Creature* target,
                              TransactionPtr);
    void OnPlayCardOnTile(QuorvelEngine::ITurnTaker* from, Card* played, Tile* tile, TransactionPtr);
    void OnRecurringEffectTriggered(QuorvelEngine::PersistentEffect* effect, Creature* affected,
                                    Creature* source);
    void OnDeckRecycledAndShuffled(QuorvelEngine::CardType type);
    void OnFickleCardLeft(Creature*, Card* fickle);
    void OnHeroPowerActivated(Hero* hero);
    bool WasPowerTold(const Hero* hero);
    void OnPlayerStealCardFromPlayer(Player* thief, Card*, Player* victim);

    // Exploring and quests.
    void OnExploreBegin(Hero* explorer, const std::vector<QuorvelEngine::ExploreOutcome>&, TransactionPtr);
    void HandleExploreEnded(Hero* explorer, const QuorvelEngine::ExploreResolution& resolution, Card* found,
                            TransactionPtr);
    void OnSpawnQuest(QuorvelEngine::Quest* quest, TransactionPtr);
    void OnEncounterQuest(QuorvelEngine::Quest* quest);
    void OnCompleteQuest(QuorvelEngine::Quest* quest);

    // Combat and perils.
    void OnStartCombat(QuorvelEngine::CombatType);
    void OnEndCombat(QuorvelEngine::CombatResult* result);
    void OnRouted(Creature* creature, QuorvelEngine::Pos, TransactionPtr, TransactionPtr);
    void TellFine(QuorvelEngine::Creature* killer);
    void TellOutcome(const QuorvelEngine::CombatResult& result);
    void OnAbortCombat(TransactionPtr);
    void OnAddPeril(Tile* tile, QuorvelEngine::Peril* peril);
    void TellKingsPerils();
    void OnTurnTakerEndTurn(QuorvelEngine::ITurnTaker*) { TellKingsPerils(); }
    void OnPerilsStart(PerilChallenge* challenge, TransactionPtr);
    void OnPerilsResolve(PerilChallenge* challenge, QuorvelEngine::PerilChallengeResult) {
        OnPerilsAbort(challenge);
    }
    void OnPerilsAbort(PerilChallenge*);
    void OnPerilsEnd(PerilChallenge* challenge, TransactionPtr);
    void OnPlayerTakePerilEffect(Creature* owner, Card* peril, Player* target);
    void TellOfChallenge(const PerilChallenge& challenge, std::string_view key);

    // The board.
    void OnCaptureSettlement(Tile*, QuorvelEngine::SettlementStateData* state,
                             QuorvelEngine::SettlementOwnerChangeSource, TransactionPtr);
    void OnTerroriseSettlement(Tile* tile, QuorvelEngine::SettlementStateData*, Creature* terroriser,
                               TransactionPtr);
    void OnUnterroriseSettlement(Tile* tile, Creature* rescuer, TransactionPtr);
    void OnFortifySettlement(Tile* tile, Creature* fortifier, TransactionPtr);
    void OnMoveEnd(Creature* mover, TransactionPtr);
    void OnSwapTile(Creature* mover, Creature* guard, TransactionPtr);
    void OnSpiritStoneSpawned(Tile* tile, Creature* spawner);
    void OnSpiritStoneCollected(Tile*, Creature* collector, TransactionPtr);

    // Creatures.
    void OnChangeStat(const StatsChange& change);
    void OnHurtByRot(Creature* victim);
    void OnHurtByPower(Creature* culprit, Creature* victim);
    void OnCostByRing(const StatsChange& change);
    void OnStealViaCard(Creature* stealer, const StatsChange& change, Creature* victim, Card*,
                        TransactionPtr);
    void OnTransferViaCard(Creature* stealer, const StatsChange& change, Creature* victim, Card*,
                           TransactionPtr);
    void OnStealViaLoadoutItem(Creature* stealer, const StatsChange& change, Creature* victim,
                               const QuorvelEngine::LoadoutItem* item, TransactionPtr);
    void OnStealStat(Creature* stealer, const StatsChange& change, Creature* victim, std::string_view key,
                     const QuorvelEngine::LoadoutItem* item = nullptr);
    void OnCorruptedStateChanged(Creature* subject, QuorvelEngine::Corrupted* status);
    void OnSpiritWalkerStateChanged(Creature* subject, QuorvelEngine::SpiritWalker* status);
    void OnStealthStateChanged(QuorvelEngine::Creature* subject, QuorvelEngine::Stealth* status);
    void OnLosePact(Hero* initiator, Hero* target, QuorvelEngine::PactEffect* ended);
    void OnCreatureBanished(Creature* banished, Hero* banisher, TransactionPtr);
    void OnSquireActivated(Creature* saved, Card* squire);
    void OnCreatureDeathBegin(Creature* dying, QuorvelEngine::CreatureHealthChangeSource, TransactionPtr);
    void OnCreatureDeathEnd(Creature* dead, TransactionPtr);
    bool HasPrestigeChanged(const Creature* hero, ResourceSource source);
    void OnAddNPC(QuorvelEngine::NPC* npc);
    void OnStartEncounter(QuorvelEngine::TileEncounter* encounter, TransactionPtr);
    void OnStartBaneTurn(QuorvelEngine::NPC* npc, QuorvelEngine::GameFlowTransactionPtr);

    // The King and his bounties.
    void OnPreCombat(Creature* attacker, Creature* defender);
    void TellOffence(Creature& hero, const QuorvelEngine::KingsDeclarationInfo& law);
    void OnApplyBounty(Hero* wanted);
    void OnSparedBounty(Hero* hero);
    void OnClaimBounty(Hero* wanted, Hero* killer, QuorvelEngine::BountyLevel level);
    void OnClearBounty(Hero* wanted, QuorvelEngine::BountyLevel level);
    void OnJusticeBounty(Hero* wanted);
    void OnKingsDeclarationBegin(QuorvelEngine::KingsDeclaration* declaration, TransactionPtr);
    void OnKingsDeclarationChosen(QuorvelEngine::KingsDeclaration* declaration, TransactionPtr);
    void OnKingsDeclarationAborted(QuorvelEngine::KingsDeclaration* declaration);

    // What is said.
    void OnCreatureVoiceOver(CreatureController* speaker, Hero* subject, const std::string& subtitleKey);
    void OnChatMessage(QuorvelEngine::PlayerId senderId, ChatMessage message,
                       QuorvelEngine::PlayerId targetId);
    void OnPlayerLeft(Player* leaver, VantleCommon::NetworkErrorCode error);

    struct LostCard {
        Creature* Loser;
        const Card* Lost;
        int SlotIndex;
    };

    StatusFeed& _feed;
    std::vector<LostCard> _lostCards;       // in this frame
    std::vector<std::string> _kingsPerils;  // the kinds of their tiles, until he has laid the last
    const Card* _fallenSquire = nullptr;
    const Card* _lastPlayed = nullptr;  // on a creature
    const Hero* _toldPowerOf = nullptr;
    bool _isRoutTold = false;
    QuorvelEngine::Creature* _fined = nullptr;    // for a guard, once the fight is over
    float _powerToldUntil = 0;                    // in Time::ScaledTime
    std::vector<const Creature*> _announceBanes;  // until their first turn
    std::vector<const Creature*> _claimed;        // whose bounty has been paid, until they are back
    std::vector<std::pair<const Creature*, ResourceSource>> _changedPrestige;
    Common::MessageRegister _messageRegister;
};

}  // namespace Veskaran::QuorvelVantle
