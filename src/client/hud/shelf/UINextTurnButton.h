#pragma once

#include <optional>
#include <string_view>

#include "client/audio/FMODAudioEvent.h"
#include "client/ui/widgets/UILongPressIndicator.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

class GameState;
class HeroShelfController;
enum class HeroShelfOpenType : int;

// Ends the local player's turn. It is on screen during that turn unless something has asked it away. With a
// gamepad or a finger it has to be held. Whoever only presses it, and hasn't used any action points, is asked
// to press again, once in a match.
class UINextTurnButton : public Vantle::UIPointerBehaviour, public ILongPressTarget {
public:
    float OnScreenXPosition = -95, OffScreenXPosition = 98;
    float OnScreenTweenDuration = 1, OffScreenTweenDuration = .5f;  // of a whole slide
    float ConfirmHoldDuration = 1;
    Vantle::WeakReference<Vantle::UISprite> SpinnerSprite, ConfirmFillSprite, DaySprite, NightSprite;
    Vantle::WeakReference<Vantle::SceneObject> Glyph, HoldHint;
    FMODAudioEvent PromptEndTurnSpinnerSound;
    FMODAudioEvent EndTurnSound;  // also for the key

    // Showing the button takes back one hide. Hides that are still open when the turn ends are forgotten.
    void ShowEndTurnButton(const std::string& caller, QuorvelEngine::TransactionPtr onComplete);
    void HideEndTurnButton(const std::string& caller, QuorvelEngine::TransactionPtr onComplete,
                           GameState* triggeringState);
    // Follows from the match, and from whoever has asked the button away.
    bool IsShown() const;
    void CancelConfirmActivityForInterruption() { _heldSeconds = 0; }
    bool ShowsLongPressIndicator() const override { return false; }

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnPress(bool isDown) override;
    void OnClick() override;

private:
    void OnEndTurn(QuorvelEngine::ITurnTaker* turnTaker);
    void OnShelfOpen();
    void OnShelfClose();

    void Slide(QuorvelEngine::TransactionPtr onComplete = nullptr);
    bool IsUsable() const;
    bool LooksReady() const;
    bool IsOnlyDelayed() const;
    void RequestEnd();
    void FollowRequest(bool looksReady);
    bool IsReadingOn();
    void UpdateHold(bool isHeld);
    void Ask(std::string_view word, std::string_view hint);
    void StopAsking();
    void ForgetReason();
    bool MayWaitForEnd() const;
    bool HasUsedNone() const;
    std::string_view ReasonToStay() const;
    bool HasNewReasonToStay() const;
    bool AsksWhetherToStay();
    void EndTurn();
    void ShowSpinner(bool isShown);

    int _hideRequests = 0;
    bool _isShown = false, _pressed = false;
    bool _wasUsable = false, _isPadHold = false;  // in the last frame; begun on the board
    float _heldSeconds = 0;
    double _readOnAt = -1e6f;   // when the key was last struck for a page; in Clock::UnscaledTime
    float _requestSeconds = 0;  // for which a press waits until what was read is put away
    bool _isRequestedEarly = false;
    std::optional<int> _firstActionPoints;  // none until the player can act in this turn
    bool _asksWhetherToStay = false;
    std::string_view _toldReason;  // to stay, while it holds
    double _askedAt = 0, _clickedInVainAt = -10;
    Vantle::RoutineHandle _asking;
    Vantle::WeakReference<Vantle::UIButton> _button;
    Vantle::WeakReference<FMODAudioSource> _spinnerSound;
    Vantle::Tween _showHideTween;
    QuorvelEngine::HeldTransaction _slide;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UINextTurnButton)
};

}  // namespace Veskaran::QuorvelVantle
