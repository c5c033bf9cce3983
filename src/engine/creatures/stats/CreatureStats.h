#pragma once

#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/creatures/stats/BaseCreatureStats.h"

namespace Veskaran::QuorvelEngine {

struct HeroConfig;
struct StatsConfig;

// The stats of a creature in play. It tells the match of every change.
class CreatureStats : public BaseCreatureStats {
public:
    struct Message {
        template <class Self>
        using Change = Common::IMessage<Self, void(const CreatureStatsChange& change)>;

        // Follows the message of the stat that changed.
        struct ChangeStats : Change<ChangeStats> {};
        struct ChangeFight : Change<ChangeFight> {};
        struct ChangeHealth : Change<ChangeHealth> {};
        struct ChangeBody : Change<ChangeBody> {};
        struct ChangeWits : Change<ChangeWits> {};
        struct ChangeSpirit : Change<ChangeSpirit> {};
        struct ChangeMagic : Change<ChangeMagic> {};
        struct ChangeRot : Change<ChangeRot> {};
        struct ChangeGold : Change<ChangeGold> {};
        struct ChangeSpiritStones : Change<ChangeSpiritStones> {};
        struct ChangePrestige : Change<ChangePrestige> {};
        struct ChangeActionPoints : Change<ChangeActionPoints> {};

        // The change is the victim's. The stealer has the gain already; a view may accept the transaction to
        // show it in its own time.
        struct StealStatViaCard
            : Common::IMessage<StealStatViaCard,
                               void(QuorvelEngine::Creature* stealer, const CreatureStatsChange& change,
                                    QuorvelEngine::Creature* victim, Card* card,
                                    TransactionPtr transaction)> {};
        struct TransferStatViaCard
            : Common::IMessage<TransferStatViaCard,
                               void(QuorvelEngine::Creature* stealer, const CreatureStatsChange& change,
                                    QuorvelEngine::Creature* victim, Card* card,
                                    TransactionPtr transaction)> {};
        struct StealStatViaLoadoutItem
            : Common::IMessage<StealStatViaLoadoutItem,
                               void(QuorvelEngine::Creature* stealer, const CreatureStatsChange& change,
                                    QuorvelEngine::Creature* victim, const LoadoutItem* loadoutItem,
                                    TransactionPtr transaction)> {};

        struct AbsorbHealth : Common::IMessage<AbsorbHealth, void(QuorvelEngine::Creature* creature,
                                                                  QuorvelEngine::Creature* absorbedFrom)> {};
        struct AbsorbRot : Common::IMessage<AbsorbRot, void(QuorvelEngine::Creature* creature,
                                                            QuorvelEngine::Creature* absorbedFrom)> {};
    };

    // For planning: the stats of a kind of creature, without a creature.
    explicit CreatureStats(const StatsConfig& config);
    explicit CreatureStats(QuorvelEngine::Creature* creature) : _creature(creature) {}

    void Init(const StatsConfig& config);
    void SetHeroStats(const HeroConfig& config);
    void Reset() { _messageRegister.Clear(); }

    QuorvelEngine::Creature* Creature() const { return _creature; }
    QuorvelEngine::BaseCreature* BaseCreature() const override;
    QuorvelEngine::Creature* Killer() const;
    // The difference from the creature's own stat, which views show as a bonus or a malus.
    int GetStatModifiedAmount(CreatureStatsType type) const;

    CreatureStatsChange UpdateModifiedStat(CreatureStatsType type, int unclampedChange,
                                           const StatChangeCause& cause) override;
    CreatureStatsChange StealStatViaCard(int amount, CreatureStatsType type, BaseCreatureStats* stealer,
                                         Card* card, CreatureStealType stealType,
                                         TransactionPtr transaction = nullptr) override;
    CreatureStatsChange StealStatViaLoadoutItem(int amount, CreatureStatsType type,
                                                BaseCreatureStats* stealer, const LoadoutItem* loadoutItem,
                                                TransactionPtr transaction = nullptr) override;
    CreatureStatsChange StealStatCumulative(int amount, CreatureStatsType type, BaseCreatureStats* stealer,
                                            Card* card, int& cumulativeStolenStat) override;
    // Body that can be put on again at will takes along the Health that it brought, but never the last heart.
    void LoseHealthOfBody(int healthBefore, int bodyBefore);
    void AbsorbHealth(int amount, HealthSource source, QuorvelEngine::BaseCreature* absorbFrom) override;
    void AbsorbRot(int amount, ResourceSource source, QuorvelEngine::BaseCreature* absorbFrom) override;

    void OnSaveGamePreSerialize();
    void OnSaveGameDeserialized();

    std::string ToString() const;

private:
    CreatureStats() = default;  // for a saved match

    void InitMessageRegister();
    void ApplyPrologueOverrides(GameDatabaseAssetId assetId);
    void CheckStatus(QuorvelEngine::Creature* creature);
    void CheckPact(Hero* initiator, Hero* target);
    void OnPhaseChange(PhaseType phase, bool applyGameplayEffects);

    InstanceId _serializedCreatureId;
    QuorvelEngine::Creature* _creature = nullptr;
    Common::MessageRegister _messageRegister;
    InstanceId _serializedKillerId;
    InstanceId _serializedKillingCardId;

    SAVED_CLASS(CreatureStats)
};

}  // namespace Veskaran::QuorvelEngine
