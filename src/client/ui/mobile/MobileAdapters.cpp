/*
 * Adjusts an object's scale, offset or font size for phones and tablets. OnWake checks the
 * platform and the phone-only flag, then hands over to the subclass's OnApplyMobileSettings. The
 * subclasses pick their values through ByScreen, and the transform adapter remembers the anchor's
 * first offset so that it can be applied again.
 */
#include "client/ui/mobile/MobileAdapters.h"

#include <cmath>

#include "common/core/Platform.h"
#include "stage/ui/UIText.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;

SAVED_MEMBERS(BaseMobileAdapter, IsPhoneOnly)
SAVED_MEMBERS_OF(MobileTransformAdapter, BaseMobileAdapter, IsApplyScale, IsApplyOffset, Scale, ScalePhone,
                 Offset, OffsetPhone, IPhoneXOffsetExtra, IsFlyInRoot)
SAVED_MEMBERS_OF(MobileLabelFontAdapter, BaseMobileAdapter, FontSize, FontSizePhone)

namespace {

template <class T>
T ByScreen(T tablet, T phone) {
    return Platform::IsDeviceScreenPhone() ? phone : tablet;
}

}  // namespace

bool BaseMobileAdapter::IsAllowApplyMobileSettings() const {
    return !IsPhoneOnly || Platform::IsDeviceScreenPhone();
}

void BaseMobileAdapter::OnWake() {
    // The platform is checked separately, because the second test passes on any device when
    // IsPhoneOnly is off.
    if (Platform::IsMobilePlatform() && IsAllowApplyMobileSettings()) OnApplyMobileSettings();
}

float MobileTransformAdapter::GetActualScale() const { return ByScreen(Scale, ScalePhone); }

Vector3 MobileTransformAdapter::GetActualOffset() const {
    // The extra offset is added to the phone value only, so a tablet gets Offset as it is. Depth
    // stays unchanged.
    return ByScreen(Offset, Platform::IsIPhoneX() ? OffsetPhone + IPhoneXOffsetExtra : OffsetPhone).AddZ(0);
}

bool MobileTransformAdapter::IsAnchored() const { return SceneObject().Component<UIAnchor>(); }

void MobileTransformAdapter::OnApplyMobileSettings() {
    // Must come before ApplyOffset, which adds to the anchor's offset. With 10 authored and 5 to
    // add, each call gives 15, not 15 and then 20.
    RestoreAnchors();
    ApplyScale();
    ApplyOffset();
}

void MobileTransformAdapter::RestoreAnchors() {
    auto* anchor = SceneObject().Component<UIAnchor>();
    if (!anchor) return;
    // Read on the first call only, before anything here has changed the anchor.
    if (!_authoredAnchorOffset) _authoredAnchorOffset = anchor->Offset();
    anchor->SetOffset(*_authoredAnchorOffset);
}

void MobileTransformAdapter::ApplyScale() {
    if (IsApplyScale) Transform().SetLocalScale({GetActualScale(), GetActualScale(), 1});
}

void MobileTransformAdapter::ApplyOffset() {
    if (!IsApplyOffset) return;
    if (IsAnchored()) return ApplyOffsetToAnchors(GetActualOffset().XY());
    // Without an anchor the offset is added to the present position, and RestoreAnchors doesn't
    // reset that.
    Transform().SetLocalPosition(Transform().LocalPosition() + GetActualOffset());
}

void MobileTransformAdapter::ApplyOffsetToAnchors(Vector2 currentOffset) {
    // ApplyOffset has made sure that there is an anchor.
    auto* anchor = SceneObject().Component<UIAnchor>();
    // Fractions are cut toward zero, so 12.7 becomes 12 and -12.7 becomes -12.
    anchor->SetOffset(anchor->Offset() + Vector2{std::trunc(currentOffset.x), std::trunc(currentOffset.y)});
}

void MobileLabelFontAdapter::OnApplyMobileSettings() {
    if (auto* label = SceneObject().Component<UIText>())
        label->SetFontSize(ByScreen(FontSize, FontSizePhone));
}

}  // namespace Veskaran::QuorvelVantle
