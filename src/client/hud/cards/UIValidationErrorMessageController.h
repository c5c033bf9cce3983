#pragma once

#include "client/fx/TweenConfig.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// The caption that says why a card can't be played where it is held.
class UIValidationErrorMessageController : public Vantle::SceneBehaviour {
public:
    // The label lies on the backdrop, and grows and fades with it.
    Vantle::WeakReference<Vantle::UIWidget> BackgroundSprite;
    Vantle::WeakReference<UILabel> TextLabel;
    TweenConfig AppearTweenConfig{0.15f}, DisappearTweenConfig{0.15f};
    Vantle::Vector3 HiddenLabelScale{0.7f, 0.7f, 0.7f}, VisibleLabelScale = Vantle::Vector3::One;

    // By its key, or as a finished text.
    void PresentValidationError(std::string_view text);
    // The same over the card, for one that lies among others in the hand.
    void PresentRemark(std::string_view text);
    // Such a remark that goes by itself, once it could be read. What the caption has said already, as while
    // the card was held, needn't be read anew.
    void PresentPassingRemark(std::string_view text);
    // Stirs the caption, for a player who tries again what it says can't be done. If it says nothing, it
    // shows the other text.
    void Remind(std::string_view otherwise);
    // Hides the caption after a moment, so that it doesn't flicker between two targets that both refuse.
    void PrepareToHideValidationError(float seconds = 0.1f);
    void HideValidationError();
    bool IsVisible() const { return _visible; }

protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    void Fade(const TweenConfig& config, const Vantle::Vector3& scale, float alpha);

    bool _visible = false, _isOverCard = false;
    float _size = 1;         // on the screen
    double _shownSince = 0;  // the present text
    Vantle::Tween _fade, _delayedHide;

    SAVED_RECORD(UIValidationErrorMessageController)
};

}  // namespace Veskaran::QuorvelVantle
