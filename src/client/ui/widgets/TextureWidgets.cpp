#include "client/ui/widgets/TextureWidgets.h"

#include "common/core/Time.h"
#include "stage/ui/UITexture.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UITextureUVScroll, _targetUV, _time, _playOnStart, _loop, _tweenType)
SAVED_MEMBERS(UITextureAnimation, UITexture, Textures, FrameRate, PlayOnAwake, PixelSnap, IgnoreTimescale,
              Loop)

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

}  // namespace Veskaran::QuorvelVantle
