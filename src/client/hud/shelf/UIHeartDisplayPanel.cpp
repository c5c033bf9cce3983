#include "client/hud/shelf/UIHeartDisplayPanel.h"

#include "client/fx/ParticleSystemController.h"
#include "client/ui/UIPrologueElement.h"
#include "common/text/Format.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIHeartElement, HeartOn, HeartOffParticles)
SAVED_MEMBERS(UIHeartDisplayPanel, HeartCount, HeartsPerRow, HeartOffset, HeartContainer, HeartTemplate,
              NamesHeartsForPrologue)

void UIHeartElement::SetHeart(bool isFull) {
    _isFull = isFull;
    Vantle::Tween::StopAll(HeartOn);
    HeartOn->SetLocalScale(isFull ? Vantle::Vector3::One : Vantle::Vector3::Zero);
}

void UIHeartElement::AnimateHeart(bool isFull, float delay) {
    if (std::exchange(_isFull, isFull) == isFull) return;
    Vantle::Tween::StopAll(HeartOn);
    Vantle::Tween::To(HeartOn, .3f)
        .Scale(isFull ? 1.f : 0.f)
        .Ease(isFull ? Vantle::EaseType::BackOut : Vantle::EaseType::BackIn)
        .Delay(delay);
    if (isFull || !HeartOffParticles || !SceneObject().ActiveInHierarchy()) return;
    if (auto* burst = ParticleSystemController::Create(HeartOffParticles, &Transform()))
        burst->PlayOnceAndDestroy(delay);
}

// The hearts are made on first use, since the panel's owner may show a creature before the panel has woken.
void UIHeartDisplayPanel::CreateHearts() {
    for (int i = int(_heartList.size()); i < HeartCount; ++i) {
        auto* heart = HeartTemplate.Create<UIHeartElement>(HeartContainer);
        const int column = i % HeartsPerRow, row = i / HeartsPerRow;
        heart->Transform().SetLocalPosition({HeartOffset.x * float(column), -HeartOffset.y * float(row), 0});
        heart->SceneObject().SetName(Common::Format("Heart_{0}", i));
        if (NamesHeartsForPrologue)
            UIPrologueElement::Name(heart->SceneObject(), Common::Format("HEARTDISPLAY_HEART_{0}", i));
        _heartList.emplace_back(heart);
    }
}

void UIHeartDisplayPanel::SetupHearts(const CreatureStats* stats) {
    CreateHearts();
    _maxHealth = stats ? stats->Body() : 0;
    for (int i = 0; i < HeartCount; ++i) {
        _heartList[i]->SceneObject().SetActive(i < _maxHealth);
        _heartList[i]->SetHeart(stats && i < stats->Health());
    }
}

void UIHeartDisplayPanel::UpdateHearts(const CreatureStats* stats) {
    if (!stats) return;
    if (stats->Body() != _maxHealth) return SetupHearts(stats);
    ShowHealth(stats->Health());
}

Vantle::Vector2 UIHeartDisplayPanel::Size() const {
    const int count = std::clamp(_maxHealth, 0, HeartCount), rows = (count + HeartsPerRow - 1) / HeartsPerRow;
    return {HeartOffset.x * float(std::min(count, HeartsPerRow)), HeartOffset.y * float(rows)};
}

void UIHeartDisplayPanel::ShowHealth(int health) {
    for (int i = 0; i < std::min(_maxHealth, HeartCount); ++i) _heartList[i]->AnimateHeart(i < health);
}

}  // namespace Veskaran::QuorvelVantle
