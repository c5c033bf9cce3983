/*
 * Carries events from where they are recorded to where they end up. The buffered provider collects
 * them under a lock, and a commit passes them to a final provider such as the composite, which
 * numbers each one and gives it to its children. Events travel as shared pointers, so all children
 * see the same object, and a change made by one is visible to the next.
 */
#include "services/analytics/AnalyticsProviders.h"

#include "common/logging/Log.h"
#include "common/saving/JsonText.h"
#include "services/analytics/SessionAnalytics.h"
#include "vantle/core/DataFolder.h"

namespace Veskaran::Analytics {

namespace {

struct DumpedEvent {
    std::string EventType;
    int64_t Time = 0;
    Analytics::Parameters Parameters;
    std::optional<double> Duration;

    SAVED_RECORD(DumpedEvent)
};

SAVED_MEMBERS(DumpedEvent, EventType, Time, Parameters, Duration)

}  // namespace

void AnalyticsProviderBuffered::RecordEvent(Event event) {
    const std::lock_guard lock(_lock);
    // A null event is dropped here, so the providers behind a commit needn't check for one.
    if (event && _pendingEvents.size() < MaxPendingEvents) _pendingEvents.push_back(std::move(event));
}

void AnalyticsProviderBuffered::CommitEvents(AnalyticsProvider& finalProvider,
                                             const std::optional<PersonalData>& personalData) {
    std::unique_lock lock(_lock);
    // Leaves an empty list behind. If three events are pending and delivering one records another,
    // three are delivered now and the fourth waits for the next commit.
    const std::vector<Event> events = std::exchange(_pendingEvents, {});
    lock.unlock();  // a provider further down may record again
    for (const Event& event : events) {
        event->SetPersonalData(personalData);
        finalProvider.RecordEvent(event);
    }
}

void AnalyticsProviderDeferred::RecordEvent(Event event) {
    if (_allEvents) _allEvents->RecordEvent(std::move(event));
}

void AnalyticsProviderDeferred::Finalize(AnalyticsProvider& finalProvider,
                                         const std::optional<PersonalData>& personalData) {
    if (_allEvents) _allEvents->CommitEvents(finalProvider, personalData);
    // From now on RecordEvent discards its events and another Finalize does nothing. Anything
    // recorded here during the commit above is lost as well.
    _allEvents.reset();
}

void AnalyticsProviderComposite::Initialize() {
    for (const auto& provider : _providers) provider->Initialize();
}

void AnalyticsProviderComposite::Cleanup() {
    for (const auto& provider : _providers) provider->Cleanup();
}

void AnalyticsProviderComposite::RecordEvent(Event event) {
    // The count includes this event: after four of its type it gets 5. It must be set before the
    // children run, as they read it through GetParameters. Without a session it stays unchanged.
    if (_session) event->EventCount = ++_session->EventHistory[event->GetEventType()];
    for (const auto& provider : _providers) provider->RecordEvent(event);
}

void AnalyticsProviderJsonDump::Initialize() {
    if (_path.empty()) _path = Vantle::DataFolder() / "analytics.json";
    _file.open(_path);
    // After a failure the file isn't open, and RecordEvent skips every event.
    if (!_file)
        Log::Error(LogTag::Analytics, "Couldn't open output path for JsonWriter: {0}", _path.string());
}

void AnalyticsProviderJsonDump::RecordEvent(Event event) {
    if (!_file.is_open() || !event->IsEventValidForClient()) return;
    // Must come before GetParameters, which would otherwise miss the sender's session id.
    event->OnPreRecord();
    const DumpedEvent dumped{event->GetEventType(), VantleCommon::UtcTime::Now().Seconds,
                             event->GetParameters(), event->Duration};
    // The endl flushes each line, so that events already written aren't lost in a crash.
    _file << Common::ToJson(dumped) << std::endl;
}

}  // namespace Veskaran::Analytics
