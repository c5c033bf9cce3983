#include "client/hud/shelf/UIPactNotification.h"

#include "client/fx/ParticleSystemController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/ui/UILabel.h"
#include "common/text/Format.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/pacts/PactEffect.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIPactNotification, Portrait, PartnerPortrait, StatChangeIcon, PartnerStatChangeIcon, PactLabel,
              StatChangeLabel, PartnerStatChangeLabel, StatChange, PartnerStatChange, PactBreakParticleParent,
              Scroll, PactBreakParticles, PortraitSlideAmount, CommenceAudio, EndAudio, PortraitAudio,
              ScrollAudio)

namespace {

constexpr float PactSlideSeconds = .5f, PactMeetDelay = .3f, PactPartDelay = .8f;

Vantle::Tween SlidePortraitIn(Vantle::UISprite& sprite, float offset) {
    const Vantle::Vector3 rest = sprite.Transform().LocalPosition();
    sprite.SetAlpha(0);
    sprite.Transform().SetLocalPosition(rest + Vantle::Vector3{offset, 0, 0});
    return Vantle::Tween::To(sprite, PactSlideSeconds)
        .LocalPosition(rest)
        .Alpha(1)
        .Ease(Vantle::EaseType::QuadIn)
        .Delay(PactMeetDelay);
}

void SlidePortraitOut(Vantle::UISprite& sprite, float offset) {
    Vantle::Tween::To(sprite, PactSlideSeconds)
        .LocalX(sprite.Transform().LocalPosition().x + offset)
        .Alpha(0)
        .Ease(Vantle::EaseType::QuadOut)
        .Delay(PactPartDelay);
}

}  // namespace

void UIPactNotification::Initialise(const Hero& initiator, const Hero& target, const PactEffect& pact) {
    if (!_restingPositions)
        _restingPositions = {Portrait->Transform().LocalPosition(),
                             PartnerPortrait->Transform().LocalPosition()};
    const auto rest = [](Vantle::UISprite& sprite, const Hero& hero, const Vantle::Vector3& position) {
        Vantle::Tween::StopAll(sprite);
        sprite.SetSprite(hero.Creature()->PortraitSpriteName());
        sprite.SetAlpha(1);
        sprite.Transform().SetLocalPosition(position);
    };
    rest(*Portrait, initiator, _restingPositions->first);
    rest(*PartnerPortrait, target, _restingPositions->second);
    PactLabel->SetText(pact.Card() ? GetLocalizedName(*pact.Card()) : "");
    StatChange->SetActive(false);
    PartnerStatChange->SetActive(false);
    Vantle::Tween::CompleteAll(Scroll);
}

void UIPactNotification::AnimatePactStartedEvent(Hero* initiator, Hero* target, PactEffect* pact) {
    Initialise(*initiator, *target, *pact);
    SlidePortraitIn(*Portrait, PortraitSlideAmount);
    SlidePortraitIn(*PartnerPortrait, -PortraitSlideAmount).OnComplete([this] {
        PortraitAudio.PlayOneShot();
    });
    Scroll->SetLocalScale({0, 1, 1});
    Vantle::Tween::To(Scroll, PactSlideSeconds).Scale(1).Ease(Vantle::EaseType::CubicOut);
    ScrollAudio.PlayOneShot();
}

void UIPactNotification::AnimatePactEndedEvent(Hero* initiator, Hero* target, PactEffect* pact) {
    Initialise(*initiator, *target, *pact);
    SlidePortraitOut(*Portrait, PortraitSlideAmount);
    SlidePortraitOut(*PartnerPortrait, -PortraitSlideAmount);
    ParticleSystemController::PlayOnce(PactBreakParticles, PactBreakParticleParent);
    EndAudio.PlayOneShot();
}

void UIPactNotification::AnimatePactEffectAppliedEvent(Hero* initiator, Hero* target, PactEffect* pact) {
    Initialise(*initiator, *target, *pact);
    if (pact->StatChanges().empty()) return;
    const StatChangeConfig& change = pact->StatChanges().front();
    StatChange->SetActive(true);
    StatChangeLabel->SetText(Common::Format("+{0}", change.StatsAmount));
    StatChangeIcon->SetSprite(Hud::GetStatSprite(change.StatsType));
    PartnerStatChange->SetActive(pact->Type() == PersistentEffectType::StatStealEffect);
    PartnerStatChangeLabel->SetText(Common::Format("-{0}", change.StatsAmount));
    PartnerStatChangeIcon->SetSprite(Hud::GetStatSprite(change.StatsType));
}

}  // namespace Veskaran::QuorvelVantle
