/*
 * Declares the game's own creature on top of BaseCreature, whose interface it fills in with a
 * hero, stats, effect managers, dice and a state. Calls often arrive through the base class; the
 * overrides carry out the shared rules and then tell subscribers by message. Where a step takes
 * time it carries a transaction, and completing that, rather than returning from the method, lets
 * the flow go on. Two values describe the state: _creatureState follows the rules, while
 * _isTakingDamage belongs to this peer's screen. The raw pointers start out null, so the creature
 * must be constructed or loaded in full before normal use.
 */
#pragma once

#include "common/core/OrderedMap.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/creatures/BaseCreature.h"

namespace Veskaran::QuorvelEngine {

// The declarations below need just pointers and references to these types, so their headers stay
// out. Code that calls into them must include them itself, as CreatureCombat.cpp does for the two
// managers.
class CreatureStatusEffectManager;
class SpecialStatusManager;
struct CreatureSkin;
struct StatsConfig;

// A creature in play: the creature of a hero, or one that no player controls (NPC). It announces everything
// that can be seen of it, and waits for the views where a message carries a transaction.
class Creature : public BaseCreature {
public:
    // Each message passes itself as the first template argument, which keeps messages with the
    // same signature, such as RerollDice and RollExplodes, apart as types. The second argument
    // fixes the parameters of Send, which can take a LogTag after them. Nesting them here lets a
    // message share its name with a method: Message::BowStrike and Creature::BowStrike are
    // different things.
    struct Message {
        // Moving.

        // Nobody but a subscriber completes the transaction, which ends the move.
        struct MoveStart : Common::IMessage<MoveStart, void(Creature* creature, CreatureMoveType moveType,
                                                            TransactionPtr transaction)> {};
        struct MoveEnd : Common::IMessage<MoveEnd, void(Creature* creature, TransactionPtr transaction)> {};
        struct SnapPosition
            : Common::IMessage<SnapPosition, void(Creature* creature, TransactionPtr transaction)> {};
        // Nobody but a subscriber completes the two transactions, the move's first.
        struct Routed
            : Common::IMessage<Routed, void(Creature* creature, Pos towardPos, TransactionPtr moveTransaction,
                                            TransactionPtr networkTransaction)> {};
        struct SwapTile : Common::IMessage<SwapTile, void(Creature* swapper, Creature* target,
                                                          TransactionPtr transaction)> {};
        struct ApplyTileEffect : Common::IMessage<ApplyTileEffect, void(Creature* creature, Tile* tile,
                                                                        TransactionPtr transaction)> {};
        struct SanctifiedWardsActivated
            : Common::IMessage<SanctifiedWardsActivated, void(Creature* creature)> {};
        struct PurgeRot : Common::IMessage<PurgeRot, void(Creature* creature)> {};

        // Combat, dice and perils.

        struct PreCombat : Common::IMessage<PreCombat, void(Creature* attacker, Creature* defender)> {};
        // Sent once the combat config is stored and the state is Combat, so a subscriber can
        // already read the dice config and the combat role.
        struct CombatBegin : Common::IMessage<CombatBegin, void(Creature* creature)> {};
        // Sent before the combat config is dropped. A subscriber that needs the creature's dice
        // config or combat role must read it while handling this message, because both pointers
        // are cleared right afterwards.
        struct CombatEnd : Common::IMessage<CombatEnd, void(Creature* creature, CombatResult* result)> {};
        // Sent when the status effects and the hero have handled the result, but before
        // UpdateStatusEffects runs on the creature.
        struct ProcessPostCombatEffects
            : Common::IMessage<ProcessPostCombatEffects, void(Creature* creature, CombatResult* result)> {};
        // Tells of a copy that has been made, not of the decision to make one: OnCopyCombatItem
        // sends it after handing the item to the status effect manager.
        struct CopyCombatItem : Common::IMessage<CopyCombatItem, void(Creature* copier, Card* card)> {};
        struct ActivatedSquire
            : Common::IMessage<ActivatedSquire, void(Creature* savedCreature, Card* squireCard)> {};
        // Completing the damage transaction deals the damage.
        struct BowStrike : Common::IMessage<BowStrike, void(Creature* striker, Creature* target,
                                                            TransactionPtr stateTransaction,
                                                            TransactionPtr damageTransaction)> {};
        struct CannoneerShoot : Common::IMessage<CannoneerShoot, void(Creature* cannoneer, Creature* target,
                                                                      TransactionPtr stateTransaction,
                                                                      TransactionPtr damageTransaction)> {};
        struct NinjaStealth : Common::IMessage<NinjaStealth, void(Creature* creature, PhaseType phase,
                                                                  TransactionPtr transaction)> {};
        struct PerilChallengeBegin : Common::IMessage<PerilChallengeBegin, void(Creature* creature)> {};
        struct RollDiceEarly : Common::IMessage<RollDiceEarly, void(Creature* creature)> {};
        struct RerollDice : Common::IMessage<RerollDice, void(Creature* creature)> {};
        struct RollExplodes : Common::IMessage<RollExplodes, void(Creature* creature)> {};
        struct StartCardBurning
            : Common::IMessage<StartCardBurning, void(Creature* creature, CardBurnContext context)> {};
        struct CompleteCardBurning
            : Common::IMessage<CompleteCardBurning, void(Creature* creature, CardBurnContext context)> {};

        // Equipment.

        struct EquipCard : Common::IMessage<EquipCard, void(Creature* creature, Card* card, int slotIndex,
                                                            TransactionPtr transaction)> {};
        struct PrepareToUnequipCard
            : Common::IMessage<PrepareToUnequipCard, void(Creature* creature, Card* card)> {};
        struct UnequipCard : Common::IMessage<UnequipCard, void(Creature* creature, Card* card,
                                                                UnequippedCardDestination destination,
                                                                int slotIndex, TransactionPtr transaction)> {
        };
        struct FickleCardLeft : Common::IMessage<FickleCardLeft, void(Creature* creature, Card* card)> {};

        // State and death.

        struct CreatureStateChanged
            : Common::IMessage<CreatureStateChanged,
                               void(Creature* creature, QuorvelEngine::CreatureState state)> {};
        struct RevealTemporarily
            : Common::IMessage<RevealTemporarily, void(Creature* creature, Player* player)> {};
        struct PreDeathBegin : Common::IMessage<PreDeathBegin, void(Creature* creature)> {};
        // Nobody but a subscriber completes the transaction, which ends the death.
        struct DeathBegin : Common::IMessage<DeathBegin, void(Creature* creature,
                                                              CreatureHealthChangeSource healthChangeSource,
                                                              TransactionPtr transaction)> {};
        struct DeathEnd : Common::IMessage<DeathEnd, void(Creature* creature, TransactionPtr transaction)> {};
        struct Banished
            : Common::IMessage<Banished, void(Creature* creature, QuorvelEngine::Hero* banishingHero,
                                              TransactionPtr transaction)> {};
    };

    // The hero may be null, for a creature that no player controls. Code that works for both kinds
    // has to test for it first, as the combat methods do with BaseHero().
    Creature(CreatureType creatureType, QuorvelEngine::Hero* hero,
             const QuorvelEngine::CreatureConfig* creatureConfig, Pos startPos,
             QuorvelEngine::InstanceId instanceId, TileEncounterStates encounterStates);
    // Overrides a virtual destructor, so deleting a creature through a BaseCreature pointer runs
    // this one too.
    ~Creature() override;

    // In this order: Init after construction, Setup when it enters the board, Reset when it leaves the match.
    void Init(const StatsConfig& statsConfig, GameDatabaseAssetId skinAssetId);
    void Setup();
    virtual void Reset();

    // Lets code that holds a BaseCreature get at the Creature behind it without a cast.
    Creature* RealCreature() override { return this; }
    // Null for creatures that no player controls.
    QuorvelEngine::Hero* Hero() const { return _hero; }
    // In this class a getter with the name of its type hides that type. That is why the types are
    // written with QuorvelEngine:: in front; a new member that uses one of them needs the same.
    QuorvelEngine::CreatureStats* CreatureStats() const { return _creatureStats; }
    QuorvelEngine::SpecialStatusManager* SpecialStatusManager() const { return _specialStatusManager; }
    // Defined in a source file because the field has the type StatusEffectManager: getting from
    // there to the derived class takes its full definition, and this header has just the forward
    // declaration.
    QuorvelEngine::CreatureStatusEffectManager* CreatureStatusEffectManager() const;
    QuorvelEngine::BaseHero* BaseHero() const override;
    QuorvelEngine::BaseCreatureStats* BaseCreatureStats() const override;
    QuorvelEngine::StatusEffectManager* StatusEffectManager() const override { return _statusEffectManager; }
    // The conversion to the base class needs the full definition of SpecialStatusManager, so this
    // cannot be written inline here.
    QuorvelEngine::BaseSpecialStatusManager* BaseSpecialStatusManager() const override;

    // Null without a player and for a creature that takes no turns.
    virtual ITurnTaker* TurnTaker() const;
    virtual QuorvelEngine::TurnTakerId TurnTakerId() const;
    QuorvelEngine::TurnState TurnState() const override;
    void SetTurnState(QuorvelEngine::TurnState turnState) override;
    bool IsLocalNetworkPlayer() const override;
    bool IsLocalHumanPlayer() const override;

    // The creature's state by the rules, alike on every peer.
    QuorvelEngine::CreatureState CreatureState() const { return _creatureState; }
    // Sets the state that the rules go by. As it has to be alike on every peer, the call belongs
    // in code that runs on all of them, such as OnBeginCombat, and not in a view.
    void SetCreatureState(QuorvelEngine::CreatureState state);
    bool IsIdle() const { return _creatureState == QuorvelEngine::CreatureState::Idle; }
    bool Busy() const;
    // Asks Busy and not IsShownBusy, so a loss of Health still showing on one screen does not by
    // itself change the answer there.
    virtual bool Interactable() const { return !Busy(); }

    // The state for the views alone. It is TakingDamage for as long as this peer's screen shows a loss of
    // Health, which each screen does for its own while.
    QuorvelEngine::CreatureState ShownState() const;
    // The flag alone is enough. With _creatureState at Idle and _isTakingDamage true, IsIdle() and
    // IsShownBusy() both return true, so rules should ask the former kind of question and views
    // this one.
    bool IsShownBusy() const { return _isTakingDamage || Busy(); }
    // The state behind this pair is a bool and not a counter, so it cannot tell how many losses
    // are showing at once. As long as it is true, the creature counts as shown busy.
    virtual void StartTakingDamage();
    virtual void EndTakingDamage();

    // The action points of a turn in that phase as things stand, outside the creature's own turn.
    int ActionPointsInTurnOf(PhaseType phase) const;

    // Starts out null, so callers must be ready for a creature that has no encounter.
    TileEncounter* CurrentTileEncounter() const { return _currentTileEncounter; }
    // The flow that prepares its turn taker's next action; its next encounter completes it.
    const GameFlowTransactionPtr& OnStartTileEncounter() const { return _onStartTileEncounter; }
    // The getter above returns a reference to the member and not a copy. A caller that still needs
    // the old transaction after this call must have copied it before.
    void SetOnStartTileEncounter(GameFlowTransactionPtr transaction);
    // The creature has started to act: the flow that waited for it is over.
    void CompleteOnStartTileEncounter();

    // For the views.
    GameDatabaseAssetId SkinAssetId() const { return _skinAssetId; }
    std::string PortraitSpriteName() const;
    std::string ChatPortraitSpriteName() const;
    std::string CombatAtlasName() const;
    std::string CombatWithHeroPowerAtlasName() const;
    bool CombatWithHeroPowerAtlasIsIdleOnly() const;
    bool IsConcealedToLocalPlayer() const;
    bool IsVisibleToLocalPlayer(bool checkStealthActiveOnCurrentTile = false) const;
    bool WouldBeVisibleToLocalPlayer(PhaseType phase) const;
    void RevealTemporarilyTo(Player* player);

    void AddSpecialStatusesToAdjacentCreature(Creature* creature) override;

    // Equipment.

    bool HasCardEquipped(GameDatabaseAssetId cardAssetId) const;
    void EquipCard(Card* card, const StatChangeInfo& statPaidInfo,
                   const PrecalculatedEffects& precalculatedEffects, int slotIndex,
                   TransactionPtr onCompleteTransaction) override;
    void UnequipCard(Card* card, UnequippedCardDestination destination,
                     TransactionPtr unequipTransaction) override;
    void ActivateSquire(Card* squireCard) override;

    // Cards and perils.

    void TakePerilEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                         const PrecalculatedEffects& precalculatedEffects,
                         CardEffectTransactionPtr onCompleteTransaction, TileEncounter* perilTileEncounter,
                         int perilFailAmount) override;
    bool IsInPeril() const override;
    void OnBeginPerilChallenge(BaseDiceRollConfig* diceRollConfig) override;

    // Death. Kill raises an event; the death begins when it is processed.

    void Kill(CreatureHealthChangeSource healthChangeSource) override;
    void OnCreatureKill(TransactionPtr transaction, CreatureHealthChangeSource healthChangeSource);
    void BeginDeath(bool processEffects, std::function<void()> onComplete,
                    CreatureHealthChangeSource healthChangeSource) override;
    void EndDeath(std::function<void()> onComplete) override;
    void Banished(QuorvelEngine::BaseHero* hero, TransactionPtr banishTransaction) override;

    // Combat and dice.

    bool IsInCombat() const override;
    // OnEndCombat gets the whole CombatResult but does not write this value itself; it has to be
    // passed in through the setter. Until then it is None.
    CombatantResult LastCombatResult() const { return _lastCombatResult; }
    void SetLastCombatResult(CombatantResult result) { _lastCombatResult = result; }
    DiceRollConfig* CurrentDiceRollConfig() const { return _currentDiceRollConfig; }
    // Gives shared code the same pointer that CurrentDiceRollConfig() returns with its full type.
    // It is null after ClearCombatConfig, so test it outside a roll.
    BaseDiceRollConfig* CurrentBaseDiceRollConfig() const override;
    void SetCurrentBaseDiceRollConfig(BaseDiceRollConfig* diceRollConfig) override;

    // Called on the attacker, and handles the copying of items for both sides. Calling it on the
    // defender as well would give each side a second copy.
    void PreCombat(Creature* defender, TransactionPtr networkEventProcessedTransaction) override;
    // Copying takes two steps. This one raises a network event with the ids of both creatures and
    // the item and changes nothing here; OnCopyCombatItem then does the copying.
    void CopyCombatItem(BaseCreature* targetCreature, Card* item) override;
    void OnCopyCombatItem(Card* item) override;
    // The outcome comes through handleCombatResultAction and not as a return value, so whatever
    // depends on it belongs in that function.
    void StartCombat(Creature* defender,
                     std::function<void(CombatResult*)> handleCombatResultAction) override;
    CombatConfig* CreateCombatConfig(CombatRole combatRole, CombatantType combatantType, bool isRollAuthority,
                                     BaseCreature* opponent, PhaseType phase, bool ambushed) override;
    // Has to run before SetCombatStat, which writes to the config stored here. It also breaks the
    // creature's stealth.
    void OnBeginCombat(CombatConfig* combatConfig) override;
    // Drops the config but does not itself take the creature out of the Combat state; ResetCombat
    // does that as a separate step.
    void OnEndCombat(CombatResult* result) override;
    void ProcessPostCombatEffects(CombatResult* result) override;
    void ResetCombat() override;
    // The way out of a combat that has no result: it clears the config and leaves the Combat state
    // in one call, without sending CombatEnd.
    virtual void AbortCombat();
    // The transaction passed in is for the animation. The damage has another one, made inside, so
    // the two can complete at different moments.
    void BowStrike(BaseCreature* target, TransactionPtr animationTransaction) override;
    void NinjaStealth(PhaseType phase, TransactionPtr animationTransaction);

    void ResolveDie(QuorvelEngine::InstanceId dieInstanceId, bool exploded, DiceSymbol symbol,
                    TransactionPtr dieResolvedTransaction);
    void RollDiceEarly();
    void RerollDice();
    void RollExplodes();
    void StartCardBurning(CardBurnContext context) override;
    void CompleteCardBurning(CardBurnContext context) override;

    // Moving and tiles.

    CreatureMoveType DefaultMoveType() const override;
    void StartTileEncounterAction(Tile* tile);
    void StartTileEncounter(TileEncounter* tileEncounter) override;
    void EndTileEncounter() override;
    void DeductActionPointsFromAction() override;
    bool CheckMoveTo(Tile* tile) const override;
    void BeginMove(Pos newPos, CreatureMoveType moveType, TransactionPtr moveCompleteTransaction) override;
    void EndMove(TransactionPtr moveCompleteTransaction) override;
    void SnapPosition(Pos newPos, bool visualize);
    void SwapTile(Creature* target, QuorvelEngine::InstanceId tileEncounterInstanceId,
                  TransactionPtr networkEventProcessedTransaction) override;
    void Teleport(Tile* tile) override;
    void SpawnSpiritStone(Tile* tile) override;
    using BaseCreature::PushbackSync;
    // This override would hide any other PushbackSync overloads of the base class; the using
    // declaration above keeps them callable on a Creature.
    bool PushbackSync(std::vector<Pos> pushbackPositions, Pos preferredPos, CreatureMoveType moveType,
                      TileEncounter* parentTileEncounter, bool shouldRout) override;
    void Rout(const std::vector<Pos>& validRoutPositions, TileEncounter* parentTileEncounter) override;
    void Routed(Pos towardPos, TransactionPtr moveTransaction, TransactionPtr networkTransaction) override;

    void ApplyTileEnterEffects(Tile* tile, int actionPointsSpent,
                               TransactionPtr completeTransaction) override;
    void CollectSpiritStone(Tile* stoneCircleTile, TransactionPtr completeTransaction) override;
    void RotConvertedToDamage() override;
    void SanctifiedWardsActivated() override;
    void SanctifiedWardsProtectTriggered() override;
    void UnterroriseSettlement(Tile* tile, TransactionPtr rescueTransaction) override;
    void TerroriseSettlement(Tile* tile, SettlementOwnerChangeSource source,
                             TransactionPtr terroriseTransaction) override;
    void FortifySettlement(Tile* tile, SettlementFortificationType fortificationType,
                           TransactionPtr fortifyTransaction) override;
    void UnfortifySettlement(Tile* tile, TransactionPtr unfortifyTransaction) override;

    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

    virtual std::string ToString() const;

protected:
    // Leaves the raw pointers below null, so the stats, the managers and the hero cannot be used
    // until loading has filled them in. Being protected, it keeps outside code from making such an
    // incomplete creature.
    Creature() = default;  // for a saved match

    // Runs once the creature is complete, at its set-up or after loading.
    virtual void InitMessageRegister();
    virtual void OnPhaseChange(PhaseType phase, bool applyGameplayEffects);

    // Protected, so that derived classes can subscribe through it in their own
    // InitMessageRegister. That method must not be called from the constructor, where a virtual
    // call does not reach the override of a derived class.
    Common::MessageRegister _messageRegister;

private:
    void InitSpecialStatuses();
    void AddMissingSpecialStatuses();
    void EquipStartingCards();
    void EquipStartingLoadoutItems();
    void EquipToSlot(Card* card, int slotIndex, TransactionPtr onCompleteTransaction);
    void GiveBackUnequippedCard(Card* card, UnequippedCardDestination destination);
    // Takes the rules state and the screen's damage flag together, because what the views see
    // depends on both.
    void Show(QuorvelEngine::CreatureState state, bool isTakingDamage);
    // The argument is the state being left, not the one to enter: ResetCombat and AbortCombat both
    // pass Combat.
    void ReturnToIdleFrom(QuorvelEngine::CreatureState state);
    void RestoreEquippedCards();

    QuorvelEngine::Hero* _hero = nullptr;
    GameDatabaseAssetId _skinAssetId;
    // Points to const data, so the creature can read its skin but not alter it.
    const CreatureSkin* _skin = nullptr;
    QuorvelEngine::CreatureStats* _creatureStats = nullptr;
    QuorvelEngine::StatusEffectManager* _statusEffectManager = nullptr;
    // Not owned. OnBeginCombat takes it from the CombatConfig, and ClearCombatConfig sets it to
    // null without deleting anything.
    DiceRollConfig* _currentDiceRollConfig = nullptr;
    QuorvelEngine::SpecialStatusManager* _specialStatusManager = nullptr;
    // Holds asset ids because a pointer to an item would mean nothing after a match is loaded
    // again.
    std::vector<GameDatabaseAssetId> _serializedLoadoutItemAssetIds;
    // The slot of each equipped card, in the order in which they were equipped.
    Common::OrderedMap<QuorvelEngine::InstanceId, int> _serializedEquippedCardSlots;
    CombatantResult _lastCombatResult = CombatantResult::None;
    QuorvelEngine::CreatureState _creatureState = QuorvelEngine::CreatureState::Idle;
    // Must stay apart from _creatureState. Screens show a loss of Health for different lengths of
    // time, so a single shared value would make the rules state differ between peers.
    bool _isTakingDamage = false;
    GameFlowTransactionPtr _onStartTileEncounter;
    TileEncounter* _currentTileEncounter = nullptr;

    SAVED_CLASS(Creature)
};

}  // namespace Veskaran::QuorvelEngine
