/*
 * Widget helpers that react to frames, language changes, notices and toggles. The texture scroller
 * is the one with running state: each update advances a distance, turns it into an offset and
 * passes that to ShowOffset, which picks the place to write it. The others look up a neighbouring
 * component or a target when something happens and change or notify it. The material setter and
 * the guide page controller merely hold saved values.
 */
#include "client/spare/SpareWidgets.h"

#include <cmath>
#include <numbers>

#include "client/ui/UILabel.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "stage/physics/PhysicsCollider.h"
#include "stage/render/Material.h"
#include "stage/render/Texture.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UITexture.h"
#include "stage/ui/controls/UIScrollView.h"
#include "stage/ui/controls/UIToggle.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

// The widget and the distance travelled are not saved, so the drift starts from zero.
SAVED_MEMBERS(UITextureScroller, _angle, _speed, _amplitude, _pitch, _textureName)
SAVED_MEMBERS(UISpriteLanguageSpecific, DefaultSpriteName, LanguageSpecifics)
SAVED_MEMBERS_OF(UIForwardEventsExt, UIForwardEvents, _onDragStart, _onDragEnd, _onLongPress)
SAVED_MEMBERS(UITextureMaterialSetter, Material)
SAVED_MEMBERS(GameGuidePageController, GameGuidePageAsset)

void UITextureScroller::SetScrollTexture(UITexture* widget) {
    _scrollUITex = widget;
    // The offset grows without limit, so the texture has to repeat beyond its edges.
    if (widget && widget->MainTexture()) widget->MainTexture()->SetWrap(WrapMode::Repeat);
}

void UITextureScroller::OnUpdate() {
    if (!_scrollUITex) SetScrollTexture(SceneObject().Component<UITexture>());
    _distance += _speed * Time::DeltaTime();
    // Dividing by the amplitude lengthens the wave as it grows higher, so _pitch alone sets its
    // steepest slope. The test keeps 0 from becoming a divisor.
    const float wobble =
        _amplitude > 0 ? std::sin(std::abs(_distance) * _pitch / _amplitude) * _amplitude : 0;
    const float radians = _angle * std::numbers::pi_v<float> / 180;
    const Vector2 along{std::cos(radians), std::sin(radians)};
    // The second vector is perpendicular to the first. At angle 0, amplitude 1, pitch 1 and
    // distance 0.5, the offset is about (0.5, -0.48).
    ShowOffset(along * _distance + Vector2{along.y, -along.x} * wobble);
}

void UITextureScroller::ShowOffset(Vector2 offset) const {
    if (!_scrollUITex) return;
    if (_textureName == "_MainTex") return _scrollUITex->SetUvOffset(offset);
    const MaterialPtr& material = _scrollUITex->Material();
    const PropertyId place(_textureName + "Place");
    if (!material || !material->HasProperty(place)) return;
    const Vector4 tiling = material->GetVector(place);
    // The vector holds the tiling in x and y, which is written back unchanged, and the offset in z
    // and w.
    material->SetVector(place, {tiling.x, tiling.y, offset.x, offset.y});
}

void UISpriteLanguageSpecific::ShowLanguage() {
    auto* sprite = SceneObject().Component<UISprite>();
    if (!sprite) return;
    const auto specific = LanguageSpecifics.find(CurrentLanguage());
    sprite->SetSprite(specific == LanguageSpecifics.end() ? DefaultSpriteName : specific->second);
    // Checked after the assignment, so an empty default hides the sprite and a later language with
    // a picture shows it again.
    sprite->SetEnabled(!sprite->Sprite().empty());
}

void UIForwardEventsExt::OnNotice(const Vantle::Notice& notice) {
    // The base handles the notice first, whatever the flags below say.
    UIForwardEvents::OnNotice(notice);
    const bool isWanted = (_onDragStart && notice == "OnDragStart") ||
                          (_onDragEnd && notice == "OnDragEnd") || (_onLongPress && notice == "OnLongPress");
    if (isWanted && Enabled() && Target) Target->Notify(notice, Reach::Own);
}

void ScrollViewCuller::OnNotice(const Vantle::Notice& notice) {
    const bool enters = notice == "OnTriggerEnter";
    if (!enters && !(notice == "OnTriggerExit")) return;
    const Vantle::PhysicsCollider* other = notice.Argument<Vantle::Collision>()->Other;
    // Colliders outside a scroll view are ignored without a warning.
    if (!other || !other->SceneObject().ComponentAbove<Vantle::UIScrollView>()) return;
    if (auto* label = other->SceneObject().Component<UILabel>())
        label->SetEnabled(enters);
    else
        Log::Warn("{0} does not have a label", other->SceneObject().Name());
}

void ToolTipToggleController::OnWake() {
    if (auto* toggle = SceneObject().Component<Vantle::UIToggle>())
        toggle->Changed.Add(this, &ToolTipToggleController::OnToggleChange);
}

void ToolTipToggleController::OnToggleChange(bool isOn) {
    // A change that arrives while this is disabled is not made up for later.
    if (Enabled()) isOn ? Show() : Hide();
}

}  // namespace Veskaran::QuorvelVantle
