/*
 * Connects the effects on one creature with the messages of the match. The overrides announce
 * changes through the types in Message, while the private handlers, subscribed by
 * InitMessageRegister in both constructors, react to what happens elsewhere. Messages are sent for
 * the whole match, so a handler that concerns one creature or turn taker first compares it with
 * its own. Saving goes through an instance id in place of the pointer.
 */
#pragma once

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/core/Ids.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

// The status effects of a creature in play: it listens to the match and tells it of every change.
class CreatureStatusEffectManager : public BaseCreatureStatusEffectManager {
public:
    struct Message {
        struct GainStatusEffect
            : Common::IMessage<GainStatusEffect, void(Creature* creature, StatusEffect* effect)> {};
        struct LoseStatusEffect
            : Common::IMessage<LoseStatusEffect, void(Creature* creature, StatusEffect* effect)> {};
        // A behaviour has worked out the effect's values anew.
        struct ChangeStatusEffect
            : Common::IMessage<ChangeStatusEffect, void(Creature* creature, StatusEffect* effect)> {};
        // Says which effect switched but not which way; a listener asks the effect's IsActive for
        // that.
        struct StatusEffectActiveChanged
            : Common::IMessage<StatusEffectActiveChanged, void(Creature* creature, StatusEffect* effect)> {};
        // Effects have chosen the stat that the creature fights with.
        struct StatusEffectCombatStatChanged
            : Common::IMessage<StatusEffectCombatStatChanged,
                               void(Creature* creature, const std::vector<StatusEffect*>& effects)> {};
    };

    explicit CreatureStatusEffectManager(QuorvelEngine::BaseCreature* creature);

    void OnAddEffect(StatusEffect* effect) override;
    void OnRemoveEffect(StatusEffect* effect) override;
    void OnEffectActiveChanged(StatusEffect* effect) override;
    // Returns the effects that took part, which is empty if none did; the message is then not
    // sent.
    std::vector<StatusEffect*> ChangeCombatStat(QuorvelEngine::BaseCreature* fighter,
                                                QuorvelEngine::BaseCreature* opponent) override;

    void OnSaveGamePreSerialize() override;
    void OnSaveGameDeserialized() override;

private:
    CreatureStatusEffectManager();  // for a saved match

    QuorvelEngine::Creature* Creature() const;
    void InitMessageRegister();
    void OnStatusEffectChanged(QuorvelEngine::Creature* creature);
    void OnTurnTakerStartTurn(ITurnTaker* turnTaker);
    void OnTurnTakerEndTurn(ITurnTaker* turnTaker);
    void OnBountyChanged(QuorvelEngine::Creature* creature);
    void OnStealthChanged(QuorvelEngine::Creature* creature, Stealth* stealth);
    void OnExploreEnd(Hero* hero);
    void OnCombatEnd(CombatResult* result);
    void OnPerilResolved(PerilChallenge* challenge, PerilChallengeResult result);
    // The source and the transaction are there to fit the DeathBegin message; the handler uses
    // neither.
    void OnCreatureDeath(QuorvelEngine::Creature* creature, CreatureHealthChangeSource source,
                         TransactionPtr transaction);

    // Stands for _baseCreature in a save. It is written just before saving and read just after
    // loading, so it should not be relied on in between.
    InstanceId _serializedCreatureInstanceId;

    SAVED_CLASS(CreatureStatusEffectManager)
};

}  // namespace Veskaran::QuorvelEngine
