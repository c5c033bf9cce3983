/*
 * Adds messages, a tally by source and the handling of results to the dice counts of
 * BaseDiceRollConfig. The overrides build the pool and burn cards, the quick rolls send out
 * results, and ResolveDie takes them in one at a time. The two static factories pair each pool
 * with a resolver for its combat or peril. The tally can still grow after the pool has been built,
 * for example when a thief earns dice from a roll of the other side.
 */
#pragma once

#include <array>

#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/combat/BaseDiceRollConfig.h"
#include "engine/combat/DiceEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// The live dice pool of a creature. It tells the views what happens, and every peer the results of its dice.
class DiceRollConfig : public BaseDiceRollConfig {
public:
    // Messages with a transaction announce a result that takes time to show; the others are plain
    // notices of a change that expect no answer.
    struct Message {
        struct ApplyCard : Common::IMessage<ApplyCard, void(Creature* sourceCreature, Card* card,
                                                            CombatantType sourceCombatant)> {};
        struct ApplyLoadoutItem : Common::IMessage<ApplyLoadoutItem, void(Creature* affectedCreature,
                                                                          const LoadoutItem* loadoutItem,
                                                                          CombatantType sourceCombatant)> {};
        struct ApplySpecialStatus
            : Common::IMessage<ApplySpecialStatus,
                               void(SpecialStatus* specialStatus, CombatantType sourceCombatant)> {};
        struct AddDice : Common::IMessage<AddDice, void(DiceRollConfig* config, CombatantType sourceCombatant,
                                                        DiceSource source, int count)> {};
        // The last argument is the number that was really taken, not the number asked for.
        struct RemoveDice
            : Common::IMessage<RemoveDice, void(DiceRollConfig* config, CombatantType sourceCombatant,
                                                DiceSource source, int removed)> {};
        struct AddExplodeDice
            : Common::IMessage<AddExplodeDice, void(DiceRollConfig* config, CombatantType sourceCombatant,
                                                    DiceSource source, int count)> {};
        // Sent before the dice for Rot are added, with EndApplyRot after them. Both carry the
        // values in the order primary, secondary, whichever is higher.
        struct BeginApplyRot
            : Common::IMessage<BeginApplyRot, void(int primaryCombatantRot, int secondaryCombatantRot)> {};
        struct EndApplyRot
            : Common::IMessage<EndApplyRot, void(int primaryCombatantRot, int secondaryCombatantRot)> {};
        // Sent once for a whole batch of locked dice. Their explodes are resolved only when the
        // transaction completes, so a listener that takes it over has to complete it in the end.
        struct ResolveExtraLockedDice
            : Common::IMessage<ResolveExtraLockedDice,
                               void(DiceRollConfig* config, DiceSource source,
                                    const std::vector<SymbolResolutionData>& resolutions,
                                    TransactionPtr transaction)> {};
        struct ReserveDieForBurning
            : Common::IMessage<ReserveDieForBurning, void(Creature* creature, InstanceId dieInstanceId)> {};
        // Goes out before the ResolveBurnDie of the same card, so listeners know that nothing is
        // left to roll before they show the burnt die.
        struct BurnResolvedLastUnrolledDie
            : Common::IMessage<BurnResolvedLastUnrolledDie, void(Creature* creature)> {};
        struct ResolveBurnDie : Common::IMessage<ResolveBurnDie, void(Creature* creature,
                                                                      const SymbolResolutionData& resolution,
                                                                      TransactionPtr transaction)> {};
        // Unlike with locked dice, the explodes have already been resolved when this is sent.
        struct ResolveDie : Common::IMessage<ResolveDie, void(Creature* creature, InstanceId dieInstanceId,
                                                              const SymbolResolutionData& resolution,
                                                              TransactionPtr transaction)> {};
    };

    // The dice that were added to the pool and taken from it, by source. Peers compare them.
    struct ConfigConfirmation {
        using Tally = std::array<int, int(DiceSource::BaseExplodePool) + 1>;
        // Each tally has one slot for each DiceSource, 12 in all, and the source's value is the
        // index. The size relies on BaseExplodePool being the last source: one added after it
        // would index past the end.
        Tally DicePile{};
        Tally LockedDice{};
        // Kept apart from DicePile, which does not go down. After 4 dice are added and 1 is taken,
        // the tallies read 4 and 1, not 3.
        Tally RemovedDice{};
        Tally ExplodePoolDice{};

        // Compares slot by slot, so 2 dice from Fight and 2 from Card are different pools although
        // their totals agree.
        bool operator==(const ConfigConfirmation&) const = default;

        SAVED_RECORD(ConfigConfirmation)
    };

    // Takes over the resolver, so a resolver serves one config. The creature is only pointed to.
    DiceRollConfig(QuorvelEngine::BaseCreature* creature, std::unique_ptr<DiceRollResolver> rollResolver,
                   bool isRollAuthority);

    // Rolls take their rules from the creature's effects in the given phase.
    static DiceRollConfig* CreateCombatDiceConfig(QuorvelEngine::BaseCreature* creature,
                                                  CombatConfig* fighter, PhaseType phase,
                                                  bool isRollAuthority);
    static DiceRollConfig* CreatePerilsDiceConfig(PerilChallenge* perilChallenge,
                                                  QuorvelEngine::BaseCreature* creature, PhaseType phase,
                                                  bool isRollAuthority);

    const ConfigConfirmation& Confirmation() const { return _confirmation; }
    // Whether this machine rolls the dice and sends the results.
    bool IsRollAuthority() const { return _isRollAuthority; }
    QuorvelEngine::Creature* Creature() const;

    void BeginApplyCard(Card* card, QuorvelEngine::BaseCreature* sourceCreature,
                        CombatantType sourceCombatant) override;
    void BeginApplyLoadoutItem(const LoadoutItem* loadoutItem, QuorvelEngine::BaseCreature* affectedCreature,
                               CombatantType sourceCombatant) override;
    void BeginApplySpecialStatus(SpecialStatus* specialStatus, CombatantType sourceCombatant) override;
    void AddDice(DiceSource source, CombatantType sourceCombatant, int count) override;
    void AddRotDice(CombatantType sourceCombatant, int primaryCombatantRot,
                    int secondaryCombatantRot) override;
    int RemoveDice(DiceSource source, CombatantType sourceCombatant, int count) override;
    void AddExplodeDice(DiceSource source, CombatantType sourceCombatant, int count) override;
    void AddExtraLockedDice(DiceSource source, const std::vector<DiceSymbol>& symbols) override;
    void AddExtraLockedResolutions(DiceSource source,
                                   const std::vector<DiceResolution>& resolutions) override;
    void ReserveDieForBurning() override;
    // Does nothing when no die is left to resolve, so a card that is burnt too late changes
    // nothing in the pool.
    void ResolveBurnDie(Card* card) override;

    void ResolveDie(InstanceId dieInstanceId, bool isExplodeDie, DiceSymbol symbol,
                    TransactionPtr dieResolvedTransaction);

    // Roll without physical dice; the results come back as match events.
    void QuickRollDice();
    // Belongs after the ordinary dice have been resolved: it reads the number of pending explode
    // dice once, at its start, and turns further explodes off.
    void QuickRollExplodeDice();

private:
    void AddLockedDice(DiceSource source, const std::vector<SymbolResolutionData>& resolutions);
    void QuickRoll(int count, bool exploded);

    // Starts at zero and is not reset by this class, so it covers the whole life of the config.
    ConfigConfirmation _confirmation;
    // No method of this class tests it; callers ask through IsRollAuthority before they decide who
    // rolls.
    bool _isRollAuthority;
};

}  // namespace Veskaran::QuorvelEngine
