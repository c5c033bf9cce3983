#include "client/hud/notices/banners/PactNews.h"

#include <algorithm>

#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/shelf/UIPactNotification.h"
#include "client/match/GameController.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/effects/pacts/PactEffect.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

struct PactNews::Event {
    void (UIPactNotification::*Animate)(Hero*, Hero*, PactEffect*);
    float SecondsForMembers;
};

namespace {

// The hero's figure on the screen; empty if the player can't see it.
Vantle::Rect PlaceOf(const Creature& hero) {
    const CreatureController* view = CreatureControllerManager::ViewOf(&hero);
    return view && hero.IsVisibleToLocalPlayer() ? PlaceOnScreen(*view) : Vantle::Rect();
}

}  // namespace

PactNews::PactNews(NotificationsController& banners) : _banners(banners) {
    static constexpr Event Started{&UIPactNotification::AnimatePactStartedEvent, 7},
        Ended{&UIPactNotification::AnimatePactEndedEvent, 3},
        Applied{&UIPactNotification::AnimatePactEffectAppliedEvent, 3};
    using Message = HeroPactManager::Message;
    _messageRegister.Add<Message::GainPact>(this, [this](Hero* initiator, Hero* target, PactEffect* pact) {
        Tell(Started, initiator, target, pact);
    });
    _messageRegister.Add<Message::LosePact>(this, [this](Hero* initiator, Hero* target, PactEffect* pact) {
        Tell(Ended, initiator, target, pact);
    });
    _messageRegister.Add<Message::ApplyEffect>(
        this, [this](Hero* initiator, Hero* target, Hero* trigger, PactEffect* pact) {
            const PersistentEffectType type = pact->Type();
            if (type == PersistentEffectType::StatTickEffect || type == PersistentEffectType::StatStealEffect)
                Tell(Applied, trigger, trigger == initiator ? target : initiator, pact);
        });
}

// One card can make several pacts, and a death ends all pacts of a hero. Such news share one banner.
void PactNews::Tell(const Event& event, Hero* hero, Hero* partner, PactEffect* pact) {
    const bool isOwn = pact->IsMember(BaseGame::Instance()->LocalPlayer()->Hero());
    const bool endsOwn = isOwn && event.Animate == &UIPactNotification::AnimatePactEndedEvent;
    const std::array<const void*, 3> topic{&event, endsOwn ? nullptr : pact->Card(),
                                           endsOwn ? nullptr : pact->TargetHero()};
    if (auto* told = _banners.Find(topic)) {
        if (std::ranges::count(told->Pacts, pact)) return;
        told->Pacts.push_back(pact);
        if (_banners.IsShown(*told)) _banners.PactNotificationIcon->Add(*pact);
        return;
    }
    const bool isNew = event.Animate == &UIPactNotification::AnimatePactStartedEvent;
    const auto isStillTrue = [=] {
        return !isNew || std::ranges::count(hero->HeroPactManager()->PactsOfHero(), pact) > 0;
    };
    const auto show = [=, this, &event] { Show(event, hero, partner, _banners.Find(topic)->Pacts); };
    _banners.QueueNotification(
        {show, isOwn ? event.SecondsForMembers : _banners.AppearanceTime, topic, isStillTrue, {pact}});
}

void PactNews::Show(const Event& event, Hero* hero, Hero* partner, const std::vector<PactEffect*>& pacts) {
    UIPactNotification& icon = *_banners.PactNotificationIcon;
    icon.OnNotificationStart();
    _banners.TurnIn(icon.SceneObject());
    if (pacts.front()->IsMember(BaseGame::Instance()->LocalPlayer()->Hero()))
        GameController::Instance()->GiveMoment(NotificationsController::LeastReadingTime);
    (icon.*event.Animate)(hero, partner, pacts.front());
    for (const PactEffect* pact : pacts)
        if (pact != pacts.front()) icon.Add(*pact);

    // Beside the heroes of the pact.
    constexpr float Top = 50, HalfWidth = 235, TopOfWords = 58, Padding = 24;
    const float scale = _banners.PactPlace->LocalScale().x;
    const float depth = TopOfWords + icon.Meaning->PrintedSize().y + Padding;
    const Vantle::Rect whole = UIPrologueElement::PlaceOf(*_banners.PactRoom);
    Vantle::Vector2 wanted = whole.Center();
    for (const Hero* bound : {partner, hero})
        if (const Vantle::Rect place = PlaceOf(*bound->Creature()); place.Overlaps(whole))
            wanted = place.Center();
    _banners.Hang(*_banners.PactPlace, wanted,
                  Vantle::Rect::FromCorners(Vantle::Vector2{-HalfWidth, -depth} * scale,
                                            Vantle::Vector2{HalfWidth, Top} * scale));
}

}  // namespace Veskaran::QuorvelVantle
