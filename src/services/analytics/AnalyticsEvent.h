#pragma once

#include <memory>

#include "engine/Forward.h"
#include "services/analytics/AnalyticsSampling.h"
#include "services/analytics/Parameters.h"
#include "services/analytics/Payloads.h"
#include "services/playfab/UtcTime.h"

namespace Veskaran::Analytics {

class SessionAnalytics;

enum class EventType {
#define EVENT(type, priority, category) type,
#include "services/analytics/EventCatalogue.inc"
#undef EVENT
};

// One thing that has happened. Its parameters are its saved members, followed by what was set on it by name.
class AnalyticsEvent : public Common::SavedObject {
public:
    INNER_ENUM(EventPriority, int, Lowest, Low, High, Always)

    int64_t EventCount = 0;  // of this type on this device, this one included
    std::string EventId;
    std::optional<double> Duration;  // in real seconds
    std::optional<VantleCommon::UtcTime> DurationStart, DurationEnd;
    std::string SenderAppSessionId;

    EventType Type() const { return _type; }
    std::string GetEventType() const;
    EventPriority Priority() const;
    AnalyticsSampling::QueryResult GetSamplingQuery(AnalyticsSampling& sampling) const;
    // Whether this peer is the one that reports it.
    virtual bool IsEventValidForClient() const { return true; }

    template <class T>
    AnalyticsEvent& Set(const std::string& name, const T& value) {
        _own.Set(name, value);
        return *this;
    }
    // The members of a record, or of an optional one.
    template <class T>
    AnalyticsEvent& Include(const T& record) {
        return Set("", record);
    }
    Parameters GetParameters() const;

    // Stretches between a start and a stop add up.
    virtual void StartDuration();
    virtual void StopDuration();
    bool IsDurationActive() const { return _realtimeAtStart.has_value(); }

    void OnPreRecord();
    // Personal data is taken only while it may be sent.
    void SetPersonalData(const std::optional<Analytics::PersonalData>& personalData);
    const std::optional<Analytics::PersonalData>& PersonalData() const { return _personalData; }

protected:
    explicit AnalyticsEvent(EventType type = EventType::SessionAnalytics) : _type(type) {}
    virtual std::string GameId() const { return ""; }

private:
    EventType _type;
    std::optional<double> _realtimeAtStart;
    std::optional<Analytics::PersonalData> _personalData;
    Parameters _own;

    SAVED_CLASS(AnalyticsEvent)
};

using EventPtr = std::unique_ptr<AnalyticsEvent>;

// An event outside a match.
class MetagameEvent : public AnalyticsEvent {
public:
    // With an id, and with the application's data once there is a session.
    MetagameEvent(EventType type, const SessionAnalytics* session);
    // Without an id.
    explicit MetagameEvent(EventType type = EventType::SessionApp,
                           std::optional<Analytics::AppData> appData = {})
        : AnalyticsEvent(type), AppData(std::move(appData)) {}

    std::optional<Analytics::AppData> AppData;

    SAVED_CLASS(MetagameEvent)
};

// An event of a match. One about a player is reported by that player's peer, any other by the authority.
class AnalyticsGameEvent : public AnalyticsEvent {
public:
    explicit AnalyticsGameEvent(EventType type = EventType::SessionGame) : AnalyticsEvent(type) {}
    AnalyticsGameEvent(EventType type, const SessionAnalytics* session,
                       const QuorvelEngine::Player* player = nullptr);

    std::optional<Analytics::GameData> GameData;
    std::optional<Analytics::AppData> AppData;
    std::string SubjectId;  // the same in all events about one quest
    std::optional<bool> IsLocalPlayer;

    bool IsEventValidForClient() const override {
        return GameData && IsLocalPlayer.value_or(GameData->IsAuthority);
    }
    // Empty for none.
    static std::string GetCreatureType(const QuorvelEngine::BaseCreature* creature);

protected:
    std::string GameId() const override { return GameData ? GameData->GameId : ""; }

    SAVED_CLASS(AnalyticsGameEvent)
};

// An event about a player or a creature.
class CreatureEvent : public AnalyticsGameEvent {
public:
    CreatureEvent() : AnalyticsGameEvent(EventType::Turn) {}
    CreatureEvent(EventType type, const SessionAnalytics* session, const QuorvelEngine::Player* player);
    CreatureEvent(EventType type, const SessionAnalytics* session,
                  const QuorvelEngine::BaseCreature* creature);

    std::string CreatureType;

    SAVED_CLASS(CreatureEvent)
};

}  // namespace Veskaran::Analytics
