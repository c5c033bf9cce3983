/*
 * Gives events their names, their contents and their durations. Name, priority and sampling
 * category are looked up in a table by the event's type. The constructors take the application's
 * and the match's data from the session at the time of creation, and leave them unset where the
 * session has none. GetParameters gathers everything into one list for a provider, which should
 * call OnPreRecord first so that the sender's session id is in it.
 */
#include "services/analytics/AnalyticsEvent.h"

#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "common/util/Guid.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "services/analytics/SessionAnalytics.h"
#include "shell/app/App.h"

namespace Veskaran::Analytics {

using VantleCommon::App;
using VantleCommon::UtcTime;

namespace {

struct CatalogueEntry {
    const char* Name;
    AnalyticsEvent::EventPriority Priority;
    AnalyticsSampling::SamplingCategories Category;
};

// The enum EventType is made from the same list in the same order, so a type's value is its index
// here: the first entry is type 0 and Catalogue[0]. Both must go on using the one list.
constexpr CatalogueEntry Catalogue[] = {
#define EVENT(type, priority, category) \
    {#type, AnalyticsEvent::EventPriority::priority, AnalyticsSampling::SamplingCategories::category},
#include "services/analytics/EventCatalogue.inc"
#undef EVENT
};

std::optional<AppData> AppDataOf(const SessionAnalytics* session) {
    // None if there is no session, no application event in it, or no data in that event.
    return session && session->SessionApp ? session->SessionApp->AppData : std::nullopt;
}

}  // namespace

SAVED_MEMBERS(AnalyticsEvent, EventCount, EventId, Duration, DurationStart, DurationEnd, SenderAppSessionId)
SAVED_MEMBERS_OF(MetagameEvent, AnalyticsEvent, AppData)
SAVED_MEMBERS_OF(AnalyticsGameEvent, AnalyticsEvent, GameData, AppData, SubjectId, IsLocalPlayer)
SAVED_MEMBERS_OF(CreatureEvent, AnalyticsGameEvent, CreatureType)

std::string AnalyticsEvent::GetEventType() const { return Catalogue[size_t(_type)].Name; }
AnalyticsEvent::EventPriority AnalyticsEvent::Priority() const { return Catalogue[size_t(_type)].Priority; }

AnalyticsSampling::QueryResult AnalyticsEvent::GetSamplingQuery(AnalyticsSampling& sampling) const {
    // Outside a match the game's id is empty.
    return sampling.Query(Catalogue[size_t(_type)].Category, GameId());
}

Parameters AnalyticsEvent::GetParameters() const {
    Common::MemberList members;
    // The cast is there because ListSavedMembers can't be called on a const object.
    const_cast<AnalyticsEvent*>(this)->ListSavedMembers(members);
    Parameters parameters;
    parameters.Set("EventCount", EventCount);  // it leads the list
    // Personal data isn't among the saved members, so it has to be added separately.
    parameters.Set("PersonalData", _personalData);
    parameters.Include(members);
    parameters.Include(_own);
    return parameters;
}

void AnalyticsEvent::StartDuration() {
    Log::CheckError(LogTag::None, !IsDurationActive(), "StartDuration called twice");
    _realtimeAtStart = Time::RealTimeSinceStart();
    // Only the first start is kept as the date, while the real time above is renewed at each
    // start.
    if (!DurationStart) DurationStart = UtcTime::Now();
}

// Adds the stretch since the last start and clears that start, so the event can be started again.
// Runs from 10 to 14 and from 20 to 21 give a Duration of 5, although DurationStart and
// DurationEnd lie 11 seconds apart.
void AnalyticsEvent::StopDuration() {
    // Done before the check, so even a stop without a start leaves a duration, of 0 if there was
    // none. DurationEnd isn't set in that case.
    if (!Duration) Duration = 0;
    if (!IsDurationActive())
        return Log::Error("StopDuration without matching StartDuration call for event type {0}",
                          GetEventType());
    *Duration += Time::RealTimeSinceStart() - *std::exchange(_realtimeAtStart, std::nullopt);
    DurationEnd = UtcTime::Now();
}

void AnalyticsEvent::OnPreRecord() { SenderAppSessionId = App::Instance()->SessionId(); }

void AnalyticsEvent::SetPersonalData(const std::optional<Analytics::PersonalData>& personalData) {
    // Passing none clears what was set before, but only while the condition holds; otherwise the
    // event stays as it is.
    if (App::Instance()->IsGDPRCompliant()) _personalData = personalData;
}

MetagameEvent::MetagameEvent(EventType type, const SessionAnalytics* session)
    : MetagameEvent(type, AppDataOf(session)) {
    // The constructor called above leaves the id empty.
    EventId = Common::NewGuid();
}

AnalyticsGameEvent::AnalyticsGameEvent(EventType type, const SessionAnalytics* session,
                                       const QuorvelEngine::Player* player)
    : AnalyticsEvent(type), AppData(AppDataOf(session)) {
    EventId = Common::NewGuid();
    // Without a match GameData stays unset, and IsEventValidForClient is then false for every
    // peer.
    if (session && session->SessionGame) GameData = session->SessionGame->GameData;
    // Without a player this stays unset, and the match's IsAuthority decides who reports the
    // event.
    if (player) IsLocalPlayer = player->IsLocalNetworkPlayer();
}

std::string AnalyticsGameEvent::GetCreatureType(const QuorvelEngine::BaseCreature* creature) {
    return creature ? creature->AssetIdString() : "";
}

// A player without a creature gives an empty CreatureType, as does no player.
CreatureEvent::CreatureEvent(EventType type, const SessionAnalytics* session,
                             const QuorvelEngine::Player* player)
    : AnalyticsGameEvent(type, session, player),
      CreatureType(GetCreatureType(player ? player->Creature() : nullptr)) {}

// No player is passed on, so the authority reports the event even when the creature belongs to a
// player.
CreatureEvent::CreatureEvent(EventType type, const SessionAnalytics* session,
                             const QuorvelEngine::BaseCreature* creature)
    : AnalyticsGameEvent(type, session), CreatureType(GetCreatureType(creature)) {}

}  // namespace Veskaran::Analytics
