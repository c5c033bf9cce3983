#pragma once

#include "data/GameDatabaseAssetId.h"
#include "engine/board/Pos.h"
#include "engine/core/SimpleTransaction.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CustomSequence;

ENUM(SequenceElementPosType, int, LocalPlayerPos, KingPos, PrologueTilePos, HeroPos, QuestPos,
     CurrentTurnTakerPos)

ENUM(SequenceElementType, int, None = -1, HideUIPrologueElement, ShowUIPrologueElement, ParticleSystem,
     AudioSource, TweenAlpha, PlayCameraPath, Trigger, Popup, OpenHeroShelf, PrologueAdvisor,
     ChangeMetaAdvice, SetMetaAdviceShown, FocusAdvice, SetFocusDarkeningEnabled, SetTileDropContainerEnabled,
     Quest, SetPrologueTile, SetInputEnabled, SetCircadianPeriod, SetAINPCPath, AINPCPlayCard,
     PresetKingCardPlaySequenceElement, HeroNPCTaunt, ModifyNPCTurnPriority, ModifyNPCActivePhases,
     GivePlayerCards, PresetKingsDecs, PresetExploreOutcome, ResolveRiggedDie, ActivateGameplayCamera,
     ZoomCamera, AdvancePrologueState, SpinPrologueDieToFace, PresetCombatResult, PresetPerilResult,
     SetCustomCitizen, SetPauseButtonShownElement, Complete, Count)

// One timed step of a scripted sequence: a component on the sequence's object, or below it.
class SequenceElement : public Vantle::SceneBehaviour {
public:
    using AssetId = QuorvelEngine::GameDatabaseAssetId;
    using Pos = QuorvelEngine::Pos;
    using Routine = Vantle::Routine;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    // On the sequence's timer, which stands still while a step is waited for.
    float Time = 0;
    int Index = 0;  // among steps of the same time; after that, the order in which they are written
    bool OverrideSkip = false;  // runs even in a skipped sequence

    std::string Key;  // of a step that was added to its sequence afterwards

    // For editing a sequence that is awake and isn't playing. A new step comes last, at the time of the last.
    // Throws when the type is no kind of step.
    static SequenceElement& AddElementToSequence(SequenceElementType elementType,
                                                 CustomSequence& customSequence);
    static void RemoveElementFromSequence(SequenceElement& sequenceElement, CustomSequence& customSequence);
    // Only among the steps of its own time.
    static void ReorderElementInSequence(SequenceElement& sequenceElement, CustomSequence& customSequence,
                                         int reorderOffset);

    // The invalid position where there is no such thing.
    static Pos GetPos(SequenceElementPosType posType, AssetId heroAssetId);

    // Whether the sequence waits for Process to end.
    virtual bool NeedsYield() const { return true; }
    virtual Routine Process(CustomSequence& sequence);
    // What the step does, in a few words for the authors of scripts.
    virtual std::string Name() const = 0;

protected:
    // Hands a new transaction over, and waits for it if it is accepted.
    static Routine Await(std::function<void(TransactionPtr)> handOver);
    // For a template's check: an id that is set must name a record.
    static void CheckIds(Vantle::FieldCheck& check, const std::vector<AssetId>& ids);

    SAVED_RECORD(SequenceElement)
};

// A step that is over at once, and that the rest of the act relies on: it also runs in a skipped sequence.
class InstantSequenceElement : public SequenceElement {
public:
    InstantSequenceElement() { OverrideSkip = true; }
    bool NeedsYield() const override { return false; }
    Routine Process(CustomSequence&) override;
    virtual void Run() = 0;
};

// Lets a sequence last until its time.
struct CompleteSequenceElement : SequenceElement {
    std::string Name() const override { return "CompleteSequenceElement"; }
    bool NeedsYield() const override { return false; }
};

}  // namespace Veskaran::QuorvelVantle
