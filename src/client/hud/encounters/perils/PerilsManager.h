#pragma once

#include <vector>

#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/core/HeldTransaction.h"
#include "engine/effects/SpecialStatus.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class BoardIcon;

// Hands each state of an interactive peril challenge to the perils menu, offers a look into those of others,
// and marks the perils that the local hero has scouted. The presenter's PerilDriver moves the challenge on.
class PerilsManager : public Common::SceneBehaviourSingleton<PerilsManager> {
public:
    struct Message {
        struct InteractivePerilChallengeStart : Common::IMessage<InteractivePerilChallengeStart, void()> {};
        struct ActivatePerilVision
            : Common::IMessage<ActivatePerilVision,
                               void(QuorvelEngine::Peril* peril, Vantle::SceneObject* perilVisionIcon)> {};
        struct ActivatePerilPeeking : Common::IMessage<ActivatePerilPeeking, void()> {};
    };

    Vantle::Prefab PeekPerilPrefab, PerilVisionPrefab;
    float QuickPerilResolveStartDelay = 1;
    // For so many seconds more, a rival waits in the local player's trap: in a quick challenge, and in one
    // that can be watched.
    float OwnTrapDelay = 1.5f, OwnTrapInvitation = 4;

    // What the dice of the next challenge are to show.
    std::vector<QuorvelEngine::DiceSymbol> PresetRollResultSymbols;

    void PeekIntoPeril();

protected:
    void InitSingletonInstance() override;
    void OnStart() override;

private:
    using PerilChallenge = QuorvelEngine::PerilChallenge;
    using Pos = QuorvelEngine::Pos;
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    struct VisionIcon {
        Pos Place;
        Vantle::WeakReference<BoardIcon> Icon;
    };

    void StartPerilChallenge(PerilChallenge* challenge, TransactionPtr transaction);
    void OnPreparePerilState(QuorvelEngine::PerilChallengeState state, TransactionPtr transaction);
    void OnStartPerilState(QuorvelEngine::PerilChallengeState state, TransactionPtr transaction);
    void EndPerilChallenge(PerilChallenge* challenge, TransactionPtr transaction);
    void AbortPerilChallenge(PerilChallenge* challenge);
    Vantle::Routine DelayQuickChallenge();
    Vantle::Routine AwaitSpectator();
    void DestroyPeekIcon();

    void OnPerilChanged(QuorvelEngine::Tile* tile);
    void CheckScoutedPeril(QuorvelEngine::Creature* creature, QuorvelEngine::SpecialStatus* status,
                           const QuorvelEngine::SpecialStatusPayload& payload);
    void UpdatePerilVisionAtPos(Pos pos);
    void OnSelectedTilePosChanged(Pos pos);

    QuorvelEngine::HeldTransaction _quickDelay, _invitation;
    bool _isWatched = false;
    Vantle::WeakReference<BoardIcon> _peekIcon;
    std::vector<VisionIcon> _visionIcons;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(PerilsManager)
};

}  // namespace Veskaran::QuorvelVantle
