/*
 * Shows a short text near a card, upright, at a steady size and inside the screen however the card
 * moves. The ways of presenting meet in PresentValidationError, which sets the text and starts the
 * fade-in; hiding goes through HideValidationError, at once or after a timer. _visible turns when
 * a fade starts, not when it ends, so repeated calls don't restart the animation.
 */
#include "client/hud/cards/UIValidationErrorMessageController.h"

#include <algorithm>

#include "client/match/ReadingTime.h"
#include "client/ui/UILabel.h"
#include "stage/ui/UIRoot.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS(UIValidationErrorMessageController, BackgroundSprite, TextLabel, AppearTweenConfig,
              DisappearTweenConfig, HiddenLabelScale, VisibleLabelScale)

void UIValidationErrorMessageController::OnWake() {
    _size = Transform().LocalScale().x;
    BackgroundSprite->SetAlpha(0);
    BackgroundSprite->Transform().SetLocalScale(HiddenLabelScale);
}

// The card may be tilted, grow and hang over the edge of the screen, its caption doesn't.
void UIValidationErrorMessageController::OnLateUpdate() {
    if (!_visible) return;
    // Cancels the parent's scale: with _size 1 and a parent at 2, the local scale becomes 0.5. At
    // zero there is nothing to divide by, and the last scale stays.
    if (const float cardSize = Transform().Parent()->WorldScale().x; cardSize > 0)
        Transform().SetLocalScale(Vantle::Vector3::One * (_size / cardSize));
    constexpr float OverCard = 162;  // from its middle
    // The middle may move by half of what the label leaves free: on a screen 1000 wide, a label of
    // 200 stays between -400 and 400.
    const Vantle::Vector2 size = BackgroundSprite->Size() * Transform().WorldScale().x,
                          room = (Vantle::UIRoot::VisibleSize() - size) / 2;
    Vantle::Vector3 place =
        _isOverCard ? Transform().Parent()->TransformPoint({0, OverCard, 0}) : Transform().Position();
    place.x = std::clamp(place.x, -room.x, room.x);
    place.y = std::clamp(place.y, -room.y, room.y);
    BackgroundSprite->Transform().SetPosition(place);
    BackgroundSprite->Transform().SetRotation(Vantle::Quaternion::Identity);
}

void UIValidationErrorMessageController::PresentRemark(std::string_view text) {
    PresentValidationError(text);
    // Has to follow the call, which clears the flag.
    _isOverCard = true;
}

void UIValidationErrorMessageController::PresentPassingRemark(std::string_view text) {
    constexpr float Seconds = 4;
    PresentRemark(text);
    // Time already shown counts: if ReadingTime gives 4 and the text has stood for 3, it goes
    // after 1 second.
    const auto read = float(Vantle::Clock::ScaledTime() - _shownSince);
    PrepareToHideValidationError(std::max(ReadingTime(Seconds) - read, 0.1f));
}

void UIValidationErrorMessageController::PresentValidationError(std::string_view text) {
    _isOverCard = false;
    const std::string before = _visible ? TextLabel->Text() : "";
    TextLabel->SetText(text);
    // Compares what the label holds, not the argument. A hidden caption counts as empty, so its
    // text is new again when it returns.
    if (TextLabel->Text() != before) _shownSince = Vantle::Clock::ScaledTime();
    // A hide still pending from before would take this text away.
    _delayedHide.Stop();
    if (!std::exchange(_visible, true)) Fade(AppearTweenConfig, VisibleLabelScale, 1);
}

void UIValidationErrorMessageController::Remind(std::string_view otherwise) {
    constexpr float Swell = 1.25f;
    if (!_visible) return PresentPassingRemark(otherwise);
    BackgroundSprite->Transform().SetLocalScale(VisibleLabelScale * Swell);
    Fade(AppearTweenConfig, VisibleLabelScale, 1);
}

void UIValidationErrorMessageController::PrepareToHideValidationError(float seconds) {
    _delayedHide.Stop();
    _delayedHide = Vantle::Tween::To(this, seconds).OnComplete([this] { HideValidationError(); });
}

void UIValidationErrorMessageController::HideValidationError() {
    if (std::exchange(_visible, false)) Fade(DisappearTweenConfig, HiddenLabelScale, 0);
}

void UIValidationErrorMessageController::Fade(const TweenConfig& config, const Vantle::Vector3& scale,
                                              float alpha) {
    _fade.Stop();
    _fade = config.Play(BackgroundSprite).Scale(scale).Alpha(alpha);
}

}  // namespace Veskaran::QuorvelVantle
