/*
 * Declares a scene component that is driven from outside: waking binds its private handlers to
 * announcements, and the handlers reach the controller through one accessor. The search handlers
 * depend on each other through a shared flag, and the other sessions are opened and closed by
 * separate handlers.
 */
#pragma once

#include "client/hub/debug/Automation.h"
#include "client/session/MetaGame.h"
#include "common/core/NetworkPlayerId.h"
#include "engine/Forward.h"
#include "net/ChatMessage.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PlayerSelection.h"
#include "services/analytics/AppAnalytics.h"

namespace Veskaran::QuorvelVantle {

// Used only through a pointer here, so the declaration is enough.
class NewsFeedItem;

// Turns what the hub, the rooms and the screens announce into events of the analytics controller beside it.
class HubAnalytics : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    using EventType = Analytics::EventType;
    using PrologueAct = QuorvelEngine::PrologueAct;

    void ListenToMatches();
    void ListenToMenus();
    Analytics::AnalyticsController& Controller() const;
    // The bodies of the member templates are in the source file, so they can be instantiated only
    // there.
    template <EventType Type>
    void Record();
    template <EventType Type>
    void Close();

    void OnDestroyGame(MetaGame::GameExitReason reason, VantleCommon::NetworkErrorCode error);
    void OnHeroPowerActivated(QuorvelEngine::Hero* hero);
    void OnAutomationExit(AutomationManager::TestResult result);
    void OnPlayerSelectionBegin();
    void OnPlayerSelectionFinalized(const PlayerSelection::PlayerSelectionChoiceMetrics& metrics);
    void OnChatMessageSent(ChatMessage message, QuorvelEngine::PlayerId target);

    void OnFindMatchStart(int64_t estimatedQueueTime, QuorvelEngine::GameLobbyType lobbyType);
    void OnFindMatchChange(FindMatchChange change);
    void OnFindMatchCancel(FindMatchChange change);
    void OnFindMatchComplete();
    void OnPeerConnectionFailure(VantleCommon::NetworkPlayerId peer, VantleCommon::NetworkErrorCode error);

    void OnOpenStore();
    void OnOpenReader(std::string novellaId);
    template <EventType Type>
    void OnNewsFeedItem(const NewsFeedItem* item);
    template <EventType Type>
    void OnPrologueAct(PrologueAct act);
    void OnPrologueOptOut();
    void OnAdvancePrologueState(PrologueAct, int state, const std::string& stateName);
    void OnBeginDownload(int64_t totalSize, int64_t requiredSpace);
    void OnInstallerError(const std::string& error);

    // Set by the first real change of a search and cleared when a new search opens. It means
    // nothing between searches.
    bool _isSearchDecided = false;
    // Asked with the peer's id before a disconnect is recorded.
    Analytics::FirstFew _previousDisconnects;
    Common::MessageRegister _messages;
};

}  // namespace Veskaran::QuorvelVantle
