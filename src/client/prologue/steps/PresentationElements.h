/*
 * Declares the presentation steps as plain data: fields with defaults, a name for display, and one
 * method that does the work. Steps derived from InstantSequenceElement implement Run, while the
 * others return a Routine from Process. NeedsYield is where a step says whether its routine is to
 * be waited for, either with a fixed false or with its own wait field. The popup and the advisor
 * don't override it and keep the answer of the base. Steps that hold asset ids or advice text also
 * offer CheckFields.
 */
#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/prologue/SequenceElement.h"
#include "client/prologue/advice/PrologueAdvisor.h"
#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "stage/Forward.h"
#include "stage/tween/EaseType.h"

namespace Veskaran::QuorvelVantle {

// The steps that show and sound, and work the camera.

class ParticleSystemController;
// Declared without its header, since here it serves just as the target type of a weak reference.
// Code that calls it has to include the header.
class SequencePopup;

// Play is the default of the step that uses this.
ENUM(ParticleSystemChange, int, Play, Stop)
ENUM(AudioChange, int, Play)
ENUM(ZoomType, int, ZoomIn, ZoomOut, ResetZoom)

struct HideUIElementSequenceElement : SequenceElement {
    // The key by which PrologueMenuController is asked for the element. A key that finds none
    // makes the step do nothing.
    std::string PrologueElementKey;
    bool WaitForTweenComplete = false;

    // OverrideSkip is inherited, so its value has to be set in the constructor and not by an
    // initialiser.
    HideUIElementSequenceElement() { OverrideSkip = true; }
    // Process is the same either way: this is the one place where WaitForTweenComplete takes
    // effect.
    bool NeedsYield() const override { return WaitForTweenComplete; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(HideUIElementSequenceElement)
};

struct ShowUIElementSequenceElement : SequenceElement {
    std::string PrologueElementKey;
    // Off by default, so the step doesn't ask to be waited for while the element slides in.
    bool WaitForTweenComplete = false;

    ShowUIElementSequenceElement() { OverrideSkip = true; }
    bool NeedsYield() const override { return WaitForTweenComplete; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(ShowUIElementSequenceElement)
};

struct ParticleSequenceElement : SequenceElement {
    // Weak, because the step doesn't own the system. Process tests it before use.
    Vantle::WeakReference<ParticleSystemController> Target;
    // The type is qualified because the field has the same name. The initialiser still finds the
    // enum, as a name in front of :: is never taken for a field.
    QuorvelVantle::ParticleSystemChange ParticleSystemChange = ParticleSystemChange::Play;

    // Process has nothing to wait for: it starts or stops the system and returns.
    bool NeedsYield() const override { return false; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(ParticleSequenceElement)
};

struct AudioSequenceElement : SequenceElement {
    FMODAudioEvent AudioEvent;
    // Qualified for the same reason as in ParticleSequenceElement.
    QuorvelVantle::AudioChange AudioChange = AudioChange::Play;

    bool NeedsYield() const override { return false; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(AudioSequenceElement)
};

struct TweenAlphaSequenceElement : SequenceElement {
    Vantle::WeakReference<Vantle::SceneObject> Target;
    // With the defaults the target fades to fully visible within a second. The step doesn't last
    // that long.
    float TweenDuration = 1, TargetAlpha = 1;

    bool NeedsYield() const override { return false; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(TweenAlphaSequenceElement)
};

struct CameraPathSequenceElement : SequenceElement {
    Vantle::WeakReference<Vantle::CameraPathAnimator> Target;
    // Reported through NeedsYield. The camera flies the same path with or without it.
    bool WaitForPathComplete = false;

    bool NeedsYield() const override { return WaitForPathComplete; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(CameraPathSequenceElement)
};

// Takes the camera off its path, if it is on one, and to a place.
struct ActivateGameplayCameraSequenceElement : InstantSequenceElement {
    // Decides how the place is found. CurrentTurnTakerPos together with FollowGameplay also makes
    // the camera follow that creature.
    SequenceElementPosType ActivatePosition = SequenceElementPosType::LocalPlayerPos;
    AssetId HeroAssetId;
    float TweenDuration = 1;
    // Revealing applies to the creature standing on the tile, if there is one.
    bool FollowGameplay = true, RevealCreatureAtTargetPosition = false;

    void CheckFields(Vantle::FieldCheck& check) const { CheckIds(check, {HeroAssetId}); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(ActivateGameplayCameraSequenceElement)
};

struct ZoomCameraSequenceElement : SequenceElement {
    ZoomType Type = ZoomType::ZoomIn;
    // Both are in seconds, and their sum is what WaitForComplete waits for. ResetZoom passes
    // neither to the camera.
    float Duration = 0, Delay = 0;
    bool WaitForComplete = false;

    bool NeedsYield() const override { return WaitForComplete; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(ZoomCameraSequenceElement)
};

struct PopupSequenceElement : SequenceElement {
    Vantle::WeakReference<SequencePopup> Target;
    // The act that teaches what the page says. Players who have completed it aren't shown the page.
    QuorvelEngine::PrologueAct TaughtBy = QuorvelEngine::PrologueAct::None;

    // Gives the page a transaction to complete on dismissal.
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(PopupSequenceElement)
};

struct OpenHeroShelfSequenceElement : SequenceElement {
    HeroShelfInfoPanel PanelToOpen = HeroShelfInfoPanel::Character;

    bool NeedsYield() const override { return false; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(OpenHeroShelfSequenceElement)
};

// A line that waits for a click. Before it, the hero is given what it speaks of.
class PrologueAdvisorSequenceElement : public SequenceElement {
public:
    SequenceElementText Advice;
    PrologueAdvisorSide AdvisorSide = PrologueAdvisorSide::Left;
    std::string AdvisorSprite;  // without one, the advisor of the act
    QuorvelEngine::CreatureStatsType EnsureStat = QuorvelEngine::CreatureStatsType::None;
    // A minimum, not an amount to add. It is ignored while EnsureStat is None.
    int EnsureAmount = 0;
    // Cards that must be in hand before the line is spoken. Those missing are dealt.
    std::vector<AssetId> EnsureCardIds;
    // Marks one of EnsureCardIds. It is passed along when that card is dealt, so it does nothing
    // for a card already in hand.
    AssetId FocusCardId;

    Routine Process(CustomSequence&) override;
    void CheckFields(Vantle::FieldCheck& check) const {
        Advice.CheckFields(check);
        CheckIds(check, EnsureCardIds);
    }
    std::string Name() const override;

private:
    // Called when the control scheme changes while the line is up, since the text may name
    // controls.
    void Reword();

    SAVED_RECORD(PrologueAdvisorSequenceElement)
};

struct ChangeMetaAdviceSequenceElement : InstantSequenceElement {
    SequenceElementText Advice;
    int AdvicePriority = 0;

    void CheckFields(Vantle::FieldCheck& check) const { Advice.CheckFields(check); }
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(ChangeMetaAdviceSequenceElement)
};

struct SetMetaAdviceShownSequenceElement : InstantSequenceElement {
    // True shows the meta advice and false hides it, both with the permanent display type.
    bool Shown = true;
    std::string Name() const override;
    void Run() override;

    SAVED_RECORD(SetMetaAdviceShownSequenceElement)
};

struct SpinPrologueDieToFaceSequenceElement : SequenceElement {
    QuorvelEngine::DiceSymbol Symbol{};
    // How long the spin takes, in seconds, not how long the step does.
    float TweenDuration = 0.5f;
    Vantle::EaseType TweenEaseType = Vantle::EaseType::QuadInOut;

    bool NeedsYield() const override { return false; }
    Routine Process(CustomSequence&) override;
    std::string Name() const override;

    SAVED_RECORD(SpinPrologueDieToFaceSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle
