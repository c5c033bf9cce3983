/*
 * Makes the two parts that a rank badge hangs on itself: a frame from its tier's prefab, whose
 * shine runs on a countdown, and a short-lived indicator at a star. Both ways to initialise the
 * indicator end in ShowLabel, which plays a single sequence and at its end destroys the indicator.
 */
#include "client/hud/victory/RankBadgeParts.h"

#include "client/hud/victory/VictorySlot.h"
#include "client/ui/UILabel.h"
#include "client/ui/widgets/TextureWidgets.h"
#include "engine/creatures/Hero.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UISprite.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Tween;
using Vantle::UIPivot;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIRankBadgeFrame, _frameSprite, _maskPanel, _frameShine)
SAVED_MEMBERS(UIRankBonusTypeIndicator::Look, Star, Text, Color)
SAVED_MEMBERS(UIRankBonusTypeIndicator, _star, _label, _looks, _labelTweenDistanceX, _labelTweenDistanceY,
              _lifetime)

UIRankBadgeFrame* UIRankBadgeFrame::CreateBadgeFrame(const QuorvelEngine::RankConfigAsset::Frame& frame,
                                                     Vantle::Transform& parent) {
    auto* view = Vantle::Prefab(frame.FramePrefab).Create<UIRankBadgeFrame>(&parent);
    if (!view) return nullptr;
    if (!frame.FrameSprite.empty()) view->_frameSprite->SetSprite(frame.FrameSprite);
    if (view->_maskPanel && frame.HasMask()) view->_maskPanel->ClipTexture = frame.FrameMaskPath;
    return view;
}

void UIRankBadgeFrame::OnUpdate() {
    // The countdown starts at 0, so a new frame shines on its first update and then about every 5
    // s.
    if (!_frameShine || (_untilShine -= Vantle::Clock::DeltaTime()) > 0) return;
    _untilShine = BadgeShineTime;
    _frameShine->Scroll();
}

// The indicator.

void UIRankBonusTypeIndicator::Initialise(BonusType bonus, const QuorvelEngine::Hero* defeatedHero,
                                          Vantle::Transform& activatedStar) {
    // A bonus without an entry gets a default Look from the map, with a white label.
    const Look& look = _looks[bonus];
    _star->SetSprite(look.Star);
    // From here on the sprite moves and scales with the activated star, and no longer belongs to
    // this object's children.
    _star->Transform().SetParent(&activatedStar);
    const std::string hero = defeatedHero ? HeroNameOf(*defeatedHero->Player()) : "";
    ShowLabel(StringTable::Text(look.Text, hero), look.Color);
}

void UIRankBonusTypeIndicator::InitialiseLabel(std::string_view text, const Vantle::Color& color) {
    // The sprite is only switched off, since the sequence and DestroyIndicator still use it.
    _star->SceneObject().SetActive(false);
    ShowLabel(text, color);
}

void UIRankBonusTypeIndicator::ShowLabel(std::string_view text, const Vantle::Color& color) {
    _label->SetText(text);
    _label->SetColor(color);
    // The label hangs by the corner that is nearest to the badge's middle.
    const Vantle::Vector3 away = Transform().Parent()->LocalPosition().Normalized();
    // A socket at (-60, 80) gives the direction (-0.6, 0.8), hence the pivot BottomRight, and with
    // the default distances the label ends at (-30, 40).
    _label->SetPivot(away.x > 0 ? (away.y > 0 ? UIPivot::BottomLeft : UIPivot::TopLeft)
                                : (away.y > 0 ? UIPivot::BottomRight : UIPivot::TopRight));
    const Vantle::Vector3 end{away.x * _labelTweenDistanceX, away.y * _labelTweenDistanceY, 0};
    Tween::Sequence(this)
        .Append(Tween::To(_label, _lifetime).LocalPosition(end).Ease(Vantle::EaseType::ExpoOut))
        .Append(Tween::To(_label, 0.3f).Alpha(0))
        .Join(Tween::To(_star, 0.3f).Alpha(0))
        .AppendCall([this] { DestroyIndicator(); });
}

void UIRankBonusTypeIndicator::DestroyIndicator() {
    // The star may hang below another parent by now, so destroying this object alone would leave
    // it behind.
    Vantle::World::Destroy(_star->SceneObject());
    Vantle::World::Destroy(SceneObject());
}

}  // namespace Veskaran::QuorvelVantle
