#pragma once

#include "client/input/CursorShapes.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

// Pulses the end-turn control while the local hero has no action points left.
class UIEndTurnScale : public Vantle::SceneBehaviour {
protected:
    void OnWake() override;

private:
    void CheckActionPoints(const QuorvelEngine::CreatureStatsChange& statsChange);
    Vantle::Routine Pulse();

    Vantle::WeakReference<Vantle::UITweener> _effect;
    float _promptWait = 2;  // seconds before each pulse

    Vantle::RoutineHandle _pulse;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIEndTurnScale)
};

// Makes the cursor treat its object like a button, and like a disabled one while this is disabled.
class UIDummyButton : public Vantle::SceneBehaviour, public ICursorTarget {
public:
    std::optional<CursorType> CursorShape(const CursorDrag& drag) const override {
        return Enabled() ? drag.Allowed() : drag.Refused();
    }
};

// Shows the sun or the moon on the sprite of its object, on a side panel of an encounter.
class UIDayNightDialSetter : public Vantle::SceneBehaviour {
public:
    std::string DaySprite = "icons/sun", NightSprite = "icons/moon";

    void SetPhase(QuorvelEngine::PhaseType phase);

    SAVED_RECORD(UIDayNightDialSetter)
};

}  // namespace Veskaran::QuorvelVantle
