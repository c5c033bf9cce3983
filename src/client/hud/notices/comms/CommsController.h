#pragma once

#include <deque>
#include <map>
#include <memory>

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "common/messaging/MessageRegister.h"
#include "engine/core/CoreEnums.h"
#include "net/ChatMessage.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class CommEntryController;
class CommsEvents;

// A short stack of cards at the side of the screen for fights, cards played, deaths, bounties and chat. They
// enter one after another, and wait out a fight, a peril, or a page; what a player says waits only for what
// fills the screen. What has grown old meanwhile is left to the log, unless it concerns the player.
// CommsEvents knows what to say.
class CommsController : public Vantle::SceneBehaviour {
public:
    static constexpr float OwnNewsSeconds = 1.2f;  // in which the others wait

    CommsController();
    ~CommsController() override;

    int MaxDisplayableEntries = 5;
    float MaxStackHeight = 224;  // of the older ones
    Vantle::Prefab GeneralMessageEntryTemplate, CardMessageEntryTemplate, HeroDeathMessageEntryTemplate,
        HeroDisconnectEntryPanelTemplate, ChatMessageEntryTemplate, CombatMessageEntryTemplate,
        JournalUpdatedEntryTemplate;
    Vantle::WeakReference<Vantle::Transform> ChatMessageAnchor;
    TweenConfig SlideTweenConfig;
    Vantle::Vector3 SlideTweenOffset{50, 0, 0};  // at the end of the match
    FMODAudioEvent JournalEntryUpdatedSound;
    Vantle::Prefab GuardHint;  // for whoever has killed one in self-defence

    // A new card at the end of the queue, to be filled in.
    CommEntryController& QueueUpNextCommEntry(const Vantle::Prefab& entryTemplate);
    void SetGuardHintDue(bool isDue);

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnChatMessage(QuorvelEngine::PlayerId senderId, ChatMessage message,
                       QuorvelEngine::PlayerId targetId);
    void OnGameEnd();

    void ForgetOldNews();
    void AnimateNewCommEntry(CommEntryController& entry);
    bool IsMoving() const;
    bool MakeRoom();
    // The entries that have to move, each with its way.
    std::vector<std::pair<CommEntryController*, Vantle::Vector3>> OutOfPlace() const;
    void ClearAway(bool isCovered);
    void CloseGaps();

    std::deque<Vantle::WeakReference<CommEntryController>> _visibleEntries, _pendingEntries;  // oldest first
    std::map<QuorvelEngine::PlayerId, Vantle::WeakReference<CommEntryController>> _lastWords;
    Vantle::Tween _tweenFlow;
    int _timesToldOfGuards = 0;
    std::unique_ptr<CommsEvents> _events;
    Common::MessageRegister _chatMessages, _messageRegister;  // chat outlasts the match

    SAVED_RECORD(CommsController)
};

}  // namespace Veskaran::QuorvelVantle
