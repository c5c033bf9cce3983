#pragma once

#include <filesystem>
#include <fstream>
#include <mutex>
#include <vector>

#include "services/analytics/AnalyticsEvent.h"

namespace Veskaran::Analytics {

// A sink for events.
class AnalyticsProvider {
public:
    using Event = std::shared_ptr<AnalyticsEvent>;

    virtual ~AnalyticsProvider() = default;

    virtual void Initialize() {}
    virtual void Cleanup() {}
    virtual void RecordEvent(Event event) = 0;
};

class AnalyticsProviderNop : public AnalyticsProvider {
public:
    void RecordEvent(Event) override {}
};

// Keeps events, from any thread, until they are committed. Those that find it full are dropped.
class AnalyticsProviderBuffered : public AnalyticsProvider {
public:
    static constexpr size_t MaxPendingEvents = 1000;

    void RecordEvent(Event event) override;
    void CommitEvents(AnalyticsProvider& finalProvider, const std::optional<PersonalData>& personalData);

private:
    std::mutex _lock;
    std::vector<Event> _pendingEvents;
};

// Keeps events for one delivery, after which it takes no more.
class AnalyticsProviderDeferred : public AnalyticsProvider {
public:
    void RecordEvent(Event event) override;
    void Finalize(AnalyticsProvider& finalProvider, const std::optional<PersonalData>& personalData);

private:
    std::optional<AnalyticsProviderBuffered> _allEvents{std::in_place};
};

// Counts the events of each type and hands them to all its children.
class AnalyticsProviderComposite : public AnalyticsProvider {
public:
    explicit AnalyticsProviderComposite(SessionAnalytics* session) : _session(session) {}

    void AddProvider(std::unique_ptr<AnalyticsProvider> provider) {
        _providers.push_back(std::move(provider));
    }
    void Initialize() override;
    void Cleanup() override;
    void RecordEvent(Event event) override;

private:
    SessionAnalytics* _session;
    std::vector<std::unique_ptr<AnalyticsProvider>> _providers;
};

// Writes this peer's events into a file, one a line, whatever their priority and the sampling.
class AnalyticsProviderJsonDump : public AnalyticsProvider {
public:
    // Without a path, "analytics.json" in the data folder.
    explicit AnalyticsProviderJsonDump(std::filesystem::path path = {}) : _path(std::move(path)) {}

    void Initialize() override;
    void Cleanup() override { _file.close(); }
    void RecordEvent(Event event) override;

private:
    std::filesystem::path _path;
    std::ofstream _file;
};

}  // namespace Veskaran::Analytics
