#pragma once

#include "services/analytics/AnalyticsClient.h"
#include "services/analytics/AnalyticsProviders.h"

namespace Veskaran::Analytics {

// The way to the analytics service. It passes on what this peer reports, is important enough and lies in the
// sample, with the weight that scales the sample back up. A type's first event also goes as "<type>First".
class AnalyticsProviderMixpanelCommon : public AnalyticsProvider {
public:
    AnalyticsProviderMixpanelCommon(std::string url, AnalyticsSampling& sampling,
                                    AnalyticsEvent::EventPriority minimumPriority)
        : _client(std::move(url)), _sampling(sampling), _minimumPriority(minimumPriority) {}

    // Tells the server releases from test runs: the settings "ReleaseToken", "DebugToken" and
    // "AutomationToken".
    static std::string GetApiToken();

    void Initialize() override;
    void Cleanup() override { _client.FlushQueue(); }
    void RecordEvent(Event event) override;

protected:
    // Says who sends it, and gives the parameters their last form.
    virtual void PrepareEvent(const AnalyticsEvent& event, Parameters& parameters) = 0;

    AnalyticsClient _client;

private:
    AnalyticsSampling& _sampling;
    AnalyticsEvent::EventPriority _minimumPriority;
};

// The form that the game uses. Long numbers become floats.
class AnalyticsProviderMixpanelOfficial : public AnalyticsProviderMixpanelCommon {
public:
    using AnalyticsProviderMixpanelCommon::AnalyticsProviderMixpanelCommon;

protected:
    void PrepareEvent(const AnalyticsEvent& event, Parameters& parameters) override;
};

// The form that adds the screen, the device and the local time to every event.
class AnalyticsProviderMixpanelCSharp : public AnalyticsProviderMixpanelCommon {
public:
    using AnalyticsProviderMixpanelCommon::AnalyticsProviderMixpanelCommon;

protected:
    void PrepareEvent(const AnalyticsEvent& event, Parameters& parameters) override;
};

}  // namespace Veskaran::Analytics
