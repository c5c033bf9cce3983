#pragma once

#include "engine/effects/SpecialStatus.h"

// The statuses without a rule of their own: other rules ask whether they are in force.
namespace Veskaran::QuorvelEngine {

class Evade : public SpecialStatusKind<Evade> {
public:
    explicit Evade(QuorvelEngine::BaseCreature* creature)
        : SpecialStatusKind(SpecialStatusType::Evade, creature) {}

private:
    Evade() = default;
    SAVED_CLASS(Evade)
};

class Poisoned : public SpecialStatusKind<Poisoned> {
public:
    explicit Poisoned(QuorvelEngine::BaseCreature* creature)
        : SpecialStatusKind(SpecialStatusType::Poisoned, creature) {}

private:
    Poisoned() = default;
    SAVED_CLASS(Poisoned)
};

class QuestVision : public SpecialStatusKind<QuestVision> {
public:
    explicit QuestVision(QuorvelEngine::BaseCreature* creature)
        : SpecialStatusKind(SpecialStatusType::QuestVision, creature) {}

private:
    QuestVision() = default;
    SAVED_CLASS(QuestVision)
};

}  // namespace Veskaran::QuorvelEngine
