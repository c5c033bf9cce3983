#pragma once

#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CustomSequence;

// One timed step of a scripted sequence: a component on the sequence's object, or below it.
class SequenceElement : public Vantle::SceneBehaviour {
public:
    // On the sequence's timer, which stands still while a step is waited for.
    float Time = 0;
    int Index = 0;  // among steps of the same time; after that, the order in which they are written
    bool OverrideSkip = false;  // runs even in a skipped sequence

    // Whether the sequence waits for Process to end.
    virtual bool NeedsYield() const { return true; }
    virtual Vantle::Routine Process(CustomSequence& sequence);

private:
    SAVED_RECORD(SequenceElement)
};

// Lets a sequence last until its time.
class CompleteSequenceElement : public SequenceElement {
public:
    bool NeedsYield() const override { return false; }
};

}  // namespace Veskaran::QuorvelVantle
