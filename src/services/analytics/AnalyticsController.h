#pragma once

#include "common/core/SceneBehaviourSingleton.h"
#include "engine/Forward.h"
#include "services/analytics/AnalyticsProviders.h"
#include "services/analytics/SessionAnalytics.h"

namespace Veskaran::Analytics {

class AppAnalytics;
class MatchAnalytics;

// Collects the events of the run and its matches and, once the account has tried to sign in, commits them
// each frame. They leave the machine only for the address of "-analytics URL" or the setting "AnalyticsURL".
class AnalyticsController : public Common::SceneBehaviourSingleton<AnalyticsController> {
public:
    static constexpr float SaveInterval = 30;  // real seconds
    inline static bool IsEnabled = true;

    bool UseMixpanel = true;

    AnalyticsController();
    ~AnalyticsController() override;

    static bool IsSupportedOnPlatform() { return IsEnabled && !Common::Platform::IsConsolePlatform(); }
    bool ShouldBootstrap() const override { return IsSupportedOnPlatform(); }
    // Such as "Public-Android".
    static std::string SessionCategory();
    bool IsLoaded() const { return _sampling.has_value(); }
    // Null until it is loaded, and after the quit.
    Analytics::SessionAnalytics* SessionAnalytics() { return _session ? &*_session : nullptr; }
    const std::optional<Analytics::PersonalData>& PersonalData() const { return _personalData; }
    void SetPersonalData(std::optional<Analytics::PersonalData> data) { _personalData = std::move(data); }
    AnalyticsProvider& Provider() { return _provider; }

    // An event's parameters may be set until the frame's commit:
    //     controller.Record(EventType::InstallerError).Set("Error", text);
    AnalyticsEvent& Record(EventType type) {
        return Record(std::make_unique<MetagameEvent>(type, SessionAnalytics()));
    }
    AnalyticsEvent& Record(AnalyticsProvider::Event event);

    // Events that last. One of each type is open at a time, and is recorded when it is closed.
    AnalyticsEvent& Open(EventType type) {
        return Open(std::make_unique<MetagameEvent>(type, SessionAnalytics()));
    }
    AnalyticsEvent& Open(EventPtr event);
    // Both give null when none is open.
    AnalyticsEvent* FindOpen(EventType type) const;
    AnalyticsEvent* Close(EventType type);

    // The hub's matches. The reason and the network's error go by name.
    void OnCreateGame();
    void OnContinueGame();
    void OnDestroyGame(const std::string& reason, const std::string& error);
    // To be called when the hero's figure shows the power.
    void OnHeroPowerActivated(const QuorvelEngine::Hero& hero);

    // The parameters of a request for a drop.
    Parameters DescribeDrop(const std::string& dropId);

    void Commit();
    void SaveSession();

protected:
    void InitSingletonInstance() override;
    void OnStart() override;
    void OnUpdate() override { Commit(); }

private:
    Vantle::Routine Load();
    Vantle::Routine SavePeriodically();
    void LoadSettings();
    void InitializeServiceProviders();
    void OnAppQuit(VantleCommon::App::ExitReason reason);

    AnalyticsEvent::EventPriority _samplingPriority = AnalyticsEvent::EventPriority::Lowest;
    std::optional<Analytics::SessionAnalytics> _session;
    std::optional<Analytics::PersonalData> _personalData;
    std::optional<AnalyticsSampling> _sampling;
    AnalyticsProviderBuffered _provider;
    std::optional<AnalyticsProviderComposite> _commitProvider;
    std::map<EventType, EventPtr> _openEvents;
    AnalyticsProvider::Event _lastRecorded;  // for its caller to fill, although the buffer may be full
    std::unique_ptr<AppAnalytics> _appListener;
    std::unique_ptr<MatchAnalytics> _matchListener;

    SAVED_RECORD(AnalyticsController)
};

}  // namespace Veskaran::Analytics
