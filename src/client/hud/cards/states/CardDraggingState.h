#pragma once

#include <limits>

#include "client/fx/PoseTransform.h"
#include "client/fx/TweenConfig.h"
#include "client/hud/cards/states/CardState.h"
#include "common/messaging/Message.h"
#include "engine/Forward.h"

namespace Veskaran::QuorvelVantle {

class DropContainer;

// Carried out of the hand, by pointer or pad: the card follows, asks what lies under it, and on release goes
// to that target or back.
class CardDraggingState : public CardState {
public:
    struct Message {
        // The card is over the hero's cauldron, or no longer.
        struct DevourChanged
            : Common::IMessage<DevourChanged, void(QuorvelEngine::Hero* hero, QuorvelEngine::Card* card,
                                                   bool devourActive)> {};
    };

    float DragScale = 0.75f, PhoneDragScale = 0.75f;
    Vantle::Vector2 DragOffset;          // from the pointer, so that it doesn't hide its target
    float MobileOffsetByInches = 0.25f;  // between the finger and its lower edge
    int DepthOffset = 150;
    // The card's way from the place where it lay to the pointer.
    QuorvelVantle::TweenConfig TweenConfig{0.15f};

    DropContainer* Container() const;
    bool AllowsDrop() const { return _allowDrop; }
    // Whether a drop goes onto the tile that a gamepad's marker stands on, rather than into a slot or the
    // fire.
    bool GoesOnBoard() const;
    // For a gamepad, which can be led from one to the next.
    bool HasSeveralTargets() const { return _hasSeveralTargets; }
    // The words for what a release would do now, or their key; empty if it would do nothing.
    std::string DropLabel() const;

    void StateEnter() override;
    void StateExit() override;
    void StateOnDragEnd() override;

protected:
    void OnUpdate() override;

private:
    bool GoesIntoSlot() const;
    void PrepareShelf();
    void OnBack(VantleCommon::InputController::BackButtonEvent& event) override;

    // False when that has ended the drag.
    bool ReadPad();
    bool WouldHarmOneself() const;
    bool BurnsAtOnce() const;
    void PointMarkerAtTarget();
    Vantle::SceneObject* PadTarget();
    Vantle::SceneObject* PadSlot();

    // Near the right edge of the screen the card hangs to the left of the pointer.
    void ChooseSide();
    void Follow();
    Vantle::Vector3 Goal() const;
    void TrackTarget();
    void EnterTarget(DropContainer& container);
    void LeaveTarget();
    void ShowDevour(bool isOffered) const;
    bool WouldBurnInVain();
    std::string WhyReturned();
    void StopDragging(bool mayDrop);

    QuorvelEngine::Creature* DetermineCreatureTarget() const;
    bool IsActionDevour() const;
    std::string DetermineCreaturePlayText() const;

    Vantle::WeakReference<DropContainer> _container;
    bool _allowDrop = false, _hasSeveralTargets = false, _hasWarned = false;
    double _warnedOfFire = std::numeric_limits<float>::lowest();
    int _equippedSlotIndex = 0;
    PoseTransform _startPose;  // its position is the way from the pointer
    float _arrival = 0;        // from 0 to 1
    bool _isOnLeft = false;
    float _side = 1;  // on its way from 1, the right, to -1
    Vantle::Tween _arrivalTween, _sideTween;

    SAVED_RECORD(CardDraggingState)
};

}  // namespace Veskaran::QuorvelVantle
