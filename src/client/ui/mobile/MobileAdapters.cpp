#include "client/ui/mobile/MobileAdapters.h"

#include <cmath>

#include "client/fx/ParticleSystemController.h"
#include "common/core/Platform.h"
#include "stage/particles/ParticleSystem.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;

SAVED_MEMBERS(BaseMobileAdapter, IsPhoneOnly)
SAVED_MEMBERS_OF(MobileTransformAdapter, BaseMobileAdapter, IsApplyScale, IsApplyOffset, Scale, ScalePhone,
                 Offset, OffsetPhone, IPhoneXOffsetExtra, IsFlyInRoot)
SAVED_MEMBERS_OF(MobileLabelFontAdapter, BaseMobileAdapter, FontSize, FontSizePhone)
SAVED_MEMBERS_OF(MobileTextureAdapter, BaseMobileAdapter, Phone)
SAVED_MEMBERS_OF(MobileButtonSpriteAdapter, BaseMobileAdapter, Main, Normal, Hover, Pressed, Disabled,
                 NewWidth, NewHeight)
SAVED_MEMBERS_OF(MobilePanelClipAdapter, BaseMobileAdapter, Offset, Center, Size, OffsetPhone, CenterPhone,
                 SizePhone)
SAVED_MEMBERS_OF(MobileParticleSystemAdapter, BaseMobileAdapter, IsApplyScale, IsApplyOffset, Scale,
                 ScalePhone, Offset, OffsetPhone)
SAVED_MEMBERS_OF(MobileParticleSystemScaleAdapter, BaseMobileAdapter, TransformAdapter)

namespace {

template <class T>
T ByScreen(T tablet, T phone) {
    return Platform::IsDeviceScreenPhone() ? phone : tablet;
}

std::vector<ParticleSystem*> ParticlesOf(const SceneObject& object) {
    if (auto* controller = object.Component<ParticleSystemController>()) return controller->GetEffects();
    if (auto* own = object.Component<ParticleSystem>()) return {own};
    return {};
}

}  // namespace

bool BaseMobileAdapter::IsAllowApplyMobileSettings() const {
    return !IsPhoneOnly || Platform::IsDeviceScreenPhone();
}

void BaseMobileAdapter::OnWake() {
    if (Platform::IsMobilePlatform() && IsAllowApplyMobileSettings()) OnApplyMobileSettings();
}

float MobileTransformAdapter::GetActualScale() const { return ByScreen(Scale, ScalePhone); }

Vector3 MobileTransformAdapter::GetActualOffset() const {
    return ByScreen(Offset, Platform::IsIPhoneX() ? OffsetPhone + IPhoneXOffsetExtra : OffsetPhone).AddZ(0);
}

bool MobileTransformAdapter::IsAnchored() const { return SceneObject().Component<UIAnchor>(); }

void MobileTransformAdapter::OnApplyMobileSettings() {
    RestoreAnchors();
    ApplyScale();
    ApplyOffset();
}

void MobileTransformAdapter::RestoreAnchors() {
    auto* anchor = SceneObject().Component<UIAnchor>();
    if (!anchor) return;
    if (!_authoredAnchorOffset) _authoredAnchorOffset = anchor->Offset();
    anchor->SetOffset(*_authoredAnchorOffset);
}

void MobileTransformAdapter::ApplyScale() {
    if (IsApplyScale) Transform().SetLocalScale({GetActualScale(), GetActualScale(), 1});
}

void MobileTransformAdapter::ApplyOffset() {
    if (!IsApplyOffset) return;
    if (IsAnchored()) return ApplyOffsetToAnchors(GetActualOffset().XY());
    Transform().SetLocalPosition(Transform().LocalPosition() + GetActualOffset());
}

void MobileTransformAdapter::ApplyOffsetToAnchors(Vector2 currentOffset) {
    auto* anchor = SceneObject().Component<UIAnchor>();
    anchor->SetOffset(anchor->Offset() + Vector2{std::trunc(currentOffset.x), std::trunc(currentOffset.y)});
}

void MobileLabelFontAdapter::OnApplyMobileSettings() {
    if (auto* label = SceneObject().Component<UIText>())
        label->SetFontSize(ByScreen(FontSize, FontSizePhone));
}

void MobileTextureAdapter::OnApplyMobileSettings() {
    auto* texture = SceneObject().Component<UITexture>();
    if (texture && Platform::IsDeviceScreenPhone()) texture->SetPicture(Phone);
}

void MobileButtonSpriteAdapter::OnApplyMobileSettings() {
    if (auto* sprite = SceneObject().Component<UISprite>()) sprite->SetSprite(Main);
    if (auto* button = SceneObject().Component<UIButton>()) {
        button->Normal.Sprite = Normal;
        button->Hover.Sprite = Hover;
        button->Pressed.Sprite = Pressed;
        button->Disabled.Sprite = Disabled;
        button->RefreshLook();
    }
    auto* widget = SceneObject().Component<UIWidget>();
    if (widget && NewWidth != 0) widget->SetWidth(NewWidth);
    if (widget && NewHeight != 0) widget->SetHeight(NewHeight);
}

void MobilePanelClipAdapter::OnApplyMobileSettings() {
    auto* panel = SceneObject().Component<UIPanel>();
    if (!panel || panel->Clipping != UIClipping::Soft) return;
    const Vector2 offset = ByScreen(Offset, OffsetPhone);
    panel->ClipCenter = ByScreen(Center, CenterPhone) + offset;
    panel->ClipSize = ByScreen(Size, SizePhone);
    Transform().SetLocalPosition(Transform().LocalPosition() + Vector3{offset.x, -offset.y, 0});
}

void MobileParticleSystemAdapter::OnApplyMobileSettings() {
    if (IsApplyOffset && SceneObject().Component<ParticleSystemController>())
        Transform().SetLocalPosition(
            (Transform().LocalPosition().XY() + ByScreen(Offset, OffsetPhone)).AddZ(0));
    if (!IsApplyScale) return;
    for (ParticleSystem* particles : ParticlesOf(SceneObject())) ScaleParticle(*particles);
}

void MobileParticleSystemAdapter::ScaleParticle(ParticleSystem& particles) const {
    particles.Size = particles.Size * ByScreen(Scale, ScalePhone);
}

void MobileParticleSystemScaleAdapter::OnApplyMobileSettings() {
    if (!TransformAdapter) TransformAdapter = SceneObject().Component<MobileTransformAdapter>();
    if (!TransformAdapter) return;
    for (ParticleSystem* particles : ParticlesOf(SceneObject())) ScaleParticle(*particles);
}

void MobileParticleSystemScaleAdapter::ScaleParticle(ParticleSystem& particles) const {
    const float scale = TransformAdapter->GetActualScale();
    particles.Size = particles.Size * scale;
    if (particles.Shape == EmitterShape::Box) particles.Extents = particles.Extents * scale;
}

SAVED_MEMBERS_OF(LabelMobileAdapter, BaseMobileAdapter, TextToReplace)

void LabelMobileAdapter::OnApplyMobileSettings() {
    if (auto* label = SceneObject().Component<Vantle::UIText>()) label->SetText(TextToReplace);
}

}  // namespace Veskaran::QuorvelVantle
