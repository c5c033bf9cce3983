#pragma once

#include <deque>
#include <map>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "client/hud/feed/CardOutcome.h"
#include "common/messaging/MessageRegister.h"
#include "engine/board/BoardEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"
#include "net/ChatMessage.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
class Card;
class CombatResult;
class Creature;
class CreatureStatsChange;
class Hero;
class ITurnTaker;
class PerilChallenge;
class PersistentEffect;
class Player;
class Quest;
class Tile;
class TileEncounter;
struct PlayedCardData;
class SettlementStateData;
}

namespace Veskaran::QuorvelVantle {

class CommEntryController;

// A short stack of cards at the side of the screen for fights, cards played, deaths, bounties and chat. They
// enter one after another, and wait out a fight, a peril, or a page; what a player says waits only for what
// fills the screen. What has grown old meanwhile is left to the log, unless it concerns the player.
class CommsController : public Vantle::SceneBehaviour {
public:
    int MaxDisplayableEntries = 5;
    int MaxHurriedEntries = 2;   // while the player fast-forwards; what concerns him keeps its usual room
    float MaxStackHeight = 224;  // of the older ones
    Vantle::Prefab GeneralMessageEntryTemplate, CardMessageEntryTemplate, HeroDeathMessageEntryTemplate,
        HeroDisconnectEntryPanelTemplate, ChatMessageEntryTemplate, CombatMessageEntryTemplate,
        JournalUpdatedEntryTemplate;
    Vantle::WeakReference<Vantle::Transform> ChatMessageAnchor;
    TweenConfig SlideTweenConfig;
    Vantle::Vector3 SlideTweenOffset{50, 0, 0};  // at the end of the match
    FMODAudioEvent JournalEntryUpdatedSound;
    Vantle::Prefab GuardHint;  // for whoever has killed one in self-defence

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnChatMessage(QuorvelEngine::PlayerId senderId, ChatMessage message,
                       QuorvelEngine::PlayerId targetId);
    void OnConvertPlayerToAI(QuorvelEngine::PlayerId seat);
    void OnDeathBegin(QuorvelEngine::Creature* creature, QuorvelEngine::CreatureHealthChangeSource,
                      QuorvelEngine::TransactionPtr);
    void OnCombatEnd(QuorvelEngine::CombatResult* result);
    void OnPlayCardOnCreature(QuorvelEngine::ITurnTaker*, QuorvelEngine::Card* played,
                              QuorvelEngine::Creature* target, QuorvelEngine::TransactionPtr);
    void OnPlayCardOnTile(QuorvelEngine::ITurnTaker* from, QuorvelEngine::Card* played,
                          QuorvelEngine::Tile* tile, QuorvelEngine::TransactionPtr);
    void OnCardPlayed(QuorvelEngine::PlayedCardData* played, QuorvelEngine::TransactionPtr,
                      QuorvelEngine::TransactionPtr);
    void OnRecurringEffectTriggered(QuorvelEngine::PersistentEffect* effect,
                                    QuorvelEngine::Creature* affected, QuorvelEngine::Creature* source);
    void OnClaimBounty(QuorvelEngine::Hero* hero, QuorvelEngine::Hero* killer, QuorvelEngine::BountyLevel);
    void OnJusticeBounty(QuorvelEngine::Hero* hero);
    void OnClearBounty(QuorvelEngine::Hero* hero, QuorvelEngine::BountyLevel);
    void OnSettlementCaptured(QuorvelEngine::Tile*, QuorvelEngine::SettlementStateData* state,
                              QuorvelEngine::SettlementOwnerChangeSource, QuorvelEngine::TransactionPtr);
    void OnSettlementTerrorised(QuorvelEngine::Tile*, QuorvelEngine::SettlementStateData* state,
                                QuorvelEngine::Creature* terroriser, QuorvelEngine::TransactionPtr);
    void TellOfLostSettlement(const QuorvelEngine::Tile& lost, QuorvelEngine::Creature& taker);
    void OnTileEncounterEnd(QuorvelEngine::TileEncounter* encounter, QuorvelEngine::TransactionPtr);
    void OnCardStolen(QuorvelEngine::Player* thief, QuorvelEngine::Card* stolen,
                      QuorvelEngine::Player* victim);
    void OnEquipCard(QuorvelEngine::Creature* wearer, QuorvelEngine::Card* gained, int slotIndex,
                     QuorvelEngine::TransactionPtr);
    void OnUnequipCard(QuorvelEngine::Creature* wearer, QuorvelEngine::Card* lost,
                       QuorvelEngine::UnequippedCardDestination, int, QuorvelEngine::TransactionPtr);
    void TellOfLostCard(QuorvelEngine::Creature& taker, const QuorvelEngine::Card& lost);
    void OnChangeStats(const QuorvelEngine::CreatureStatsChange& change);
    void OnGuardKilled(const QuorvelEngine::CreatureStatsChange& price);
    void OnChangeSpiritStones(const QuorvelEngine::CreatureStatsChange& change);
    void OnSpawnQuest(QuorvelEngine::Quest* quest, QuorvelEngine::TransactionPtr);
    void OnCompleteQuest(QuorvelEngine::Quest* quest);
    void OnJournalUpdated(QuorvelEngine::Quest* quest, std::string_view message);
    void OnGameEnd();

    static bool IsScreenFilled();
    static bool IsFightOn();
    void ForgetOldNews();
    bool GivesWayToLesson();
    // A new card at the end of the queue, to be filled in.
    CommEntryController& QueueUpNextCommEntry(const Vantle::Prefab& entryTemplate);
    CommEntryController& QueueGeneral(std::string_view message, QuorvelEngine::Creature& first,
                                      QuorvelEngine::Creature* second = nullptr);
    // A card's name, and what it did to whom.
    void QueueCard(std::string_view name, std::string_view meaning, QuorvelEngine::Creature& source,
                   QuorvelEngine::Creature* target, bool hasTargetDied);
    bool MayBeTakenBack(const CommEntryController& entry) const;
    // The card's notice tells them in their place. Returns what its meaning leaves out.
    std::string TakeOverLosses(const QuorvelEngine::Card& cause, std::string_view meaning);
    void AnimateNewCommEntry(CommEntryController& entry);
    bool IsMoving() const;
    bool HasRoom() const;
    void MakeRoom();
    // Each with the way that it has to go.
    std::vector<std::pair<CommEntryController*, Vantle::Vector3>> OutOfPlace() const;
    void PutAway(bool isForReturnKept = false);
    void GiveWay();
    void CloseGaps();

    std::deque<Vantle::WeakReference<CommEntryController>> _visibleEntries, _pendingEntries;  // oldest first
    std::map<QuorvelEngine::PlayerId, Vantle::WeakReference<CommEntryController>> _lastWords;
    std::map<QuorvelEngine::PlayerId, std::string> _leavers;  // who had each seat before its computer
    Vantle::Tween _tweenFlow;
    CardOutcome _outcomeOfCard;
    std::string _outcomeOfFight;  // in place of the usual words
    struct Loss {
        const QuorvelEngine::Card* Cause;
        QuorvelEngine::CreatureStatsType Type;
        int Amount;
        Vantle::WeakReference<CommEntryController> Entry;
    };
    std::vector<Loss> _losses;  // by the card that is taking effect
    bool _isGuardHintDue = false;
    int _timesToldOfGuards = 0;
    Common::MessageRegister _chatMessages, _messageRegister;  // chat outlasts the match

    SAVED_RECORD(CommsController)
};

}  // namespace Veskaran::QuorvelVantle
