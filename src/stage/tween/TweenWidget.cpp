/*
 * Binds tweens to the alpha, colour and size of interface components. A target is first resolved
 * to a widget or panel, whose getter gives the start value and whose setter is wrapped for later
 * calls. Where there is none, the access stays empty and the property is dropped when it is
 * prepared.
 */
#include "stage/tween/TweenWidget.h"

#include "stage/tween/Tween.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "vantle/scene/SceneObject.h"

namespace Vantle {
namespace {

template <class T>
T* ComponentOf(const TweenTarget& target) {
    // The component that was named comes first, since its object may hold another of the same
    // kind.
    if (T* itself = dynamic_cast<T*>(target.Component())) return itself;
    return target.Object() ? target.Object()->Component<T>() : nullptr;
}

template <class T, class Holder, class Getter, class Setter>
ValueAccess<T> AccessTo(Holder* holder, Getter get, Setter set) {
    if (!holder) return {};
    // Held weakly, because the component can be destroyed while the object that is the target
    // lives on; the setter then does nothing.
    return {(holder->*get)(), [held = WeakReference<Holder>(holder), set](T value) {
                if (held) (held.Target()->*set)(value);
            }};
}

ValueAccess<float> WidthOf(const TweenTarget& target) {
    return AccessTo<float>(ComponentOf<UIWidget>(target), &UIWidget::Width, &UIWidget::SetWidth);
}

ValueAccess<float> HeightOf(const TweenTarget& target) {
    return AccessTo<float>(ComponentOf<UIWidget>(target), &UIWidget::Height, &UIWidget::SetHeight);
}

}  // namespace

ValueAccess<float> AlphaOf(const TweenTarget& target) {
    // A target that is itself a widget means its own alpha, even with a panel beside it.
    UIPanel* panel = dynamic_cast<UIWidget*>(target.Component()) ? nullptr : ComponentOf<UIPanel>(target);
    if (panel) return AccessTo<float>(panel, &UIPanel::Alpha, &UIPanel::SetAlpha);
    return AccessTo<float>(ComponentOf<UIWidget>(target), &UIWidget::Alpha, &UIWidget::SetAlpha);
}

ValueAccess<Color> ColorOf(const TweenTarget& target) {
    return AccessTo<Color>(ComponentOf<UIWidget>(target), &UIWidget::Color, &UIWidget::SetColor);
}

ValueAccess<Vector2> SizeOf(const TweenTarget& target) {
    return AccessTo<Vector2>(ComponentOf<UIWidget>(target), &UIWidget::Size, &UIWidget::SetSize);
}

Tween Tween::Alpha(float to) const { return Add(TweenValue<float>::Make(to, AlphaOf)); }
Tween Tween::Color(const Vantle::Color& to) const {
    return Add(TweenValue<Vantle::Color>::Make(to, ColorOf));
}
Tween Tween::Width(float to) const { return Add(TweenValue<float>::Make(to, WidthOf)); }
Tween Tween::Height(float to) const { return Add(TweenValue<float>::Make(to, HeightOf)); }

}  // namespace Vantle
