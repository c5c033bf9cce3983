#pragma once

#include "client/fx/PoseTransform.h"
#include "client/fx/TweenConfig.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIFanElement;

struct UIDisplayPose {
    Vantle::Vector2 Offset;
    float Scale = 1;

    SAVED_RECORD(UIDisplayPose)
};

// Lays cards out in a row, each turned a little, the first in front; each moves to the pose that its display
// state asks for. A height is a distance along the row.
class UIFanLayout : public Vantle::SceneBehaviour {
public:
    // From the middle of the screen.
    UIDisplayPose FocusPose;
    UIDisplayPose DrawPose;  // beside the decks, for a card that has come from one of them
    // The offsets of these are out of the row (x) and along it (y).
    UIDisplayPose IdlePose{{}, 0.5f}, SelectPose{{160, 0}, 0.6f}, SquishPose{{-10, 70}, 0.5f};
    Vantle::Vector2 RowDirection{0, 1}, OutDirection{1, 0};
    float FanAngle = 3;  // degrees between neighbours
    float FanSeparation = 50, TotalFanSeparationAllowed = 250;
    // What is added to the allowed total for each unit by which the screen is wider than a usual one.
    float WideScreenShare = 0;
    float FanSag = 0;  // of a card one place from the middle; it grows with the square
    TweenConfig SelectTweenConfig{0.5f, Vantle::EaseType::QuintOut}, DrawTweenConfig{0.4f};
    // The turn of each card before that of its place in the fan.
    Vantle::Quaternion AdditionalRotation;

    // Less on a narrow screen.
    static float FocusScaleFactor();

    const std::vector<UIFanElement*>& Elements() const { return _elements; }
    int BaseWidgetkitDepth() const;
    // A final depth in front of all its cards, also of those that others have raised.
    int FrontDepth() const;
    bool ContainsElement(const UIFanElement* element) const { return ElementIndex(element) >= 0; }
    // -1 for one that isn't in the fan.
    int ElementIndex(const UIFanElement* element) const;

    void RegisterElement(UIFanElement& element);
    void DeregisterElement(UIFanElement& element);
    // Puts the card at the height where it is, or else at the place that it had.
    void AddElement(UIFanElement& element, bool insertAtHeight);
    void RemoveElement(UIFanElement& element);
    void ReinsertElementAtIndex(UIFanElement& element, int index);
    void UpdateElementDrag(UIFanElement& element);
    void BringToFront(UIFanElement& element) const;
    // However often it is asked, the fan is laid out once a frame.
    void Refresh() { _refresh = true; }

    float CalculateCurrentFanSeparation() const;
    float CalculateHeightAtIndex(int index) const;
    int CalculateIndexFromHeight(const UIFanElement& element, int count) const;
    PoseTransform CalculateNeutralPose(int index) const;
    // Making room for the first card that isn't idle.
    PoseTransform CalculateIdlePose(int index) const;
    PoseTransform CalculateSquishUpPose(int index) const { return SquishedPose(index, -1); }
    PoseTransform CalculateSquishDownPose(int index) const { return SquishedPose(index, 1); }
    PoseTransform CalculateSelectedPose(int index) const;
    PoseTransform CalculateFocusedPose(const UIFanElement& element) const;

protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    void SpreadWithScreen(int, int);
    int Count() const { return int(_elements.size()); }
    Vantle::Vector3 InLayout(float out, float along) const;
    PoseTransform SquishedPose(int index, float way) const;
    void UpdateElementIndices();
    void Arrange(UIFanElement& element, int index) const;

    std::vector<UIFanElement*> _elements;  // each leaves when it is destroyed
    bool _refresh = false;
    float _spread = 0;
    Vantle::Vector3 _place;

    SAVED_RECORD(UIFanLayout)
};

}  // namespace Veskaran::QuorvelVantle
