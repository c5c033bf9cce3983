#include "client/hud/notices/prestige/PrestigeLeader.h"

#include <algorithm>
#include <array>

#include "client/creatures/KingController.h"
#include "client/hud/notices/prestige/PrestigeLeaderSlot.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/UIHeartDisplayPanel.h"
#include "client/hud/tooltips/StatLabel.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/ReadingTime.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "common/core/Platform.h"
#include "common/core/Time.h"
#include "common/saving/Saved.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/king/King.h"
#include "engine/king/KingsDeclaration.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/records/PlayerGameplayRecord.h"
#include "localisation/StringTable.h"
#include "stage/input/Mouse.h"
#include "stage/input/Touches.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Tween;
using VantleCommon::StringTable;

using SlotType = PrestigeLeaderSlot::SlotType;
using VantleCommon::InputController;

SAVED_MEMBERS(PrestigeLeader, DayHeading, PanelBackgroundSprite, KingDetails, DayHeadingLabel, GoOnLabel,
              KingHealthReason, KingHearts, LeaderSlots, SlotSpacing, LeaderPanelAppearanceTime,
              FirstMatchAppearanceTime, DelayBetweenSlots, DayLabelAppearanceConfig,
              DayLabelDisappearanceConfig, DailyPrestigeSound)
SAVED_MEMBERS(PlayerSummaryButton, Summary)
SAVED_MEMBERS(DawnNews, Stat, ChangeLabel)

namespace {

constexpr std::array StatsInNews{CreatureStatsType::Health, CreatureStatsType::Prestige,
                                 CreatureStatsType::Rot, CreatureStatsType::SpiritStones,
                                 CreatureStatsType::None};  // how often he has died

// Where a creature's stats begin in the standings: the King's first, then each seat's.
size_t PlaceInStandings(const Player* player) {
    return (player ? size_t(int32_t(player->Id())) : 0) * StatsInNews.size();
}

std::vector<int> StandingsNow() {
    const BaseGame& game = *BaseGame::Instance();
    std::vector<int> standings((size_t(PlayerId::Player4) + 1) * StatsInNews.size());
    const auto note = [&](const Player* player, const Creature* creature) {
        if (creature)
            std::ranges::transform(StatsInNews, standings.begin() + std::ptrdiff_t(PlaceInStandings(player)),
                                   [&](CreatureStatsType stat) {
                                       if (stat != CreatureStatsType::None)
                                           return creature->CreatureStats()->GetStat(stat);
                                       return player ? player->GameplayRecord()->NumberOfDeaths : 0;
                                   });
    };
    note(nullptr, game.King());
    for (const Player* player : game.PlayersInTurnOrder()) note(player, player->Creature());
    return standings;
}

bool ShowsTheLeader(const PrestigeLeaderSlot& slot) {
    return slot.Player() == BaseGame::Instance()->PrestigeLeader() &&
           slot.Player()->Creature()->CreatureStats()->Prestige() > 0;
}

}  // namespace

void DawnNews::Tell(int change) {
    SceneObject().SetActive(change != 0);
    Transform().SetLocalScale(Vantle::Vector3::One);
    if (ChangeLabel) ChangeLabel->SetText((change > 0 ? "+" : "") + std::to_string(change));
}

void PrestigeLeader::OnWake() {
    _summary = this;
    _messageRegister.Add<KingController::Message::ShowDawnSummary>(this, &PrestigeLeader::ShowDawnSummary);
    _messageRegister.Add<KingsDeclaration::Message::Begin>(this, &PrestigeLeader::OnDeclarationBegin);
    _messageRegister.Add<KingsDeclaration::Message::Declare>(this, &PrestigeLeader::PutAway);
    _messageRegister.Add<HeroShelfController::Message::OpenBegin>(this, &PrestigeLeader::OnShelfOpen);
}

bool PrestigeLeader::InteractionEnabled() {
    const bool isPlaying =
        BaseGame::HasInstance() && BaseGame::Instance()->State() == QuorvelEngine::GameState::Play;
    // The prologue brings the others in late.
    const auto* elements = Vantle::World::Find<IPrologueElements>();
    const auto* order = elements ? elements->GetUIPrologueElement("TURN_ORDER") : nullptr;
    return isPlaying && (!order || order->Shown()) && !Time::Paused() &&
           !OverlayUI::Instance()->IsPauseMenuActive() && !IsUp(Foreground::Decks | Foreground::Encounter);
}

void PrestigeLeader::ListSaveGameData(Common::MemberList& members) {
    static const Common::MemberNames names("LastDawnStandings");
    members.Add(names, {_lastDawn});
}

// Only a new press opens it: a key that was held through a dawn or a fight doesn't.
void PrestigeLeader::OnUpdate() {
    const bool isPlaying =
        BaseGame::HasInstance() && BaseGame::Instance()->State() == QuorvelEngine::GameState::Play;
    if (isPlaying && _lastDawn.empty()) _lastDawn = StandingsNow();
    const bool isAsked =
        InputController::Actions().ShowSummaryPanel().IsPressed() || _shouldShowViaPlayerSummaryButton;
    const bool wasAsked = std::exchange(_isSummaryPanelButtonPressed, isAsked);
    if (IsDisplayingDawnSummary()) return PutAwayOnPress();
    const bool shouldShow = isAsked && InteractionEnabled() && InputController::Instance()->KeysEnabled();
    const bool isMeantForShelf =
        HeroShelfController::HasInstance() && HeroShelfController::Instance()->OffersPlayerOverlay();
    if (shouldShow && !wasAsked && !isMeantForShelf) ShowPrestigeSlotsWithoutAnimation();
    if (!shouldShow && _openedFromPlayerInput) HidePrestigeSlotsWithoutAnimation();
}

std::vector<PrestigeLeaderSlot*> PrestigeLeader::FillSlots() {
    std::vector<PrestigeLeaderSlot*> filled;
    for (Player* player : BaseGame::Instance()->PlayersInTurnOrder()) {
        if (filled.size() == LeaderSlots.size()) break;
        PrestigeLeaderSlot* slot = filled.emplace_back(LeaderSlots[filled.size()]);
        slot->SceneObject().SetActive(true);
        slot->UpdateSlotDetails(*player, PrestigeLeaderSlot::WhyThisOneLeads(*player));
        slot->ResetToHiddenForShowTweens();
    }
    float x = -SlotSpacing * float(filled.size() - 1) / 2;
    for (PrestigeLeaderSlot* slot : filled) {
        slot->Transform().SetLocalPosition({x, slot->Transform().LocalPosition().y, 0});
        x += SlotSpacing;
    }
    return filled;
}

void PrestigeLeader::UpdateKingDetails() {
    const King* king = BaseGame::Instance()->King();
    KingDetails->SceneObject().SetActive(king != nullptr);
    if (!king) return;
    StatLabel::FollowAll(KingDetails->SceneObject(), king);
    KingHearts->SetupHearts(king->CreatureStats());
    KingHealthReason->SceneObject().SetActive(!BaseGame::Instance()->KingImmuneToRotDamage());
}

// The totals stay small beside it.
void PrestigeLeader::TellNews(const std::vector<PrestigeLeaderSlot*>& slots, bool isDawn) {
    const std::vector<int> now = StandingsNow();
    const bool isComparable = _lastDawn.size() == now.size();
    const auto tell = [&](const Vantle::SceneObject& plate, const Player* player) {
        for (DawnNews* news : plate.ComponentsBelow<DawnNews>()) {
            const auto stat = std::ranges::find(StatsInNews, news->Stat);
            const size_t place = PlaceInStandings(player) + size_t(stat - StatsInNews.begin());
            news->Tell(isComparable && stat != StatsInNews.end() ? now[place] - _lastDawn[place] : 0);
        }
    };
    tell(KingDetails->SceneObject(), nullptr);
    // The Rot has just taken its share of the day that begins.
    const King* king = BaseGame::Instance()->King();
    const int byRot = isDawn && king && king->HasActiveStatus(SpecialStatusType::Infected) ? 1 : 0;
    const int wounds = isComparable ? _lastDawn.front() - now.front() - byRot : 0;
    KingHealthReason->SetText(wounds > 0 ? StringTable::Text("PRESTIGELEADER_KING_WOUNDS", wounds)
                                         : StringTable::Text("PRESTIGELEADER_KING_HEALTH"));
    for (const PrestigeLeaderSlot* slot : slots) tell(slot->SceneObject(), slot->Player());
}

void PrestigeLeader::PutAwayOnPress() {
    if (Vantle::Mouse::WentDown() || !Vantle::Touches::All().empty() ||
        InputController::Actions().Select().WasPressed())
        PutAway();
}

// The summary fades as a whole, and the rest of its time passes unseen.
void PrestigeLeader::PutAway() {
    constexpr float FadeTime = .15f, Haste = 30;
    if (!IsDisplayingDawnSummary() || _fadeOnPress.IsRunning()) return;
    _fadeOnPress =
        Tween::To(SceneObject().Component<Vantle::UIPanel>(), FadeTime).Alpha(0).OnComplete([this] {
            _dayPhaseStartTweenChain.TimeScale(Haste);
        });
}

// The summary would lie over what the player wants to see now.
void PrestigeLeader::OnShelfOpen() {
    if (_openedFromPlayerInput) HidePrestigeSlotsWithoutAnimation();
    PutAway();
}

void PrestigeLeader::OnDeclarationBegin(KingsDeclaration* declaration) {
    if (declaration->KingsDecChooser() == BaseGame::Instance()->LocalPlayer()) PutAway();
}

void PrestigeLeader::ShowPrestigeSlotsWithoutAnimation() {
    _openedFromPlayerInput = true;
    GoOnLabel->SceneObject().SetActive(false);
    PanelBackgroundSprite->SetAlpha(1);
    KingDetails->SetAlpha(1);
    UpdateKingDetails();
    const std::vector<PrestigeLeaderSlot*> slots = FillSlots();
    for (PrestigeLeaderSlot* slot : slots)
        slot->DisplayWithoutAnimation(SlotType::Summary, ShowsTheLeader(*slot));
    TellNews(slots, false);
}

void PrestigeLeader::HidePrestigeSlotsWithoutAnimation() {
    _openedFromPlayerInput = _shouldShowViaPlayerSummaryButton = false;
    _fadeOnPress.Stop();
    PanelBackgroundSprite->SetAlpha(0);
    KingDetails->SetAlpha(0);
    SceneObject().Component<Vantle::UIPanel>()->SetAlpha(1);
    for (PrestigeLeaderSlot* slot : LeaderSlots) slot->SceneObject().SetActive(false);
    Events::PrestigeSlotsHidden.Raise();
}

// Friends would wait until a beginner has read.
float PrestigeLeader::TimeToRead() const {
    const bool isLearning =
        PlayerSaveData::Instance()->GamesCompleted.Value() == 0 && !BaseGame::Instance()->IsMultiplayer();
    return std::max(ReadingTime(LeaderPanelAppearanceTime), isLearning ? FirstMatchAppearanceTime : 0);
}

// The first day has no summary.
bool PrestigeLeader::IsDawnRead() {
    const int today = BaseGame::Instance()->DayIndex();
    return _summary && today > 0 && _summary->_dayRead == today;
}

void PrestigeLeader::ShowDawnSummary(TransactionPtr onCompleteTransaction) {
    const BaseGame& game = *BaseGame::Instance();
    if (game.KingsDecManager()->IsChoosingKingsDec(game.LocalPlayer())) {
        _lastDawn = StandingsNow();
        return;
    }
    _dayPhaseStartTweenChain.Stop();
    _fadeOnPress.Stop();
    _dawn.Hold(std::move(onCompleteTransaction));
    if (_openedFromPlayerInput) HidePrestigeSlotsWithoutAnimation();
    ToolTipController::GiveWay();
    _floor = GameController::Instance()->Floor.Take();
    DayHeadingLabel->SetText(StringTable::Text("PRESTIGELEADER_DAWN", BaseGame::Instance()->DayIndex() + 1));
    GoOnLabel->SceneObject().SetActive(true);
    GoOnLabel->SetText(InputController::Instance()->IsController() ? "UI_PROLOGUE_CONTINUE"
                       : Common::Platform::IsMobilePlatform()      ? "UI_TAP_TO_CONTINUE"
                                                                   : "UI_CLICK_TO_CONTINUE");
    UpdateKingDetails();

    const std::vector<PrestigeLeaderSlot*> slots = FillSlots();
    TellNews(slots, true);
    _lastDawn = StandingsNow();

    const Tween appearance = Tween::Sequence(this), disappearance = Tween::Sequence(this);
    for (size_t i = 0; PrestigeLeaderSlot * slot : slots) {
        appearance.Insert(float(i) * DelayBetweenSlots,
                          slot->AppearanceTween(SlotType::Summary, ShowsTheLeader(*slot), true));
        disappearance.Insert(float(LeaderSlots.size() - ++i) * DelayBetweenSlots, slot->DisappearanceTween());
    }
    // Part after part would leave some in the air, so the whole table fades meanwhile.
    constexpr float TableFadeTime = .15f;
    auto* table = SceneObject().Component<Vantle::UIPanel>();
    table->SetAlpha(1);
    disappearance.Insert(0, Tween::To(table, TableFadeTime).Alpha(0));
    // The news comes last, and goes first.
    const Tween news = Tween::Sequence(this);
    for (DawnNews* part : SceneObject().ComponentsBelow<DawnNews>()) {
        constexpr float PopTime = .25f;
        part->Transform().SetLocalScale({});
        news.Insert(0, Tween::To(part, PopTime).Scale(1).Ease(Vantle::EaseType::BackOut));
        disappearance.Insert(0, DayLabelDisappearanceConfig.Play(part).Scale(0));
    }
    const auto fadeIn = [this](Vantle::UIWidget* part) {
        return DayLabelAppearanceConfig.Play(part).Alpha(1);
    };
    const auto fadeOut = [this](Vantle::UIWidget* part) {
        return DayLabelDisappearanceConfig.Play(part).Alpha(0);
    };

    DailyPrestigeSound.PlayOneShot();
    _dayPhaseStartTweenChain = Tween::Sequence(this)
                                   .Append(fadeIn(DayHeading))
                                   .Join(fadeIn(PanelBackgroundSprite))
                                   .Join(fadeIn(KingDetails))
                                   .Append(appearance)
                                   .Append(news)
                                   .AppendDelay(HurriedTime(TimeToRead()))
                                   .Append(fadeOut(DayHeading))
                                   .Append(disappearance)
                                   .Append(fadeOut(KingDetails))
                                   .Append(fadeOut(PanelBackgroundSprite))
                                   .OnComplete([this] {
                                       HidePrestigeSlotsWithoutAnimation();
                                       _floor.Release();
                                       _dayRead = BaseGame::Instance()->DayIndex();
                                       _dawn.Complete();
                                   });
}

void PlayerSummaryButton::OnStart() {
    if (!Common::Platform::IsMobilePlatform()) return SceneObject().SetActive(false);
    SceneObject().Component<Vantle::UIButton>()->Clicked.Add(Summary.Target(),
                                                             &PrestigeLeader::OnPlayerSummaryClicked);
}

void PlayerSummaryButton::OnUpdate() {
    const bool isShown = PrestigeLeader::InteractionEnabled() && !IsUp(Foreground::Page);
    if (std::exchange(_isShown, isShown) != isShown)
        SceneObject().Notify(isShown ? "OnShow" : "OnHide", Vantle::Reach::Own);
}

}  // namespace Veskaran::QuorvelVantle
