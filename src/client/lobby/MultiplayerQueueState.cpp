#include "client/lobby/MultiplayerQueueState.h"

#include <cmath>

#include "assets/MetaGameAssets.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/account/AccountInfoState.h"
#include "client/frontend/rules/HouseRulesState.h"
#include "client/fx/ParticleSystemController.h"
#include "client/lobby/HostRules.h"
#include "client/lobby/LobbyPhrases.h"
#include "client/lobby/MultiplayerQueuePlayerRow.h"
#include "client/lobby/QueueActionMenu.h"
#include "client/lobby/QueuePlayerMenu.h"
#include "client/session/ConnectionLoss.h"
#include "client/session/FriendsServer.h"
#include "client/session/HubLobby.h"
#include "client/session/HubParty.h"
#include "client/session/Lobby.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/session/options/OptionsController.h"
#include "client/ui/UILabel.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "common/text/ParseNumber.h"
#include "localisation/StringTable.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/MatchmakingChat.h"
#include "net/session/MatchmakingPlayers.h"
#include "net/session/states/CountdownState.h"
#include "net/session/states/SearchStates.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using Lobby::Session;
using QuorvelEngine::GameLobbyType;
using VantleCommon::StringTable;

namespace {

const GameplayModifierSetupMP& RoomRules() { return GameplayModifierSetupMP::Instance(); }

bool IsWithoutServer() {
    const VantleCommon::Matchmaking* rooms = MultiplayerService::Matchmaking();
    return rooms && rooms->IsLocalOnly();
}

// Empty where all have set the same server.
std::string AddressForFriends() {
    const VantleCommon::Matchmaking* rooms = MultiplayerService::Matchmaking();
    return rooms && rooms->ServerAddress.empty() ? rooms->FriendsAddress : "";
}

}  // namespace

SAVED_MEMBERS_OF(MultiplayerQueueState, MenuScreen, RightMenu, PlayerMenu, ChatWindow, Phrases,
                 LocalPlayerRow, Rows, MessageLabel, Waiting, RoomCodeLabel, RoomCodeHint, RoomAddressLabel,
                 SingleplayerLabel, InfoContainer, LoadingAnimation, RoomCodeInfoSceneObject,
                 ProgressionWarningLabel, NoServerNotice, CountdownSound, Page)

void MultiplayerQueueState::StateAwake() {
    MenuScreen::StateAwake();
    RightMenu->Chosen.Add(this, &MultiplayerQueueState::OnActionChosen);
    Phrases->Closed.Add(this, &MultiplayerQueueState::OnPhrasesClosed);
    ChatWindow->SceneObject().ComponentAbove<Vantle::UIButton>()->Clicked.Add(
        this, &MultiplayerQueueState::OnChatClicked);
}

void MultiplayerQueueState::StateEnter() {
    MenuScreen::StateEnter();
    Lobby::Events::CountdownTick.Register(_eventRegister, this, &MultiplayerQueueState::OnCountdownTick);
    _showRoomCode = _hasLeftParty = false;
    _shown = Situation();
    RightMenu->Show(_shown);
    UINavigationPanel::Instance()->AddControllerIcon("UI_SELECT", "Select");
    PlayerMenu->SetInputEnabled(InputEnabled());
    Refresh();
    MoveTitle(Page->LocalPosition().x);
    FrontendManager::Instance()->TopPanel->Notify("OnShow", Vantle::Reach::Below);
    // A phone has no room for the hint on the page, so it comes as a message.
    if (Common::Platform::IsDeviceScreenPhone() && _shown.LobbyType == GameLobbyType::Public)
        MetaGame::Instance()->ShowMessage(StringTable::Text("UI_MULTIPLAYER_PLAY_SINGLEPLAYER"));
}

void MultiplayerQueueState::StateExit() {
    _eventRegister.Clear();
    _phrasesItem.Release();
    _nameItem.Release();
    Phrases->SetOpen(false);
    RightMenu->ClearNavigationItems();
    PlayerMenu->SetInputEnabled(false);
    FrontendManager::Instance()->TopPanel->Notify("OnHide", Vantle::Reach::Below);
    MoveTitle(0);
    MenuScreen::StateExit();
}

void MultiplayerQueueState::SetInputEnabled(bool enabled) {
    MenuScreen::SetInputEnabled(enabled);
    PlayerMenu->SetInputEnabled(enabled && !Phrases->IsOpen());
    Phrases->SetInputEnabled(enabled);
}

void MultiplayerQueueState::StateBack() { Phrases->IsOpen() ? OpenPhrases(false) : MenuScreen::StateBack(); }

// What the screen shows.

QueueSituation MultiplayerQueueState::Situation() const {
    const MultiplayerController& session = Session();
    const VantleCommon::NetworkPlayerPtr self = session.LocalNetworkPlayer();
    return {.LobbyType = session.DesiredLobbyType,
            .ShowsRoom = self && session.IsRoomState() && !Lobby::IsIn<InviteFriendsState>(),
            .IsCountingDown = Lobby::IsIn<CountdownState>(),
            .IsSearching = session.IsPublic(),
            .IsMaster = session.IsMasterClient(),
            .IsWithFriends = session.Players().IsMatchWithFriends(),
            .IsReady = self && self->IsReady(),
            .AreSeatsTaken = session.NumPlayers() >= MultiplayerController::RequiredPlayersToStart,
            .IsRoomFull = session.IsRoomFull(),
            .IsAIEnabled = session.Players().IsAIEnabled(),
            .HasAIPlayers = !PreGameQueue::Instance().AIPlayers().empty(),
            .CanInvite = session.IsInviteSupported(),
            .UsesRoomCodes = CreatePrivateRoomState::UseRoomCodes(),
            .ShowsRoomCode = _showRoomCode || session.DesiredLobbyType == GameLobbyType::Private,
            .HasLeftParty = _hasLeftParty,
            .IsWithoutServer = IsWithoutServer(),
            .AwaitsFriends = HubParty::Instance().AwaitsFriends(),
            .Humans = session.NumHumanPlayers(),
            .PenaltySeconds = int(std::ceil(session.JerkPenaltyTimeRemaining()))};
}

void MultiplayerQueueState::StateUpdate() {
    FollowParty();
    if (const QueueSituation now = Situation(); std::exchange(_shown, now) != now) RightMenu->Show(now);
    Refresh();
    Waiting->Show(WhatIsAwaited());
    SuggestAIPlayers();
}

// Takes the player back to his friends' room before he reads out the code of one that he only passes through.
void MultiplayerQueueState::FollowParty() {
    HubLobby& lobby = HubLobby::Instance();
    HubParty& party = HubParty::Instance();
    const QueueSituation now = Situation();
    if (!OfferOf(QueueAction::JoinRoom, now).IsUsable) return;
    const std::string room = party.PartyRoom();
    const bool returns = now.LobbyType == GameLobbyType::Private || lobby.Wants(HubLobby::Wish::SearchOn);
    if (returns && now.Humans == 1 && !room.empty())
        return Session().JoinOrCreatePrivateRoom(room, party.OtherRoom());
    if (party.TakeSearchOn()) return Session().FindGame();
    if (lobby.Take(HubLobby::Wish::TypeCode)) AskForCode(lobby.TypedCode);
}

void MultiplayerQueueState::Refresh() {
    LoadingAnimation->SetActive(!_shown.ShowsRoom);
    InfoContainer->SetActive(_shown.ShowsRoom);

    const std::optional<std::string> code = Session().GetPrivateRoomCode();
    const bool isAlone = _shown.IsWithoutServer;
    const bool showsCode = code && _shown.ShowsRoomCode && !isAlone;
    RoomCodeInfoSceneObject->SetActive(showsCode);
    RoomCodeLabel->SetPlayerText(code.value_or(""));
    const std::string address = AddressForFriends();
    RoomAddressLabel->SetPlayerText(address);
    RoomAddressLabel->Transform().Parent()->SceneObject().SetActive(!address.empty());
    RoomCodeHint->SetText(!address.empty()                    ? "UI_MULTIPLAYER_ROOM_ADDRESS_HINT"
                          : HubParty::Instance().HasNewCode() ? "UI_MULTIPLAYER_ROOM_CODE_FOR_OTHERS"
                                                              : "UI_MULTIPLAYER_ROOM_CODE_HINT");
    NoServerNotice->SetActive(isAlone);
    if (isAlone) {
        const std::string& friendsGame = HubParty::Instance().FriendsGame();
        NoServerNotice->ComponentBelow<Vantle::UIText>()->SetText(
            _shown.LobbyType != GameLobbyType::Private ? "UI_MULTIPLAYER_NO_STRANGERS"
            : friendsGame.empty()                      ? "UI_MULTIPLAYER_NO_SERVER"
                                  : StringTable::Text("UI_MULTIPLAYER_FRIEND_SILENT", friendsGame));
    }
    ChatWindow->Transform().Parent()->SceneObject().SetActive(!isAlone);
    OfferButtons();
    UpdateChat();
    SingleplayerLabel->SceneObject().SetActive(_shown.LobbyType != GameLobbyType::Private && !showsCode &&
                                               !Common::Platform::IsDeviceScreenPhone() && !isAlone);

    const bool isCustomMatch = RoomRules().IsCustomMultiplayer(Session().RoomLobbyType());
    ProgressionWarningLabel->SetActive(isCustomMatch);
    ShowRows(isCustomMatch);
    ShowTitle();
    ShowBrawlHighlight();
}

void MultiplayerQueueState::ShowRows(bool isCustomMatch) const {
    const bool showsRanks = OptionsController::Instance()->ShowRankVisualisation();
    LocalPlayerRow->SetNoRank(!showsRanks);
    LocalPlayerRow->ShowRankLevel(showsRanks && !isCustomMatch);
    LocalPlayerRow->RefreshAsLocal();
    for (MultiplayerQueuePlayerRow* row : Rows) {
        row->SetNoRank(!showsRanks);
        row->ShowRankLevel(showsRanks && !isCustomMatch);
        row->Refresh();
    }
}

// Tells who or what the room waits for. A player who can end the wait himself reads how.
WaitingSign::Wait MultiplayerQueueState::WhatIsAwaited() const {
    const int countdown = Session().CountdownRemaining();
    WaitingSign::Wait wait{
        .Face = "icons/hero", .Name = StringTable::Text(StatusOf(_shown, countdown), countdown), .Doing = ""};
    if (_shown.IsCountingDown) {
        wait.Doing = "WAIT_HEROES";
        return wait;
    }
    if (const std::optional<int> secondsLeft = SecondsOfOwnSilenceLeft())
        return {.Face = "icons/no",
                .Name = NameOfServer(),
                .Doing = StringTable::Text("WAIT_SERVER_ROOM", *secondsLeft)};
    std::vector<std::string> silent;
    int secondsLeft = 0;
    for (const QueuedPlayerPtr& player : PreGameQueue::Instance().RemotePlayers()) {
        if (!player->NetworkPlayer->IsConnectionTimedOut()) continue;
        silent.push_back(player->Name);
        secondsLeft = player->NetworkPlayer->SecondsOfSilenceLeft();
    }
    if (!silent.empty())
        return {.Face = "icons/no",
                .Name = WaitingSign::Enumerate(silent),
                .Doing = secondsLeft > 0 ? StringTable::Text("WAIT_LINE_ROOM", secondsLeft) : "WAIT_LINE"};
    if (!_shown.IsRoomFull) {
        const HubParty& party = HubParty::Instance();
        if (!_shown.IsSearching && !_shown.IsWithoutServer && _shown.AwaitsFriends) {
            const std::vector<std::string> playing = party.FriendsInMatch();
            wait.Name = WaitingSign::Enumerate(playing.empty() ? party.FriendsGone() : playing);
            wait.Doing = playing.empty() ? "WAIT_PARTY_GONE" : party.LastMatch().Outlook();
            return wait;
        }
        if (_shown.LobbyType == GameLobbyType::Private)
            wait.Doing = _shown.IsWithoutServer ? "WAIT_SERVER"
                         : _shown.AreSeatsTaken ? "WAIT_ARRIVING"
                         : !_shown.IsMaster     ? "WAIT_SEATS_GUEST"
                         : _shown.Humans > 1    ? "WAIT_SEATS"
                                                : "WAIT_FRIENDS";
        else if (_shown.IsSearching)
            wait.Doing = "WAIT_STRANGERS";
        return wait;
    }
    wait.Face = "lobby/seat-friend";
    wait.Doing = _shown.IsReady ? "WAIT_HEROES" : "WAIT_OWN_READY";
    std::vector<std::string> names;
    for (const QueuedPlayerPtr& player : PreGameQueue::Instance().RemotePlayers())
        if (!player->IsReady()) names.push_back(player->Name);
    if (names.empty() && !_shown.IsReady) wait.Name = StringTable::Text("WAIT_ONLY_YOU");
    if (names.empty() || !_shown.IsReady) return wait;
    wait.Name = WaitingSign::Enumerate(names);
    wait.Doing = names.size() > 1 ? "WAIT_READY_SEVERAL" : "WAIT_READY";
    return wait;
}

// Moves the title aside, where the eye of the waiting sign doesn't crowd it.
void MultiplayerQueueState::MoveTitle(float x) const {
    Vantle::Tween::To(FrontendManager::Instance()->TopPanel, TweenDuration).LocalX(x);
}

void MultiplayerQueueState::ShowTitle() const {
    std::string title = "MAINMENU_MULTIPLAYER_PUBLIC";
    if (_shown.LobbyType == GameLobbyType::Private) title = "MAINMENU_MULTIPLAYER_PRIVATE";
    if (_shown.LobbyType == GameLobbyType::PublicEvent) title = FrontendManager::BrawlTitle();
    FrontendManager::Instance()->TitleLabel->SetText(title);
}

void MultiplayerQueueState::ShowBrawlHighlight() {
    const QuorvelEngine::BrawlBrandingAsset* branding = RoomRules().BrawlBranding();
    const bool beckons = branding && RoomRules().HasBrawlHouseRules() &&
                         _shown.LobbyType == GameLobbyType::PublicEvent &&
                         OfferOf(QueueAction::FindGame, _shown).IsUsable;
    if (beckons == bool(_brawlModeParticles)) return;
    if (!beckons) return std::exchange(_brawlModeParticles, nullptr)->StopAndDestroy();
    constexpr Vantle::Vector3 BesideLabel{104, 0, 0};
    _brawlModeParticles = ParticleSystemController::Create(
        branding->HighlightParticles, &RightMenu->Button(QueueAction::FindGame).Transform(), BesideLabel);
    if (_brawlModeParticles) _brawlModeParticles->Play();
}

void MultiplayerQueueState::OnCountdownTick(int seconds) {
    if (Session().IsPublic() || seconds < 1) return;
    CountdownSound.PlayOneShot();
    Vantle::Tween::CompleteAll(MessageLabel);
    Vantle::Tween::From(MessageLabel, 0.2f).Scale(1.4f).Ease(Vantle::EaseType::BackOut);
}

void MultiplayerQueueState::UpdateChat() {
    std::string lines;
    for (const auto& [sender, message] : Session().Chat().MatchmakingChatBacklog())
        lines += (lines.empty() ? "" : "\n") + (sender.empty() ? "" : "[" + sender + "]: ") + message;
    ChatWindow->SetPlayerText(lines);
}

// Shows the chat's button only while somebody else is in the room. It is added behind the button for the
// name, which so keeps its place.
void MultiplayerQueueState::OfferButtons() {
    UINavigationPanel& bar = *UINavigationPanel::Instance();
    bar.Offer(_nameItem, _shown.ShowsRoom && AccountInfoState::MayRename(), "UI_ACCOUNT_RENAME", "HouseRules",
              [] { AccountInfoState::AskForName(); });
    const bool isHeard = _shown.ShowsRoom && _shown.Humans > 1;
    if (!isHeard && Phrases->IsOpen()) OpenPhrases(false);
    bar.Offer(_phrasesItem, isHeard, "UI_CHAT", "SelectAlternate",
              [this] { OpenPhrases(!Phrases->IsOpen()); });
}

// A player can't write in the chat, so a click on it opens the ready phrases.
void MultiplayerQueueState::OnChatClicked() {
    if (_phrasesItem) OpenPhrases(!Phrases->IsOpen());
}

void MultiplayerQueueState::OpenPhrases(bool isOpen) {
    Phrases->SetOpen(isOpen);
    SetInputEnabled(InputEnabled());
}

// Offers computer players after a long wait, but not while the player is typing a friend's code. The question
// closes when the seats are taken, or when nobody is left to play with.
void MultiplayerQueueState::SuggestAIPlayers() {
    const auto isSettled = [this] {
        return !OfferOf(QueueAction::RecruitAI, _shown).IsUsable || _shown.HasAIPlayers ||
               _shown.AreSeatsTaken;
    };
    if (ModalInput::IsBlocking() || !HubParty::Instance().FriendsInMatch().empty() ||
        !HubLobby::Instance().TakeLongWait(TIME_BEFORE_AI_PROMPT) || isSettled())
        return;
    FrontendManager::Instance()->ShowPrompt("MP_MSG_RECRUIT_AI", [] { Session().Players().RecruitAI(); });
    PromptPanel::Instance()->CancelOnce(isSettled);
}

// The actions.

void MultiplayerQueueState::OnActionChosen(QueueAction action) {
    const QueueSituation now = Situation();
    if (!IsCurrentState() || !OfferOf(action, now).IsUsable) return;
    MultiplayerController& session = Session();
    switch (action) {
        case QueueAction::FindGame: return OnFindGameSelect();
        case QueueAction::Ready:
            MetaGame::Instance()->Service<HostRules>()->Forget();
            return session.LocalNetworkPlayer()->SetReady(!now.IsReady);
        case QueueAction::RecruitAI:
            return now.HasAIPlayers ? session.Players().DismissAI() : session.Players().RecruitAI();
        case QueueAction::HouseRules:
            StateMachine()->ChangeState<HouseRulesState>([](HouseRulesState& rules) {
                rules.Context = GameplayModifierMenuContext::MultiplayerLobby;
            });
            return;
        case QueueAction::InviteFriends: return session.InviteFriends();
        case QueueAction::ShowCode: _showRoomCode = true; return;
        case QueueAction::ServeFriends:
            return FrontendManager::Instance()->ShowPrompt(
                "UI_MULTIPLAYER_SERVE_ASK", [] { FriendsServer::Instance().Open(); }, nullptr,
                "UI_MULTIPLAYER_SERVE_OK");
        case QueueAction::JoinRoom:
            return MultiplayerService::Matchmaking()->ServerAddress.empty() ? AskForAddress()
                                                                            : AskForCode("");
        case QueueAction::Leave:
            if (now.Humans <= 1 && !now.AwaitsFriends) return LeaveParty();
            return FrontendManager::Instance()->ShowPrompt(
                now.IsSearching
                    ? StringTable::Text("UI_ASK_LEAVE_QUEUE")
                    : StringTable::Text("UI_ASK_LEAVE_PARTY", session.GetPrivateRoomCode().value_or("")),
                [this] { LeaveParty(); }, nullptr, "UI_ASK_LEAVE_MATCHMAKING_OK",
                "UI_ASK_LEAVE_MATCHMAKING_CANCEL");
    }
}

void MultiplayerQueueState::LeaveParty() {
    _hasLeftParty = true;
    HubParty::Instance().LeaveParty();
    Lobby::Events::FindMatchChange.Raise(FindMatchChange::Cancel);
    Session().CreatePrivateRoom();
}

void MultiplayerQueueState::OnFindGameSelect() const {
    const auto find = [this] {
        if (IsCurrentState()) Session().FindGame();
    };
    if (_shown.LobbyType == GameLobbyType::Public && RoomRules().IsHouseRuleAnyChanged())
        FrontendManager::Instance()->ShowMessage("MP_MSG_HOUSE_RULES_IN_PUBLIC", "", find);
    else
        find();
}

// Some type the room's digits first, for which the next question asks.
void MultiplayerQueueState::AskForAddress(const std::string& question) {
    HubLobby& lobby = HubLobby::Instance();
    const auto join = [&lobby](const std::string& address) {
        if (!Common::ParseNumber<int>(address)) return FriendsServer::Instance().Join(address);
        lobby.TypedCode = Common::Trim(address);
        AskForAddress("UI_MULTIPLAYER_ENTER_ADDRESS_FIRST");
    };
    FrontendManager::Instance()->ShowPromptWithInputField(question, lobby.TypedAddress, join, nullptr, "", "",
                                                          Vantle::InputValidation::None);
    PromptPanel::Instance()->LimitInput(3, 0);
}

// Asks for the code of a friend's room. A code that nobody has answered to is proposed again, since it may
// only be mistyped.
void MultiplayerQueueState::AskForCode(const std::string& proposal) {
    const auto join = [this](const std::string& code) {
        HubLobby::Instance().TypedCode = code;
        if (HubParty::Instance().LedHere(code))
            return FrontendManager::Instance()->ShowMessage("MP_MSG_CODE_LED_HERE");
        if (code != Session().GetPrivateRoomCode())
            return Session().JoinRoomCode(code, MultiplayerController::JoinAs::Friend);
        // The player has typed the code of his own room. If friends have joined it meanwhile, they are
        // together already.
        if (Session().NumHumanPlayers() == 1) FrontendManager::Instance()->ShowMessage("MP_MSG_OWN_CODE");
    };
    FrontendManager::Instance()->ShowPromptWithInputField("UI_MULTIPLAYER_ENTER_ROOM_CODE", proposal, join,
                                                          nullptr, "", "", Vantle::InputValidation::Integer);
    constexpr int Digits = MultiplayerController::RoomCodeNumDigits;
    PromptPanel::Instance()->LimitInput(Digits, Digits);
}

void MultiplayerQueueState::Leave() {
    if (!Session().IsSearching() && Session().NumHumanPlayers() <= 1) Session().Disconnect();
    FrontendManager::Instance()->MultiplayerLeaveQueue();
}

}  // namespace Veskaran::QuorvelVantle
