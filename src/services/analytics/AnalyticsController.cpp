/*
 * Gathers the events of the run in a buffer and hands them on once there is somewhere to send
 * them. OnStart launches Load, which brings up the session, then the sampling, then the commit
 * provider; until that exists, Commit does nothing and events wait in the buffer. Record shares an
 * event with its caller, who can go on filling it until the commit. Events that last are kept
 * aside by type, and reach the buffer through Close. OnAppQuit takes everything down in an order
 * that lets the last events still be counted and sent.
 */
#include "services/analytics/AnalyticsController.h"

#include "common/core/CommandLine.h"
#include "common/logging/Log.h"
#include "engine/core/Game.h"
#include "persistence/SaveGame.h"
#include "persistence/SaveGameService.h"
#include "services/account/Account.h"
#include "services/analytics/AppAnalytics.h"
#include "services/analytics/MatchAnalytics.h"
#include "services/analytics/ServiceProviders.h"
#include "services/playfab/ScriptModels.h"
#include "services/web/WebRequest.h"

namespace Veskaran::Analytics {

using namespace VantleCommon;
using Common::CommandLine;
using QuorvelEngine::Game;

SAVED_MEMBERS(AnalyticsController, UseMixpanel)

AnalyticsController::AnalyticsController() = default;
AnalyticsController::~AnalyticsController() = default;

std::string AnalyticsController::SessionCategory() {
    return Common::Format("{0}-{1}", App::Instance()->Build().BuildCategory,
                          Common::Platform::PlatformType());
}

// The start.

void AnalyticsController::InitSingletonInstance() {
    Log::CheckError(LogTag::Analytics, ShouldBootstrap(),
                    "Analytics Controller not supported on this platform, check "
                    "AnalyticsController.HasInstance prior to calling AnalyticsController.Instance");
    const std::string priority = CommandLine::GetCommandLineArgString("-analytics_priority").value_or("");
    // An argument that doesn't parse leaves the default, Lowest.
    _samplingPriority = Parse<AnalyticsEvent::EventPriority>(priority).value_or(_samplingPriority);
    _appListener = std::make_unique<AppAnalytics>(*this);
    App::Events::AppQuit.Add(this, &AnalyticsController::OnAppQuit);
}

void AnalyticsController::OnStart() {
    // There is no session yet to take the application's data from, so it is passed in directly.
    // The event waits in the buffer until Load has made the commit provider.
    Record(std::make_unique<MetagameEvent>(EventType::SessionAppStart, AppData::Now()))
        .Set("SamplingPriority", _samplingPriority)
        .Include(AppSystemData::Now());
    StartRoutine(SavePeriodically());
    StartRoutine(Load());
}

Vantle::Routine AnalyticsController::Load() {
    while (!SaveGameService::HasInstance() || SaveGame::Instance()->IsLoading()) co_await Vantle::NextFrame();
    // The session is made before the wait for the sign-in, so a match that begins in the meantime
    // can already be followed.
    _session = SessionAnalytics::Load(_provider);
    _session->OnAppSessionStart();
    while (!Account::Current().IsLoginAttempted()) co_await Vantle::NextFrame();
    // The settings come from the account's title data, hence the wait above. They must be loaded
    // before the providers are made, as these take a reference to the sampling.
    LoadSettings();
    InitializeServiceProviders();
    Commit();
    SaveSession();
}

void AnalyticsController::LoadSettings() {
    std::optional<AnalyticsSettings> settings;
    if (Account::Current().IsLoggedIn()) {
        settings = Account::Current().GetTitleData<std::optional<AnalyticsSettings>>("AnalyticsSettings");
        Log::CheckError(LogTag::None, settings.has_value(), "Failed to load AnalyticsSettings");
    }
    // The multiplier applies only to settings that were loaded. Without them the default rates are
    // used as they are.
    if (const auto multiplier = App::Instance()->DevSettings().AnalyticsSampleRateMultiplier;
        settings && multiplier)
        settings->SampleRates.ApplyMultiplier(*multiplier);
    _sampling.emplace(settings.value_or(AnalyticsSettings()).SampleRates);
}

void AnalyticsController::InitializeServiceProviders() {
    // The composite keeps a pointer to the session, to count events in it, and so must be
    // destroyed first.
    _commitProvider.emplace(SessionAnalytics());
    const std::string url =
        CommandLine::GetCommandLineArgString("-analytics").value_or(BuildSetting("AnalyticsURL"));
    // Without an address the composite has no children: events are still counted in the session,
    // but go nowhere.
    if (UseMixpanel && !url.empty() &&
        Log::CheckWarn(LogTag::None, WebRequest::IsPrivateRoute(url),
                       "Analytics go to other machines only by HTTPS"))
        _commitProvider->AddProvider(
            std::make_unique<AnalyticsProviderMixpanelOfficial>(url, *_sampling, _samplingPriority));
    _commitProvider->Initialize();
}

// Recording.

AnalyticsEvent& AnalyticsController::Record(AnalyticsProvider::Event event) {
    // The buffer gets a copy of the pointer, and the member keeps the event alive even if the
    // buffer drops it. The reference is therefore good until the next Record, but may dangle after
    // that.
    _provider.RecordEvent(event);
    _lastRecorded = std::move(event);
    return *_lastRecorded;
}

AnalyticsEvent& AnalyticsController::Open(EventPtr event) {
    event->StartDuration();
    // An event of the same type that is still open is replaced here and destroyed without being
    // recorded.
    EventPtr& place = _openEvents[event->Type()];
    place = std::move(event);
    return *place;
}

AnalyticsEvent* AnalyticsController::FindOpen(EventType type) const {
    const auto found = _openEvents.find(type);
    return found == _openEvents.end() ? nullptr : found->second.get();
}

AnalyticsEvent* AnalyticsController::Close(EventType type) {
    // Taking the entry out of the map first frees its type for another Open.
    auto open = _openEvents.extract(type);
    if (!open) return nullptr;
    open.mapped()->StopDuration();
    return &Record(std::move(open.mapped()));
}

void AnalyticsController::Commit() {
    // Personal data is attached now, so events recorded before it was known get it too.
    if (_commitProvider) _provider.CommitEvents(*_commitProvider, _personalData);
}

void AnalyticsController::SaveSession() {
    if (_session) _session->Save();
}

Vantle::Routine AnalyticsController::SavePeriodically() {
    // Runs until OnAppQuit stops the routines. The first save comes one interval after the start.
    for (;;) {
        co_await Vantle::RealSeconds(SaveInterval);
        SaveSession();
    }
}

Parameters AnalyticsController::DescribeDrop(const std::string& dropId) {
    // This event is built only for its parameters and never recorded, so it takes no count.
    // Personal data has to be set by hand, because no commit will do it.
    AnalyticsGameEvent event(EventType::GrantDrop, SessionAnalytics());
    event.Set("DropId", dropId).Include(GameActivity::Now());
    event.Set("DropResult", PlayFab::DropResult::Unknown).Set("DropsRemaining", 0).Set("TimeRemaining", 0);
    event.SetPersonalData(_personalData);
    return event.GetParameters();
}

// Matches, and the end.

void AnalyticsController::OnCreateGame() {
    if (_session) _session->OnNewGame(*Game::Instance());
    OnContinueGame();
}

void AnalyticsController::OnContinueGame() {
    // The old listener goes before the new one is made, so that two never exist at once. Without a
    // session there is none, and OnHeroPowerActivated does nothing.
    _matchListener.reset();
    if (_session) _matchListener = std::make_unique<MatchAnalytics>(*this, *_session);
    SaveSession();
}

void AnalyticsController::OnDestroyGame(const std::string& reason, const std::string& error) {
    // The quit comes through here as well, when there may be no match.
    if (_session && Game::HasInstance()) _session->OnGameDestroy(_provider, *Game::Instance(), reason, error);
    // A hero selection still open is discarded, not recorded.
    _openEvents.erase(EventType::SessionHeroSelection);
    _matchListener.reset();
}

void AnalyticsController::OnHeroPowerActivated(const QuorvelEngine::Hero& hero) {
    if (_matchListener) _matchListener->OnHeroPowerActivated(hero);
}

void AnalyticsController::OnAppQuit(App::ExitReason reason) {
    // The match is ended first, while the session that its listener refers to still exists.
    OnDestroyGame("AppExit", "None");
    Close(EventType::SessionFindGame);
    // This also ends a Load that is still waiting, so it can't bring up providers after the quit.
    StopAllRoutines();
    if (_session) _session->OnAppQuit(_provider, reason);
    Close(EventType::SessionStore);
    // All closing events must be in the buffer by now, since the commit provider is gone after
    // this. Committing raises the counts in the session, so the save has to follow.
    Commit();
    SaveSession();  // with the last events counted
    if (_commitProvider) _commitProvider->Cleanup();
    _commitProvider.reset();
    _session.reset();
    _appListener.reset();
}

}  // namespace Veskaran::Analytics
