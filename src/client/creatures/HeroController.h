#pragma once

#include "assets/Forward.h"
#include "client/creatures/CreatureController.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

// The view of a hero.
class HeroController : public CreatureController {
public:
    struct Message : CreatureController::Message {
        // The animation of the hero's power has begun.
        struct HeroPowerActivated : Common::IMessage<HeroPowerActivated, void(QuorvelEngine::Hero* hero)> {};
        // The hero uses its power. All that this sets off in a fight, or within a second, is one use.
        struct PowerUsed : Common::IMessage<PowerUsed, void(QuorvelEngine::Hero* hero)> {};
        struct SpiritStoneCollectCompleted
            : Common::IMessage<SpiritStoneCollectCompleted,
                               void(QuorvelEngine::Hero* hero, QuorvelEngine::Tile* tile,
                                    TransactionPtr transaction)> {};
    };

    Vantle::Prefab StrangerEffectPrefab, SpiritStoneVictorySequencePrefab;
    std::string WinnerCrownPrefabPath;
    float WinnerCrownDrop = 1;  // from how far above its place
    FMODAudioEvent CrownAudio;

    void Init(RulesCreature* creature, const QuorvelEngine::CreatureAsset* asset,
              const QuorvelEngine::CreatureSkinAsset* skinAsset) override;

    QuorvelEngine::Hero* Hero() const;
    const QuorvelEngine::HeroAsset* HeroAsset() const;
    Vantle::Quaternion CalculateRespawnFaceDirection() const override;

    void PlayWinnerCrownSequence(float duration, TransactionPtr onCompleteTransaction);
    Vantle::SceneObject* PlaySpiritStoneVictorySequence();
    void PlayStrangerEffect();
    // Puts the hero off the board behind its castle, from where it can run on.
    void SetToClanCastleRunOnPos();

private:
    void OnStart() override;
    Vantle::Routine Crown(float duration, TransactionPtr transaction);
    void OnHeroPowerActivated(QuorvelEngine::Hero* hero);
    Vantle::Routine UsePower();
    void OnPrepareToFickleSwap(QuorvelEngine::Hero* hero, TransactionPtr transaction);
    void OnBeginFickleSwap(QuorvelEngine::Hero* hero);
    void OnEndFickleSwap(QuorvelEngine::Hero* hero);
    void OnRecurringEffectTriggered(QuorvelEngine::PersistentEffect* effect, RulesCreature* affected);
    void OnEquipCard(RulesCreature* creature, QuorvelEngine::Card* card);

    Vantle::RoutineHandle _powerUse;
    bool _isRevealedForSwap = false;

    SAVED_RECORD(HeroController)
};

}  // namespace Veskaran::QuorvelVantle
