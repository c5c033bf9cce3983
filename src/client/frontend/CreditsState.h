#pragma once

#include "client/frontend/MenuScreen.h"
#include "stage/Forward.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// Lets sections of names run upwards without end; the wheel, a drag or the pad steer them.
class CreditsScroller : public Vantle::UIPointerBehaviour {
public:
    static constexpr size_t MAX_NAMES_PER_LABEL = 100;

    enum class LineCategory { Heading, SubHeading, BodyText };
    struct CreditsSection {
        std::string SectionTitle;  // a key
        std::vector<std::string> SectionEntries{};
    };

    Vantle::Prefab HeadingLabelPrefab, SubHeadingLabelPrefab, BodyTextLabelPrefab;
    // The widget that stacks the sections, and moves.
    Vantle::WeakReference<Vantle::UIWidget> LineAnchor;
    // The stack's height at the start, and how far it travels beyond the last name.
    float PreScrollAmount = -400, PostScrollAmount = 400;
    float SectionSpacing = 30;
    float ScrollWheelFactor = 5;
    float AutoScrollFactor = 1000, ManualScrollFactor = 2000;  // units a second
    float ScrollSmoothTime = 0.1f;

    void AddSection(const CreditsSection& section);
    void ClearAllSections();
    // At the end of the stack; twice as large on a phone.
    UILabel& GetLine(LineCategory category);
    void Reset();

protected:
    void OnScroll(float notches) override { _mouseScrollDelta = notches; }
    void OnDrag(Vantle::Vector2 pixels) override { _drag = -pixels.y / ScrollWheelFactor; }
    void OnUpdate() override;

private:
    const Vantle::Prefab& LabelForCategory(LineCategory category) const;
    // The speed of this frame; above 0 the stack runs back. A stick or a drag also slows it down, and the
    // wheel never does.
    float TakeSpeed();

    std::vector<Vantle::WeakReference<Vantle::SceneObject>> _lines;
    float _targetAnchorHeight = 0;
    float _mouseScrollDelta = 0, _drag = 0;  // of this frame
    float _smoothSpeed = 0;

    SAVED_RECORD(CreditsScroller)
};

// The makers and sources of the game, with a tune of their own.
class CreditsState : public MenuScreen {
public:
    FMODAudioEvent CreditsAudio;
    // A table below content/: each column a section, its header a key.
    std::string CreditsTextAsset;
    Vantle::WeakReference<QuorvelVantle::CreditsScroller> CreditsScroller;

    // A damaged record is passed over.
    static std::vector<QuorvelVantle::CreditsScroller::CreditsSection> LoadCredits(std::string_view table);

    void StateAwake() override;
    void StateEnter() override;
    void StateExit() override;

private:
    void PopulateCreditsScroller() const;

    Vantle::WeakReference<FMODAudioSource> _creditsAudioSource;

    SAVED_RECORD(CreditsState)
};

}  // namespace Veskaran::QuorvelVantle
