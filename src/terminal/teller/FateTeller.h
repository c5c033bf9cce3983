#pragma once

#include "engine/Forward.h"
#include "terminal/teller/Teller.h"

namespace Veskaran::QuorvelEngine {

// Tells who dies outside fights, who is wanted, and whom the Rot or the spirits have chosen.
class FateTeller : Teller {
public:
    explicit FateTeller(Telling& telling);

private:
    void OnBanished(Creature* creature, Hero* banishingHero);
    void OnPreDeathBegin(Creature* creature);
    std::string CauseOfDeath(const CreatureStats& stats) const;
    void OnApplyBounty(Hero* hero);
    void OnCombatResult(CombatResult* result);
    void OnEndTurn();
    void OnEnterPalace(Hero* hero);
    void OnApplyTileEffect(Creature* creature, Tile* tile);
    void TellBounty(std::string_view crime);
    void OnClaimBounty(Hero* hero, Hero* killer);
    void OnCorruptedActiveChanged(Creature* creature, Corrupted* corrupted);
    void OnSpiritWalkerActiveChanged(Creature* creature, SpiritWalker* spiritWalker);

    const Creature* _wanted = nullptr;  // for something that isn't told yet
};

}  // namespace Veskaran::QuorvelEngine
