#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "client/audio/FMODAudioEvent.h"
#include "client/input/InputController.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class UIControllerIcon;
class UIShowHidePoseTransformTween;

// Slides in to ask the local player whether to enter the palace or a tile that costs something, or to begin a
// fight or play a card that does.
class UIConfirmPanel : public Vantle::SceneBehaviour {
public:
    INNER_ENUM(State, int, Closed, Opening, Open, Closing)

    Vantle::WeakReference<Vantle::UIButton> ConfirmButton, CancelButton, OtherButton;
    Vantle::WeakReference<UIControllerIcon> ConfirmControllerButton, CancelControllerButton,
        OtherControllerButton;
    FMODAudioEvent OKPressed, BackPressed;  // also for keys and a gamepad's buttons
    Vantle::WeakReference<Vantle::UISprite> TilePicture, Foe, CardPicture;
    Vantle::WeakReference<Vantle::Transform> TileAnimationContainer;

    // Accepts the transaction, and completes it with true to move. A question that is still open is answered
    // with staying. The action runs just before.
    void Show(const QuorvelEngine::Tile* tile, std::string_view title, std::string_view description,
              bool canConfirm, QuorvelEngine::ResultTransactionPtr<bool> confirmMovementTransaction,
              std::function<void()> finishStateAction);
    // Called after Show, for a question about a fight with whoever stands there.
    void ShowFoe(const QuorvelEngine::Creature& foe) const;
    // Called after Show, for a question about a card.
    void ShowCard(const QuorvelEngine::Card& card) const;
    // Called after Show, for a third answer. The hero stays, and then the action runs.
    void OfferOther(std::string_view text, std::function<void()> action);
    // Called after Show, so that staying looks like the main answer.
    void AdviseToStay() { MarkStaying(true); }
    // An answer counts once for each question, even while the box slides in, and a player's click only later.
    void ConfirmSelected() { Choose(true); }
    void CancelSelected() { Choose(false); }
    // While the player has opened something else, the question waits out of sight.
    void StandAside(bool isAside);
    void Hide();
    State PanelState() const { return _panelState; }
    bool IsShown() const { return _panelState == State::Opening || _panelState == State::Open; }

protected:
    void OnWake() override;
    void OnStart() override { UpdateControlVisibility(); }

private:
    void ShowTile(const QuorvelEngine::Tile& tile) const;
    void MarkStaying(bool isMainAnswer);
    void UpdateControlVisibility() const;
    void OnConfirmClicked();
    void OnCancelClicked();
    void OnOtherClicked();
    void OnBack(VantleCommon::InputController::BackButtonEvent& event);
    void Answer(bool moves);
    void Choose(bool moves);
    void SlideIn();
    void ShowComplete() { Enter(State::Open); }
    void HideComplete() { Enter(State::Closed); }
    void Enter(State state);
    UIShowHidePoseTransformTween& Slide() const;

    Vantle::WeakReference<Vantle::UIText> _titleTextBox, _descriptionTextBox;

    State _panelState = State::Closed;
    bool _canConfirm = false, _isStayingMarked = false;
    std::function<void()> _finishStateAction, _otherAction;
    std::shared_ptr<bool> _answer;  // which the held transaction passes on
    QuorvelEngine::HeldTransaction _movementTransaction;

    SAVED_RECORD(UIConfirmPanel)
};

}  // namespace Veskaran::QuorvelVantle
