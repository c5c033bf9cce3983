#pragma once

#include "engine/effects/SpecialStatus.h"

// The statuses without a rule of their own: other rules ask whether they are in force.
namespace Veskaran::QuorvelEngine {

class Evade : public SpecialStatus {
public:
    explicit Evade(QuorvelEngine::BaseCreature* creature)
        : SpecialStatus(SpecialStatusType::Evade, creature) {}

private:
    Evade() = default;
    SAVED_CLASS(Evade)
};

class Poisoned : public SpecialStatus {
public:
    explicit Poisoned(QuorvelEngine::BaseCreature* creature)
        : SpecialStatus(SpecialStatusType::Poisoned, creature) {}

private:
    Poisoned() = default;
    SAVED_CLASS(Poisoned)
};

class QuestVision : public SpecialStatus {
public:
    explicit QuestVision(QuorvelEngine::BaseCreature* creature)
        : SpecialStatus(SpecialStatusType::QuestVision, creature) {}

private:
    QuestVision() = default;
    SAVED_CLASS(QuestVision)
};

}  // namespace Veskaran::QuorvelEngine
