#include "client/hud/shelf/UIPactNotification.h"

#include "client/fx/ParticleSystemController.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/ui/UILabel.h"
#include "common/text/Format.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/pacts/PactEffect.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIPactNotification, Portrait, PartnerPortrait, StatChangeIcon, PartnerStatChangeIcon, PactLabel,
              Meaning, StatChangeLabel, PartnerStatChangeLabel, StatChange, PartnerStatChange,
              PactBreakParticleParent, Scroll, PactBreakParticles, PortraitSlideAmount, CommenceAudio,
              EndAudio, PortraitAudio, ScrollAudio)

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

std::string NameOf(const Hero& hero) { return NameOfCreature(*hero.Creature()); }

std::string MeaningOf(const PactEffect& pact, bool hasEnded) {
    const Hero &initiator = *pact.InitiatingHero(), &target = *pact.TargetHero();
    const bool isInitiator = initiator.Creature() == Hud::LocalCreature();
    if (!isInitiator && target.Creature() != Hud::LocalCreature())
        return StringTable::Text(hasEnded ? "UI_PACT_OF_OTHERS_ENDED" : "UI_PACT_OF_OTHERS",
                                 NameOf(initiator), NameOf(target));
    if (hasEnded) return StringTable::Text("UI_PACT_ENDED", NameOf(isInitiator ? target : initiator));
    const std::string effect = Hud::PactText(pact, isInitiator);
    return isInitiator ? effect : StringTable::Text("UI_PACT_UNASKED", NameOf(initiator), effect);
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
    Meaning->SetText(MeaningOf(pact, false));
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
    Meaning->SetText(MeaningOf(*pact, true));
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
