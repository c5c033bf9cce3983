#include "client/ui/tooltips/ToolTip.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "client/fx/Layer.h"
#include "client/input/InputController.h"
#include "client/input/KeyCaptions.h"
#include "client/ui/UILabel.h"
#include "client/ui/tooltips/Links.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Platform.h"
#include "localisation/StringTable.h"
#include "stage/render/Camera.h"
#include "stage/tween/SmoothDamp.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIRoot.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;
using VantleCommon::StringTable;

SAVED_MEMBERS(ToolTip, Anchor, BackgroundSprite, AppearSpeed, SmoothDampTime, PointerGap, TurningPoint,
              CursorWidth)
SAVED_MEMBERS_OF(GenericToolTip, ToolTip, HeadingLabel, BodyLabel)

bool ToolTip::SetCamera() {
    for (const int layer : {int(Layer::OverlayUI), int(Layer::GameUI)}) {
        _uiCamera = Vantle::Camera::ForLayer(layer);
        if (!_uiCamera) continue;
        Transform().SetParent(&_uiCamera->Transform());
        SceneObject().SetLayerRecursively(layer);
        return true;
    }
    return false;
}

bool ToolTip::Show(ToolTipController& controller) {
    Transform().SetLocalScale(Vantle::Vector3::One);
    _targetAlpha = 1;
    _trackMouse = controller.TrackMouse && !controller.Anchor;
    if (controller.Anchor) StandBeside(*controller.Anchor, controller.StandsAtSide);
    if (_trackMouse) Transform().SetLocalPosition(UpdatePosition(true));
    return true;
}

void ToolTip::SetAlpha(float alpha) {
    if (auto* panel = SceneObject().Component<Vantle::UIPanel>()) panel->SetAlpha(alpha);
}

void ToolTip::OnUpdate() {
    const float seconds = Vantle::Clock::UnscaledDeltaTime();
    if (_currentAlpha != _targetAlpha) {
        _currentAlpha = Vantle::Lerp(_currentAlpha, _targetAlpha, Vantle::Clamp01(seconds * AppearSpeed));
        if (std::abs(_currentAlpha - _targetAlpha) < .001f) _currentAlpha = _targetAlpha;
        SetAlpha(_currentAlpha * _currentAlpha);
    }
    if (_neighbour && _uiCamera) Transform().SetLocalPosition(PositionBesideNeighbour());
    if (!_trackMouse || !InputController::Instance()->IsMouseAndKeyboard()) return;
    Vantle::Vector3 position = UpdatePosition(false);
    if (SmoothDampTime > 0)
        position = Vantle::SmoothDamp(Transform().LocalPosition(), position, _smoothVelocity, SmoothDampTime,
                                      Vantle::NoSpeedLimit, seconds);
    Transform().SetLocalPosition(position);
}

Vantle::Vector3 ToolTip::UpdatePosition(bool updatePivot) {
    if (!_uiCamera) return Transform().LocalPosition();
    const Vantle::Vector3 pointer = InputController::Instance()->SelectedScreenPos();
    return PositionAt(_uiCamera->ScreenToViewportPoint(pointer).XY(), updatePivot);
}

void ToolTip::OpenAt(Vantle::Vector2 viewportPoint, float clearance) {
    _trackMouse = false;
    _neighbour = nullptr;
    if (!_uiCamera) return;
    const Vantle::Vector3 place = PositionAt(viewportPoint, true);
    Transform().SetLocalPosition(place + Vantle::Vector3::Right * (_opensLeft ? -clearance : clearance));
}

void ToolTip::OpenOverBoard(Vantle::Vector2 viewportPoint, float clearance) {
    constexpr float Flags = 118, Hand = 212;
    OpenAt(viewportPoint, clearance);
    Vantle::Vector3 place = Transform().LocalPosition();
    const float reach = Vantle::UIRoot::VisibleSize().y / 2, foot = Anchor->LocalPosition().y;
    const float highest = reach - Flags - BackgroundSprite->Height() - foot, lowest = Hand - reach - foot;
    place.y = std::max(std::min(place.y, highest), lowest);
    Transform().SetLocalPosition(place);
}

void ToolTip::StandBeside(const Vantle::Transform& anchor, bool atSide) {
    _neighbour = anchor.SceneObject().Component<Vantle::UIWidget>();
    if (!_neighbour || !_uiCamera) return;
    const auto corners = _neighbour->WorldCorners();
    const Vantle::Vector3 low = _uiCamera->WorldToViewportPoint(corners[0]),
                          high = _uiCamera->WorldToViewportPoint(corners[2]), middle = (low + high) / 2;
    _opensLeft = middle.x > TurningPoint.x;
    _opensDown = middle.y > TurningPoint.y;
    CursorWidth = 0;
    KeepPivot();
    const Vantle::Vector2 screen = Vantle::UIRoot::VisibleSize(),
                          needed = BackgroundSprite->Size() + PointerGap;
    const bool hasRoomAtSide = needed.x <= (_opensLeft ? low.x : 1 - high.x) * screen.x,
               hasRoomAbove = needed.y <= (_opensDown ? low.y : 1 - high.y) * screen.y;
    _isAtSide = atSide ? hasRoomAtSide : !hasRoomAbove;
    (_isAtSide ? PointerGap.y : PointerGap.x) = 0;
    KeepPivot();
    Transform().SetLocalPosition(PositionBesideNeighbour());
}

Vantle::Vector3 ToolTip::PositionBesideNeighbour() {
    const auto corners = _neighbour->WorldCorners();
    const Vantle::Vector3 &low = corners[0], &high = corners[2];
    const Vantle::Vector3 corner(_opensLeft == _isAtSide ? low.x : high.x,
                                 _opensDown == _isAtSide ? high.y : low.y, low.z);
    return PositionAt(_uiCamera->WorldToViewportPoint(corner).XY(), false);
}

Vantle::Vector3 ToolTip::PositionAt(Vantle::Vector2 viewportPoint, bool updatePivot) {
    if (updatePivot) {
        _opensLeft = viewportPoint.x > TurningPoint.x;
        _opensDown = viewportPoint.y > TurningPoint.y;
        KeepPivot();
    }
    const Vantle::Vector3 local =
        _uiCamera->Transform().InverseTransformPoint(_uiCamera->ViewportToWorldPoint(viewportPoint.AddZ(0)));
    // However long the tooltip is, all of it stays on the screen.
    const Vantle::Vector2 half = Vantle::UIRoot::VisibleSize() / 2, size = BackgroundSprite->Size(),
                          foot = Anchor->LocalPosition().XY();
    const auto within = [](float place, float low, float high) {
        return std::nearbyint(std::max(std::min(place, high), low));
    };
    return {within(local.x, -half.x - foot.x, half.x - size.x - foot.x),
            within(local.y, -half.y - foot.y, half.y - size.y - foot.y), 0};
}

void ToolTip::OpenClearOf(std::span<const Vantle::Rect> places) {
    if (!_trackMouse || !_uiCamera) return;
    const bool opensLeft = _opensLeft, opensDown = _opensDown;
    const auto turn = [&](int side) {
        _opensLeft = opensLeft != (side % 2 == 1);
        _opensDown = opensDown != (side / 2 == 1);
        PlaceAnchor();
    };
    int best = 0;
    float leastCovered = std::numeric_limits<float>::max();
    for (int side = 0; side < 4; ++side) {
        turn(side);
        const Vantle::Vector2 corner = (UpdatePosition(false) + Anchor->LocalPosition()).XY();
        const Vantle::Rect own = Vantle::Rect::FromCorners(corner, corner + BackgroundSprite->Size());
        float covered = 0;
        for (const Vantle::Rect& place : places) {
            const Vantle::Rect common = own.Intersection(place);
            covered += common.width * common.height;
        }
        if (covered >= leastCovered) continue;
        leastCovered = covered;
        best = side;
    }
    turn(best);
    Transform().SetLocalPosition(UpdatePosition(false));
}

void ToolTip::KeepPivot() {
    Vantle::UILayout::ArrangeAll();
    PlaceAnchor();
}

void ToolTip::PlaceAnchor() {
    const Vantle::Vector2 reach = BackgroundSprite->Size() + PointerGap;
    const float cursor = InputController::Instance()->IsMouseAndKeyboard() ? CursorWidth : 0;
    Anchor->SetLocalPosition({std::round(_opensLeft ? -reach.x : PointerGap.x + cursor),
                              std::round(_opensDown ? -reach.y : PointerGap.y), 0});
}

void ToolTip::Fill(UILabel* label, std::string_view text) {
    if (!label) return;
    // Nobody can point at a link in a tooltip.
    label->SetText(Links::StripTags(StringTable::TextOrItself(text)));
    label->SceneObject().SetActive(!label->Text().empty());
}

void GenericToolTip::OnWake() {
    ToolTip::OnWake();
    constexpr float PhoneScale = 1.5f;
    if (!Common::Platform::IsMobilePlatform() || !Common::Platform::IsDeviceScreenPhone()) return;
    // The note takes the size of its labels.
    for (UILabel* label : {HeadingLabel, BodyLabel})
        if (label) label->SetFontSize(std::trunc(label->FontSize() * PhoneScale));
}

bool GenericToolTip::Show(ToolTipController& controller) {
    const std::string key =
        InputController::Instance()->IsMouseAndKeyboard() && !controller.ActionName.empty()
            ? KeyCaptionOf(controller.ActionName)
            : "";
    const std::string heading = StringTable::TextOrItself(controller.HeadingText);
    Fill(HeadingLabel, key.empty() ? heading : Common::Format("{0} ({1})", heading, key));
    Fill(BodyLabel, controller.BodyText);
    return ToolTip::Show(controller);
}

}  // namespace Veskaran::QuorvelVantle
