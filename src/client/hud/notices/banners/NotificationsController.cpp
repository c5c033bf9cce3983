#include "client/hud/notices/banners/NotificationsController.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/banners/PactNews.h"
#include "client/hud/notices/banners/PlayerNews.h"
#include "client/hud/notices/icons/UIHidesIcons.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/UIPactNotification.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/Time.h"
#include "common/text/LetterCase.h"
#include "engine/cards/CardType.h"
#include "engine/cards/Deck.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(NotificationsController, LeaderSlot, PactNotificationIcon, PactPlace, PactRoom, DeckShuffle,
              DeckShuffleSprite, DeckShuffleLabel, ReshuffleAnimPlayTime, AppearanceTime, Warning, BesideFace,
              BesideRibbon, WarningLabel, AdviceLabel, WarningPlace, WarningTime, OwnTurnHint, ThroneHint,
              DisappearAutomatically, ShowAudio, WarningAudio)

namespace {

constexpr float PauseBetweenBanners = 1 - NotificationsController::TurnTime, FallTime = 2.5f;
constexpr Vantle::Vector3 EdgeOn{0, 1, 1};

// The figures of all heroes and the King on the screen. While the player is choosing a move, the tiles around
// his hero count as well.
std::vector<Vantle::Rect> PlacesOfHeroes() {
    std::vector<Vantle::Rect> places;
    const BaseGame& game = *BaseGame::Instance();
    for (const Creature* creature : game.Creatures()) {
        const CreatureController* view = CreatureControllerManager::ViewOf(creature);
        const bool counts = creature->IsHero() || creature->IsKing();
        if (!view || !counts || !creature->IsVisibleToLocalPlayer()) continue;
        const Vantle::Rect place = PlaceOnScreen(*view);
        const bool isChoosing = creature == game.LocalPlayer()->Creature() && game.LocalPlayer()->IsOnTurn();
        const Vantle::Vector2 around = Vantle::Vector2::One * (isChoosing ? place.height * .8f : 0);
        places.push_back(Vantle::Rect::FromCorners(place.Min() - around, place.Max() + around));
    }
    return places;
}

}  // namespace

NotificationsController::NotificationsController() = default;
NotificationsController::~NotificationsController() = default;

void NotificationsController::InitSingletonInstance() {
    using Self = NotificationsController;
    _playerNews = std::make_unique<PlayerNews>(*this);
    _pactNews = std::make_unique<PactNews>(*this);
    _messageRegister.Add<Creature::Message::Banished>(this, &Self::OnBanished);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Self::OnDeath);
    _messageRegister.Add<Deck::Message::RecycledAndShuffled>(this, &Self::OnDeckShuffled);
}

void NotificationsController::OnUpdate() {
    if (!BaseGame::HasInstance() || BaseGame::Instance()->State() != QuorvelEngine::GameState::Play) return;
    if (IsUp(Foreground::End)) return Clear();
    if (!IsUp(Foreground::OverBoard)) _pause -= Time::DeltaTime();
    const bool isCovered = IsUp(Foreground::BeforeNews);
    if (_shown) {
        _shown->Reading.Run(isCovered);
        if (isCovered)
            PutBack();
        else if (_shown->Reading.HasEnded() || (_shown->IsStillTrue && !_shown->IsStillTrue()))
            TakeAway();
    }
    // A speech of the prologue may be about the last banner, which stays until then.
    if (!_shown && !isCovered && _pause <= 0 && !IsUp(Foreground::Lesson)) ShowNext();
}

void NotificationsController::QueueNotification(Notification notification, bool isUrgent) {
    notification.IsUrgent = isUrgent;
    const auto place = isUrgent ? std::ranges::find(_queue, false, &Notification::IsUrgent) : _queue.end();
    _queue.insert(place, std::move(notification));
}

void NotificationsController::ShowNext() {
    while (!_shown && !_queue.empty()) {
        if (!_queue.front().IsStillTrue || _queue.front().IsStillTrue()) _shown = std::move(_queue.front());
        _queue.pop_front();
    }
    _hanging = nullptr;
    if (_shown) _shown->HandleNotification();
}

// Hides the banner, and shows it again later unless it has been read.
void NotificationsController::PutBack() {
    _bannerTween.Stop();
    for (Vantle::SceneObject* banner :
         {&LeaderSlot->SceneObject(), &PactNotificationIcon->SceneObject(), DeckShuffle.Target()})
        banner->SetActive(false);
    if (!_shown->Reading.HasBeenRead()) _queue.push_front(*_shown);
    _shown.reset();
}

void NotificationsController::TakeAway() {
    _shown.reset();
    _pause = std::max(_pause, PauseBetweenBanners);
    _bannerTween.Stop();
    for (Vantle::SceneObject* banner : {&PactNotificationIcon->SceneObject(), DeckShuffle.Target()})
        if (banner->ActiveSelf())
            _bannerTween = Tween::To(banner, TurnTime / 2).Scale(EdgeOn).OnComplete([banner] {
                banner->SetActive(false);
            });
    if (!LeaderSlot->SceneObject().ActiveSelf()) return _disappearance.Complete();
    _bannerTween = Tween::Sequence(this)
                       .Append(LeaderSlot->DisappearanceTween())
                       .Join(LeaderSlot->FadeOutConfig.Play(Warning).Alpha(0))
                       .AppendCall([this] {
                           LeaderSlot->SceneObject().SetActive(false);
                           _disappearance.Complete();
                       });
}

void NotificationsController::Clear() {
    _queue.clear();
    if (_shown) TakeAway();
}

void NotificationsController::Disappear(TransactionPtr onCompleteTransaction) {
    _disappearance.Hold(std::move(onCompleteTransaction));
    TakeAway();
}

NotificationsController::Notification* NotificationsController::Find(
    const std::array<const void*, 3>& topic) {
    if (_shown && _shown->Topic == topic && !_shown->Reading.HasBeenRead()) return &*_shown;
    const auto queued = std::ranges::find(_queue, topic, &Notification::Topic);
    return queued == _queue.end() ? nullptr : &*queued;
}

bool NotificationsController::IsBannerUp() const {
    return LeaderSlot->SceneObject().ActiveSelf() || DeckShuffle->ActiveSelf();
}

void NotificationsController::OnBanished(Creature* creature) {
    if (creature->IsKing()) Clear();
}

// Banners that a hero's death brings wait until his fall has been shown.
void NotificationsController::OnDeath(Creature* creature) {
    if (creature->IsHero()) _pause = FallTime;
}

void NotificationsController::OnDeckShuffled(CardType cardType) {
    if (cardType < CardType::Follower || cardType > CardType::Trickery) return;
    const auto show = [this, cardType] {
        DeckShuffleSprite->SetSprite(GetCardTypeAsset(cardType)->ReshuffleGraphicSpriteName);
        DeckShuffleLabel->SetText("NOTIFICATION_DECKSHUFFLED_" + Common::ToUpper(NameOf(cardType)));
        TurnIn(*DeckShuffle);
    };
    QueueNotification({show, ReshuffleAnimPlayTime});
}

void NotificationsController::TurnIn(Vantle::SceneObject& banner) {
    banner.Transform().SetLocalScale(EdgeOn);
    banner.SetActive(true);
    _bannerTween = Tween::To(banner, TurnTime / 2).Scale(1);
}

void NotificationsController::Hang(Vantle::Transform& news, Vantle::Vector2 place,
                                   const Vantle::Rect& outline) {
    _hanging = &news;
    _wantedPlace = place;
    _outline = outline;
    _place = {};
}

void NotificationsController::OnLateUpdate() {
    DeckShuffleLabel->SetAlpha(LegibilityAt(DeckShuffle->Transform().LocalScale().x));
    if (!_shown || !_hanging) return;
    std::vector<Vantle::Rect> keptClear = PlacesOfHeroes();
    std::ranges::copy(UIHidesIcons::Places(&SceneObject()), std::back_inserter(keptClear));
    const Vantle::Rect whole = UIPrologueElement::PlaceOf(*PactRoom);
    const auto room = Vantle::Rect::FromCorners(whole.Min() - _outline.Min(), whole.Max() - _outline.Max());
    _hanging->SetPosition(_place.Next(_wantedPlace, _outline, keptClear, room).AddZ(_hanging->Position().z));
}

}  // namespace Veskaran::QuorvelVantle
