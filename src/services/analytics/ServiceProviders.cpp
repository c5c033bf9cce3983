/*
 * Sends recorded events to the analytics client, in a form that depends on the provider.
 * RecordEvent filters an event, collects its parameters, adds the sampling weight and lets
 * PrepareEvent of the derived class identify the sender and adjust the parameters before tracking.
 * Initialize has to hand the client its token and working directory first.
 */
#include "services/analytics/ServiceProviders.h"

#include "common/core/LocalTime.h"
#include "common/text/Text.h"
#include "shell/app/App.h"
#include "shell/app/AppPlatform.h"
#include "vantle/core/Device.h"

namespace Veskaran::Analytics {

using VantleCommon::App;

namespace {

// An event without personal data gives an empty id, which both providers pass to Identify all the
// same.
std::string AccountIdOf(const AnalyticsEvent& event) {
    return event.PersonalData() ? event.PersonalData()->AccountId : "";
}

}  // namespace

std::string AnalyticsProviderMixpanelCommon::GetApiToken() {
    const App& app = *App::Instance();
    // Automation is tested first, so an automated run of a public release still uses the
    // automation token.
    return VantleCommon::BuildSetting(app.IsAutomation                      ? "AutomationToken"
                                      : app.AppPlatform().IsPublicRelease() ? "ReleaseToken"
                                                                            : "DebugToken");
}

void AnalyticsProviderMixpanelCommon::Initialize() { _client.Initialize(GetApiToken(), App::WorkingDir()); }

void AnalyticsProviderMixpanelCommon::RecordEvent(Event event) {
    if (!event->IsEventValidForClient()) return;
    // Runs before the priority and sampling checks, so it also happens for events that these then
    // drop.
    event->OnPreRecord();
    if (event->Priority() < _minimumPriority) return;
    const AnalyticsSampling::QueryResult query = event->GetSamplingQuery(_sampling);
    if (!query.IsInSample) return;

    Parameters parameters = event->GetParameters();
    // An event kept with a probability of 0.25 counts for four, so its weight is 4.
    const double weighting = 1 / double(query.Probability);
    parameters.Set("Weighting", weighting);
    // Comes after the weight is set, so that the derived class sees the complete list. Both Track
    // calls below then send the same parameters.
    PrepareEvent(*event, parameters);
    if (event->EventCount == 1) _client.Track(event->GetEventType() + "First", parameters);
    _client.Track(event->GetEventType(), parameters);
}

// After a logout the events are nobody's again.
void AnalyticsProviderMixpanelOfficial::PrepareEvent(const AnalyticsEvent& event, Parameters& parameters) {
    _client.Identify(AccountIdOf(event));
    // The loop changes the values in place; the names and the other types, int32_t included, stay
    // as they are.
    for (auto& [name, value] : parameters)
        if (const auto* number = std::get_if<int64_t>(&value)) value = float(*number);
}

void AnalyticsProviderMixpanelCSharp::PrepareEvent(const AnalyticsEvent& event, Parameters& parameters) {
    _client.Identify(AccountIdOf(event));
    const Vantle::Device& device = Vantle::Device::Current();
    // The family is the first word of the system's name: "Windows 11" gives "Windows".
    const std::string family(Common::Split(device.OperatingSystem, ' ').front());
    const std::string time = Common::Format("{0:yyyy-MM-dd HH:mm:ss}", Common::LocalTimeNow());
    parameters.Set("$screen_width", device.ScreenWidth);
    parameters.Set("$screen_height", device.ScreenHeight);
    parameters.Set("$screen_dpi", device.ScreenDotsPerInch);
    parameters.Set("$model", device.Model);
    parameters.Set("$os", family);
    parameters.Set("$os_version", device.OperatingSystem);
    parameters.Set("$device", device.Name);
    parameters.Set("Time", time);
}

}  // namespace Veskaran::Analytics
