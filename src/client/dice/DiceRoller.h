#pragma once

#include "client/dice/DiceGrid.h"
#include "engine/Forward.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/events/EventEnums.h"

namespace Veskaran::QuorvelVantle {

// Turns the order to roll a side into the match event from which every peer throws its dice. It stands beside
// the grid of the waiting dice.
class DiceRoller : public Vantle::SceneBehaviour {
public:
    QuorvelEngine::Side Side = QuorvelEngine::Side::Left;
    // The controller's: thrown and not yet resolved, and set aside.
    DieList ActiveDice, ReservedDiceForRigging, ReservedDiceForBurning;
    // A launch is on its way through the match's events.
    bool IsLaunchPending = false;
    bool IsExplodeLaunchPending = false;  // extra dice, which must come to rest before the roll is over

    QuorvelVantle::DiceGrid& DiceGrid() const { return *SceneObject().Component<QuorvelVantle::DiceGrid>(); }
    bool ReadyToRoll() const { return _readyToRoll; }
    std::string ToString() const;
    virtual void EnableRoll(bool activateBurndownTimer);
    virtual void DisableRoll();
    virtual void DoRoll() {}
    virtual void Reroll() {}
    // While its dice are covered, those that are resolved go under the cover, and Uncover gives them back.
    virtual bool IsCovered() const { return false; }
    virtual void Cover(PhysicalDie&, const QuorvelEngine::SymbolResolutionData&) {}
    virtual DieList Uncover() { return {}; }

    // Each kind of throw takes all waiting dice, unless they are on their way already.
    virtual void LaunchDice(const Vantle::Vector3& force);
    void RollAutomatically();
    void RollExplodes(int count);

private:
    QuorvelEngine::NetworkDiceLaunchInfo LaunchDie(int index, const Vantle::Vector3& position,
                                                   const Vantle::Vector3& force) const;

    bool _readyToRoll = false;
};

// For a side that this peer rolls without asking anybody.
class AutomaticDiceRoller : public DiceRoller {
public:
    // Towards the middle of the table.
    static Vantle::Vector3 NextRandomRollForce(QuorvelEngine::Side side);
    static Vantle::Vector3 NextRandomExplodeForce(QuorvelEngine::Side side);

    void DoRoll() override;
    void Reroll() override { RollAutomatically(); }
};

// For a side that another peer rolls. A person who rolls first there has his dice covered while a local
// opponent may still answer.
class RemoteDiceRoller : public DiceRoller {
public:
    Vantle::WeakReference<QuorvelVantle::DiceGrid> CoveredGrid;

    bool IsCovered() const override;
    void Cover(PhysicalDie& die, const QuorvelEngine::SymbolResolutionData& data) override;
    DieList Uncover() override;

private:
    DieList _hiddenDice;  // the exploding ones, which would tell of a symbol

    SAVED_RECORD(RemoteDiceRoller)
};

}  // namespace Veskaran::QuorvelVantle
