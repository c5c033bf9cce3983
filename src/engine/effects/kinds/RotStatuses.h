#pragma once

#include "engine/effects/SpecialStatus.h"

// The statuses that follow a creature's rot and spirit stones.
namespace Veskaran::QuorvelEngine {

// Touched by rot.
class Infected : public SpecialStatusKind<Infected, SpecialStatusType::Infected> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void ChangeRot() override { UpdateActive(); }

    SAVED_CLASS(Infected)
};

// Given over to rot: it thrives on killing and can't bear sanctified wards.
class Corrupted : public SpecialStatusKind<Corrupted, SpecialStatusType::Corrupted> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void ChangeRot() override;
    void OnCreatureDeathBegin(Creature* creature) override;

private:
    void SufferSanctifiedWards();

    SAVED_CLASS(Corrupted)
};

// Beyond the reach of rot, which strikes it as damage instead.
class SpiritWalker : public SpecialStatusKind<SpiritWalker, SpecialStatusType::SpiritWalker> {
public:
    using SpecialStatusKind::SpecialStatusKind;

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void ChangeRot() override;
    void ChangeSpiritStones() override;
    void ChangeStatChange(CreatureStatsType type, int& change) override;

    SAVED_CLASS(SpiritWalker)
};

// The Health that so much new Rot will cost a creature where it stands now.
int HealthForRot(const BaseCreature& creature, int rot);

}  // namespace Veskaran::QuorvelEngine
