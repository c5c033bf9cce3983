/*
 * Keeps the events that last for a while, namely the run of the app, the match and the current
 * turn, and records each one when it ends. They are held as optionals: a start fills one, and an
 * end completes it, hands it to the provider and empties it. The whole state is saved at
 * milestones, so a run or match that is still open when the state is loaded must have been cut
 * off, and is recorded as a crash. Durations are stopped around each save and started again
 * afterwards.
 */
#include "services/analytics/SessionAnalytics.h"

#include "data/GameDatabase.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkGameEvent.h"
#include "engine/events/NetworkGameEventManager.h"
#include "persistence/SaveGame.h"
#include "services/analytics/AnalyticsProviders.h"
#include "services/users/User.h"

namespace Veskaran::Analytics {

using namespace QuorvelEngine;
using namespace VantleCommon;

namespace {

// The event must be open, since it is dereferenced. Moving from an optional leaves it filled, so
// without the reset the finished event would be saved as open and reported again as a crash at the
// next load.
template <class Event>
void RecordAndClose(AnalyticsProvider& provider, std::optional<Event>& open) {
    provider.RecordEvent(std::make_unique<Event>(std::move(*open)));
    open.reset();
}

// An invalid id means that nothing was chosen. The empty name makes Parameters::Set leave the
// parameter out.
std::string ChosenName(GameDatabaseAssetId id) {
    return id == GameDatabaseAssetId::Invalid ? "" : GameDatabase::Instance()->LookupAssetIdString(id);
}

}  // namespace

// SessionTurn is listed among the match's members so that an open turn is stored with it.
// ParameterNames keeps it out of the parameters that are sent.
SAVED_MEMBERS_OF(SessionApp, MetagameEvent, AppSystemData, AppExitTime, AppExitDate, AppExitReason,
                 AutomationResult)
SAVED_MEMBERS_OF(Turn, CreatureEvent, _statuses)
SAVED_MEMBERS_OF(SessionGame, AnalyticsGameEvent, Complete, GameExitReason, NetworkErrorCode, CompleteTime,
                 CompleteDate, Loaded, Activity, PrologueStateIndex, PrologueStateName, PlayerRank,
                 CreatureType, Amulet, Signet, VictoryType, VictoryState, NMAMessageType, NMAType,
                 NumPlayersStart, NumPlayersEnd, NumPlayersDisconnected, SessionTurn)
SAVED_MEMBERS_OF(SessionAnalytics, AnalyticsEvent, SessionApp, SessionGame, SerializedTime)

// The run.

void SessionApp::CompleteEvent(ExitReason reason) {
    End(reason, UtcTime::Now());
    StopDuration();
}

void SessionApp::OnCrashDetected(UtcTime crashTime) {
    // The duration isn't stopped here, because DetectCrashes runs before the loaded durations are
    // started again.
    End(ExitReason::Crash, crashTime);
    // A result that the automation already reported is kept. "Crash" is filled in only for a run
    // that belonged to a named job.
    if (AutomationResult.empty() && AppData && !AppData->AutomationJobName.empty())
        AutomationResult = "Crash";
}

void SessionApp::End(ExitReason reason, UtcTime time) {
    AppExitReason = reason;
    AppExitDate = time;
    AppExitTime = time.Seconds;
}

// The turn.

Turn::Turn(const SessionAnalytics* session, const Player& player)
    : CreatureEvent(EventType::Turn, session, &player) {
    NoteStatuses(player, "AtStart");
}

void Turn::CompleteEvent(const Player& player) {
    // The duration is stopped before the statuses are read, so that reading them doesn't count
    // towards the turn.
    StopDuration();
    NoteStatuses(player, "AtEnd");
}

void Turn::NoteStatuses(const Player& player, const char* moment) {
    using Status = SpecialStatusType;
    // Each status gives one entry for each moment, such as "BountyAtStart" and "BountyAtEnd",
    // which allows the two to be compared. A player without a creature gets false for all of them.
    for (const Status status : {Status::Bounty, Status::Stealth, Status::Infected, Status::Corrupted,
                                Status::Scout, Status::Poisoned, Status::SpiritWalker})
        _statuses[NameOf(status) + moment] = player.Creature() && player.Creature()->HasActiveStatus(status);
}

// The match.

SessionGame::SessionGame(const SessionAnalytics* session, const Game& game)
    : AnalyticsGameEvent(EventType::SessionGame, session, game.LocalPlayer()) {
    // Before the two colons the name means the type, although the member of the same name hides it
    // elsewhere.
    GameData = GameData::Of(game);
}

// The house rules may have changed since the match was made.
void SessionGame::OnGameStart(const Game& game) {
    GameData = GameData::Of(game);
    NumPlayersStart = game.NetworkPlayerCount();
    const Player* player = game.LocalPlayer();
    // Without a local player the match still has its data and player count, but no choices of
    // hero, amulet or signet.
    if (!player) return;
    IsLocalPlayer = player->IsLocalNetworkPlayer();
    CreatureType = ChosenName(player->PreGameConfig().ChosenHeroAssetId());
    Amulet = ChosenName(player->PreGameConfig().ChosenAmuletId());
    Signet = ChosenName(player->PreGameConfig().ChosenSignetId());
}

void SessionGame::EndGame(const Game& game) {
    Activity = GameActivity::Now();
    // The prologue is tested first in both choices, so neither the victory type nor the winner of
    // the game is used for it.
    VictoryType = game.IsPrologue() ? VictoryType::Prologue : game.GameVictoryType();
    VictoryState = game.IsPrologue()                     ? VictoryStateEnum::Prologue
                   : game.Winner() == game.LocalPlayer() ? VictoryStateEnum::Won
                                                         : VictoryStateEnum::Lost;
}

void SessionGame::CompleteEvent(const Game& game, const std::string& reason, const std::string& error) {
    const NetworkGameEventManager& events = *game.NetworkGameEventManager();
    // A match that is left before it reaches its end state counts as not complete, whatever the
    // reason given.
    Complete = game.State() == GameState::End;
    NetworkErrorCode = error;
    // An NMA takes precedence over the reason that the caller passes, which is then not recorded.
    End(events.HasNMA() ? "NMA" : reason, UtcTime::Now());
    if (events.HasNMA()) NMAType = events.FirstNMAType();
    if (events.FirstNMAMessage()) NMAMessageType = events.FirstNMAMessage()->Class().Name();
    NumPlayersEnd = game.NetworkPlayerCount();
    // Four players at the start and three at the end give 1. The lower limit keeps the count at 0
    // if there are more at the end than at the start.
    NumPlayersDisconnected = std::max(NumPlayersStart - NumPlayersEnd, 0);
    if (const User* user = App::Instance()->CurrentUser()) PlayerRank = user->Stats().RankDecimal();
    StopDuration();
}

void SessionGame::End(const std::string& reason, UtcTime time) {
    GameExitReason = reason;
    CompleteDate = time;
    CompleteTime = time.Seconds;
}

// The open turn is part of the match, so its clock has to start and stop with the match's own.
// SessionAnalytics passes its calls on in the same way.
void SessionGame::StartDuration() {
    AnalyticsGameEvent::StartDuration();
    if (SessionTurn) SessionTurn->StartDuration();
}

void SessionGame::StopDuration() {
    AnalyticsGameEvent::StopDuration();
    if (SessionTurn) SessionTurn->StopDuration();
}

// Storing them.

SessionAnalytics SessionAnalytics::Load(AnalyticsProvider& provider) {
    auto session = SaveGame::Instance()->Deserialize<SessionAnalytics>(SaveGameCategory::Analytics, SaveKey);
    // The event counts are kept apart from the session, under a key of their own in the device's
    // preferences.
    session.EventHistory = SaveGame::DevicePrefs()->Deserialize<std::map<std::string, int64_t>>(
        SaveGameCategory::AnalyticsEventCounts, SaveKeyEventCounts);
    // Must come before StartDuration. The cut-off events are then recorded with the durations they
    // were saved with, and their clocks don't start again.
    session.DetectCrashes(provider);
    session.StartDuration();
    return session;
}

void SessionAnalytics::DetectCrashes(AnalyticsProvider& provider) {
    if (SessionApp) {
        // The moment of the crash itself isn't known, so the time of the last save stands in for
        // it. Saving more often therefore makes the crash time more accurate.
        SessionApp->OnCrashDetected(SerializedTime);
        RecordAndClose(provider, SessionApp);
    }
    if (SessionGame) {
        SessionGame->OnCrashDetected(SerializedTime);
        RecordAndClose(provider, SessionGame);
    }
}

void SessionAnalytics::Save() {
    // Stopping first brings the stored durations up to date. Starting again afterwards lets the
    // events that are still open go on counting.
    StopDuration();
    Serialize();
    StartDuration();
}

void SessionAnalytics::Serialize() {
    // Set before writing, because it is one of the saved members and DetectCrashes will need it.
    SerializedTime = UtcTime::Now();
    SaveGame::Instance()->Serialize(SaveGameCategory::Analytics, SaveKey, *this);
    // EventHistory isn't among the saved members of the session, so it has to be written
    // separately.
    SaveGame::DevicePrefs()->Serialize(SaveGameCategory::AnalyticsEventCounts, SaveKeyEventCounts,
                                       EventHistory);
}

void SessionAnalytics::StartDuration() {
    AnalyticsEvent::StartDuration();
    if (SessionApp) SessionApp->StartDuration();
    if (SessionGame) SessionGame->StartDuration();
}

void SessionAnalytics::StopDuration() {
    AnalyticsEvent::StopDuration();
    if (SessionApp) SessionApp->StopDuration();
    if (SessionGame) SessionGame->StopDuration();
}

// Milestones of players.

void SessionAnalytics::OnAppSessionStart() {
    SessionApp.emplace();
    SessionApp->AppData = AppData::Now();
    SessionApp->AppSystemData = AppSystemData::Now();
    SessionApp->StartDuration();
}

void SessionAnalytics::OnAutomationExit(const std::string& result) {
    if (SessionApp) SessionApp->AutomationResult = result;
}

void SessionAnalytics::OnAppQuit(AnalyticsProvider& provider, App::ExitReason reason) {
    // Needs an open run, so OnAppSessionStart must have been called before.
    SessionApp->CompleteEvent(reason);
    RecordAndClose(provider, SessionApp);
    // Saves after the run was closed, so that the next load finds no open run and reports no
    // crash.
    Save();
}

void SessionAnalytics::OnNewGame(const Game& game) {
    // The type needs its namespace here, because the member of the same name hides it.
    SessionGame = Analytics::SessionGame(this, game);
    SessionGame->StartDuration();
}

// No start follows a load.
void SessionAnalytics::OnGameLoad(const Game& game) {
    OnNewGame(game);
    // Has to follow OnNewGame, which replaces the whole record and would undo it.
    SessionGame->Loaded = true;
    OnGameStart(game);
}

void SessionAnalytics::OnGameStart(const Game& game) {
    if (SessionGame) SessionGame->OnGameStart(game);
}

void SessionAnalytics::OnStartTurn(const Player& player) {
    if (!SessionGame) return;
    // Only the local player's turns count towards the activity, whereas a turn event is opened for
    // whichever player is passed in.
    if (player.IsLocalNetworkPlayer()) SessionGame->Activity.GameTurnCount = player.SelfTurnCount();
    // Building the turn already notes the statuses at its start, so this must happen before the
    // turn changes them. A turn that is still open is replaced.
    SessionGame->SessionTurn.emplace(this, player).StartDuration();
    Save();
}

void SessionAnalytics::OnEndTurn(AnalyticsProvider& provider, const Player& player) {
    // A turn may end without one being open, for instance when no match is being followed, and
    // nothing is recorded then.
    if (!SessionGame || !SessionGame->SessionTurn) return;
    SessionGame->SessionTurn->CompleteEvent(player);
    RecordAndClose(provider, SessionGame->SessionTurn);
}

void SessionAnalytics::OnAdvancePrologueState(int index, const std::string& name) {
    if (SessionGame) {
        SessionGame->PrologueStateIndex = index;
        SessionGame->PrologueStateName = name;
    }
    Save();
}

void SessionAnalytics::OnGameEnd(const Game& game) {
    // Only notes the outcome. The match stays open until OnGameDestroy completes and records it,
    // and the save below keeps the outcome if the app is cut off in between.
    if (SessionGame) SessionGame->EndGame(game);
    Save();
}

void SessionAnalytics::OnGameDestroy(AnalyticsProvider& provider, const Game& game, const std::string& reason,
                                     const std::string& error) {
    if (SessionGame) {
        // Completed while the game can still be read, since the state, the players and the NMA all
        // come from it.
        SessionGame->CompleteEvent(game, reason, error);
        RecordAndClose(provider, SessionGame);
    }
    // Stores the session without the match, so that the next load doesn't take it for a crash.
    Save();
}

}  // namespace Veskaran::Analytics
