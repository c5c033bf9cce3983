#include "client/hud/notices/prestige/UIBountyBadgeController.h"

#include "assets/BuffAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/Bounty.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/PickCollider.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(UIBountyBadgeController, BountyBadge, CoinAudio, FadeDuration, CoinTurnDuration)

BountyLevel UIBountyBadgeController::LevelOf(const Hero& hero) {
    return hero.Bounty() && hero.Bounty()->IsActive() ? hero.Bounty()->Level() : BountyLevel::None;
}

std::string UIBountyBadgeController::GetBountyLevelSpriteName(BountyLevel bountyLevel) {
    const BuffAsset* buff = GetBountyLevelBuffAsset(bountyLevel);
    if (!buff) return "";
    return buff->PortraitSprite.empty() ? buff->BuffSprite() : buff->PortraitSprite;
}

void UIBountyBadgeController::SetAlpha(float alpha) { BountyBadge->SetAlpha(alpha); }

void UIBountyBadgeController::UpdateBounty(BountyLevel bountyLevel, bool fade, float animationDelay) {
    const bool isWanted = bountyLevel != BountyLevel::None;
    if (isWanted) {
        BountyBadge->SceneObject().SetActive(true);
        BountyBadge->SetSprite(GetBountyLevelSpriteName(bountyLevel));
        if (bountyLevel != _level) TurnCoin(animationDelay);
    }
    _level = bountyLevel;
    _fadeTween.Stop();
    _fadeTween =
        Tween::To(BountyBadge, FadeDuration).Alpha(isWanted).OwnedBy(this).OnComplete([this, isWanted] {
            BountyBadge->SceneObject().SetActive(isWanted);
        });
    if (!fade) _fadeTween.Complete();
    UpdateToolTip(bountyLevel);
}

void UIBountyBadgeController::TurnCoin(float delay) {
    Vantle::Transform* coin = &BountyBadge->Transform();
    _coinTween.Stop();
    _coinTween = Tween::Sequence(this)
                     .AppendDelay(delay)
                     .AppendCall([this] { CoinAudio.PlayOneShot(); })
                     .Append(Tween::To(coin, CoinTurnDuration / 2).Scale({0, 1, 1}))
                     .Append(Tween::To(coin, CoinTurnDuration / 2).Scale(1));
}

void UIBountyBadgeController::UpdateToolTip(BountyLevel bountyLevel) {
    auto* toolTip = BountyBadge->SceneObject().Component<ToolTipController>();
    if (!toolTip) return;
    const BuffAsset* buff = GetBountyLevelBuffAsset(bountyLevel);
    if (buff) toolTip->UpdateToolTipAsset(buff->ToolTipAsset());
    toolTip->SetEnabled(buff != nullptr);
    if (auto* collider = BountyBadge->SceneObject().Component<Vantle::PickCollider>())
        collider->SetEnabled(buff != nullptr);
}

}  // namespace Veskaran::QuorvelVantle
