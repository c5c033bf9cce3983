/*
 * Ties three statuses to a creature's Rot and spirit stones, and works out what they do to its
 * Health. Each is available either by an ordinary grant or once the creature's own count reaches a
 * threshold from the config, the threshold itself included. The hooks for changed stats then bring
 * on the consequences: wards hurt the corrupted, and a spirit walker sheds Rot or takes it as
 * damage. HealthForRot foretells these losses without changing anything, so it has to be kept in
 * step with the hooks.
 */
#include "engine/effects/kinds/RotStatuses.h"

#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/creatures/NPC.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

bool Infected::IsAvailable(PhaseType phase, Tile* tile) const {
    return SpecialStatus::IsAvailable(phase, tile) ||
           BaseCreature()->BaseCreatureStats()->Rot() >= BaseGame::Instance()->Config()->InfectedRot;
}

bool Corrupted::IsAvailable(PhaseType phase, Tile* tile) const {
    return SpecialStatus::IsAvailable(phase, tile) ||
           BaseCreature()->BaseCreatureStats()->Rot() >= BaseGame::Instance()->Config()->CorruptedRot;
}

void Corrupted::ChangeRot() {
    // Tied to the start of the corruption, so that more Rot on a corrupted creature doesn't set
    // off the wards again.
    if (HasJustBegun()) SufferSanctifiedWards();
}

void Corrupted::SufferSanctifiedWards() {
    BaseCreatureStats* stats = BaseCreature()->BaseCreatureStats();
    const Tile* tile = CreatureTile();
    if (stats->IsDead() || !tile || !tile->GetSanctifiedWards()) return;
    const auto* npc = dynamic_cast<const NPC*>(BaseCreature());
    // An NPC that hasn't spawned yet is spared even if its tile has wards.
    if (npc && !npc->Spawned()) return;
    stats->ChangeStatRelative(CreatureStatsType::Health, -stats->Rot(),
                              {.HealthSource = CreatureHealthChangeSource::EnvironmentEffect});
    BaseCreature()->SanctifiedWardsActivated();
}

// A corrupted creature lives on what it kills.
void Corrupted::OnCreatureDeathBegin(Creature* creature) {
    const BaseCreatureStats* victim = creature->BaseCreatureStats();
    // Only the creature's own kills in combat feed it; a victim that dies of another Health change
    // gives nothing.
    if (!IsActive() || victim->BaseKiller() != BaseCreature() ||
        victim->HealthChangeSource() != CreatureHealthChangeSource::Combat)
        return;
    BaseCreatureStats* stats = BaseCreature()->BaseCreatureStats();
    if (!stats->IsDead()) stats->AbsorbHealth(1, CreatureHealthChangeSource::CorruptLifeSteal, creature);
    if (!BaseCreature()->IsKing() && creature->IsBane())
        stats->AbsorbRot(1, CreatureResourceChangeSource::KillingBane, creature);
}

bool SpiritWalker::IsAvailable(PhaseType phase, Tile* tile) const {
    return SpecialStatus::IsAvailable(phase, tile) ||
           BaseCreature()->BaseCreatureStats()->SpiritStones() >=
               BaseGame::Instance()->Config()->SpiritStonesToBanishKing;
}

void SpiritWalker::ChangeRot() {
    if (IsActive()) BaseCreature()->PurgeRot();
}

void SpiritWalker::ChangeSpiritStones() {
    if (HasJustBegun()) BaseCreature()->PurgeRot();
}

void SpiritWalker::ChangeStatChange(CreatureStatsType type, int& change) {
    // Losses of Rot pass through unchanged; only gains are turned into damage.
    if (type != CreatureStatsType::Rot || !IsActive() || change <= 0) return;
    BaseCreatureStats* stats = BaseCreature()->BaseCreatureStats();
    if (!stats->IsDead()) {
        BaseCreature()->RotConvertedToDamage();
        stats->ChangeStatRelative(CreatureStatsType::Health, -change,
                                  {.HealthSource = CreatureHealthChangeSource::Purge});
    }
    // The change is passed by reference, so zeroing it cancels the gain. This happens for a dead
    // creature too, which takes no damage.
    change = 0;
}

// Foretelling the effects of Rot.
int HealthForRot(const BaseCreature& creature, int rot) {
    // A spirit walker pays the new Rot one for one. Others pay only if it corrupts them on a
    // warded tile, and then for all their Rot: with 3 Rot and a threshold of 5, 2 more cost 5
    // Health, but 1 more costs none.
    if (rot <= 0) return 0;
    if (creature.HasActiveStatus(SpecialStatusType::SpiritWalker)) return rot;
    const Tile* tile = creature.GetTile();
    const int rotThen = creature.BaseCreatureStats()->Rot() + rot;
    const bool corrupts = !creature.HasActiveStatus(SpecialStatusType::Corrupted) &&
                          rotThen >= BaseGame::Instance()->Config()->CorruptedRot;
    return corrupts && tile && tile->GetSanctifiedWards() ? rotThen : 0;
}

SAVED_MEMBERS_OF(Infected, SpecialStatus)
SAVED_MEMBERS_OF(Corrupted, SpecialStatus)
SAVED_MEMBERS_OF(SpiritWalker, SpecialStatus)

}  // namespace Veskaran::QuorvelEngine
