/*
 * Fits widgets, labels and particles to phones and other mobile screens. The adapters do their
 * work in OnApplyMobileSettings, while the remaining components decide for themselves in OnWake.
 * Values come either as a pair, one for phones and one for other screens, or from the scale of a
 * MobileTransformAdapter. Several steps multiply or shift the present value instead of setting it,
 * so running one twice would apply it twice.
 */
#include "client/spare/MobileWidgets.h"

#include <cmath>

#include "client/fx/ParticleSystemController.h"
#include "common/core/Platform.h"
#include "stage/particles/ParticleSystem.h"
#include "stage/tween/Tweeners.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;

SAVED_MEMBERS_OF(MobileTextureAdapter, BaseMobileAdapter, Phone)
SAVED_MEMBERS_OF(MobileButtonSpriteAdapter, BaseMobileAdapter, Main, Normal, Hover, Pressed, Disabled,
                 NewWidth, NewHeight)
SAVED_MEMBERS_OF(MobilePanelClipAdapter, BaseMobileAdapter, Offset, Center, Size, OffsetPhone, CenterPhone,
                 SizePhone)
SAVED_MEMBERS_OF(MobileParticleSystemAdapter, BaseMobileAdapter, IsApplyScale, IsApplyOffset, Scale,
                 ScalePhone, Offset, OffsetPhone)
SAVED_MEMBERS_OF(MobileParticleSystemScaleAdapter, BaseMobileAdapter, TransformAdapter)
SAVED_MEMBERS_OF(LabelMobileAdapter, BaseMobileAdapter, TextToReplace)
SAVED_MEMBERS_OF(TweenScaleMobileAdapter, BaseMobileAdapter, _tween, _from, _fromPhone, _to, _toPhone)
SAVED_MEMBERS(MobileDisableObject, _disableIsNotMobile)
SAVED_MEMBERS(MobileFontSizeAdapter, _labels)
SAVED_MEMBERS(ButtonMobileResizer, _bgScale, _fontScale, _bgScalePhone, _fontScalePhone, _scaleWidth)

namespace {

// Any screen that isn't a phone's counts as a tablet here.
template <class T>
T ByScreen(T tablet, T phone) {
    return Platform::IsDeviceScreenPhone() ? phone : tablet;
}

// A controller takes precedence over a particle system on the same object. With neither, the list
// is empty and the callers' loops do nothing.
std::vector<ParticleSystem*> ParticlesOf(const SceneObject& object) {
    if (auto* controller = object.Component<ParticleSystemController>()) return controller->GetEffects();
    if (auto* own = object.Component<ParticleSystem>()) return {own};
    return {};
}

}  // namespace

void MobileTextureAdapter::OnApplyMobileSettings() {
    auto* texture = SceneObject().Component<UITexture>();
    // There is only a picture for phones; other screens keep the one they have.
    if (texture && Platform::IsDeviceScreenPhone()) texture->SetPicture(Phone);
}

void MobileButtonSpriteAdapter::OnApplyMobileSettings() {
    if (auto* sprite = SceneObject().Component<UISprite>()) sprite->SetSprite(Main);
    if (auto* button = SceneObject().Component<UIButton>()) {
        button->Normal.Sprite = Normal;
        button->Hover.Sprite = Hover;
        button->Pressed.Sprite = Pressed;
        button->Disabled.Sprite = Disabled;
        // Comes after all four names are set, so that the refresh works from the complete new set.
        button->RefreshLook();
    }
    auto* widget = SceneObject().Component<UIWidget>();
    // Width and height are independent: 120 and 0 change the width alone.
    if (widget && NewWidth != 0) widget->SetWidth(NewWidth);
    if (widget && NewHeight != 0) widget->SetHeight(NewHeight);
}

void MobilePanelClipAdapter::OnApplyMobileSettings() {
    auto* panel = SceneObject().Component<UIPanel>();
    // A panel with another kind of clipping keeps its position as well as its clip area.
    if (!panel || panel->Clipping != UIClipping::Soft) return;
    const Vector2 offset = ByScreen(Offset, OffsetPhone);
    panel->ClipCenter = ByScreen(Center, CenterPhone) + offset;
    panel->ClipSize = ByScreen(Size, SizePhone);
    // The sign of y turns between the two: an offset of (10, 20) adds (10, 20) to the clip centre
    // but moves the object by (10, -20).
    Transform().SetLocalPosition(Transform().LocalPosition() + Vector3{offset.x, -offset.y, 0});
}

void MobileParticleSystemAdapter::OnApplyMobileSettings() {
    // The offset needs a controller, whereas the scale below also reaches a plain particle system.
    // The move drops the old depth and leaves the object at a local z of 0.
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
    // The adapter that is found is kept in the field, because ScaleParticle reads it without a
    // check of its own.
    if (!TransformAdapter) TransformAdapter = SceneObject().Component<MobileTransformAdapter>();
    if (!TransformAdapter) return;
    for (ParticleSystem* particles : ParticlesOf(SceneObject())) ScaleParticle(*particles);
}

void MobileParticleSystemScaleAdapter::ScaleParticle(ParticleSystem& particles) const {
    const float scale = TransformAdapter->GetActualScale();
    particles.Size = particles.Size * scale;
    // Only a box has its extents scaled; with other shapes just the particles change size.
    if (particles.Shape == EmitterShape::Box) particles.Extents = particles.Extents * scale;
}

void LabelMobileAdapter::OnApplyMobileSettings() {
    if (auto* label = SceneObject().Component<Vantle::UIText>()) label->SetText(TextToReplace);
}

void TweenScaleMobileAdapter::OnApplyMobileSettings() {
    if (!_tween) return;
    // Only the two ends of the tween are replaced; nothing here starts it.
    const bool isPhone = Common::Platform::IsDeviceScreenPhone();
    _tween->From = isPhone ? _fromPhone : _from;
    _tween->To = isPhone ? _toPhone : _to;
}

void MobileDisableObject::OnWake() {
    // With the flag false the object goes off on mobile platforms, with it true on all others.
    // Nothing here switches an object on, so one that is already inactive stays that way.
    if (Platform::IsMobilePlatform() != _disableIsNotMobile) SceneObject().SetActive(false);
}

void MobileFontSizeAdapter::OnWake() {
    const auto* adapter = SceneObject().Component<MobileTransformAdapter>();
    // Asking the adapter keeps the letters in step with the object: where it may not apply its
    // settings, they keep their size too.
    if (!Platform::IsMobilePlatform() || !adapter || !adapter->IsAllowApplyMobileSettings()) return;
    // Sizes are cut to whole numbers: 22 at a scale of 1.2 is 26.4 and becomes 26.
    for (UIText* label : _labels)
        if (label) label->SetFontSize(std::trunc(label->FontSize() * adapter->GetActualScale()));
}

void ButtonMobileResizer::OnWake() {
    if (!Platform::IsMobilePlatform()) return;
    const bool isPhone = Platform::IsDeviceScreenPhone();
    // The face is a sprite below this object; a texture is looked for only if there is no sprite.
    UIWidget* face = SceneObject().ComponentBelow<UISprite>();
    if (!face) face = SceneObject().ComponentBelow<UITexture>();
    if (face) face->SetSize(Enlarged(face->Size(), isPhone ? _bgScalePhone : _bgScale));

    auto* label = SceneObject().ComponentBelow<UIText>();
    if (!label) return;
    const float fontScale = isPhone ? _fontScalePhone : _fontScale;
    // A frame that doesn't follow the text grows too, or it would shrink the letters again.
    const Vector2 frame = label->Size(), printed = label->PrintedSize(), larger = Enlarged(frame, fontScale);
    // Both sizes were read before any change, so the tests see the label as it was made. A frame
    // 100 wide around text 80 wide counts as fixed; one exactly as wide as its text is left alone.
    if (frame.x != printed.x) label->SetWidth(larger.x);
    if (frame.y != printed.y) label->SetHeight(larger.y);
    label->SetFontSize(std::trunc(label->FontSize() * fontScale));
}

Vector2 ButtonMobileResizer::Enlarged(Vector2 size, float scale) const {
    // At a scale of 1.7, a size of (100, 45) becomes (100, 76), or (170, 76) with _scaleWidth set.
    return {_scaleWidth ? std::trunc(size.x * scale) : size.x, std::trunc(size.y * scale)};
}

void UIMatchScreenWidth::OnWake() {
    // At 16 to 9 a width of 100 becomes 133. A screen narrower than 4 to 3 makes the widget
    // narrower instead.
    if (auto* widget = SceneObject().Component<UIWidget>())
        widget->SetWidth(std::trunc(widget->Width() * Screen::Aspect() / (4.f / 3)));
}

}  // namespace Veskaran::QuorvelVantle
