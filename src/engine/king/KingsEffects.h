#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "common/saving/Saved.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/cards/PrecalculatedEffect.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/quests/QuestEnums.h"

namespace Veskaran::QuorvelEngine {

// Puts the effect of the King's declaration into force on every peer, shows it target by target, repeats its
// night part and takes it back when the next declaration comes. What each effect does stands in the table of
// KingsEffectRules.
class KingsEffects {
public:
    using Effect = KingsDeclarationEffect;
    using ApplyAction = std::function<void(TransactionPtr)>;

    struct Message {
        // The effect is about to be equipped; completing the transaction equips it on every peer.
        struct PrepareToApplyEffect
            : Common::IMessage<PrepareToApplyEffect,
                               void(const KingsDeclarationInfo* declaration, TransactionPtr transaction)> {};
        struct ApplyEffect : Common::IMessage<ApplyEffect, void(const KingsDeclarationInfo* declaration,
                                                                TransactionPtr transaction)> {};
        struct RemoveEffect : Common::IMessage<RemoveEffect, void(const KingsDeclarationInfo* declaration,
                                                                  TransactionPtr transaction)> {};
        // One step of the effect is about to be applied at a place, perhaps to a creature.
        struct PrepareToApplyEffectInSequence
            : Common::IMessage<PrepareToApplyEffectInSequence,
                               void(Pos focusPos, Creature* creature, TransactionPtr transaction)> {};
        struct ApplyEffectInSequence
            : Common::IMessage<ApplyEffectInSequence, void(Creature* creature, TransactionPtr transaction)> {
        };
        struct ApplySequenceComplete : Common::IMessage<ApplySequenceComplete, void()> {};
        struct BeginKingsDecNightPhase
            : Common::IMessage<BeginKingsDecNightPhase,
                               void(TransactionPtr nightPhaseComplete, TransactionPtr nightPhaseStart)> {};
        struct BeginKingsDecNightPhaseSequence
            : Common::IMessage<BeginKingsDecNightPhaseSequence,
                               void(const KingsDeclarationInfo* declaration)> {};
        struct EndKingsDecNightPhaseSequence : Common::IMessage<EndKingsDecNightPhaseSequence, void()> {};
        struct EndKingsDecNightPhase
            : Common::IMessage<EndKingsDecNightPhase, void(TransactionPtr transaction)> {};
    };

    // The declaration equipped last, until it is removed.
    const PrecalculatedEffect& CurrentPrecalculatedEffect() const { return _currentPrecalculatedEffect; }

    // Day.
    void EquipKingsDeclarationEffect(const KingsDeclarationInfo* kingsDec,
                                     const PrecalculatedEffect& precalculatedEffect,
                                     TransactionPtr applyEffectCompleteTransaction,
                                     TransactionPtr prepareToApplyEffectTransaction);
    void OnEquipKingsDeclarationEffect();
    bool IsEquippingEffect() const { return _equipTransaction != nullptr; }
    // Completed together with the equip that runs.
    void AddEquipFinishedTransaction(TransactionPtr equipFinishedTransaction);

    // Night.
    void OnStartKingsDeclarationNightPhase(TransactionPtr equipEffectCompleteTransaction,
                                           TransactionPtr startEquipEffectTransaction);
    void OnEquipKingsDeclarationNightPhaseEffect();
    void OnCompleteKingsDeclarationNightPhase(TransactionPtr completeTransaction);

    // The steps of an effect, applied one after another on all peers alike. An action that starts something
    // longer hands its transaction to it.
    void AddApplySequenceElement(ApplyAction applyAction, Pos focusPos, Creature* creature = nullptr);
    void StartApplySequence(TransactionPtr onCompleteTransaction);
    void ApplyNextEffect();
    void OnApplyKingsDeclarationEffectInSequence(TransactionPtr networkEventProcessedTransaction);
    // One step for each card.
    void PlayCardsFromList(const std::vector<KingCardPlayInfo>& kingCardPlayInfoList);

    // Takes back what the last declaration left in force.
    void RemoveLastEffect(TransactionPtr removeCompleteTransaction);

    // On the peer that chooses: fixes everything about the declaration that is left to chance.
    static PrecalculatedEffect PrecalculateKingsDecResult(const KingsDeclarationInfo& declaration);
    // Every change of a stat by a declaration names the declaration as its source.
    static void ChangeStat(const Creature& creature, CreatureStatsType statType, int amount);

    void ProcessKingTurnEnded() { _applyEffectSequenceList.clear(); }
    void Reset() { _messageRegister.Clear(); }
    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    struct ApplyEffectSequenceElement {
        Pos FocusPos;
        KingsEffects::ApplyAction ApplyAction;
        QuorvelEngine::Creature* Creature;
    };

    void OnEquipComplete();
    // Queues the elements of one step, in place of any that are left.
    void RunStep(const std::function<void(KingsEffects&, const KingsDeclarationInfo&)>& step);
    static void Apply(const ApplyEffectSequenceElement& element, TransactionPtr onAppliedTransaction);
    void RegisterMessages();

    Common::MessageRegister _messageRegister;
    GameDatabaseAssetId _serializedCurrentKingsDecAssetId;
    const KingsDeclarationInfo* _currentKingsDec = nullptr;
    PrecalculatedEffect _currentPrecalculatedEffect;
    TransactionPtr _equipTransaction;
    TransactionPtr _equipFinishedTransaction;
    TransactionPtr _applyEffectTransaction;
    std::deque<ApplyEffectSequenceElement> _applyEffectSequenceList;

    SAVED_RECORD(KingsEffects)
};

}  // namespace Veskaran::QuorvelEngine
