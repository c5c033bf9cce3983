#pragma once

#include <array>

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/effects/SpecialStatus.h"

namespace Veskaran::QuorvelEngine {

class CauldronCrone;
class Evade;
class HigherGround;
class Infected;
class Intimidated;
class Poisoned;
class QuestVision;
class Scarcasting;
class Scout;

// The special statuses of one creature, by type. Whatever happens reaches them in that order.
class BaseSpecialStatusManager : public Common::SavedObject {
public:
    // Takes the place of a status of the same type.
    void InitSpecialStatus(SpecialStatus* status);
    // Null where the creature has none.
    SpecialStatus* GetSpecialStatus(SpecialStatusType type) const;
    std::vector<SpecialStatus*> SpecialStatuses() const;

    int GetTemporaryStatChange(CreatureStatsType type) const;
    // Amends a change of a stat that is about to be made.
    void OnSetStat(CreatureStatsType type, int& change);

    void BeginMove();
    void EndMove();
    void ApplyEndTurnEffects(bool turnInterrupted, const TransactionPtr& applyTransaction);
    void BeginDeath();
    void EndDeath();
    void EndCombat();
    void StatusActiveChanged(StatusEffect* effect);
    void GainPact(PactEffect* pact);
    void LosePact(PactEffect* pact);
    void OnCardPlayed(const Card* card);
    // Whether one of the statuses would grow if the creature played the card.
    bool DoesGrowBy(const Card& card) const;
    void ChangeRot();
    void ChangeSpiritStones();
    void SettlementFortifiedChanged();
    void TileSwitched();

    virtual void OnActiveChanged(SpecialStatus* status) = 0;
    virtual void OnStatusUpdated(SpecialStatus* status, const SpecialStatusPayload& payload) = 0;

protected:
    BaseSpecialStatusManager() = default;  // for a saved match
    explicit BaseSpecialStatusManager(BaseCreature* creature) : _baseCreature(creature) {}

    // Calls one of the hooks of every status.
    template <class... Parameters, class... Arguments>
    void ForEach(void (SpecialStatus::*hook)(Parameters...), Arguments&&... arguments) {
        for (size_t i = 0; i < _specialStatuses.size(); ++i)
            if (SpecialStatus* status = _specialStatuses[i]) (status->*hook)(arguments...);
    }

    BaseCreature* _baseCreature = nullptr;

private:
    std::array<SpecialStatus*, size_t(SpecialStatusType::Max)> _specialStatuses{};

    SAVED_CLASS(BaseSpecialStatusManager)
};

// The special statuses of a creature in play: it passes on what happens in the match and announces changes.
class SpecialStatusManager : public BaseSpecialStatusManager {
public:
    struct Message {
        template <class Self, class Status>
        using OneActiveChanged = Common::IMessage<Self, void(Creature* creature, Status* status)>;

        // Followed by the message of the status's own type.
        struct ActiveChanged : OneActiveChanged<ActiveChanged, SpecialStatus> {};
        struct StealthActiveChanged : OneActiveChanged<StealthActiveChanged, Stealth> {};
        struct EvadeActiveChanged : OneActiveChanged<EvadeActiveChanged, Evade> {};
        struct ScoutActiveChanged : OneActiveChanged<ScoutActiveChanged, Scout> {};
        struct InfectedActiveChanged : OneActiveChanged<InfectedActiveChanged, Infected> {};
        struct CorruptedActiveChanged : OneActiveChanged<CorruptedActiveChanged, Corrupted> {};
        struct HigherGroundActiveChanged : OneActiveChanged<HigherGroundActiveChanged, HigherGround> {};
        struct BountyActiveChanged : OneActiveChanged<BountyActiveChanged, Bounty> {};
        struct PoisonedActiveChanged : OneActiveChanged<PoisonedActiveChanged, Poisoned> {};
        struct ScarcastingActiveChanged : OneActiveChanged<ScarcastingActiveChanged, Scarcasting> {};
        struct QuestVisionActiveChanged : OneActiveChanged<QuestVisionActiveChanged, QuestVision> {};
        struct SpiritWalkerActiveChanged : OneActiveChanged<SpiritWalkerActiveChanged, SpiritWalker> {};
        struct IntimidatedActiveChanged : OneActiveChanged<IntimidatedActiveChanged, Intimidated> {};
        struct CannoneerActiveChanged : OneActiveChanged<CannoneerActiveChanged, Cannoneer> {};
        struct StreetQueenActiveChanged : OneActiveChanged<StreetQueenActiveChanged, StreetQueen> {};
        struct CauldronCroneActiveChanged : OneActiveChanged<CauldronCroneActiveChanged, CauldronCrone> {};

        // A status reports a change of what it keeps.
        struct StatusUpdated : Common::IMessage<StatusUpdated, void(Creature* creature, SpecialStatus* status,
                                                                    const SpecialStatusPayload& payload)> {};
    };

    explicit SpecialStatusManager(QuorvelEngine::Creature* creature);

    void Reset() { _messageRegister.Clear(); }

    void OnActiveChanged(SpecialStatus* status) override;
    void OnStatusUpdated(SpecialStatus* status, const SpecialStatusPayload& payload) override;

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

private:
    SpecialStatusManager();  // for a saved match

    QuorvelEngine::Creature* Creature() const;
    void InitMessageRegister();
    void OnGameStart();
    void OnPrologueStart();
    void OnPhaseStart(PhaseType phase, bool applyGameplayEffects);
    void OnPhaseEnd(PhaseType phase);
    void OnTurnStart(ITurnTaker* turnTaker);
    void OnTurnEnd(ITurnTaker* turnTaker);
    void OnCreatureBeginMove(QuorvelEngine::Creature* creature);
    void OnCreatureEndMove(QuorvelEngine::Creature* creature);
    void OnCreatureDeathBegin(QuorvelEngine::Creature* creature);
    void OnRotChanged(const CreatureStatsChange& change);
    void OnSpiritStonesChanged(const CreatureStatsChange& change);

    InstanceId _serializedCreatureInstanceId;
    Common::MessageRegister _messageRegister;

    SAVED_CLASS(SpecialStatusManager)
};

}  // namespace Veskaran::QuorvelEngine
