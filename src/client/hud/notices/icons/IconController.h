#pragma once

#include "client/hud/notices/icons/IconDisplayer.h"
#include "client/ui/FreePlace.h"
#include "engine/Forward.h"
#include "engine/board/ExploreOutcome.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/core/TransactionPtr.h"
#include "vantle/math/Rect.h"

namespace Veskaran::QuorvelVantle {

class CreatureController;

// Sits beside a creature's view, and turns what happens to the creature into icons over its head for as long
// as the local player can see it.
class IconController : public Vantle::SceneBehaviour {
public:
    Vantle::Prefab Displayer;
    float AnchorOffset = 1;  // above the ground

protected:
    void OnWake() override;
    void OnStart() override;
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    using TransactionPtr = QuorvelEngine::TransactionPtr;

    // The place of another figure, for whose the icons could be taken.
    std::optional<Vantle::Rect> FigureUnderIcons() const;
    void KeepWordsLegible();
    void RegisterIconMessages();
    void ProcessVisibility(CreatureController* controller, bool isVisible);
    void OnCreatureBanished(QuorvelEngine::Creature* banished);
    // Whether this is the creature, and seen.
    bool IsOwn(const QuorvelEngine::BaseCreature* creature) const;
    void DisplayFor(const QuorvelEngine::BaseCreature* creature, IconType type);

    void DoDamage(const QuorvelEngine::CreatureStatsChange& change);
    void OnStatChange(const QuorvelEngine::CreatureStatsChange& change);
    void OnActionPointsChange(const QuorvelEngine::CreatureStatsChange& change);
    void OnMoveEnd(QuorvelEngine::Creature* creature);
    void DoMountainIcon(QuorvelEngine::Creature* creature);
    void OnQuestStart(QuorvelEngine::Quest* quest);
    void OnQuestAborted(QuorvelEngine::Quest* quest);
    void OnCardDrawStart(QuorvelEngine::Player* player);
    void OnCardAddedToHand(QuorvelEngine::Player* player, QuorvelEngine::Card* card);
    void OnPerilStart(QuorvelEngine::PerilChallenge* challenge, TransactionPtr transaction);
    void OnPerilAborted(QuorvelEngine::PerilChallenge* challenge);
    void OnDieResolved(QuorvelEngine::Creature* creature, QuorvelEngine::InstanceId,
                       const QuorvelEngine::SymbolResolutionData& die);
    void OnExploreBegin(QuorvelEngine::Hero* hero, const std::vector<QuorvelEngine::ExploreOutcome>& outcomes,
                        TransactionPtr transaction);
    void OnExploreEnd(QuorvelEngine::Hero* hero, const QuorvelEngine::ExploreResolution& resolution);
    void OnExploreAborted(QuorvelEngine::Hero* hero);
    void OnFickleSwapBegin(QuorvelEngine::Hero* hero, QuorvelEngine::Card*,
                           const std::vector<QuorvelEngine::Hero*>& heroes, TransactionPtr transaction);
    void OnApplyBounty(QuorvelEngine::Hero* hero);
    void OnPowerUsed(QuorvelEngine::Hero* hero);
    void DisplayPower(const QuorvelEngine::Hero& hero);
    void OnStartCombat();
    void OnEndCombat();
    void OnCombatResult(QuorvelEngine::CombatResult* result);
    void OnCardEquipped(QuorvelEngine::Creature* creature, QuorvelEngine::Card* card);
    void OnRecurringEffectTriggered(QuorvelEngine::PersistentEffect* effect,
                                    QuorvelEngine::Creature* affected);

    Vantle::WeakReference<CreatureController> _creatureController;
    Vantle::WeakReference<IconDisplayer> _iconDisplayer;  // none in a scene without an IconLayer
    FreePlace _placeOfWords;
    bool _hasExplainedPower = false;
    bool _isPowerDue = false;    // after the fight
    bool _hasWokenBane = false;  // which has yet to drive it out
    bool _isVisible = true;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(IconController)
};

}  // namespace Veskaran::QuorvelVantle
