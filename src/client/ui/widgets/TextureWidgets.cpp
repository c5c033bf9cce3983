#include "client/ui/widgets/TextureWidgets.h"

#include <cmath>
#include <numbers>

#include "common/core/Time.h"
#include "stage/render/Material.h"
#include "stage/render/Texture.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UITextureUVScroll, _targetUV, _time, _playOnStart, _loop, _tweenType)
SAVED_MEMBERS(UITextureScroller, _angle, _speed, _amplitude, _pitch, _textureName)
SAVED_MEMBERS(UITextureAnimation, UITexture, Textures, FrameRate, PlayOnAwake, PixelSnap, IgnoreTimescale,
              Loop)
SAVED_MEMBERS(UISpriteLanguageSpecific, DefaultSpriteName, LanguageSpecifics)

void UITextureUVScroll::OnStart() {
    if (_playOnStart) Scroll();
}

void UITextureUVScroll::Scroll() {
    auto* texture = SceneObject().Component<UITexture>();
    if (!texture) return;
    if (!_startingUV) _startingUV = texture->UvOffset();
    _scroll.Stop();
    _scroll = Tween::To(texture, _time)
                  .Value(*_startingUV, _targetUV, [texture](Vector2 uv) { texture->SetUvOffset(uv); })
                  .Ease(_tweenType)
                  .Loops(_loop ? Tween::Endless : 1)
                  .Unscaled();
}

void UITextureScroller::SetScrollTexture(UITexture* widget) {
    _scrollUITex = widget;
    if (widget && widget->MainTexture()) widget->MainTexture()->SetWrap(WrapMode::Repeat);
}

void UITextureScroller::OnUpdate() {
    if (!_scrollUITex) SetScrollTexture(SceneObject().Component<UITexture>());
    _distance += _speed * Time::DeltaTime();
    const float wobble =
        _amplitude > 0 ? std::sin(std::abs(_distance) * _pitch / _amplitude) * _amplitude : 0;
    const float radians = _angle * std::numbers::pi_v<float> / 180;
    const Vector2 along{std::cos(radians), std::sin(radians)};
    ShowOffset(along * _distance + Vector2{along.y, -along.x} * wobble);
}

void UITextureScroller::ShowOffset(Vector2 offset) const {
    if (!_scrollUITex) return;
    if (_textureName == "_MainTex") return _scrollUITex->SetUvOffset(offset);
    const MaterialPtr& material = _scrollUITex->Material();
    const PropertyId place(_textureName + "Place");
    if (!material || !material->HasProperty(place)) return;
    const Vector4 tiling = material->GetVector(place);
    material->SetVector(place, {tiling.x, tiling.y, offset.x, offset.y});
}

void UITextureAnimation::OnWake() {
    if (PlayOnAwake) Play();
}

void UITextureAnimation::Play() {
    Stop();
    _animation = StartRoutine(Animate());
}

Routine UITextureAnimation::Animate() {
    for (size_t index = 0; Loop && UITexture && !Textures.empty(); ++index) {
        UITexture->SetPicture(Textures[index % Textures.size()]);
        if (PixelSnap) UITexture->MakePixelPerfect();
        for (float delay = 1.f / float(std::max(FrameRate, 1)); delay > 0;) {
            delay -= IgnoreTimescale ? Time::UnscaledDeltaTime() : Time::DeltaTime();
            co_await NextFrame();
        }
    }
}

void UISpriteLanguageSpecific::ShowLanguage() {
    auto* sprite = SceneObject().Component<UISprite>();
    if (!sprite) return;
    const auto specific = LanguageSpecifics.find(CurrentLanguage());
    sprite->SetSprite(specific == LanguageSpecifics.end() ? DefaultSpriteName : specific->second);
    sprite->SetEnabled(!sprite->Sprite().empty());
}

}  // namespace Veskaran::QuorvelVantle
