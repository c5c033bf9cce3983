#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UILabel;
class UIShowHideTween;

// Speeds up the turns of others in a single-player match, by a click or by its key. The key also works in the
// own turn, for those that follow.
class UIFastForwardButton : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UIButton> Button;
    Vantle::WeakReference<UIShowHideTween> ShowHideTween;
    Vantle::WeakReference<Vantle::SceneObject> ActiveEffect;
    // In the button's place while that is away.
    Vantle::WeakReference<Vantle::SceneObject> EngagedSprite, EngagedEffect;
    float RumourGlance = 2.5f;  // seconds

    bool ShownAndEnabled() const { return _shown; }
    // The further the stick is pushed, the faster.
    static void FollowStick();

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    static bool IsAvailable();
    bool ShouldShow() const;
    bool IsAwayForRumours() const;
    void Toggle();
    void OnNewRumoursGenerated(QuorvelEngine::PlayerId playerId);

    bool _shown = false;
    Vantle::RoutineHandle _resumption;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIFastForwardButton)
};

// Shows whether the camera is busy, and takes it to the creature whose turn it is.
class UICameraFocusButton : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::SceneObject> EngagedSprite, DisengagedSprite;
    Vantle::WeakReference<Vantle::SceneObject> OwnGlyph;  // of the pad's button that finds the own hero

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void Focus();
    void OnEndGame() { SceneObject().SetActive(false); }

    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UICameraFocusButton)
};

// The local hero's action points as paws: bright while they are left, hollow once spent. In others' turns
// they are those of his next one. The caption says so when a gate of the palace has taken the last, or a
// lesson.
class UIActionPointsDisplay : public Vantle::SceneBehaviour {
public:
    std::vector<Vantle::WeakReference<Vantle::UISprite>> Paws;
    Vantle::WeakReference<UILabel> Caption;
    std::string LeftSprite, SpentSprite;
    float Pitch = 32, Width = 96;  // paws that need more room shrink, in two rows

protected:
    void OnWake() override;
    void OnUpdate() override;

private:
    void OnChange(const QuorvelEngine::CreatureStatsChange& change);
    int PointsOfNextTurn() const;

    int _phaseOfTurn = -1;  // in which the hero has last had a turn, by its number
    int _given = 0;         // for this turn
    int _left = -1, _total = -1;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIActionPointsDisplay)
};

}  // namespace Veskaran::QuorvelVantle
