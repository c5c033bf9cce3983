#include "client/hud/notices/widgets/MobileResizers.h"

#include <cmath>

#include "common/core/Platform.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using Common::Platform;

SAVED_MEMBERS_OF(StatMobileResizer, BaseMobileAdapter, Icon, Shield, Label, ScalePhone, FontScalePhone)
SAVED_MEMBERS_OF(ImageButtonMobileResizer, BaseMobileAdapter, BgScale, BgScalePhone)
SAVED_MEMBERS_OF(ShelfTabsMobileResizer, BaseMobileAdapter, Pivot, Tabs, StartOffsetPhone, OffsetAxis,
                 BgScale, BgScalePhone)
SAVED_MEMBERS_OF(NextTurnButtonMobile, BaseMobileAdapter, OffsetByY, OnScreenOffsetByX, ScalePhone,
                 TouchScalePhone)

namespace {

void EnlargeWidget(Vantle::UIWidget* widget, float factor) {
    if (widget)
        widget->SetSize({std::trunc(widget->Width() * factor), std::trunc(widget->Height() * factor)});
}

void ScaleHeightOf(Vantle::Transform& transform, float factor) {
    Vantle::Vector3 position = transform.LocalPosition();
    position.y *= factor;
    transform.SetLocalPosition(position);
}

}  // namespace

void StatMobileResizer::OnApplyMobileSettings() {
    if (!Platform::IsDeviceScreenPhone()) return;
    EnlargeWidget(Icon, ScalePhone);
    EnlargeWidget(Shield, ScalePhone);
    if (Shield) ScaleHeightOf(Transform(), ScalePhone);
    if (!Label) return;
    Label->SetFontSize(std::trunc(Label->FontSize() * FontScalePhone));
    ScaleHeightOf(Label->Transform(), ScalePhone);
}

void ImageButtonMobileResizer::OnApplyMobileSettings() {
    EnlargeWidget(SceneObject().Component<Vantle::UIWidget>(),
                  Platform::IsDeviceScreenPhone() ? BgScalePhone : BgScale);
}

void ShelfTabsMobileResizer::OnApplyMobileSettings() {
    const bool isPhone = Platform::IsDeviceScreenPhone();
    const float scale = isPhone ? BgScalePhone : BgScale;
    const Vantle::Vector3 origin = Pivot->LocalPosition() + (isPhone ? StartOffsetPhone : Vantle::Vector3{});
    const auto resize = [&](Vantle::Transform& tab) {
        for (auto* sprite : tab.SceneObject().ComponentsBelow<Vantle::UISprite>())
            EnlargeWidget(sprite, scale);
        const Vantle::Vector3 place = tab.LocalPosition();
        tab.SetLocalPosition(place + OffsetAxis * ((place - origin).Dot(OffsetAxis) * (scale - 1)));
    };
    resize(*Pivot);
    for (Vantle::Transform* tab : Tabs) resize(*tab);
}

bool NextTurnButtonMobile::IsPhone() {
    return Platform::IsMobilePlatform() && Platform::IsDeviceScreenPhone();
}

void NextTurnButtonMobile::OnApplyMobileSettings() {
    if (IsPhone())
        Transform().SetLocalPosition(Transform().LocalPosition() +
                                     Vantle::Vector3{OnScreenOffsetByX, OffsetByY, 0});
}

void NextTurnButtonMobile::OnNotice(const Vantle::Notice& notice) {
    if (notice == "OnPress") OnPress(*notice.Argument<bool>());
}

void NextTurnButtonMobile::OnPress(bool pressed) {
    if (IsPhone()) Transform().SetLocalScale(Vantle::Vector3::One * (pressed ? TouchScalePhone : ScalePhone));
}

}  // namespace Veskaran::QuorvelVantle
