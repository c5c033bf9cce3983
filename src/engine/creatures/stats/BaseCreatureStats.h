#pragma once

#include <array>

#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"
#include "engine/creatures/stats/CreatureStatsChange.h"

namespace Veskaran::QuorvelEngine {

// The changes that a creature's death has made to its own stats and to its killer's.
struct DeathToll {
    int Prestige = 0, Rot = 0;
    int KillersPrestige = 0, KillersHealth = 0, KillersRot = 0;
    bool IsBountyPaid = false;
};

// A creature's stats. The base values are what it has earned and lost; the modified values, which every rule
// reads, add what its status effects, special statuses and pacts grant for a while. No stat is below 0, and
// Health is at most Body.
class BaseCreatureStats : public Common::SavedObject {
public:
    using HealthSource = CreatureHealthChangeSource;
    using ResourceSource = CreatureResourceChangeSource;

    virtual QuorvelEngine::BaseCreature* BaseCreature() const = 0;

    int GetStat(CreatureStatsType type) const;
    int Fight() const { return GetStat(CreatureStatsType::Fight); }
    int Health() const { return GetStat(CreatureStatsType::Health); }
    int Body() const { return GetStat(CreatureStatsType::Body); }
    int Wits() const { return GetStat(CreatureStatsType::Wits); }
    int Spirit() const { return GetStat(CreatureStatsType::Spirit); }
    int Magic() const { return GetStat(CreatureStatsType::Magic); }
    int Rot() const { return GetStat(CreatureStatsType::Rot); }
    int Gold() const { return GetStat(CreatureStatsType::Gold); }
    int SpiritStones() const { return GetStat(CreatureStatsType::SpiritStones); }
    int Prestige() const { return GetStat(CreatureStatsType::Prestige); }
    int ActionPoints() const { return GetStat(CreatureStatsType::ActionPoints); }
    int RefillActionPoints() const { return GetStat(CreatureStatsType::RefillActionPoints); }
    int OneTimeActionPoints() const { return GetStat(CreatureStatsType::OneTimeActionPoints); }

    bool IsDead() const { return Health() < 1; }
    bool CanAfford(CreatureStatsType type, int cost) const { return !HasBounds() || GetStat(type) >= cost; }
    bool ShouldLoseAllAPOnPalaceTiles() const { return _shouldLoseAllAPOnPalaceTiles; }

    // The creature and the card that last brought Health below 1; null when nobody or no card did.
    QuorvelEngine::BaseCreature* BaseKiller() const { return _baseKiller; }
    void SetBaseKiller(QuorvelEngine::BaseCreature* killer) { _baseKiller = killer; }
    Card* KillingCard() const { return _killingCard; }
    void SetKillingCard(Card* card) { _killingCard = card; }
    CreatureHealthChangeSource HealthChangeSource() const { return _healthChangeSource; }
    void SetHealthChangeSource(CreatureHealthChangeSource source) { _healthChangeSource = source; }
    DeathToll Toll;  // of the last death; the killer feeds on it once it has been announced

    // All changes go through SetStat. The statuses of the creature may alter what is asked for; the report
    // tells what came of it, without the changes that follow from it.
    CreatureStatsChange SetStat(CreatureStatsType type, int value, const StatChangeCause& cause = {});
    CreatureStatsChange ChangeStatRelative(CreatureStatsType type, int change,
                                           const StatChangeCause& cause = {});
    void InitializeStat(CreatureStatsType type, int value) { SetStat(type, value); }
    void SetToStartValues();
    void ClearActionPoints();
    void ResetActionPoints();
    void ResetHealth(HealthSource healthSource);

    // Adds up every modified stat anew, and reports those that have moved.
    void UpdateAllStats();
    virtual CreatureStatsChange UpdateModifiedStat(CreatureStatsType type, int unclampedChange,
                                                   const StatChangeCause& cause);

    // Returns the loss, which goes to the stealer, as part of the transaction's completion if there is one.
    virtual CreatureStatsChange StealStatViaCard(int amount, CreatureStatsType type,
                                                 BaseCreatureStats* stealer, Card* card,
                                                 CreatureStealType stealType,
                                                 TransactionPtr transaction = nullptr);
    virtual CreatureStatsChange StealStatViaLoadoutItem(int amount, CreatureStatsType type,
                                                        BaseCreatureStats* stealer,
                                                        const LoadoutItem* loadoutItem,
                                                        TransactionPtr transaction = nullptr);
    // Only takes, and adds the change (which is negative) to the sum.
    virtual CreatureStatsChange StealStatCumulative(int amount, CreatureStatsType type,
                                                    BaseCreatureStats* stealer, Card* card,
                                                    int& cumulativeStolenStat);

    virtual void AbsorbHealth(int amount, HealthSource source, QuorvelEngine::BaseCreature* absorbFrom);
    virtual void AbsorbRot(int amount, ResourceSource source, QuorvelEngine::BaseCreature* absorbFrom);

protected:
    using Table = std::array<int32_t, size_t(CreatureStatsType::Max)>;

    BaseCreatureStats() = default;

    // Without them nothing follows from a change, such as a death.
    virtual bool HasBounds() const { return true; }
    virtual int ClampStat(CreatureStatsType type, int value) const;

    Table _baseStats{};
    Table _modifiedStats{};
    CreatureHealthChangeSource _healthChangeSource = CreatureHealthChangeSource::None;
    bool _shouldLoseAllAPOnPalaceTiles = false;

private:
    int TemporaryChange(CreatureStatsType type) const;
    void FollowUpChange(const CreatureStatsChange& change, int oldHealth, bool triggerDeath);
    CreatureStatsChange StealStat(int amount, CreatureStatsType type, StatChangeCause cause,
                                  const TransactionPtr& transaction);

    QuorvelEngine::BaseCreature* _baseKiller = nullptr;
    Card* _killingCard = nullptr;
};

}  // namespace Veskaran::QuorvelEngine
