#include "client/ui/mobile/MobileBehaviours.h"

#include <cmath>

#include "client/ui/mobile/MobileAdapters.h"
#include "common/core/Platform.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/window/Screen.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using Common::Platform;

SAVED_MEMBERS(MobileDisableObject, _disableIsNotMobile)
SAVED_MEMBERS(MobileFontSizeAdapter, _labels)
SAVED_MEMBERS(ButtonMobileResizer, _bgScale, _fontScale, _bgScalePhone, _fontScalePhone, _scaleWidth)
SAVED_MEMBERS(MobileHeroShelfHider, Offset, HideDuration, ShowDuration)

void MobileDisableObject::OnWake() {
    if (Platform::IsMobilePlatform() != _disableIsNotMobile) SceneObject().SetActive(false);
}

void MobileFontSizeAdapter::OnWake() {
    const auto* adapter = SceneObject().Component<MobileTransformAdapter>();
    if (!Platform::IsMobilePlatform() || !adapter || !adapter->IsAllowApplyMobileSettings()) return;
    for (UIText* label : _labels)
        if (label) label->SetFontSize(std::trunc(label->FontSize() * adapter->GetActualScale()));
}

void ButtonMobileResizer::OnWake() {
    if (!Platform::IsMobilePlatform()) return;
    const bool isPhone = Platform::IsDeviceScreenPhone();
    UIWidget* face = SceneObject().ComponentBelow<UISprite>();
    if (!face) face = SceneObject().ComponentBelow<UITexture>();
    if (face) face->SetSize(Enlarged(face->Size(), isPhone ? _bgScalePhone : _bgScale));

    auto* label = SceneObject().ComponentBelow<UIText>();
    if (!label) return;
    const float fontScale = isPhone ? _fontScalePhone : _fontScale;
    // A frame that doesn't follow the text grows too, or it would shrink the letters again.
    const Vector2 frame = label->Size(), printed = label->PrintedSize(), larger = Enlarged(frame, fontScale);
    if (frame.x != printed.x) label->SetWidth(larger.x);
    if (frame.y != printed.y) label->SetHeight(larger.y);
    label->SetFontSize(std::trunc(label->FontSize() * fontScale));
}

Vector2 ButtonMobileResizer::Enlarged(Vector2 size, float scale) const {
    return {_scaleWidth ? std::trunc(size.x * scale) : size.x, std::trunc(size.y * scale)};
}

void UIMatchScreenWidth::OnWake() {
    if (auto* widget = SceneObject().Component<UIWidget>())
        widget->SetWidth(std::trunc(widget->Width() * Screen::Aspect() / (4.f / 3)));
}

void MobileHeroShelfHider::Slide(bool hides) {
    if (!Platform::IsMobilePlatform() || std::exchange(_isHidden, hides) == hides) return;
    if (!_initialPosition) _initialPosition = Transform().LocalPosition();
    const Vector2 offset = hides ? Offset.Scaled(Transform().LocalScale().XY()) : Vector2::Zero;
    _slide.Stop();
    _slide = Tween::To(Transform(), hides ? HideDuration : ShowDuration)
                 .LocalPosition(*_initialPosition + offset.AddZ(0))
                 .Ease(EaseType::QuartOut);
}

void MobileTouchRedirector::Redirect(std::function<void()> action) const {
    const bool isTouched = UIEvents::Hovered() == &SceneObject() || UIEvents::Selected() == &SceneObject();
    if (action && isTouched && Platform::IsMobilePlatform()) action();
}

}  // namespace Veskaran::QuorvelVantle
