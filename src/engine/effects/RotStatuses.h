#pragma once

#include "engine/effects/SpecialStatus.h"

// The statuses that follow a creature's rot and spirit stones.
namespace Veskaran::QuorvelEngine {

// Touched by rot.
class Infected : public SpecialStatus {
public:
    explicit Infected(QuorvelEngine::BaseCreature* creature)
        : SpecialStatus(SpecialStatusType::Infected, creature) {}

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void ChangeRot() override { UpdateActive(); }

private:
    Infected() = default;
    SAVED_CLASS(Infected)
};

// Given over to rot: it thrives on killing and can't bear sanctified wards.
class Corrupted : public SpecialStatus {
public:
    explicit Corrupted(QuorvelEngine::BaseCreature* creature)
        : SpecialStatus(SpecialStatusType::Corrupted, creature) {}

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void ChangeRot() override;
    void OnCreatureDeathBegin(Creature* creature) override;

private:
    Corrupted() = default;
    void SufferSanctifiedWards();

    SAVED_CLASS(Corrupted)
};

// Beyond the reach of rot, which strikes it as damage instead.
class SpiritWalker : public SpecialStatus {
public:
    explicit SpiritWalker(QuorvelEngine::BaseCreature* creature)
        : SpecialStatus(SpecialStatusType::SpiritWalker, creature) {}

    bool IsAvailable(PhaseType phase, Tile* tile) const override;
    void ChangeRot() override;
    void ChangeSpiritStones() override;
    void ChangeStatChange(CreatureStatsType type, int& change) override;

private:
    SpiritWalker() = default;
    SAVED_CLASS(SpiritWalker)
};

}  // namespace Veskaran::QuorvelEngine
