#include "client/hud/shelf/PortraitPhoneResizer.h"

#include "common/core/Platform.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(PortraitPhoneResizer, Scale, PhoneScale, InitialOffset, InitialPhoneOffset,
              IPhoneInitialOffsetExtra, HideOffset, HideDuration, ShowDuration)

void PortraitPhoneResizer::OnWake() {
    using Common::Platform;
    if (!Platform::IsMobilePlatform() || Transform().Children().empty()) return;
    const bool isPhone = Platform::IsDeviceScreenPhone();
    Vantle::Transform& portrait = *Transform().Children().front();
    portrait.SetLocalScale(portrait.LocalScale() * (isPhone ? PhoneScale : Scale));

    Vantle::Vector2 offset = isPhone ? InitialPhoneOffset : InitialOffset;
    if (Platform::IsIPhoneX()) {
        offset = offset + IPhoneInitialOffsetExtra;
        HideOffset += IPhoneInitialOffsetExtra.x;
    }
    if (auto* anchor = portrait.SceneObject().Component<Vantle::UIAnchor>())
        anchor->SetOffset(anchor->Offset() + offset);
    else
        portrait.SetLocalPosition(portrait.LocalPosition() + offset.AddZ(0));
}

void PortraitPhoneResizer::OnStart() {
    _initialPosition = Transform().LocalPosition();
    if (!Common::Platform::IsDeviceScreenPhone()) return;
    _messageRegister.Add<HeroShelfController::Message::OpenBegin>(this, &PortraitPhoneResizer::OnShelfOpen);
    _messageRegister.Add<HeroShelfController::Message::CloseBegin>(this, &PortraitPhoneResizer::Restore);
}

void PortraitPhoneResizer::Slide(const Vantle::Vector3& offset, float seconds) {
    _slide.Stop();
    _slide = Vantle::Tween::To(Transform(), seconds)
                 .LocalPosition(_initialPosition + offset)
                 .Ease(Vantle::EaseType::QuartOut);
}

}  // namespace Veskaran::QuorvelVantle
