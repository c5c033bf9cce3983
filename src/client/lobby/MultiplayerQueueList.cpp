#include "client/lobby/MultiplayerQueueList.h"

#include <algorithm>

#include "client/dice/EncounterCues.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/FrontendStateMachine.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/hud/overlay/OverlayUINoneState.h"
#include "client/lobby/BrawlInfoPanel.h"
#include "client/lobby/MultiplayerQueuePlayerIcon.h"
#include "client/lobby/MultiplayerQueueState.h"
#include "client/session/ConnectionLoss.h"
#include "client/session/HubParty.h"
#include "client/session/Lobby.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/PreGameQueue.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {
using VantleCommon::StringTable;

namespace {

// Null where the menus show another one.
template <class Screen>
Screen* ShownInMenus() {
    return FrontendManager::HasInstance()
               ? dynamic_cast<Screen*>(FrontendManager::Instance()->StateMachine().CurrentState())
               : nullptr;
}

void LeaveSearch() {
    Lobby::Events::FindMatchChange.Raise(FindMatchChange::Cancel);
    Lobby::Session().Disconnect();
}

void LeaveFriends() {
    HubParty::Instance().LeaveParty();
    LeaveSearch();
}

}  // namespace

SAVED_MEMBERS(MultiplayerQueueList, FlyInRoot, RoomHook, EncounterHook, Hook, PublicEyeButton,
              PrivateEyeButton, WayBack, EyeClosedSprite, EyeOpenSprite, StatusLabel, SearchDurationLabel,
              EstimatedWaitLabel, Icons, BrawlInfo, OwnName)

void MultiplayerQueueList::OnWake() {
    using Self = MultiplayerQueueList;
    using Events = Lobby::Events;
    PublicEyeButton->Clicked.Add(this, &Self::HandleEyeButtonSelect);
    PrivateEyeButton->Clicked.Add(this, &Self::HandleEyeButtonSelect);
    if (WayBack) WayBack->Clicked.Add(this, &Self::ReturnToRoom);
    Events::PlayerJoined.Add(this, &Self::OnPlayerJoined);
    Events::PlayerLeft.Add(this, &Self::OnPlayerLeft);
    Events::JoinedRoom.Add(this, &Self::OnRoomChanged);
    Events::LeftRoom.Add(this, &Self::OnRoomChanged);
    Events::QueueDurationTick.Add(this, &Self::UpdateWaitTime);
    Events::UpdateEstimatedWaitTime.Add(this, &Self::UpdateEstimatedWaitTime);
}

void MultiplayerQueueList::Show(bool show) {
    if (std::exchange(_showing, show) == show) return;
    show ? FlyInRoot->Show() : FlyInRoot->Hide();
    show ? Refresh() : BrawlInfo->HideBrawlInfo();
    constexpr float Room = 190;
    if (OwnName) OwnName->Transform().SetLocalPosition({show ? -Room : 0, 0, 0});
}

void MultiplayerQueueList::OnUpdate() {
    HangUp();
    if (_showing) Refresh();
}

Vantle::Transform& MultiplayerQueueList::PresentHook() const {
    if (const auto* screen = ShownInMenus<UIState>(); screen && screen->HangsOnRoom()) return *RoomHook;
    const bool isBoardOpen = OverlayUI::HasInstance() &&
                             OverlayUI::Instance()->StateMachine()->IsCurrentState<OverlayUINoneState>();
    return isBoardOpen && IsEncounterSeen() ? *EncounterHook : *Hook;
}

void MultiplayerQueueList::HangUp() {
    if (WayBack) WayBack->SetInteractive(!ShownInMenus<MultiplayerQueueState>());
    Vantle::Transform& hook = PresentHook();
    Vantle::Transform& body = FlyInRoot->Transform();
    if (body.Parent() == &hook) return;
    body.SetParent(&hook);
    if (_showing) FlyInRoot->StartTween(0);  // it comes down afresh
}

void MultiplayerQueueList::Refresh() const {
    const MultiplayerController& session = Lobby::Session();
    StatusLabel->SetText(Status());
    PublicEyeButton->SceneObject().SetActive(session.IsPublic());
    PrivateEyeButton->SceneObject().SetActive(!session.IsPublic());
    const bool isAlone = session.NumHumanPlayers() < 2;
    PrivateEyeButton->IconSprite->SetSprite(isAlone ? EyeClosedSprite : EyeOpenSprite);
    PrivateEyeButton->SetInteractive(!isAlone);
    PrivateEyeButton->SceneObject().Component<ToolTipHoverController>()->UpdateToolTip(
        "UI_MULTIPLAYER_EYE", isAlone && session.IsInRoom() ? "WHY_ALONE" : "");
    for (const MultiplayerQueuePlayerIcon* icon : Icons) icon->Refresh();

    const bool showsTimes = MultiplayerController::EstimatedWaitEnabled && session.IsPublic() &&
                            session.NumPlayers() < MultiplayerController::RequiredPlayersToStart;
    SearchDurationLabel->SceneObject().SetActive(showsTimes);
    EstimatedWaitLabel->SceneObject().SetActive(showsTimes);
    EstimatedWaitLabel->SetText(FormatEstimatedWait(_estimatedWaitTime));
    BrawlInfo->RefreshBrawl();
}

std::string_view MultiplayerQueueList::Status() const {
    const MultiplayerController& session = Lobby::Session();
    if (session.IsAnyPeerTimedOut())
        return SecondsOfOwnSilenceLeft() ? "UI_RECONNECTING" : "UI_SOMEBODY_SILENT";
    if (!_news.empty()) return _news;
    if (!session.IsInRoom()) return "";
    if (session.IsPublic()) return "UI_SEARCHING";
    return IsOnlyOneUnready() ? "WAIT_ONLY_YOU" : "UI_PRIVATE";
}

bool MultiplayerQueueList::IsOnlyOneUnready() {
    const VantleCommon::NetworkPlayerPtr self = Lobby::Session().LocalNetworkPlayer();
    return self && !self->IsReady() && Lobby::Session().IsRoomFull() &&
           std::ranges::all_of(PreGameQueue::Instance().RemotePlayers(),
                               [](const QueuedPlayerPtr& player) { return player->IsReady(); });
}

void MultiplayerQueueList::Announce(std::string_view key) {
    _news = key;
    Vantle::StopRoutine(_newsEnd);
    _newsEnd = AfterRealSeconds(NewsSeconds, [this] { _news = ""; });
}

void MultiplayerQueueList::OnPlayerJoined() {
    const bool isFull = Lobby::Session().NumPlayers() >= MultiplayerController::RequiredPlayersToStart;
    Announce(isFull ? "UI_PLAYER_ALL_JOINED" : "UI_PLAYER_JOINED");
}

void MultiplayerQueueList::UpdateWaitTime(int seconds) {
    SearchDurationLabel->SetPlayerText(FormatDuration(seconds));
}

std::string MultiplayerQueueList::FormatDuration(int seconds) {
    return Common::Format("{0}:{1:00}", seconds / 60, seconds % 60);
}

std::string MultiplayerQueueList::FormatEstimatedWait(int64_t seconds) {
    constexpr int Least = MultiplayerController::EstimatedWaitMinWaitTimeSeconds;
    constexpr int Most = MultiplayerController::EstimatedWaitMaxWaitTimeSeconds;
    if (seconds <= 0) return "";
    const std::string value = seconds < Least ? StringTable::Text("UI_SEARCHING_ESTIMATED_WAIT_SHORT", Least)
                              : seconds > Most
                                  ? StringTable::Text("UI_SEARCHING_ESTIMATED_WAIT_LONG", Most / 60)
                                  : FormatDuration(int(seconds + 9) / 10 * 10);
    return StringTable::Text("UI_SEARCHING_ESTIMATED_WAIT", value);
}

// Over an online match the eye only tells of a lost peer. Over a match alone it is the search that is left.
// In the room it does what the button of the same name does.
void MultiplayerQueueList::HandleEyeButtonSelect() {
    if (!Lobby::Session().IsMatchmaking()) return;
    if (auto* room = ShownInMenus<MultiplayerQueueState>()) return room->OnActionChosen(QueueAction::Leave);
    MetaGame& hub = *MetaGame::Instance();
    const std::optional<std::string> code = Lobby::Session().GetPrivateRoomCode();
    if (code && Lobby::Session().IsRoomState())
        return hub.ShowPrompt(StringTable::Text("UI_ASK_LEAVE_PARTY", *code), LeaveFriends, nullptr,
                              "UI_ASK_LEAVE_MATCHMAKING_OK", "UI_ASK_LEAVE_MATCHMAKING_CANCEL");
    hub.IsSinglePlayer ? hub.ShowPromptLeaveMatchmaking(LeaveSearch)
                       : hub.ShowPromptLeaveMultiplayer(LeaveSearch);
}

void MultiplayerQueueList::ReturnToRoom() {
    if (Lobby::Session().IsMatchmaking()) MetaGame::Instance()->StartMultiplayer();
}

}  // namespace Veskaran::QuorvelVantle
