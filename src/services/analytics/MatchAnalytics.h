/*
 * Declares the listener that follows one match and turns what the engine announces into analytics
 * events. The handlers take the engine's arguments and, as the inline ones show, pass them to a
 * Record helper with the value that tells the case apart, so one helper serves several
 * announcements. The controller and the session are held by reference and must outlive this
 * object.
 */
#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/TransactionPtr.h"
#include "engine/events/EventEnums.h"
#include "services/analytics/AnalyticsEvent.h"

namespace Veskaran::Analytics {

// A declaration is enough here, because the class only keeps a reference to the controller.
class AnalyticsController;

// Parameters::Set writes an enumeration by name, so renaming a value of an enumeration that is
// sent changes what the service receives.
ENUM(BountyTypes, int, Applied, Cleared, Claimed)
ENUM(CardPlayedTypes, int, AsPeril, ToHero, ToCreature, ToSelf, ToTile, Equipped, Burned)
ENUM(GameStateAchievedEventType, int, GameStarted, Corrupted, SpiritWalker, ThreeItems, ThreeFollowers,
     Prestige5, Prestige10, Prestige15, Prestige20, FinalQuestReached, FinalQuestComplete, GameWon, GameLost)
ENUM(PerilTypes, int, Encountered, Passed, Failed, KilledBy)
ENUM(SettlementOwnershipEventTypes, int, Captured, Lost)
ENUM(SettlementVisitEventTypes, int, Unclaimed, Terrorised, ClaimedBySelf, ClaimedByOtherHero)

// Turns what the rules of one match announce into events. It only reads, and accepts no transaction.
class MatchAnalytics {
public:
    using Hero = QuorvelEngine::Hero;

    MatchAnalytics(AnalyticsController& controller, SessionAnalytics& session);

    void OnHeroPowerActivated(const Hero& hero);

private:
    using Card = QuorvelEngine::Card;
    using Creature = QuorvelEngine::Creature;
    using ITurnTaker = QuorvelEngine::ITurnTaker;
    using Player = QuorvelEngine::Player;
    using Quest = QuorvelEngine::Quest;
    using Tile = QuorvelEngine::Tile;
    using Transaction = QuorvelEngine::TransactionPtr;
    using OwnerChange = QuorvelEngine::SettlementOwnerChangeSource;

    // About a player or a creature.
    template <class Subject>
    CreatureEvent& Record(EventType type, const Subject* subject);
    template <class Subject>
    void RecordMilestone(const Subject* subject, GameStateAchievedEventType milestone);
    AnalyticsEvent& RecordCard(const Player* player, const Card& card, CardPlayedTypes how);
    // The target stays null for a play that isn't aimed at a creature, as in OnPlayCardOnTile.
    void RecordPlay(ITurnTaker& cardPlayer, const Card& card, CardPlayedTypes how,
                    const Creature* target = nullptr);
    void RecordOwnership(const Hero* hero, SettlementOwnershipEventTypes change, OwnerChange source);
    // The holder stays null when a bounty is applied or cleared, since only one hero is involved
    // then.
    void RecordBounty(const Hero& hero, BountyTypes type, const Hero* holder = nullptr);

    void OnStart(Transaction);
    // The prologue has no transaction to hand over, so OnStart must not count on getting one.
    void OnStartPrologue() { OnStart(nullptr); }
    void OnContinue();
    void OnEnd();
    void OnEndPrologue() { OnEnd(); }
    void OnStartTurn(Player* player, Transaction);
    void OnEndTurn(Player* player);
    void OnPhaseEnd();
    void OnDetectedNMA(QuorvelEngine::NMAType type, std::string eventName, std::string reason);

    void OnAddCardToHand(Player* player, Card* card, QuorvelEngine::CardDisplayState,
                         QuorvelEngine::CardSource source);
    // The card is dereferenced and must exist, while the player is passed on as a pointer.
    void OnBurnCard(Player* player, Card* card) { RecordCard(player, *card, CardPlayedTypes::Burned); }
    void OnEquipCard(Player* player, Card* card);
    void OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target);
    // The announcement carries only the player and the card, so the kind of play is fixed when the
    // handler is chosen. OnPlayCardOnTile<CardPlayedTypes::ToTile>, for instance, records ToTile.
    // Both pointers are dereferenced and must not be null.
    template <CardPlayedTypes How>
    void OnPlayCardOnTile(ITurnTaker* cardPlayer, Card* card) {
        RecordPlay(*cardPlayer, *card, How);
    }

    void OnCombatResult(QuorvelEngine::CombatResult* result);
    void OnPerilEnd(QuorvelEngine::PerilChallenge* challenge);
    void OnDeathBegin(Creature* creature);
    void OnSpawn(QuorvelEngine::NPC* npc);
    void OnSpawnQuest(Quest* quest);
    void OnResolveQuest(Quest* quest);

    void OnMoveEnd(Creature* creature);
    void OnSettlementCaptured(Tile*, QuorvelEngine::SettlementStateData* state, OwnerChange source);
    void OnSettlementReleased(Tile*, QuorvelEngine::SettlementStateData* state, OwnerChange source);

    void OnCorruptedChanged(Creature* creature);
    void OnSpiritWalkerChanged(Creature* creature);
    void OnChangePrestige(const QuorvelEngine::CreatureStatsChange& change);
    void OnApplyBounty(Hero* hero) { RecordBounty(*hero, BountyTypes::Applied); }
    void OnClearBounty(Hero* hero) { RecordBounty(*hero, BountyTypes::Cleared); }
    // Both heroes have the same type, so the compiler can't notice a swap. The holder comes first
    // here but last in RecordBounty.
    void OnClaimBounty(Hero* holder, Hero* claimer);

    AnalyticsController& _controller;
    SessionAnalytics& _session;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::Analytics
