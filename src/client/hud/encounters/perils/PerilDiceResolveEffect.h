#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/dice/EncounterParts.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Strikes a symbol of the peril out with each die that matched one, and burns the card of a beaten peril.
class PerilDiceResolveEffect : public Vantle::SceneBehaviour, public IDiceResolveEffect {
public:
    float NextDieDelay = 0.25f, EndDelay = 1;

    bool IsComplete() const override { return _isComplete; }
    void Resolve() override { StartRoutine(StrikeOutSymbols()); }
    void Abort() override { StopAllRoutines(); }

private:
    Vantle::Routine StrikeOutSymbols();

    FMODAudioEvent _escapedAudio, _failedAudio;

    bool _isComplete = false;

    SAVED_RECORD(PerilDiceResolveEffect)
};

}  // namespace Veskaran::QuorvelVantle
