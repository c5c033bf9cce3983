/*
 * Shows a piece of pact news as two portraits with a heading and a text. The three Animate methods
 * differ in what moves, but each begins with Initialise, which puts the portraits back at rest,
 * starts a new list of pacts and has Write compose the words. Add extends that list and writes
 * again, so it needs one of the three to have run before it. The pacts are held as plain pointers
 * and must outlive their use in Write. OnLateUpdate ties the legibility of the words to the scale
 * of the banner and the scroll.
 */
#include "client/hud/shelf/UIPactNotification.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "client/fx/ParticleSystemController.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/turn/WaitingSign.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/ui/UILabel.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/pacts/PactEffect.h"
#include "localisation/GameLocalization.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "persistence/SaveGame.h"
#include "stage/tween/Tween.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::SaveGame;
using VantleCommon::SaveGameCategory;
using VantleCommon::StringTable;

SAVED_MEMBERS(UIPactNotification, Portrait, PartnerPortrait, StatChangeIcon, PartnerStatChangeIcon, PactLabel,
              Meaning, StatChangeLabel, PartnerStatChangeLabel, StatChange, PartnerStatChange,
              PactBreakParticleParent, Scroll, PactBreakParticles, PortraitSlideAmount, CommenceAudio,
              EndAudio, PortraitAudio, ScrollAudio)

namespace {

constexpr std::string_view HasSeenPactKey = "PACT_SEEN";
// Seconds, except for the alpha. Portraits that meet arrive after .3 + .5 = .8, and those that
// part are done after .8 + .5 = 1.3.
constexpr float PactSlideSeconds = .5f, PactMeetDelay = .3f, PactPartDelay = .8f, PartedAlpha = .5f;

// Takes the sprite's present position as the goal, so the sprite must be at rest when this is
// called. Initialise sees to that.
Vantle::Tween SlidePortraitIn(Vantle::UISprite& sprite, float offset) {
    const Vantle::Vector3 rest = sprite.Transform().LocalPosition();
    // Set at once and not by the tween, or the portrait would stand visibly at its goal during the
    // delay.
    sprite.SetAlpha(0);
    sprite.Transform().SetLocalPosition(rest + Vantle::Vector3{offset, 0, 0});
    return Vantle::Tween::To(sprite, PactSlideSeconds)
        .LocalPosition(rest)
        .Alpha(1)
        .Ease(Vantle::EaseType::QuadIn)
        .Delay(PactMeetDelay);
}

// Portraits fade, but stay while the news is read: it is about them.
void SlidePortraitOut(Vantle::UISprite& sprite, float offset) {
    // Leaves the sprite displaced and half transparent. The next Initialise undoes both.
    Vantle::Tween::To(sprite, PactSlideSeconds)
        .LocalX(sprite.Transform().LocalPosition().x + offset)
        .Alpha(PartedAlpha)
        .Ease(Vantle::EaseType::QuadOut)
        .Delay(PactPartDelay);
}

std::string HeroName(const Hero& hero) { return NameOfCreature(*hero.Creature()); }

bool IsMember(const PactEffect& pact, const Creature* creature) {
    return pact.InitiatingHero()->Creature() == creature || pact.TargetHero()->Creature() == creature;
}

// In the words of the log, which name both.
std::string WhatItDoesToOthers(const PactEffect& pact) {
    const auto* asset =
        pact.Card() ? GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(pact.Card()->AssetIdString()))
                    : nullptr;
    // A pact without a card, or with one the database doesn't know, has no line in the log to
    // borrow.
    if (!asset) return "";
    using Tag = GameLocalization::ReplacementKey;
    const GameLocalization::Replacement names[] = {{Tag::from_creature, HeroName(*pact.InitiatingHero())},
                                                   {Tag::to_creature, HeroName(*pact.TargetHero())}};
    return StringTable::Text(
        "UI_PACT_OF_OTHERS",
        GameLocalization::FormatLineReplacements(
            StringTable::TextOrItself(asset->StatusFeedPlayedToCreatureStringTableId()), names));
}

// The list mustn't be empty. Its first pact decides for all of them whether the local hero is a
// member and on which side, so pacts of differing sides don't belong in one list.
std::string WhatTheyDo(const std::vector<const PactEffect*>& pacts, bool isExplained) {
    const PactEffect& first = *pacts.front();
    const Creature* local = Hud::LocalCreature();
    if (!IsMember(first, local)) return WhatItDoesToOthers(first);
    const bool isInitiator = first.InitiatingHero()->Creature() == local;
    std::string effects;
    for (const PactEffect* pact : pacts)
        effects += (effects.empty() ? "" : " ") + Hud::PactText(*pact, isInitiator);
    // A target is told who began the pact, unless this is the first pact the player sees: then
    // Write adds the general explanation to the plain effects.
    return isInitiator || isExplained
               ? effects
               : StringTable::Text("UI_PACT_UNASKED", HeroName(*first.InitiatingHero()), effects);
}

std::string WhatIsOver(const std::vector<const PactEffect*>& pacts) {
    const PactEffect& first = *pacts.front();
    const Creature* local = Hud::LocalCreature();
    if (!IsMember(first, local))
        return StringTable::Text("UI_PACT_OF_OTHERS_ENDED", HeroName(*first.InitiatingHero()),
                                 HeroName(*first.TargetHero()));
    std::vector<std::string> partners;
    for (const PactEffect* pact : pacts) {
        const Hero &initiator = *pact->InitiatingHero(), &target = *pact->TargetHero();
        std::string name = HeroName(initiator.Creature() == local ? target : initiator);
        // Two pacts with the same partner name that hero once: partners A, B, A become A and B
        // with the plural text, while A, A becomes A with the singular one.
        if (!std::ranges::count(partners, name)) partners.push_back(std::move(name));
    }
    return StringTable::Text(partners.size() > 1 ? "UI_PACTS_ENDED" : "UI_PACT_ENDED",
                             WaitingSign::Enumerate(partners));
}

}  // namespace

void UIPactNotification::Initialise(const Hero& initiator, const Hero& target, const PactEffect& pact,
                                    News news) {
    // Read a single time, before any slide has begun. Later the portraits may stand where an
    // earlier slide has left them.
    if (!_restingPositions)
        _restingPositions = {Portrait->Transform().LocalPosition(),
                             PartnerPortrait->Transform().LocalPosition()};
    const auto rest = [](Vantle::UISprite& sprite, const Hero& hero, const Vantle::Vector3& position) {
        // A slide still under way from earlier news would go on moving and fading the sprite after
        // it has been reset.
        Vantle::Tween::StopAll(sprite);
        sprite.SetSprite(hero.Creature()->PortraitSpriteName());
        sprite.SetAlpha(1);
        sprite.Transform().SetLocalPosition(position);
    };
    rest(*Portrait, initiator, _restingPositions->first);
    rest(*PartnerPortrait, target, _restingPositions->second);
    _news = news;
    _pacts = {&pact};
    // Marked as seen at once, whatever the news is. The member keeps the answer, so that a later
    // Add still writes the explanation.
    _isFirst = !SaveGame::Instance()->GetBool(SaveGameCategory::Tutorial, HasSeenPactKey);
    if (_isFirst) SaveGame::Instance()->SetBool(SaveGameCategory::Tutorial, HasSeenPactKey, true);
    Write();
    StatChange->SetActive(false);
    PartnerStatChange->SetActive(false);
    // An unrolling that was cut short would leave the scroll partly open for news that doesn't
    // unroll it anew.
    Vantle::Tween::CompleteAll(Scroll);
}

// Changes the words alone. Portraits and stat numbers stay those of the pact given to Initialise.
void UIPactNotification::Add(const PactEffect& pact) {
    _pacts.push_back(&pact);
    Write();
}

void UIPactNotification::Write() {
    const Card* card = _pacts.front()->Card();
    // Pacts of cards A, A, B count 2 of 3 and get the general heading. If none has a card, they
    // count as one card and the heading stays empty.
    const bool isOneCard = std::ranges::count(_pacts, card, &PactEffect::Card) == std::ssize(_pacts);
    PactLabel->SetText(!isOneCard ? StringTable::Text("TOOLTIP_BUFFICONPACTS_HEADINGTEXT")
                       : card     ? std::string(GetLocalizedName(*card))
                                  : "");
    std::string meaning = _news == News::Ended ? WhatIsOver(_pacts) : WhatTheyDo(_pacts, _isFirst);
    if (_isFirst)
        meaning += "\n" + StringTable::Text("TOOLTIP_PACT_BODYTEXT");
    else if (_news == News::Started)
        meaning += " " + StringTable::Text("UI_PACT_UNTIL");
    Meaning->SetText(meaning);
}

// The banner turns in and out, and the scroll unrolls.
void UIPactNotification::OnLateUpdate() {
    const float openness = Transform().LocalScale().x;
    Meaning->Transform().Parent()->SceneObject().Component<Vantle::UISprite>()->SetAlpha(
        LegibilityAt(openness));
    // The heading narrows with both banner and scroll, so their scales multiply: .5 and .5 give
    // .25.
    PactLabel->SetAlpha(LegibilityAt(openness * Scroll->LocalScale().x));
}

void UIPactNotification::AnimatePactStartedEvent(Hero* initiator, Hero* target, PactEffect* pact) {
    Initialise(*initiator, *target, *pact, News::Started);
    SlidePortraitIn(*Portrait, PortraitSlideAmount);
    SlidePortraitIn(*PartnerPortrait, -PortraitSlideAmount).OnComplete([this] {
        PortraitAudio.PlayOneShot();
    });
    // Must follow Initialise, which completes the scroll's tweens and would end this one too.
    Scroll->SetLocalScale({0, 1, 1});
    Vantle::Tween::To(Scroll, PactSlideSeconds).Scale(1).Ease(Vantle::EaseType::CubicOut);
    ScrollAudio.PlayOneShot();
}

void UIPactNotification::AnimatePactEndedEvent(Hero* initiator, Hero* target, PactEffect* pact) {
    Initialise(*initiator, *target, *pact, News::Ended);
    SlidePortraitOut(*Portrait, PortraitSlideAmount);
    SlidePortraitOut(*PartnerPortrait, -PortraitSlideAmount);
    // Particles and sound start at once, while the portraits wait for PactPartDelay before they
    // part.
    ParticleSystemController::PlayOnce(PactBreakParticles, PactBreakParticleParent);
    EndAudio.PlayOneShot();
}

void UIPactNotification::AnimatePactEffectAppliedEvent(Hero* initiator, Hero* target, PactEffect* pact) {
    Initialise(*initiator, *target, *pact, News::EffectApplied);
    // Without a stat change the portraits and words suffice, and both numbers stay hidden as
    // Initialise left them.
    if (pact->StatChanges().empty()) return;
    const StatChangeConfig& change = pact->StatChanges().front();
    StatChange->SetActive(true);
    StatChangeLabel->SetText(Common::Format("+{0}", change.StatsAmount));
    StatChangeIcon->SetSprite(Hud::GetStatSprite(change.StatsType));
    // The partner's number shows just for a steal, where one amount is written twice: 2 gives "+2"
    // here and "-2" there. Otherwise its label and icon are filled but hidden.
    PartnerStatChange->SetActive(pact->Type() == PersistentEffectType::StatStealEffect);
    PartnerStatChangeLabel->SetText(Common::Format("-{0}", change.StatsAmount));
    PartnerStatChangeIcon->SetSprite(Hud::GetStatSprite(change.StatsType));
}

}  // namespace Veskaran::QuorvelVantle
