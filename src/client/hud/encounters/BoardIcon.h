#pragma once

#include <functional>

#include "client/ui/FreePlace.h"
#include "common/messaging/MessageRegister.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIControllerIcon;

// A button that stands over a point of the board, sharp even while the board is blurred.
class BoardIcon : public Vantle::SceneBehaviour {
public:
    std::function<void()> Clicked;

    void StandAt(const Vantle::Vector3& worldPoint);
    // The gamepad presses only icons that are selected. Of several alike, the one over the tile at which it
    // points is.
    void SetSelected(bool isSelected);

    // Whether the player is free to look at something: no card is held up.
    static bool MayOpen();
    // Whether, besides, nothing lies over the board.
    static bool MayPeek();

protected:
    void OnWake() override;
    void OnLateUpdate() override;

private:
    void OnClicked() { Clicked(); }
    void OnBoardCleared() { SceneObject().SetActive(false); }
    void ComeIntoSight();

    Vantle::Vector3 _offset;     // on the board
    bool _staysInSight = false;  // at the screen's edge while the camera looks elsewhere
    float _handHeight = 0;       // the part of the screen's lower edge that it leaves to the cards
    Vantle::WeakReference<UIControllerIcon> _glyph;

    Vantle::Vector3 _worldPoint;
    FreePlace _place;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(BoardIcon)
};

}  // namespace Veskaran::QuorvelVantle
