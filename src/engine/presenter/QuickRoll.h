#pragma once

#include <vector>

#include "engine/Forward.h"
#include "engine/core/TransactionPtr.h"

namespace Veskaran::QuorvelEngine {

// Rolls the pools of an encounter without showing them, until nothing is left to roll: the dice that wait,
// those that explode, and those that one fighter takes from the other. The results come back as match events,
// so every launch waits until the last one has come down.
class QuickRoll {
public:
    explicit QuickRoll(Pump& pump) : _pump(pump) {}
    ~QuickRoll() { Abort(); }

    // Rolls the pools that belong to this machine, and completes the transaction once all are finished.
    void Start(std::vector<DiceRollConfig*> pools, TransactionPtr rolled);
    void Abort();

private:
    void LaunchWhenReady();
    void LaunchOrComplete();
    bool IsFinished() const;
    // The pool to launch from now; null while dice are in the air and when none are left.
    DiceRollConfig* NextPool() const;

    Pump& _pump;
    std::vector<DiceRollConfig*> _pools;
    TransactionPtr _rolled;
};

}  // namespace Veskaran::QuorvelEngine
