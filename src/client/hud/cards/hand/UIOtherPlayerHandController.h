#pragma once

#include "client/hud/cards/hand/UIHandController.h"
#include "engine/Forward.h"
#include "engine/combat/CombatEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelVantle {

class UILabel;

// The backs of another player's cards, while that player may burn them in a combat or peril that is on the
// screen.
class UIOtherPlayerHandController : public UIHandController {
public:
    // The fighter whose cards are shown. In a peril, the player is the primary one.
    QuorvelEngine::CombatantType CombatantType = QuorvelEngine::CombatantType::PrimaryCombatant;
    float BurnScale = 0.6f;
    TweenConfig BurnConfig{0.4f, Vantle::EaseType::SineOut};
    Vantle::WeakReference<UILabel> OwnerLabel;  // says whose cards they are
    // The place to which the cards fly to be burnt.
    Vantle::WeakReference<Vantle::Transform> BurnTargetPosition;

    void OnInteractiveCombatStart();
    void OnInteractivePerilChallengeStart();
    void HideAndClear();

protected:
    void OnWake() override;
    QuorvelEngine::Player* Owner() const override;
    void StartCardBurning(QuorvelEngine::Creature* creature, QuorvelEngine::CardBurnContext context) override;

private:
    void ShowBacks();
    void ShowHand();
    void DisableCards();
    void TweenCardToBurnPose(QuorvelEngine::Player* player, QuorvelEngine::Card* card);
    void OnCreatureEndCombat(QuorvelEngine::Creature* creature);
    void OnPerilChallengeEnd(QuorvelEngine::PerilChallenge* perilChallenge);

    QuorvelEngine::PlayerId _playerId = QuorvelEngine::PlayerId::Invalid;
    Vantle::RoutineHandle _clearing;

    SAVED_RECORD(UIOtherPlayerHandController)
};

}  // namespace Veskaran::QuorvelVantle
