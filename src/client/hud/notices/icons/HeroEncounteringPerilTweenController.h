#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/hud/notices/icons/StatusItemTweenController.h"
#include "engine/Forward.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/Ids.h"

namespace Veskaran::QuorvelVantle {

// The symbols of a rival's peril, which are ticked off as the dice match them. A quick peril waits for it: to
// begin, after each symbol, and to end.
class HeroEncounteringPerilTweenController : public StatusItemTweenController {
public:
    Vantle::WeakReference<Vantle::Transform> AnchorPanel;
    Vantle::Prefab SymbolTemplate, MetMark, PutOutEffect;
    FMODAudioEvent PutOutSound;
    float DelayPerSymbolResolve = 0.5f;

    void Init(QuorvelEngine::PerilChallenge& challenge,
              QuorvelEngine::TransactionPtr onPerilChallengeStartTransaction);

    void PlayShowTweenChain() override;
    bool HoldsTheRules() const override { return bool(_start); }
    void CompleteTween() override;

private:
    struct Symbol {
        QuorvelEngine::DiceSymbol Value;
        Vantle::WeakReference<Vantle::UISprite> Sprite;
    };

    void OnResolveDie(QuorvelEngine::Creature* creature, QuorvelEngine::InstanceId,
                      const QuorvelEngine::SymbolResolutionData& resolution,
                      QuorvelEngine::TransactionPtr transaction) {
        OnResolveBurnDie(creature, resolution, std::move(transaction));
    }
    void OnResolveBurnDie(QuorvelEngine::Creature* creature,
                          const QuorvelEngine::SymbolResolutionData& resolution,
                          QuorvelEngine::TransactionPtr transaction);
    void OnResolveExtraLockedDice(QuorvelEngine::DiceRollConfig* config, QuorvelEngine::DiceSource,
                                  const std::vector<QuorvelEngine::SymbolResolutionData>& resolutions,
                                  QuorvelEngine::TransactionPtr transaction);
    void OnPerilChallengeEnd(QuorvelEngine::PerilChallenge* challenge,
                             QuorvelEngine::TransactionPtr transaction);
    void OnDeathBegin(QuorvelEngine::Creature* creature);

    bool PutOut(const QuorvelEngine::BaseCreature* roller,
                const QuorvelEngine::SymbolResolutionData& resolution);
    void Beat(QuorvelEngine::TransactionPtr transaction);
    bool MayHold(const QuorvelEngine::TransactionPtr& transaction) const;

    QuorvelEngine::PerilChallenge* _activePeril = nullptr;
    std::vector<Symbol> _symbolsToMatch;
    Vantle::Tween _beatTween;
    QuorvelEngine::HeldTransaction _start, _beat, _end;

    SAVED_RECORD(HeroEncounteringPerilTweenController)
};

}  // namespace Veskaran::QuorvelVantle
