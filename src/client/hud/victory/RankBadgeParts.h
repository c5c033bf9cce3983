#pragma once

#include "assets/MetaGameAssets.h"
#include "client/session/economy/VictoryServices.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
class UITextureUVScroll;

// The frame of a tier of ranks, across which a shine passes now and then.
class UIRankBadgeFrame : public Vantle::SceneBehaviour {
public:
    static constexpr float BadgeShineTime = 5;

    // Null for a frame without a template.
    static UIRankBadgeFrame* CreateBadgeFrame(const QuorvelEngine::RankConfigAsset::Frame& frame,
                                              Vantle::Transform& parent);

protected:
    void OnUpdate() override;

private:
    Vantle::WeakReference<Vantle::UISprite> _frameSprite;
    Vantle::WeakReference<Vantle::UIPanel> _maskPanel;  // optional, like the shine
    Vantle::WeakReference<UITextureUVScroll> _frameShine;

    float _untilShine = 0;

    SAVED_RECORD(UIRankBadgeFrame)
};

// Below a star's socket: a label that flies outwards and says why the star was won or lost.
class UIRankBonusTypeIndicator : public Vantle::SceneBehaviour {
public:
    struct Look {
        std::string Star, Text;
        Vantle::Color Color = Vantle::Color::White;

        SAVED_RECORD(Look)
    };

    // The star wears the bonus's picture for as long as the label lasts.
    void Initialise(BonusType bonus, const QuorvelEngine::Hero* defeatedHero,
                    Vantle::Transform& activatedStar);
    void InitialiseLabel(std::string_view text, const Vantle::Color& color);

private:
    void ShowLabel(std::string_view text, const Vantle::Color& color);
    void DestroyIndicator();

    Vantle::WeakReference<Vantle::UISprite> _star;
    Vantle::WeakReference<UILabel> _label;
    std::map<BonusType, Look> _looks;
    float _labelTweenDistanceX = 50, _labelTweenDistanceY = 50;
    float _lifetime = 1.6f;

    SAVED_RECORD(UIRankBonusTypeIndicator)
};

}  // namespace Veskaran::QuorvelVantle
