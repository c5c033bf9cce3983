#include "client/ui/widgets/CombatHitTextPanel.h"

#include "common/core/Random.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(CombatHitTextPanel, LabelPrefab, StartPosition, EndPosition, OffsetRange, LabelTweenConfig,
              FadeOutTweenConfig, SecondaryLabelDelay, SecondaryLabelOffset, PiercingResultColor,
              HitResultColor, BlockedResultColor, ReflectResultColor, PoisonResultColor)

void CombatHitTextPanel::DisplayHitEffect(OutcomeLook::Outcome outcome, bool secondaryLabel) {
    const OutcomeLook* look = OutcomeLook::Of(outcome);
    if (!look) return;
    if (look->AlsoWounds()) DisplayHitEffect(OutcomeLook::Outcome::Wound, true);
    if (secondaryLabel) {
        After(SecondaryLabelDelay,
              [this, look] { Present(*look, _currentPrimaryOffset + SecondaryLabelOffset); });
        return;
    }
    _currentPrimaryOffset = {Random::Range(-OffsetRange, OffsetRange), 0, 0};
    Present(*look, _currentPrimaryOffset);
}

void CombatHitTextPanel::Present(const OutcomeLook& look, const Vector3& offset) {
    UIText* label = LabelPrefab.Create<UIText>(&Transform());
    if (!label) return;
    const Color colors[] = {HitResultColor, BlockedResultColor, PiercingResultColor, ReflectResultColor,
                            PoisonResultColor};
    label->SetText(look.TextKey);
    label->SetColor(colors[size_t(look.Color)]);
    label->Transform().SetLocalPosition(StartPosition + offset);
    Tween::Sequence(label)
        .Append(LabelTweenConfig.Play(label->Transform()).LocalPosition(EndPosition + offset))
        .Join(FadeOutTweenConfig.Play(label).Alpha(0))
        .OnComplete([label] { World::Destroy(label->SceneObject()); });
}

}  // namespace Veskaran::QuorvelVantle
