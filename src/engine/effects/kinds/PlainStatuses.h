#pragma once

#include "engine/effects/SpecialStatus.h"

// The statuses without a rule of their own: other rules ask whether they are in force.
namespace Veskaran::QuorvelEngine {

class Evade : public SpecialStatusKind<Evade, SpecialStatusType::Evade> {
    using SpecialStatusKind::SpecialStatusKind;
    SAVED_CLASS(Evade)
};

class Poisoned : public SpecialStatusKind<Poisoned, SpecialStatusType::Poisoned> {
    using SpecialStatusKind::SpecialStatusKind;
    SAVED_CLASS(Poisoned)
};

class QuestVision : public SpecialStatusKind<QuestVision, SpecialStatusType::QuestVision> {
    using SpecialStatusKind::SpecialStatusKind;
    SAVED_CLASS(QuestVision)
};

}  // namespace Veskaran::QuorvelEngine
