#include "client/hud/notices/banners/NotificationsController.h"

#include <algorithm>

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/comms/CommEntryController.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/hud/shelf/UIPactNotification.h"
#include "client/match/GameController.h"
#include "client/match/ReadingTime.h"
#include "client/ui/FreePlace.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "common/core/Time.h"
#include "common/text/LetterCase.h"
#include "engine/board/Tile.h"
#include "engine/cards/Deck.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/effects/pacts/PactEffect.h"
#include "engine/king/King.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"
#include "net/session/states/InGameState.h"
#include "stage/render/Camera.h"
#include "stage/ui/UISprite.h"
#include "vantle/core/Clock.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;

SAVED_MEMBERS(NotificationsController, LeaderSlot, PactNotificationIcon, PactPlace, PactRoom, DeckShuffle,
              DeckShuffleSprite, DeckShuffleLabel, ReshuffleAnimPlayTime, AppearanceTime, Warning, BesideFace,
              BesideRibbon, WarningLabel, AdviceLabel, WarningPlaces, WarningTime, OwnTurnHint, ThroneHint,
              DisappearAutomatically, ShowAudio, WarningAudio)

namespace {

constexpr float PauseBetweenBanners = 1, BannerTurnTime = 0.2f, MarkStampTime = 0.3f, LeastReadingTime = 1.2f,
                NewPactTime = 7, OwnPactTime = 3, FallTime = 2.5f, ShortWarningTime = 3;
constexpr Vantle::Vector3 EdgeOn{0, 1, 1};

Player* PlayerBehind(const Creature& creature) {
    return creature.TurnTaker() ? creature.TurnTaker()->AsPlayer() : nullptr;
}

// The banner about a rival in the palace. It has no ribbon, only a warning text.
constexpr auto Intruder = PrestigeLeaderSlot::BannerMessageType::None;

bool IsSpiritWalker(const Player& player) {
    return player.Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker);
}

bool IsInPalace(const Creature& creature) {
    const Tile* tile = creature.GetTile();
    return tile && tile->Category() == TileCategory::Palace;
}

// Having more Rot than the King gives a hero extra dice in a fight with him.
bool HasMoreRotThanKing(const Player& player) {
    const King* king = BaseGame::Instance()->King();
    return king && player.Creature()->CreatureStats()->Rot() > king->CreatureStats()->Rot();
}

// A rival whose Rot could win him the throne. Inside the palace he doesn't count, since the warning of
// intruders covers him.
bool IsRottenRival(const Player& player) {
    const BaseGame& game = *BaseGame::Instance();
    return &player != game.LocalPlayer() && !game.IsPrologue() && HasMoreRotThanKing(player) &&
           player.Creature()->HasActiveStatus(SpecialStatusType::Corrupted) &&
           !IsInPalace(*player.Creature());
}

// Whether the banner warns that this player could win the match now.
bool IsWarning(const Player& player, PrestigeLeaderSlot::BannerMessageType type) {
    using enum PrestigeLeaderSlot::BannerMessageType;
    return type == SpiritStonesTarget || type == Intruder || (type == RotCorruption && IsRottenRival(player));
}

// Banners wait in a queue, so their news may be outdated once it is their turn.
bool IsStillTrue(PrestigeLeaderSlot::BannerMessageType type, const Player& player) {
    using enum PrestigeLeaderSlot::BannerMessageType;
    const Creature& creature = *player.Creature();
    switch (type) {
        case PrestigeLeader: return &player == BaseGame::Instance()->PrestigeLeader();
        case Intruder: return IsInPalace(creature) && !creature.CreatureStats()->IsDead();
        case SpiritStonesTarget: return IsSpiritWalker(player);
        case RotCorruption: return creature.HasActiveStatus(SpecialStatusType::Corrupted);
        case BountyWanted:
        case BountyFugitive:
        case BountyTraitor: return UIBountyBadgeController::LevelOf(*player.Hero()) != BountyLevel::None;
        default: return true;
    }
}

// Places on the ground that a banner shouldn't cover. Reach leaves room for the figures that stand there.
std::vector<Vantle::Vector3> PlacesThatMatter(const Creature* warned) {
    const BaseGame& game = *BaseGame::Instance();
    std::vector<Vantle::Vector3> places;
    const auto add = [&](Pos pos) { places.push_back(MapController::Instance()->GetWorldPos(pos)); };
    const auto addSeen = [&](const Creature* creature) {
        if (creature && creature->IsVisibleToLocalPlayer(false)) add(creature->MapPos());
    };
    const ITurnTaker* current = game.TurnManager()->Current();
    addSeen(current ? current->Creature() : nullptr);
    addSeen(warned);
    if (const Quest* quest = game.QuestManager()->GetPlayerActiveQuest(game.LocalPlayer()))
        add(quest->Tile()->MapPos());
    return places;
}

// The part of the screen that a banner covers, relative to its place, with room for the figures behind it.
struct Reach {
    float Left, Right, Top, Bottom;
};
constexpr Reach WarningReach{-150, 510, 60, -225};

bool CoversAny(const Vantle::Transform& place, const Reach& reach,
               const std::vector<Vantle::Vector3>& points) {
    const Vantle::Camera *board = Vantle::Camera::Main(), *interface = CameraManager::MainUICamera();
    if (!board || !interface) return false;
    return std::ranges::any_of(points, [&](const Vantle::Vector3& point) {
        const Vantle::Vector3 at =
            place.InverseTransformPoint(interface->ScreenToWorldPoint(board->WorldToScreenPoint(point)));
        return at.x > reach.Left && at.x < reach.Right && at.y < reach.Top && at.y > reach.Bottom;
    });
}

// Whether the words would lie over the comms cards that pile up above the player's hero.
bool CoversComms(const Vantle::Rect& words) {
    return std::ranges::any_of(Vantle::World::FindAll<CommEntryController>(),
                               [&](const CommEntryController* entry) {
                                   return words.Overlaps(UIPrologueElement::PlaceOf(*entry->Panel));
                               });
}

// Moves the banner to the place where it covers least. Covering the player's own hero is worst, since the
// banner would seem to be about him. If no place is better, it stays.
void MakeWay(Vantle::Transform& banner, const Vantle::UIWidget& words,
             const std::vector<Vantle::WeakReference<Vantle::Transform>>& places, const Reach& reach,
             const Vantle::Vector3& own, const std::vector<Vantle::Vector3>& points) {
    const Vantle::Rect now = UIPrologueElement::PlaceOf(words);
    const auto harm = [&](const Vantle::Transform* place) {
        const Vantle::Vector2 way = (place->Position() - banner.Position()).XY();
        return CoversAny(*place, reach, {own}) * 4 +
               CoversComms(Vantle::Rect::FromCorners(now.Min() + way, now.Max() + way)) * 2 +
               CoversAny(*place, reach, points);
    };
    const auto best = std::ranges::min_element(places, {}, harm);
    if (best != places.end() && (!banner.Parent() || harm(*best) < harm(banner.Parent())))
        banner.SetParent(*best);
}

// The hero's figure on the screen; empty if the player can't see it.
Vantle::Rect PlaceOf(const Creature* hero) {
    const CreatureController* view = CreatureControllerManager::ViewOf(hero);
    return view && hero->IsVisibleToLocalPlayer(false) ? PlaceOnScreen(*view) : Vantle::Rect();
}

// The figures of all heroes on the screen. While the player is choosing a move, the tiles around his hero
// count as well.
std::vector<Vantle::Rect> PlacesOfHeroes() {
    std::vector<Vantle::Rect> places;
    const BaseGame& game = *BaseGame::Instance();
    for (const Hero* hero : game.Heroes()) {
        const Vantle::Rect place = PlaceOf(hero->Creature());
        if (place.IsEmpty()) continue;
        const bool isChoosing = hero->Player() == game.LocalPlayer() && game.LocalPlayer()->IsOnTurn();
        const Vantle::Vector2 around = Vantle::Vector2::One * (isChoosing ? place.height * .8f : 0);
        places.push_back(Vantle::Rect::FromCorners(place.Min() - around, place.Max() + around));
    }
    return places;
}

std::string KeyOfWarning(const Player& player, PrestigeLeaderSlot::BannerMessageType type) {
    if (type == Intruder) return "UI_INTRUDER";
    if (type == PrestigeLeaderSlot::BannerMessageType::RotCorruption) return "UI_ROT_RIVAL";
    return &player == BaseGame::Instance()->LocalPlayer() ? "UI_BANISH_OWN" : "UI_BANISH_RIVAL";
}

std::string KeyOfAdvice(const Player& player, PrestigeLeaderSlot::BannerMessageType type) {
    const char* advice = type != Intruder             ? "_ADVICE"
                         : IsSpiritWalker(player)     ? "_BANISH_ADVICE"
                         : HasMoreRotThanKing(player) ? "_ROT_ADVICE"
                                                      : "_ADVICE";
    return KeyOfWarning(player, type) + advice;
}

void StampMark(Vantle::Transform& mark) {
    mark.SetLocalScale({});
    Tween::To(mark, MarkStampTime).Scale(1).Ease(Vantle::EaseType::BackOut).Delay(MarkStampTime);
}

}  // namespace

void NotificationsController::InitSingletonInstance() {
    using Self = NotificationsController;
    _messageRegister.Add<BaseGame::Message::NewPrestigeLeader>(this, &Self::OnNewPrestigeLeader);
    _messageRegister.Add<SpecialStatusManager::Message::SpiritWalkerActiveChanged>(
        this, &Self::OnSpiritWalkerChanged);
    _messageRegister.Add<SpecialStatusManager::Message::CorruptedActiveChanged>(this,
                                                                                &Self::OnCorruptedPlayer);
    _messageRegister.Add<Player::Message::StartTurn>(this, &Self::OnStartTurn);
    _messageRegister.Add<LocalPlayer::Message::TakeAction>(this, &Self::OnTakeAction);
    _messageRegister.Add<Creature::Message::MoveStart>(this, &Self::OnMoveStart);
    _messageRegister.Add<Creature::Message::Banished>(this, &Self::OnBanished);
    _messageRegister.Add<Hero::Message::ApplyBounty>(this, &Self::OnNewBounty);
    _messageRegister.Add<HeroPactManager::Message::GainPact>(this, &Self::OnPactStarted);
    _messageRegister.Add<HeroPactManager::Message::LosePact>(this, &Self::OnPactEnded);
    _messageRegister.Add<HeroPactManager::Message::ApplyEffect>(this, &Self::OnPactEffectApplied);
    _messageRegister.Add<Creature::Message::MoveEnd>(this, &Self::OnMoveEnd);
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Self::OnDeath);
    _messageRegister.Add<Deck::Message::RecycledAndShuffled>(this, &Self::OnDeckShuffled);
    InGameState::Events::PlayerLeft.Add(this, &Self::OnPlayerLeft);
}

void NotificationsController::OnUpdate() {
    _timeToNext -= Time::DeltaTime();
    if (!BaseGame::HasInstance() || BaseGame::Instance()->State() != QuorvelEngine::GameState::Play) return;
    const King* king = BaseGame::Instance()->King();
    if (king && king->CreatureStats()->IsDead()) return Clear();
    if (!IsUp(Foreground::OverBoard)) _restOfFall -= Time::DeltaTime();
    if (IsUp(Foreground::BeforeNews)) return PutBack();
    // The scripts of a lesson take its banners away themselves.
    const bool isBeingRead = _shown && _shown->Subject && _timeToNext > PauseBetweenBanners;
    if (isBeingRead && DisappearAutomatically && !IsStillTrue(_shown->Message, *_shown->Subject)) TakeAway();
    // While the camera moves, the best place keeps changing. The warning stays for a while, so that it can be
    // read.
    if (Warning->SceneObject().ActiveInHierarchy() && Vantle::Clock::UnscaledTime() >= _warningStaysUntil)
        PlaceWarning();
    // A speech of the prologue may be about the last banner, which stays until then.
    if (std::max(_timeToNext, _restOfFall) > 0 || _notificationsQueue.empty() || IsUp(Foreground::Lesson))
        return;
    _shown = std::move(_notificationsQueue.front());
    _notificationsQueue.pop_front();
    _timeToNext = _shown->AppearanceTime + PauseBetweenBanners;
    _shown->HandleNotification();
}

void NotificationsController::OnLateUpdate() {
    DeckShuffleLabel->SetAlpha(LegibilityAt(DeckShuffle->Transform().LocalScale().x));
}

// Hides the banner, and shows it again later unless it has been read. A pact's banner needs less time, since
// the pact's sign stays beside the hero and explains it.
void NotificationsController::PutBack() {
    const bool hasHadItsTime = _timeToNext < PauseBetweenBanners;
    if (!_shown || (hasHadItsTime && !DisappearAutomatically)) return;
    _bannerTween.Stop();
    for (Vantle::SceneObject* banner :
         {&LeaderSlot->SceneObject(), &PactNotificationIcon->SceneObject(), DeckShuffle.Target()})
        banner->SetActive(false);
    Notification shown = *std::exchange(_shown, std::nullopt);
    shown.SeenTime += shown.AppearanceTime + PauseBetweenBanners - _timeToNext;
    const float due =
        std::min(shown.AppearanceTime, shown.Pacts.empty() ? shown.AppearanceTime : OwnPactTime);
    if (!HasBeenRead(shown.SeenTime, due)) _notificationsQueue.push_front(shown);
    _timeToNext = 0;
}

bool NotificationsController::IsBannerUp() const {
    return LeaderSlot->SceneObject().ActiveSelf() || DeckShuffle->ActiveSelf();
}

Tween NotificationsController::Leave() {
    return Tween::Sequence(this)
        .Append(LeaderSlot->DisappearanceTween())
        .Join(LeaderSlot->FadeOutConfig.Play(Warning).Alpha(0))
        .AppendCall([this] { LeaderSlot->SceneObject().SetActive(false); });
}

void NotificationsController::TakeAway() {
    _shown.reset();
    _timeToNext = std::min(_timeToNext, PauseBetweenBanners);
    if (PactNotificationIcon->SceneObject().ActiveSelf()) TurnOut(&PactNotificationIcon->SceneObject());
    if (!LeaderSlot->SceneObject().ActiveSelf()) return;
    _bannerTween.Stop();
    _bannerTween = Leave();
    _disappearance.Complete();
}

void NotificationsController::Clear() {
    _notificationsQueue.clear();
    if (!_shown) return;
    TakeAway();
    PactNotificationIcon->SceneObject().SetActive(false);
    DeckShuffle->SetActive(false);
}

void NotificationsController::OnBanished(Creature* creature, Hero*, TransactionPtr) {
    if (creature->IsKing()) Clear();
}

// A player who moves has read the banner, and it would cover his way.
void NotificationsController::OnMoveStart(Creature* mover, CreatureMoveType, TransactionPtr) {
    const Player* local = BaseGame::Instance()->LocalPlayer();
    if (!_shown || mover != local->Creature() || !local->IsOnTurn()) return;
    const float seen = _shown->AppearanceTime + PauseBetweenBanners - _timeToNext;
    const bool isPactRead = PactNotificationIcon->SceneObject().ActiveSelf() && seen > LeastReadingTime;
    if (isPactRead || Warning->SceneObject().ActiveInHierarchy()) TakeAway();
}

void NotificationsController::OnCorruptedPlayer(Creature* creature, Corrupted* status) {
    Player* player = PlayerBehind(*creature);
    if (!status->IsActive() || !player) return;
    if (IsRottenRival(*player)) return WarnOfRot();
    QueueSlot(player, BannerMessageType::RotCorruption);
}

void NotificationsController::OnSpiritWalkerChanged(Creature* creature, SpiritWalker* status) {
    if (status->IsActive()) QueueSlot(PlayerBehind(*creature), BannerMessageType::SpiritStonesTarget);
}

void NotificationsController::OnStartTurn(Player* player, TransactionPtr) {
    const BaseGame& game = *BaseGame::Instance();
    if (player == game.LocalPlayer() && !game.IsPrologue()) _areRemindersDue = true;
}

// Reminds the player in each of his turns who could win now: himself, if he has the Spirit Stones to banish
// the King, or a rival whom he has to stop.
void NotificationsController::OnTakeAction() {
    if (!std::exchange(_areRemindersDue, false)) return;
    if (IsSpiritWalker(*BaseGame::Instance()->LocalPlayer())) {
        const Vantle::Camera* interface = CameraManager::MainUICamera();
        const Vantle::Prefab& advice = IsInPalace(*Hud::LocalCreature()) ? ThroneHint : OwnTurnHint;
        if (Vantle::SceneObject* hint = advice.Instantiate(interface ? &interface->Transform() : nullptr))
            Vantle::World::Destroy(*hint);
    }
    // Rivals inside the palace are more urgent than those who still have to get there.
    const auto isInside = [](const Player& rival) { return IsInPalace(*rival.Creature()); };
    if (!RemindOf(isInside, Intruder)) RemindOf(IsSpiritWalker, BannerMessageType::SpiritStonesTarget);
    WarnOfRot();
}

// Warns once of each rival, for as long as his Rot is a danger.
void NotificationsController::WarnOfRot() {
    for (Player* rival : BaseGame::Instance()->Players()) {
        const bool wasKnown = std::erase(_rottenRivals, rival) > 0;
        if (!IsRottenRival(*rival)) continue;
        _rottenRivals.push_back(rival);
        if (!wasKnown) QueueSlot(rival, BannerMessageType::RotCorruption);
    }
}

// Rivals are named in the order of their turns, so the one who could win first comes first.
bool NotificationsController::RemindOf(bool (*isDangerous)(const Player&), BannerMessageType warning) {
    const BaseGame& game = *BaseGame::Instance();
    std::vector<Player*> order = game.TurnManager()->PlayersInOrder();
    std::ranges::rotate(order, std::ranges::find(order, game.LocalPlayer()));
    bool isAny = false;
    for (Player* rival : order) {
        if (rival == game.LocalPlayer() || !isDangerous(*rival)) continue;
        isAny = true;
        const auto isSame = [&](const Notification& told) {
            return told.Subject == rival && told.Message == warning;
        };
        const bool isBeingRead =
            _shown && isSame(*_shown) && _timeToNext > PauseBetweenBanners + LeastReadingTime;
        if (!isBeingRead && std::ranges::none_of(_notificationsQueue, isSame)) QueueSlot(rival, warning);
    }
    return isAny;
}

void NotificationsController::OnNewBounty(Hero* hero) {
    switch (UIBountyBadgeController::LevelOf(*hero)) {
        case BountyLevel::None: return;
        case BountyLevel::Wanted: return QueueSlot(hero->Player(), BannerMessageType::BountyWanted);
        case BountyLevel::Fugitive: return QueueSlot(hero->Player(), BannerMessageType::BountyFugitive);
        case BountyLevel::Traitor: return QueueSlot(hero->Player(), BannerMessageType::BountyTraitor);
    }
}

// Banners that a hero's death brings wait until his fall has been shown.
void NotificationsController::OnDeath(Creature* creature, CreatureHealthChangeSource, TransactionPtr) {
    if (!creature->IsHero()) return;
    _restOfFall = FallTime;
    std::erase(_intruders, PlayerBehind(*creature));
}

void NotificationsController::OnMoveEnd(Creature* mover, TransactionPtr) {
    Player* player = mover->IsHero() ? PlayerBehind(*mover) : nullptr;
    const BaseGame& game = *BaseGame::Instance();
    if (!player || player == game.LocalPlayer() || game.IsPrologue()) return;
    const bool wasKnown = std::erase(_intruders, player) > 0;
    // A hero who meets a peril at the gate may still be thrown out.
    if (!IsInPalace(*mover) || mover->GetTile()->HasPeril()) return;
    _intruders.push_back(player);
    if (!wasKnown) QueueSlot(player, Intruder);
}

void NotificationsController::OnPlayerLeft(Player* player, VantleCommon::NetworkErrorCode error) {
    using enum VantleCommon::NetworkErrorCode;
    if (error == PeerLeftRoom) QueueSlot(player, BannerMessageType::DisconnectLeft);
    if (error == PeerTimeout || error == Timeout) QueueSlot(player, BannerMessageType::DisconnectTimeout);
    if (error == PeerKickedAFK) QueueSlot(player, BannerMessageType::DisconnectAFK);
}

void NotificationsController::QueueSlot(Player* player, BannerMessageType messageType) {
    if (!player) return;
    const float seconds = !IsWarning(*player, messageType)    ? AppearanceTime
                          : IsAdviceDue(*player, messageType) ? WarningTime
                                                              : ShortWarningTime;
    const auto show = [=, this] {
        if (!IsStillTrue(messageType, *player)) return;
        const bool isLeader = messageType == BannerMessageType::PrestigeLeader;
        if (IsWarning(*player, messageType))
            GameController::Instance()->GiveMoment(HurriedTime(seconds));
        else if (isLeader || player == BaseGame::Instance()->LocalPlayer())
            GameController::Instance()->GiveMoment(
                BaseGame::Instance()->IsPrologue() ? seconds + PauseBetweenBanners : LeastReadingTime);
        AnimateLeaderSlot(*player, messageType, isLeader && !DisappearAutomatically);
    };
    const Notification notification{show, seconds, nullptr, {}, player, messageType};
    if (messageType != Intruder) return QueueNotification(notification);
    const auto isIntruder = [](const Notification& told) { return told.Subject && told.Message == Intruder; };
    _notificationsQueue.insert(std::ranges::find_if_not(_notificationsQueue, isIntruder), notification);
}

void NotificationsController::AnimateLeaderSlot(Player& player, BannerMessageType messageType, bool stays) {
    using enum BannerMessageType;
    PrestigeLeaderSlot& slot = *LeaderSlot;
    const bool isWarning = IsWarning(player, messageType);
    _bannerTween.Stop();
    slot.SceneObject().SetActive(true);
    slot.Transform().SetParent(isWarning && !WarningPlaces.empty() ? WarningPlaces.front().Target()
                                                                   : &Transform());
    Warning->SceneObject().SetActive(isWarning);
    if (isWarning) WriteWarning(player, messageType);
    (isWarning ? WarningAudio : ShowAudio).PlayOneShot();
    slot.ClearPlayer();
    slot.UpdateSlotDetails(player, messageType);
    const bool hasRibbon = !slot.BannerForegroundLabel->Text().empty();
    Warning->Transform().SetParent(hasRibbon ? BesideRibbon : BesideFace);
    slot.PrestigeSpiritStones->IncludeStones = messageType == SpiritStonesTarget;
    slot.ResetToHiddenForShowTweens();

    // Shows only the mark that the banner is about.
    Vantle::Transform &badge = slot.BountyBadgeController->Transform(),
                      &absence = slot.DisconnectSprite->Transform();
    badge.SetLocalScale({});
    absence.SetLocalScale({});
    if (messageType >= DisconnectAFK)
        StampMark(absence);
    else if (messageType >= BountyWanted)
        StampMark(badge);

    _bannerTween = Tween::Sequence(this).Append(slot.AppearanceTween(
        PrestigeLeaderSlot::SlotType::Notification, messageType == PrestigeLeader, false));
    if (isWarning) _bannerTween.Join(slot.FadeInConfig.Play(Warning).Alpha(1));
    if (!stays) {
        const float half = _shown->AppearanceTime / 2;
        _bannerTween.AppendDelay(half)
            .AppendCall([this, advice = isWarning ? KeyOfAdvice(player, messageType) : std::string()] {
                _toldAdvice.insert(advice);
            })
            .AppendDelay(half)
            .Append(Leave());
    }
    _disappearance.Complete();
}

// The advice is shown until the player has read it once. Later the headline is enough, unless he can stop an
// intruder in this very turn.
bool NotificationsController::IsAdviceDue(const Player& player, BannerMessageType messageType) const {
    const bool canStopHim = messageType == Intruder && BaseGame::Instance()->LocalPlayer()->IsOnTurn();
    return canStopHim || !_toldAdvice.contains(KeyOfAdvice(player, messageType));
}

void NotificationsController::WriteWarning(const Player& player, BannerMessageType messageType) {
    using VantleCommon::StringTable;
    const std::string name = NameOfCreature(*player.Creature());
    WarningLabel->SetText(
        StringTable::Text(KeyOfWarning(player, messageType), NameWithPlayer(*player.Creature())));
    AdviceLabel->SetText(StringTable::Text(KeyOfAdvice(player, messageType), name));
    AdviceLabel->SceneObject().SetActive(IsAdviceDue(player, messageType));
    Warning->SetAlpha(0);
    PlaceWarning();
}

void NotificationsController::PlaceWarning() {
    constexpr float LeastStay = 1.5f;
    const Vantle::Transform* before = LeaderSlot->Transform().Parent();
    const Player* warned = _shown ? _shown->Subject : nullptr;
    MakeWay(LeaderSlot->Transform(), *Warning, WarningPlaces, WarningReach,
            MapController::Instance()->GetWorldPos(Hud::LocalCreature()->MapPos()),
            PlacesThatMatter(warned ? warned->Creature() : nullptr));
    if (LeaderSlot->Transform().Parent() != before)
        _warningStaysUntil = Vantle::Clock::UnscaledTime() + LeastStay;
}

void NotificationsController::Disappear(TransactionPtr onCompleteTransaction) {
    _disappearance.Hold(std::move(onCompleteTransaction));
    _bannerTween.Stop();
    _bannerTween = LeaderSlot->DisappearanceTween().OwnedBy(this).OnComplete([this] {
        LeaderSlot->SceneObject().SetActive(false);
        _disappearance.Complete();
    });
}

void NotificationsController::OnPactStarted(Hero* initiator, Hero* target, PactEffect* pactEffect) {
    QueuePact(&UIPactNotification::AnimatePactStartedEvent, initiator, target, pactEffect);
}

void NotificationsController::OnPactEnded(Hero* initiator, Hero* target, PactEffect* pactEffect) {
    QueuePact(&UIPactNotification::AnimatePactEndedEvent, initiator, target, pactEffect);
}

void NotificationsController::OnPactEffectApplied(Hero* initiator, Hero* target, Hero* trigger,
                                                  PactEffect* pactEffect) {
    const PersistentEffectType type = pactEffect->Type();
    if (type == PersistentEffectType::StatTickEffect || type == PersistentEffectType::StatStealEffect)
        QueuePact(&UIPactNotification::AnimatePactEffectAppliedEvent, trigger,
                  trigger == initiator ? target : initiator, pactEffect);
}

// One card can make several pacts, and a death ends all pacts of a hero. Such news share one banner.
bool NotificationsController::JoinPactNews(PactEvent event, PactEffect* pactEffect) {
    const BaseHero* local = BaseGame::Instance()->LocalPlayer()->Hero();
    const auto isSame = [&](const Notification& told) {
        if (told.Event != event) return false;
        const PactEffect* first = told.Pacts.front();
        const bool endsOwn = event == &UIPactNotification::AnimatePactEndedEvent && first->IsMember(local) &&
                             pactEffect->IsMember(local);
        return endsOwn ||
               (first->Card() == pactEffect->Card() && first->TargetHero() == pactEffect->TargetHero() &&
                first->InitiatingHero() == pactEffect->InitiatingHero());
    };
    const auto join = [&](Notification& told) {
        const bool isNew = !std::ranges::count(told.Pacts, pactEffect);
        if (isNew) told.Pacts.push_back(pactEffect);
        return isNew;
    };
    if (const auto queued = std::ranges::find_if(_notificationsQueue, isSame);
        queued != _notificationsQueue.end()) {
        join(*queued);
        return true;
    }
    if (!_shown || _timeToNext <= PauseBetweenBanners || !isSame(*_shown)) return false;
    if (join(*_shown)) PactNotificationIcon->Add(*pactEffect);
    return true;
}

// Puts the banner beside the heroes of the pact, where it covers no hero. It doesn't follow them, since it is
// to be read.
void NotificationsController::PlacePactNews(const Creature& hero, const Creature& partner) {
    const std::vector<Vantle::Rect> keptClear = PlacesOfHeroes();

    constexpr float Top = 50, HalfWidth = 235, TopOfWords = 58, Padding = 24;
    const float scale = PactPlace->LocalScale().x;
    const float depth = TopOfWords + PactNotificationIcon->Meaning->PrintedSize().y + Padding;
    const auto outline = Vantle::Rect::FromCorners(Vantle::Vector2{-HalfWidth, -depth} * scale,
                                                   Vantle::Vector2{HalfWidth, Top} * scale);
    const Vantle::Rect whole = UIPrologueElement::PlaceOf(*PactRoom);
    const auto room = Vantle::Rect::FromCorners(whole.Min() - outline.Min(), whole.Max() - outline.Max());
    Vantle::Vector2 wanted = room.Center();
    for (const Creature* bound : {&partner, &hero})
        if (const Vantle::Rect place = PlaceOf(bound); place.Overlaps(whole)) wanted = place.Center();
    PactPlace->SetPosition(FreePlace().Next(wanted, outline, keptClear, room).AddZ(PactPlace->Position().z));
}

void NotificationsController::QueuePact(PactEvent event, Hero* hero, Hero* partner, PactEffect* pactEffect) {
    if (JoinPactNews(event, pactEffect)) return;
    const BaseCreature* local = BaseGame::Instance()->LocalPlayer()->Creature();
    const bool isOwn = hero->Creature() == local || partner->Creature() == local;
    const bool isNew = event == &UIPactNotification::AnimatePactStartedEvent;
    const float seconds = !isOwn ? AppearanceTime : isNew ? NewPactTime : OwnPactTime;
    const auto show = [=, this] {
        UIPactNotification* icon = PactNotificationIcon;
        icon->OnNotificationStart();
        TurnInAndOut(&icon->SceneObject(), seconds);
        if (isOwn) GameController::Instance()->GiveMoment(LeastReadingTime);
        _bannerTween.AppendCall([icon] { icon->OnNotificationEnd(); });
        (icon->*event)(hero, partner, pactEffect);
        for (const PactEffect* pact : _shown->Pacts)
            if (pact != pactEffect) icon->Add(*pact);
        PlacePactNews(*hero->Creature(), *partner->Creature());
    };
    QueueNotification({show, seconds, event, {pactEffect}});
}

void NotificationsController::OnDeckShuffled(CardType cardType) {
    if (cardType < CardType::Follower || cardType > CardType::Trickery) return;
    const auto show = [this, cardType] {
        DeckShuffleSprite->SetSprite(GetCardTypeAsset(cardType)->ReshuffleGraphicSpriteName);
        DeckShuffleLabel->SetText("NOTIFICATION_DECKSHUFFLED_" + Common::ToUpper(NameOf(cardType)));
        TurnInAndOut(DeckShuffle, ReshuffleAnimPlayTime);
    };
    QueueNotification({show, ReshuffleAnimPlayTime});
}

void NotificationsController::TurnOut(Vantle::SceneObject* banner) {
    _bannerTween.Stop();
    _bannerTween =
        Tween::To(banner, BannerTurnTime).Scale(EdgeOn).OnComplete([banner] { banner->SetActive(false); });
}

void NotificationsController::TurnInAndOut(Vantle::SceneObject* banner, float seconds) {
    banner->Transform().SetLocalScale(EdgeOn);
    banner->SetActive(true);
    _bannerTween = Tween::Sequence(banner)
                       .Append(Tween::To(banner, BannerTurnTime).Scale(1))
                       .AppendDelay(seconds)
                       .Append(Tween::To(banner, BannerTurnTime).Scale(EdgeOn))
                       .OnComplete([banner] { banner->SetActive(false); });
}

}  // namespace Veskaran::QuorvelVantle
