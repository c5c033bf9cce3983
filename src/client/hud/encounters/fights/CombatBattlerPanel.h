#pragma once

#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ParticleSystemController;

// One half of an encounter's scenery: the arena of its creature, and what marks that creature in this fight.
class CombatBattlerPanel : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UISprite> PanelBackground;
    // Where both fighters bring the same arena, this half shows the first of these that differs.
    std::vector<std::string> SpareArenas;
    std::map<std::string, std::string> NightArenas;  // the same places under the moon
    // The peril screen has none of these.
    Vantle::WeakReference<Vantle::SceneObject> CardLockPanel, EvadePanel, CorruptedParticlePanel,
        WyldParticlePanel;
    Vantle::WeakReference<ParticleSystemController> AmbushParticleEffect;
    float AmbushCardLockDelay = 1.5f, AmbushParticleEffectDelay = 2;

    void HideCardLock();

protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    void ShowArena(const QuorvelEngine::Creature& creature, QuorvelEngine::PhaseType phase);
    std::string ArenaApartFromOpponent(const QuorvelEngine::Creature& fighter) const;
    void ShowMarkers(const QuorvelEngine::Creature& fighter);
    void EvadeVisualization(const QuorvelEngine::Creature& fighter) const;
    void HeroPowerVisualization(const QuorvelEngine::Creature& fighter,
                                const QuorvelEngine::BaseCreature& opponent) const;

    Vantle::RoutineHandle _locking;

    SAVED_RECORD(CombatBattlerPanel)
};

}  // namespace Veskaran::QuorvelVantle
