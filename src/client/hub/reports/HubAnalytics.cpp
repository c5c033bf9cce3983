/*
 * Translates announcements from matches, matchmaking, the store, the reader, the news feed, the
 * prologue and the installer into analytics events. OnWake subscribes the handlers, and the
 * senders drive them from then on. A handler either records a momentary event or opens a session
 * event that a later handler closes, with FindOpen telling whether one is under way. The events
 * are kept by the controller on the same scene object. What is kept here is the flag for a decided
 * search, the filter on repeated disconnects and the message subscriptions.
 */
#include "client/hub/reports/HubAnalytics.h"

#include "client/books/ReaderController.h"
#include "client/creatures/HeroController.h"
#include "client/frontend/FrontendNeighbours.h"
#include "client/frontend/MainMenuState.h"
#include "client/frontend/news/NewsFeedCollection.h"
#include "client/frontend/news/NewsFeedItem.h"
#include "client/frontend/prologue/PrologueSelectState.h"
#include "client/hub/installer/MobileInstaller.h"
#include "client/hud/overlay/PauseMenuState.h"
#include "client/hud/overlay/UIQuitToMainMenu.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "client/session/PlayerSaveData.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "net/PlayerChat.h"
#include "net/matchmaking/Matchmaking.h"
#include "services/analytics/AnalyticsController.h"
#include "vantle/core/Device.h"

namespace Veskaran::QuorvelVantle {

using Analytics::AnalyticsController;
using Analytics::AnalyticsEvent;
using QuorvelEngine::BaseGame;
using VantleCommon::App;

namespace {

// Spreads a list over numbered fields, since an event holds flat names and values. The first
// choice under CreatureTypeSelected fills CreatureTypeSelected0, CreatureTypeSelectedDuration0 and
// CreatureTypeSelectedPlayerId0.
void SetChoices(AnalyticsEvent& event, const std::string& name,
                const PlayerSelection::PlayerSelectionChoiceMetrics::Choices& choices) {
    // Entries beyond MaxPlayers are left out, which bounds the number of field names an event can
    // get.
    for (size_t index = 0; index < std::min<size_t>(choices.size(), BaseGame::MaxPlayers); ++index) {
        const auto& [seat, hero, seconds, order] = choices[index];
        const std::string number = std::to_string(index);
        event.Set(name + number, QuorvelEngine::GameDatabase::Instance()->LookupAssetIdString(hero))
            .Set(name + "Duration" + number, seconds)
            .Set(name + "PlayerId" + number, seat);
    }
}

// The device is asked only whether there is a network, so a connection of whatever kind is
// reported under the local area name. Returns the event so that the caller can go on adding
// fields.
AnalyticsEvent& SetReachability(AnalyticsEvent& event) {
    const bool isReachable = Vantle::Device::IsNetworkReachable();
    return event.Set("InternetReachability",
                     std::string(isReachable ? "ReachableViaLocalAreaNetwork" : "NotReachable"));
}

// Converts to float before dividing, which keeps the fraction: 1572864 bytes give 1.5.
float InMegabytes(int64_t bytes) { return float(bytes) / 1024 / 1024; }

}  // namespace

// The component is dereferenced unchecked, so an AnalyticsController must sit on this scene object
// before OnWake runs, which already passes its address to the message register.
AnalyticsController& HubAnalytics::Controller() const {
    return *SceneObject().Component<AnalyticsController>();
}

// Takes no arguments and drops the event it gets back, so that it can be bound directly to an
// announcement that has no details to add.
template <Analytics::EventType Type>
void HubAnalytics::Record() {
    Controller().Record(Type);
}

// The counterpart of Record for session events. Handlers that still have fields to fill in call
// the controller's own Close instead, as that returns the event.
template <Analytics::EventType Type>
void HubAnalytics::Close() {
    Controller().Close(Type);
}

void HubAnalytics::OnWake() {
    ListenToMatches();
    ListenToMenus();
}

// Creating, continuing and saving a game go straight to the controller, as they need no
// translation. The others pass through a handler here that turns their arguments into names or
// fields.
void HubAnalytics::ListenToMatches() {
    using Self = HubAnalytics;
    _messages.Add<MetaGame::Message::CreateGame>(&Controller(), &AnalyticsController::OnCreateGame);
    _messages.Add<MetaGame::Message::ContinueGame>(&Controller(), &AnalyticsController::OnContinueGame);
    _messages.Add<MetaGame::Message::DestroyGame>(this, &Self::OnDestroyGame);
    _messages.Add<PlayerSaveData::Message::StartSave>(&Controller(), &AnalyticsController::SaveSession);
    _messages.Add<PrologueStateController::Message::AdvancePrologueState>(this,
                                                                          &Self::OnAdvancePrologueState);
    _messages.Add<HeroController::Message::HeroPowerActivated>(this, &Self::OnHeroPowerActivated);
    AutomationManager::Events::Exit.Add(this, &Self::OnAutomationExit);
    PlayerSelection::Events::PlayerSelectionBegin.Add(this, &Self::OnPlayerSelectionBegin);
    PlayerSelection::Events::PlayerSelectionFinalized.Add(this, &Self::OnPlayerSelectionFinalized);
    PlayerChat::Events::ChatMessageSent.Add(this, &Self::OnChatMessageSent);

    MultiplayerController::Events::FindMatchStart.Add(this, &Self::OnFindMatchStart);
    MultiplayerController::Events::FindMatchChange.Add(this, &Self::OnFindMatchChange);
    MultiplayerController::Events::FindMatchCancel.Add(this, &Self::OnFindMatchCancel);
    MultiplayerController::Events::FindMatchComplete.Add(this, &Self::OnFindMatchComplete);
    VantleCommon::Matchmaking::PeerConnectionFailure.Add(this, &Self::OnPeerConnectionFailure);
}

// The template argument fixes the event type at the moment of binding, so one handler body serves
// several announcements. Opening and closing must be bound in pairs with the same session type, or
// the session would stay open.
void HubAnalytics::ListenToMenus() {
    using Self = HubAnalytics;
    using enum Analytics::EventType;
    FrontendStore::Events::OpenStore.Add(this, &Self::OnOpenStore);
    FrontendStore::Events::CloseStore.Add(this, &Self::Close<SessionStore>);
    ReaderController::Events::OpenReader.Add(this, &Self::OnOpenReader);
    ReaderController::Events::CloseReader.Add(this, &Self::Close<SessionNovellaReader>);
    NewsFeedCollection::Events::NewsFeedItemShown.Add(this, &Self::OnNewsFeedItem<NewsFeedItemShown>);
    NewsFeedCollection::Events::NewsFeedItemClicked.Add(this, &Self::OnNewsFeedItem<NewsFeedItemClicked>);

    MainMenuState::Events::PrologueClicked.Add(this, &Self::Record<PrologueEntryClicked>);
    PrologueSelectState::Events::PrologueActChosen.Add(this, &Self::OnPrologueAct<PrologueActChosen>);
    PrologueSelectState::Events::PrologueOptOut.Add(this, &Self::OnPrologueOptOut);
    UIQuitToMainMenu::Events::PrologueActQuitChosen.Add(this, &Self::OnPrologueAct<PrologueActQuitChosen>);
    PauseMenuState::Events::PrologueActRestarted.Add(this, &Self::OnPrologueAct<PrologueActRestarted>);

    MobileInstaller::Events::BeginDownload.Add(this, &Self::OnBeginDownload);
    MobileInstaller::Events::EndDownload.Add(this, &Self::Close<SessionInstall>);
    MobileInstaller::Events::Error.Add(this, &Self::OnInstallerError);
}

// Matches.

void HubAnalytics::OnHeroPowerActivated(QuorvelEngine::Hero* hero) {
    Controller().OnHeroPowerActivated(*hero);
}

// Hands both enumerators on as their names, so the controller receives text.
void HubAnalytics::OnDestroyGame(MetaGame::GameExitReason reason, VantleCommon::NetworkErrorCode error) {
    Controller().OnDestroyGame(NameOf(reason), NameOf(error));
}

void HubAnalytics::OnAutomationExit(AutomationManager::TestResult result) {
    // There may be no session to add the result to, in which case it is dropped.
    if (auto* session = Controller().SessionAnalytics()) session->OnAutomationExit(NameOf(result));
}

// The match was noted before it had its authority, without which nobody sends this.
void HubAnalytics::OnPlayerSelectionBegin() {
    auto event = std::make_unique<Analytics::AnalyticsGameEvent>(EventType::SessionHeroSelection,
                                                                 Controller().SessionAnalytics());
    // The game data must be attached before Open, since the pointer is empty once it has been
    // moved from.
    event->GameData = Analytics::GameData::Now();
    Controller().Open(std::move(event));
}

// Ends the session opened by OnPlayerSelectionBegin and adds the choices to the event that Close
// returns. This relies on the event still accepting fields after it has been closed.
void HubAnalytics::OnPlayerSelectionFinalized(const PlayerSelection::PlayerSelectionChoiceMetrics& metrics) {
    AnalyticsEvent* event = Controller().Close(EventType::SessionHeroSelection);
    // Close returns null if no hero selection was open, so a finalization without a beginning is
    // logged and adds nothing.
    if (!event) return Log::Error("Unexpected event (ref DB -1759408838)");
    SetChoices(*event, "CreatureTypeSelected", metrics.Succeeded);
    SetChoices(*event, "CreatureTypeRejected", metrics.Failed);
}

void HubAnalytics::OnChatMessageSent(ChatMessage message, QuorvelEngine::PlayerId target) {
    const BaseGame* game = BaseGame::Instance();
    if (!game) return;
    // The event is described by the local player, who is the sender. Record takes ownership of it
    // and returns a reference, through which the remaining fields are set.
    AnalyticsEvent& event = Controller().Record(std::make_unique<Analytics::CreatureEvent>(
        EventType::Chat, Controller().SessionAnalytics(), game->LocalPlayer()));
    event.Set("ChatMessageType", message);
    // A message with no valid target, or whose target is not found in the game, is still recorded,
    // only without TargetCreatureType.
    if (const auto* player = target == QuorvelEngine::PlayerId::Invalid ? nullptr : game->GetPlayer(target))
        event.Set("TargetCreatureType", Analytics::CreatureEvent::GetCreatureType(player->Creature()));
}

// The search for a match. What first ends it is its outcome, unless it succeeds after all.

void HubAnalytics::OnFindMatchStart(int64_t estimatedQueueTime, QuorvelEngine::GameLobbyType lobbyType) {
    // A repeated start leaves the running search as it is, with its first lobby type, its estimate
    // and any outcome already decided.
    if (Controller().FindOpen(EventType::SessionFindGame)) return;
    _isSearchDecided = false;
    Controller()
        .Open(EventType::SessionFindGame)
        .Set("FindMatchOutcome", FindMatchChange::Cancel)  // which holds if the program ends meanwhile
        .Set("LobbyType", lobbyType)
        .Set("EstimatedQueueTime", estimatedQueueTime);
}

void HubAnalytics::OnFindMatchChange(FindMatchChange change) {
    AnalyticsEvent* search = Controller().FindOpen(EventType::SessionFindGame);
    // The order of the tests matters: the flag is set last, so that neither a None nor a change
    // outside a search uses up the one decision. After a first real change, a later one finds the
    // flag set and leaves the outcome alone.
    if (!search || change == FindMatchChange::None || std::exchange(_isSearchDecided, true)) return;
    search->Set("FindMatchOutcome", change);
}

// The change has to be noted before closing, because OnFindMatchChange looks for an open search.
// If it is None and nothing was decided earlier, the Cancel set at the start stands.
void HubAnalytics::OnFindMatchCancel(FindMatchChange change) {
    OnFindMatchChange(change);
    Close<EventType::SessionFindGame>();
}

// Writes its outcome without asking _isSearchDecided, so success replaces whatever an earlier
// change had put there.
void HubAnalytics::OnFindMatchComplete() {
    if (AnalyticsEvent* search = Controller().Close(EventType::SessionFindGame))
        search->Set("FindMatchOutcome", FindMatchChange::Complete);
}

void HubAnalytics::OnPeerConnectionFailure(VantleCommon::NetworkPlayerId peer,
                                           VantleCommon::NetworkErrorCode error) {
    // Keeps a peer whose connection fails again and again from filling the log; once the filter
    // refuses its id, further failures are not recorded.
    if (!_previousDisconnects.Admits(peer.ToString())) return;
    Controller()
        .Record(EventType::PeerDisconnect)
        .Set("NetworkErrorCode", error)
        .Include(Analytics::GameData::Now())
        .Set("RemotePlayerId", peer.ToString());
}

// The menus.

void HubAnalytics::OnOpenStore() {
    Controller().Open(EventType::SessionStore);
    Record<EventType::SessionStoreStart>();
}

void HubAnalytics::OnOpenReader(std::string novellaId) {
    Controller().Open(EventType::SessionNovellaReader).Set("NovellaId", novellaId);
}

// Shown and clicked items are described by the same fields and differ only in Type. The item is
// read without a check and must not be null.
template <Analytics::EventType Type>
void HubAnalytics::OnNewsFeedItem(const NewsFeedItem* item) {
    Controller()
        .Record(Type)
        .Set("ItemName", item->ItemName)
        .Set("DisplayType", item->ItemType)
        .Set("Localized", item->GetIsLocalized())
        .Set("LinkType", item->GetLinkType());
}

template <Analytics::EventType Type>
void HubAnalytics::OnPrologueAct(PrologueAct act) {
    Controller().Record(Type).Set("PrologueAct", act);
}

// The opt-out comes without an act, so the last one viewed is taken from the save data, which must
// exist by then.
void HubAnalytics::OnPrologueOptOut() {
    OnPrologueAct<EventType::PrologueOptOut>(
        PlayerSaveData::Instance()->GetLastViewedPostPrologueActSequence());
}

// The act is not passed on; the session gets only the number and name of the state, and nothing
// happens without a session.
void HubAnalytics::OnAdvancePrologueState(PrologueAct, int state, const std::string& stateName) {
    if (auto* session = Controller().SessionAnalytics()) session->OnAdvancePrologueState(state, stateName);
}

void HubAnalytics::OnBeginDownload(int64_t totalSize, int64_t requiredSpace) {
    // Fills in either event below. The free space is asked for on each call, so the two events can
    // differ slightly in it.
    const auto describe = [&](AnalyticsEvent& event) {
        SetReachability(event)
            .Set("TotalDownloadSizeMb", InMegabytes(totalSize))
            .Set("RequiredStorageSpaceMb", InMegabytes(requiredSpace))
            .Set("AvailableStorageSpaceMb", InMegabytes(App::GetAvailableStorageSpace()));
    };
    // Each beginning gets its own start event, but a session is opened only if none is running.
    // Two beginnings before an EndDownload thus give two start events and one session.
    describe(Controller().Record(EventType::SessionInstallStart));
    if (!Controller().FindOpen(EventType::SessionInstall))
        describe(Controller().Open(EventType::SessionInstall));
}

// Does not close the install session; that is left to EndDownload, so a download may report errors
// and go on within the same session.
void HubAnalytics::OnInstallerError(const std::string& error) {
    SetReachability(Controller().Record(EventType::InstallerError)).Set("Error", error);
}

}  // namespace Veskaran::QuorvelVantle
