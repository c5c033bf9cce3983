/*
 * Links each SequenceElementType to its class through one ordered type list, and edits the steps
 * of a sequence. The same list serves registration and creation, so a kind that can be added is
 * also registered. A step is a component on the sequence's scene object, and SequenceElements
 * points to it. Adding, removing and reordering must keep the two in agreement, and Index in line
 * with the position in the list.
 */
#include <algorithm>
#include <stdexcept>

#include "client/prologue/CustomSequence.h"
#include "client/prologue/steps/ActorElements.h"
#include "client/prologue/steps/ControlElements.h"
#include "client/prologue/steps/FocusAdviceSequenceElement.h"
#include "client/prologue/steps/OutcomeElements.h"
#include "client/prologue/steps/PresentationElements.h"
#include "client/prologue/steps/TriggerSequenceElement.h"
#include "common/text/Format.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

template <class... Kinds>
struct ElementKinds {
    // Catches a kind that is missing or surplus, but not two that have changed places: those would
    // compile and create the wrong step.
    static_assert(sizeof...(Kinds) == size_t(SequenceElementType::Count));

    static void Register() { Vantle::RegisterComponents<Kinds...>(); }
    // Null when the type is none of them.
    static SequenceElement* Add(SequenceElementType type, Vantle::SceneObject& object) {
        SequenceElement* added = nullptr;
        // The comma fold goes through the kinds from left to right, counting up once for each.
        // Type 2 thus matches the third kind, ParticleSequenceElement. The conditional evaluates
        // one branch, so no other component is created.
        int index = 0;
        ((added = index++ == int(type) ? &object.AddComponent<Kinds>() : added), ...);
        return added;
    }
};

// In the order of SequenceElementType.
using AllElementKinds = ElementKinds<
    HideUIElementSequenceElement, ShowUIElementSequenceElement, ParticleSequenceElement, AudioSequenceElement,
    TweenAlphaSequenceElement, CameraPathSequenceElement, TriggerSequenceElement, PopupSequenceElement,
    OpenHeroShelfSequenceElement, PrologueAdvisorSequenceElement, ChangeMetaAdviceSequenceElement,
    SetMetaAdviceShownSequenceElement, FocusAdviceSequenceElement, SetFocusDarkeningEnabledSequenceElement,
    SetTileInputEnabledSequenceElement, SpawnQuestSequenceElement, SetPrologueTileSequenceElement,
    SetInputEnabledSequenceElement, SetCircadianPeriodElement, SetAINPCPathSequenceElement,
    AINPCPlayCardSequenceElement, PresetKingCardPlaySequenceElement, HeroNPCTauntSequenceElement,
    ModifyNPCTurnPrioritySequenceElement, ModifyNPCActivePhasesSequenceElement,
    GivePlayerCardsSequenceElement, PresetKingsDecsSequenceElement, PresetExploreOutcomeSequenceElement,
    ResolveRiggedDieSequenceElement, ActivateGameplayCameraSequenceElement, ZoomCameraSequenceElement,
    AdvancePrologueStateElement, SpinPrologueDieToFaceSequenceElement, PresetCombatResultSequenceElement,
    PresetPerilResultSequenceElement, SetCustomCitizenSequenceElement, SetPauseButtonShownSequenceElement,
    CompleteSequenceElement>;

}  // namespace

void RegisterSequenceElements() { AllElementKinds::Register(); }

SequenceElement& SequenceElement::AddElementToSequence(SequenceElementType elementType,
                                                       CustomSequence& customSequence) {
    // Throws for an unknown type before the list has been touched.
    SequenceElement* step = AllElementKinds::Add(elementType, customSequence.SceneObject());
    if (!step)
        throw std::invalid_argument(
            Common::Format("Could not create SequenceElement for type {0}", elementType));
    std::vector<SequenceElement*>& steps = customSequence.SequenceElements;
    // Takes the time of the last step, so that the new one doesn't precede it: after a step at 3.5
    // it starts at 3.5. This has to be read before the step itself is appended.
    step->Time = steps.empty() ? 0 : steps.back()->Time;
    step->Key = customSequence.GenerateUniqueElementKey();
    step->Index = int(steps.size());
    return *steps.emplace_back(step);
}

void SequenceElement::RemoveElementFromSequence(SequenceElement& sequenceElement,
                                                CustomSequence& customSequence) {
    // The pointer leaves the list before the step is destroyed, so none is left dangling. A step
    // of another sequence isn't found and stays alive.
    if (std::erase(customSequence.SequenceElements, &sequenceElement) == 0) return;
    Vantle::World::Destroy(sequenceElement);
    customSequence.UpdateSequenceElementOrder();
}

void SequenceElement::ReorderElementInSequence(SequenceElement& sequenceElement,
                                               CustomSequence& customSequence, int reorderOffset) {
    std::vector<SequenceElement*>& steps = customSequence.SequenceElements;
    if (std::erase(steps, &sequenceElement) == 0) return;
    // Index still holds the old position, while the list is one shorter. Of four steps, the one at
    // 1 moved by 1 goes to 2 among the remaining three. Offsets beyond either end are clamped to
    // it.
    steps.insert(steps.begin() + std::clamp(sequenceElement.Index + reorderOffset, 0, int(steps.size())),
                 &sequenceElement);
    // Renumbered first, so that the update below sees indices that match the new order.
    for (int index = 0; SequenceElement * step : steps) step->Index = index++;
    customSequence.UpdateSequenceElementOrder();
}

}  // namespace Veskaran::QuorvelVantle
