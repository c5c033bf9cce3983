/*
 * Connects the hub to bug reports and analytics. Start puts a HubReports on App's object, and
 * OnWake then subscribes it to the two announcements that lead to automated bugs. The remaining
 * methods answer questions that a report asks about the automation job, the hub and the player.
 */
#include "client/hub/reports/HubReports.h"

#include "client/hub/reports/HubAnalytics.h"
#include "client/session/PlayerSaveData.h"
#include "engine/core/BaseGame.h"
#include "engine/events/NetworkGameEventManager.h"
#include "net/matchmaking/Matchmaking.h"
#include "net/matchmaking/NetworkManager.h"
#include "services/analytics/AnalyticsController.h"
#include "services/news/NewsFeedManager.h"
#include "services/reports/BugSender.h"
#include "shell/tasks/StallDetector.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

using namespace VantleCommon;
using Analytics::AnalyticsController;

void RegisterReportComponents() {
    Vantle::RegisterComponents<AnalyticsController, HubAnalytics, NewsFeedManager>();
}

// App must exist already, as its scene object receives the component.
void HubReports::Start() {
    App::Instance()->SceneObject().AddComponent<HubReports>();
    if (AnalyticsController::IsSupportedOnPlatform()) AnalyticsController::GenerateSingletonInstance();
}

void HubReports::OnWake() {
    _messages.Add<QuorvelEngine::NetworkGameEventManager::Message::DetectedNMA>(this,
                                                                                &HubReports::OnDetectedNMA);
    _messages.Add<StallDetector::Message::DetectedLoadStall>(this, &HubReports::OnDetectedLoadStall);
}

ReportHost::AutomationJob HubReports::Job() const {
    if (!AutomationManager::HasInstance()) return {};
    const AutomationManager& automation = *AutomationManager::Instance();
    return {automation.JobName, automation.JobId, automation.JobUrl};
}

// Gives nothing at all without a MetaGame. With one, the network text is filled in only while the
// primary room is connected, so a single player game still yields a state.
std::optional<ReportHost::HubState> HubReports::Hub() const {
    if (!MetaGame::HasInstance()) return std::nullopt;
    const MetaGame& hub = *MetaGame::Instance();
    const Matchmaking* rooms = NetworkManager::Primary();
    return HubState{hub.IsSinglePlayer, hub.CreateGameStatsString(),
                    rooms && rooms->IsConnected() ? rooms->GetNetworkInfoString() : ""};
}

bool HubReports::IsBrandNewPlayer() const { return PlayerSaveData::Instance()->IsBrandNewPlayer(); }

// The flag is tested last, so only a detection that passes the other tests uses up the single
// report this component sends. A game must be present, as its id is part of the report.
void HubReports::OnDetectedNMA(QuorvelEngine::NMAType, std::string, std::string reason) {
    if (!BugSender::IsSupported() || App::Instance()->IsAutomation || Common::Platform::IsQABuild() ||
        std::exchange(_hasSentNMA, true))
        return;
    BugSender::SubmitAutomatedBug("DetectedNMA", "GameId: " + QuorvelEngine::BaseGame::Instance()->GameId(),
                                  reason);
}

// Stalled loads have no such limit: each one announced is submitted, with its description and no
// game id.
void HubReports::OnDetectedLoadStall(const std::string& description) {
    BugSender::SubmitAutomatedBug("DetectedLoadStall", "", description);
}

}  // namespace Veskaran::QuorvelVantle
