#include "client/hud/cards/hand/UIFanLayout.h"

#include <algorithm>
#include <cmath>

#include "client/board/MapController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/cards/PanelDepth.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/hud/cards/states/CardState.h"
#include "common/core/Platform.h"
#include "engine/creatures/Hero.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/events/PickCollider.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;
using QuorvelEngine::CardDisplayState;
using Vantle::Vector3;

namespace {

constexpr int FanDepthStep = 5;

bool IsRead(const UIFanElement& element) {
    return element.State() == CardDisplayState::Focused ||
           element.State() == CardDisplayState::CardDrawFocused;
}

constexpr float PhoneIdleScale = 0.7f, PhoneSelectScale = 1.2f, PhoneSquishScale = 0.8f,
                PhoneFocusScale = 1.7f;
constexpr float MobileFocusOffsetY = 50, PhoneFocusOffsetY = 80, PhoneSelectOffset = 1.4f;

// The place for a card of this width beside the local hero and the tiles around him, where it hides none of
// them, or few.
float BesideHero(float wanted, float halfWidth, float leftmost) {
    constexpr float Surroundings = 70, Panels = 256;  // to either side of him; quest and log at the edge
    const QuorvelEngine::Hero* hero = LocalHero();
    const CreatureController* view = hero ? CreatureControllerManager::ViewOf(hero->Creature()) : nullptr;
    const Vantle::Rect place = view ? PlaceOnScreen(*view) : Vantle::Rect();
    if (place.IsEmpty()) return wanted;
    const float left = place.x - Surroundings - halfWidth, right = place.Max().x + Surroundings + halfWidth;
    const float rightmost = Vantle::UIRoot::VisibleSize().x / 2 - Panels - halfWidth;
    const bool fitsLeft = left >= leftmost, fitsRight = right <= rightmost;
    // The side where less of the board lies is preferred.
    const float boardMiddle =
        (Vantle::Camera::Main()->WorldToViewportPoint({}).x - .5f) * Vantle::UIRoot::VisibleSize().x;
    const bool isBoardRight = boardMiddle > place.Center().x;
    if (isBoardRight ? fitsLeft : fitsRight)
        return isBoardRight ? std::min(wanted, left) : std::max(wanted, right);
    if (wanted <= left || wanted >= right) return wanted;
    if (fitsLeft && (!fitsRight || wanted - left <= right - wanted)) return left;
    if (fitsRight) return right;
    return leftmost - left < right - rightmost ? leftmost : rightmost;
}

}  // namespace

SAVED_MEMBERS(UIDisplayPose, Offset, Scale)
SAVED_MEMBERS(UIFanLayout, FocusPose, DrawPose, IdlePose, SelectPose, SquishPose, RowDirection, OutDirection,
              FanAngle, FanSeparation, TotalFanSeparationAllowed, WideScreenShare, FanSag, SelectTweenConfig,
              DrawTweenConfig)

void UIFanLayout::OnWake() {
    Vantle::Screen::Resized.Add(this, &UIFanLayout::SpreadWithScreen);
    SpreadWithScreen(Vantle::Screen::Width(), Vantle::Screen::Height());
    if (!Platform::IsMobilePlatform()) return;
    IdlePose.Scale = PhoneIdleScale;
    SelectPose = {SelectPose.Offset * PhoneSelectOffset, PhoneSelectScale};
    SquishPose.Scale = PhoneSquishScale;
    FocusPose.Scale = PhoneFocusScale;
    FocusPose.Offset.y = Platform::IsDeviceScreenPhone() ? PhoneFocusOffsetY : MobileFocusOffsetY;
}

// The area in which a card counts as in the hand grows with the screen, too.
void UIFanLayout::SpreadWithScreen(int, int) {
    const float free = std::max(Vantle::UIRoot::VisibleSize().x - Vantle::UIRoot::DesignSize.x, 0.f);
    const float growth = WideScreenShare * free - _spread;
    _spread += growth;
    TotalFanSeparationAllowed += growth;
    if (auto* area = SceneObject().Component<Vantle::BoxPickCollider>()) area->Size.x += growth;
    Refresh();
}

// Members.

int UIFanLayout::BaseWidgetkitDepth() const { return FinalDepthAt(Transform()); }

int UIFanLayout::FrontDepth() const {
    int highest = BaseWidgetkitDepth() + FanDepthStep * Count();
    for (const UIFanElement* element : _elements)
        if (element->PanelDepthOverridden) highest = std::max(highest, FinalDepthAt(element->Transform()));
    return highest + FanDepthStep;
}

int UIFanLayout::ElementIndex(const UIFanElement* element) const {
    const auto found = std::ranges::find(_elements, element);
    return found == _elements.end() ? -1 : int(found - _elements.begin());
}

void UIFanLayout::RegisterElement(UIFanElement& element) {
    element.Transform().SetParentKeepingPose(&Transform());
    element._layout = this;
    AddElement(element, false);
}

void UIFanLayout::DeregisterElement(UIFanElement& element) {
    element._layout = {};
    RemoveElement(element);
}

void UIFanLayout::AddElement(UIFanElement& element, bool insertAtHeight) {
    ReinsertElementAtIndex(
        element, insertAtHeight ? CalculateIndexFromHeight(element, Count() + 1) : element.FanIndex);
}

void UIFanLayout::RemoveElement(UIFanElement& element) {
    std::erase(_elements, &element);
    Vantle::Tween::StopAll(element.Transform());
    element.SetUncoveredWidth(std::nullopt);
    UpdateElementIndices();
}

void UIFanLayout::ReinsertElementAtIndex(UIFanElement& element, int index) {
    std::erase(_elements, &element);
    _elements.insert(_elements.begin() + std::clamp(index, 0, Count()), &element);
    UpdateElementIndices();
}

void UIFanLayout::UpdateElementDrag(UIFanElement& element) {
    if (CardState::IsController()) return;
    const int index = CalculateIndexFromHeight(element, Count() + (ContainsElement(&element) ? 0 : 1));
    if (index != ElementIndex(&element)) ReinsertElementAtIndex(element, index);
}

void UIFanLayout::UpdateElementIndices() {
    for (int index = 0; UIFanElement * element : _elements) element->FanIndex = index++;
    Refresh();
}

void UIFanLayout::BringToFront(UIFanElement& element) const {
    if (!element.PanelDepthOverridden)
        element.UpdatePanelDepth(IsRead(element) ? FrontDepth()
                                                 : BaseWidgetkitDepth() + FanDepthStep * (Count() + 1));
}

// Poses.

float UIFanLayout::FocusScaleFactor() {
    const Vantle::Vector2 screen = Vantle::UIRoot::VisibleSize();
    return screen.x / screen.y < 1.4f ? 0.8f : 1;
}

Vector3 UIFanLayout::InLayout(float out, float along) const {
    const Vantle::Vector2 point = OutDirection * out + RowDirection * along;
    return {point.x, point.y, 0};
}

float UIFanLayout::CalculateCurrentFanSeparation() const {
    const float gaps = float(Count() - 1);
    return FanSeparation * gaps < TotalFanSeparationAllowed ? FanSeparation
                                                            : TotalFanSeparationAllowed / gaps;
}

float UIFanLayout::CalculateHeightAtIndex(int index) const {
    return CalculateCurrentFanSeparation() * (float(index) - float(Count()) / 2);
}

int UIFanLayout::CalculateIndexFromHeight(const UIFanElement& element, int count) const {
    const Vector3 place = Transform().InverseTransformPoint(element.Transform().Position());
    const float height = place.x * RowDirection.x + place.y * RowDirection.y;
    return std::clamp(int(std::lrint(height / CalculateCurrentFanSeparation() + float(count) / 2)), 0,
                      count - 1);
}

PoseTransform UIFanLayout::CalculateNeutralPose(int index) const {
    const float fromMiddle = float(index) - float(Count() - 1) / 2;
    // The outermost card's price stays above the screen's edge.
    constexpr float MostSag = 18;
    const float furthest = float(Count() - 1) / 2;
    const float sag = std::min(FanSag, MostSag / std::max(furthest * furthest, 1.f));
    const float crowding = Platform::IsDeviceScreenPhone() ? 0.05f * float(std::clamp(Count() - 4, 0, 6)) : 0;
    return {InLayout(-sag * fromMiddle * fromMiddle, CalculateHeightAtIndex(index)),
            Vantle::Quaternion::Euler(0, 0, FanAngle * fromMiddle) * AdditionalRotation,
            Vector3::One * (IdlePose.Scale * (1 - crowding))};
}

PoseTransform UIFanLayout::CalculateIdlePose(int index) const {
    const auto active = std::ranges::find_if(
        _elements, [](const UIFanElement* element) { return element->State() != CardDisplayState::Idle; });
    const int activeIndex = int(active - _elements.begin());
    if (active == _elements.end() || activeIndex == index) return CalculateNeutralPose(index);
    return activeIndex > index ? CalculateSquishUpPose(index) : CalculateSquishDownPose(index);
}

PoseTransform UIFanLayout::SquishedPose(int index, float way) const {
    PoseTransform pose = CalculateNeutralPose(index);
    pose.Position += InLayout(SquishPose.Offset.x, SquishPose.Offset.y * way);
    pose.Scale = (Platform::IsDeviceScreenPhone() ? pose.Scale : Vector3::One) * SquishPose.Scale;
    return pose;
}

PoseTransform UIFanLayout::CalculateSelectedPose(int index) const {
    return {InLayout(SelectPose.Offset.x, CalculateHeightAtIndex(index) + SelectPose.Offset.y),
            {},
            Vector3::One * SelectPose.Scale};
}

PoseTransform UIFanLayout::CalculateFocusedPose(const UIFanElement& element) const {
    UIDisplayPose pose = FocusPose;
    pose.Scale *= FocusScaleFactor();
    if (element.State() == CardDisplayState::CardDrawFocused && !Platform::IsDeviceScreenPhone()) {
        constexpr float HalfWidth = 94;    // with a gap to the screen's edge
        constexpr float HeroCorner = 310;  // which a card that was found leaves free
        const bool isDrawn = element.IsFromDeck;
        if (isDrawn) pose = {DrawPose.Offset, std::min(DrawPose.Scale, pose.Scale)};
        const float leftmost =
            pose.Scale * HalfWidth - Vantle::UIRoot::VisibleSize().x / 2 + (isDrawn ? 0 : HeroCorner);
        pose.Offset.x = std::max(isDrawn ? pose.Offset.x : element.Transform().Position().x, leftmost);
        if (!isDrawn) pose.Offset.x = BesideHero(pose.Offset.x, pose.Scale * HalfWidth, leftmost);
    }
    return {Transform().InverseTransformPoint(pose.Offset.AddZ(0)), {}, Vector3::One * pose.Scale};
}

void UIFanLayout::OnLateUpdate() {
    const Vector3 place = Transform().Position();
    const bool hasMoved = std::exchange(_place, place) != place;
    const bool isAsked = std::exchange(_refresh, false);
    for (int index = 0; UIFanElement * element : _elements) {
        // A card that is being read has its place on the screen, and doesn't come and go with the hand.
        if (isAsked || (hasMoved && IsRead(*element))) Arrange(*element, index);
        ++index;
    }
}

// The cards overlap, so one that is being read comes to the front.
void UIFanLayout::Arrange(UIFanElement& element, int index) const {
    const CardDisplayState state = element.State();
    if (state == CardDisplayState::Idle)
        element.TweenToPoseLocal(CalculateIdlePose(index), SelectTweenConfig);
    if (state == CardDisplayState::Selected)
        element.TweenToPoseLocal(CalculateSelectedPose(index), SelectTweenConfig);
    if (state == CardDisplayState::Focused)
        element.TweenToPoseLocal(CalculateFocusedPose(element), SelectTweenConfig);
    if (state == CardDisplayState::CardDrawFocused)
        element.TweenToPoseLocal(CalculateFocusedPose(element), DrawTweenConfig);

    const bool isCovered = state == CardDisplayState::Idle && index > 0;
    const float uncovered = CalculateCurrentFanSeparation() / CalculateNeutralPose(index).Scale.x;
    element.SetUncoveredWidth(isCovered ? std::optional(uncovered) : std::nullopt);

    if (state != CardDisplayState::Idle)
        BringToFront(element);
    else if (!element.PanelDepthOverridden)
        element.UpdatePanelDepth(BaseWidgetkitDepth() + FanDepthStep * (Count() - index));
}

}  // namespace Veskaran::QuorvelVantle
