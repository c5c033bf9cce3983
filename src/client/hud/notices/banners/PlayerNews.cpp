#include "client/hud/notices/banners/PlayerNews.h"

#include <algorithm>
#include <limits>

#include "client/hud/notices/NoticeWords.h"
#include "client/hud/notices/banners/NotificationsController.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/notices/prestige/UIBountyBadgeController.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/match/GameController.h"
#include "client/match/LocalHero.h"
#include "client/match/ReadingTime.h"
#include "client/ui/UILabel.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/king/King.h"
#include "localisation/StringTable.h"
#include "net/session/states/InGameState.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

struct PlayerNews::Kind {
    enum class Mark { None, Badge, Absence, Stones };

    const char* Ribbon;                               // the key of its words; empty without a ribbon
    bool (*IsTrue)(const Player&) = nullptr;          // always, without it
    const char* (*Warning)(const Player&) = nullptr;  // a key; null unless this player could win now
    Mark Stamp = Mark::None;                          // that is stamped on the face
};

namespace {

Player* PlayerBehind(const Creature& creature) {
    return creature.TurnTaker() ? creature.TurnTaker()->AsPlayer() : nullptr;
}

bool IsLocal(const Player& player) { return &player == BaseGame::Instance()->LocalPlayer(); }
bool IsLeader(const Player& player) { return &player == BaseGame::Instance()->PrestigeLeader(); }

bool IsSpiritWalker(const Player& player) {
    return player.Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker);
}

bool IsCorrupted(const Player& player) {
    return player.Creature()->HasActiveStatus(SpecialStatusType::Corrupted);
}

bool IsInPalace(const Player& player) {
    const Tile* tile = player.Creature()->GetTile();
    return tile && tile->Category() == TileCategory::Palace && !player.Creature()->CreatureStats()->IsDead();
}

// Having more Rot than the King gives a hero extra dice in a fight with him.
bool HasMoreRotThanKing(const Player& player) {
    const King* king = BaseGame::Instance()->King();
    return king && player.Creature()->CreatureStats()->Rot() > king->CreatureStats()->Rot();
}

// A rival whose Rot could win him the throne. Inside the palace he doesn't count, since the warning of
// intruders covers him.
bool IsRottenRival(const Player& player) {
    return !IsLocal(player) && !BaseGame::Instance()->IsPrologue() && HasMoreRotThanKing(player) &&
           IsCorrupted(player) && !IsInPalace(player);
}

int LevelOfBounty(const Player& player) { return int(UIBountyBadgeController::LevelOf(*player.Hero())); }
bool IsWanted(const Player& player) { return LevelOfBounty(player) > 0; }

const char* WarningOfStones(const Player& player) {
    return IsLocal(player) ? "UI_BANISH_OWN" : "UI_BANISH_RIVAL";
}
const char* WarningOfRot(const Player& player) { return IsRottenRival(player) ? "UI_ROT_RIVAL" : nullptr; }
const char* WarningOfIntruder(const Player&) { return "UI_INTRUDER"; }

using Kind = PlayerNews::Kind;
using Mark = Kind::Mark;

constexpr Kind FirstInPrestige{"UI_PRESTIGE_LEADER", IsLeader},
    Banisher{"UI_SPIRIT_STONES", IsSpiritWalker, WarningOfStones, Mark::Stones},
    Corrupted{"UI_CORRUPTED", IsCorrupted, WarningOfRot}, Intruder{"", IsInPalace, WarningOfIntruder},
    Wanted{"UI_WANTED_FOR", IsWanted, nullptr, Mark::Badge},
    Idle{"UI_DISCONNECT_AFK", nullptr, nullptr, Mark::Absence},
    Gone{"UI_DISCONNECT_LEFT", nullptr, nullptr, Mark::Absence},
    Lost{"UI_DISCONNECT_TIMEOUT", nullptr, nullptr, Mark::Absence};

std::string RibbonOf(const Player& player, const Kind& kind) {
    const GameConfig& config = *BaseGame::Instance()->Config();
    const int level = LevelOfBounty(player);
    return &kind == &FirstInPrestige ? PrestigeLeaderSlot::WhyThisOneLeads(player)
           : &kind == &Wanted
               ? StringTable::Text(kind.Ribbon, level * config.BountyPrestige, level * config.BountyGold)
           : *kind.Ribbon ? StringTable::Text(kind.Ribbon)
                          : "";
}

const char* WarningOf(const Player& player, const Kind& kind) {
    return kind.Warning ? kind.Warning(player) : nullptr;
}

std::string AdviceOf(const Player& player, const Kind& kind) {
    const char* warning = WarningOf(player, kind);
    if (!warning) return "";
    const char* reason = &kind != &Intruder           ? ""
                         : IsSpiritWalker(player)     ? "_BANISH"
                         : HasMoreRotThanKing(player) ? "_ROT"
                                                      : "";
    return std::string(warning) + reason + "_ADVICE";
}

}  // namespace

PlayerNews::PlayerNews(NotificationsController& banners) : _banners(banners) {
    ListenToNews();
    ListenToDangers();
}

void PlayerNews::ListenToNews() {
    On<BaseGame::Message::NewPrestigeLeader>([this](Player* leader) { Tell(leader, FirstInPrestige); });

    On<Hero::Message::ApplyBounty>([this](Hero* hero) {
        if (IsWanted(*hero->Player())) Tell(hero->Player(), Wanted);
    });

    InGameState::Events::PlayerLeft.Register(_events, this,
                                             [this](Player* player, VantleCommon::NetworkErrorCode error) {
                                                 using enum VantleCommon::NetworkErrorCode;
                                                 if (error == PeerLeftRoom) Tell(player, Gone);
                                                 if (error == PeerTimeout || error == Timeout)
                                                     Tell(player, Lost);
                                                 if (error == PeerKickedAFK) Tell(player, Idle);
                                             });
}

void PlayerNews::ListenToDangers() {
    On<SpecialStatusManager::Message::SpiritWalkerActiveChanged>(
        [this](Creature* creature, SpiritWalker* status) {
            if (status->IsActive()) Tell(PlayerBehind(*creature), Banisher);
        });

    On<SpecialStatusManager::Message::CorruptedActiveChanged>(
        [this](Creature* creature, QuorvelEngine::Corrupted* status) {
            Player* player = PlayerBehind(*creature);
            if (!status->IsActive() || !player) return;
            IsRottenRival(*player) ? WarnOfRot() : Tell(player, Corrupted);
        });

    On<Creature::Message::MoveEnd>([this](Creature* mover) {
        Player* player = mover->IsHero() ? PlayerBehind(*mover) : nullptr;
        // A hero who meets a peril at the gate may still be thrown out.
        if (player && !IsLocal(*player) && !BaseGame::Instance()->IsPrologue())
            WarnOf(Intruder, player, IsInPalace(*player) && !mover->GetTile()->HasPeril());
    });

    On<Player::Message::StartTurn>([this](Player* player) {
        if (IsLocal(*player) && !BaseGame::Instance()->IsPrologue()) _areRemindersDue = true;
    });

    // Reminds the player in each of his turns who could win now: himself, if he has the Spirit Stones to
    // banish the King, or a rival whom he has to stop. Rivals inside the palace are more urgent than whoever
    // still has to get there, the player included.
    On<LocalPlayer::Message::TakeAction>([this] {
        if (!std::exchange(_areRemindersDue, false)) return;
        const Player& own = *BaseGame::Instance()->LocalPlayer();
        const bool isRivalInside = RemindOf(Intruder);
        if (!isRivalInside) RemindOf(Banisher);
        const Tile* goal = LocalHero::WayToThrone();
        if (goal && IsInPalace(own))
            PassingHint::Tell(_banners.ThroneHint);
        else if (goal && !isRivalInside &&
                 HealthForStep(*own.Creature(), *goal) < own.Creature()->CreatureStats()->Health())
            PassingHint::Tell(_banners.OwnTurnHint);
        WarnOfRot();
    });
}

void PlayerNews::WarnOf(const Kind& danger, Player* rival, bool isThere) {
    if (!isThere)
        _knownDangers.erase({&danger, rival});
    else if (_knownDangers.emplace(&danger, rival).second)
        Tell(rival, danger);
}

void PlayerNews::WarnOfRot() {
    for (Player* rival : BaseGame::Instance()->Players()) WarnOf(Corrupted, rival, IsRottenRival(*rival));
}

// Rivals are named in the order of their turns, so the one who could win first comes first.
bool PlayerNews::RemindOf(const Kind& danger) {
    const BaseGame& game = *BaseGame::Instance();
    std::vector<Player*> order = game.TurnManager()->PlayersInOrder();
    std::ranges::rotate(order, std::ranges::find(order, game.LocalPlayer()));
    std::erase_if(order, [&](const Player* rival) { return IsLocal(*rival) || !danger.IsTrue(*rival); });
    for (Player* rival : order)
        if (!_banners.Find({&danger, rival})) Tell(rival, danger);
    return !order.empty();
}

// The advice is shown until the player has read it once. Later the headline is enough, unless he can stop an
// intruder in this very turn.
void PlayerNews::Tell(Player* player, const Kind& kind) {
    if (!player) return;
    constexpr float HeadlineTime = 3;
    const bool isWarning = WarningOf(*player, kind);
    const bool isAdviceDue =
        isWarning && ((&kind == &Intruder && BaseGame::Instance()->LocalPlayer()->IsOnTurn()) ||
                      !_toldAdvice.contains(AdviceOf(*player, kind)));
    const bool stays = &kind == &FirstInPrestige && !_banners.DisappearAutomatically;
    const float seconds = stays         ? std::numeric_limits<float>::infinity()
                          : isAdviceDue ? _banners.WarningTime
                          : isWarning   ? HeadlineTime
                                        : _banners.AppearanceTime;
    _banners.QueueNotification({[=, this, &kind] { Show(*player, kind, seconds, isAdviceDue); },
                                seconds,
                                {&kind, player},
                                [player, &kind] { return !kind.IsTrue || kind.IsTrue(*player); }},
                               &kind == &Intruder);
}

void PlayerNews::Show(Player& player, const Kind& kind, float seconds, bool isAdviceDue) {
    const char* warning = WarningOf(player, kind);
    GameController& match = *GameController::Instance();
    if (warning)
        match.GiveMoment(HurriedTime(seconds));
    else if (&kind == &FirstInPrestige || IsLocal(player))
        match.GiveMoment(BaseGame::Instance()->IsPrologue() ? _banners.AppearanceTime + 1
                                                            : NotificationsController::LeastReadingTime);
    PrestigeLeaderSlot& slot = *_banners.LeaderSlot;
    slot.SceneObject().SetActive(true);
    slot.Transform().SetParent(warning ? _banners.WarningPlace.Target() : &_banners.Transform());
    slot.Transform().SetLocalPosition({});
    _banners.Warning->SceneObject().SetActive(warning);
    const std::string advice = isAdviceDue ? AdviceOf(player, kind) : "";
    if (warning) Warn(player, warning, advice);
    (warning ? _banners.WarningAudio : _banners.ShowAudio).PlayOneShot();
    slot.ClearPlayer();
    slot.UpdateSlotDetails(player, RibbonOf(player, kind));
    slot.PortraitBackgroundSprite->SetGreyscale(kind.Stamp == Mark::Absence);
    _banners.Warning->Transform().SetParent(*kind.Ribbon ? _banners.BesideRibbon : _banners.BesideFace);
    slot.PrestigeSpiritStones->IncludeStones = kind.Stamp == Mark::Stones;
    slot.ResetToHiddenForShowTweens();

    // Shows only the mark that the banner is about.
    constexpr float StampTime = .3f;
    for (const auto& [mark, sign] : {std::pair(Mark::Badge, &slot.BountyBadgeController->Transform()),
                                     std::pair(Mark::Absence, &slot.DisconnectSprite->Transform())}) {
        sign->SetLocalScale({});
        if (kind.Stamp == mark)
            Tween::To(*sign, StampTime).Scale(1).Ease(Vantle::EaseType::BackOut).Delay(StampTime);
    }
    const Tween appearance = Tween::Sequence(&_banners).Append(
        slot.AppearanceTween(PrestigeLeaderSlot::SlotType::Notification, &kind == &FirstInPrestige, false));
    if (warning) appearance.Join(slot.FadeInConfig.Play(_banners.Warning).Alpha(1));
    if (!advice.empty())
        appearance.AppendDelay(seconds / 2).AppendCall([this, advice] { _toldAdvice.insert(advice); });
    _banners.Play(appearance);
}

void PlayerNews::Warn(const Player& player, const char* warning, const std::string& advice) {
    const Creature& creature = *player.Creature();
    _banners.WarningLabel->SetText(StringTable::Text(warning, NameWithPlayer(creature)));
    _banners.AdviceLabel->SceneObject().SetActive(!advice.empty());
    if (!advice.empty()) _banners.AdviceLabel->SetText(StringTable::Text(advice, NameOfCreature(creature)));
    _banners.Warning->SetAlpha(0);
    constexpr Vantle::Rect Outline{-64, -96, 480, 140};
    _banners.Hang(_banners.LeaderSlot->Transform(), _banners.WarningPlace->Position().XY(), Outline);
}

}  // namespace Veskaran::QuorvelVantle
