#pragma once

#include <optional>
#include <string_view>

#include "client/hud/cards/states/CardState.h"

// The states of a card that the player holds.

namespace Veskaran::QuorvelVantle {

// At rest in the fan.
class CardIdleState : public CardState {
public:
    void StateEnter() override;
    void StateOnClick(bool isOver) override;
    void StateOnDrag(Vantle::Vector2 delta) override;
    bool StateOnFlickRight() override;
    void StateOnHover(bool isOver) override;

protected:
    void OnUpdate() override;

private:
    // Whether the pointer has moved onto the card, and not the card under a pointer that rests.
    bool HasPointerCome() const;

    Vantle::Vector2 _pointerBefore;
};

// Raised out of the fan.
class CardSelectedState : public CardState {
public:
    void StateEnter() override;
    void StateOnClick(bool isOver) override;
    void StateOnDrag(Vantle::Vector2 delta) override;
    bool StateOnFlickLeft() override;
    bool StateOnFlickRight() override;
    void StateOnHover(bool isOver) override;

protected:
    void OnUpdate() override;

private:
    // Whether the card's state has changed.
    bool OnUnselectCard();
    bool OnFocusCard();
    void OnPlayCardToBoard();
    void ShowWhetherPlayable();

    std::optional<std::string_view> _obstacle;  // as it is shown; empty for none
};

// Enlarged, to be read. One card of a hand at a time.
class CardFocusState : public CardState {
public:
    void LeaveState();

    void StateEnter() override;
    void StateOnClick(bool isOver) override;
    void StateOnDrag(Vantle::Vector2 delta) override;
    bool StateOnFlickLeft() override;
    bool StateOnFlickUp() override { return PassFocus(1); }
    bool StateOnFlickDown() override { return PassFocus(-1); }
    bool UsesFlickDetectThreshold() const override { return true; }

protected:
    void OnUpdate() override;
    virtual bool IsPadHeard() const;
    virtual void ReadPad();
    // Whether the click that puts the card away is also for what it was on.
    virtual bool PassesClickTo(const Vantle::SceneObject& object) const;
    // Whether the button was pressed or released.
    bool ReadMoreInfo();
    void OnPlayCardToBoard();

    Vantle::WeakReference<Vantle::SceneObject> _hint;  // below the card

private:
    void OnBack(VantleCommon::InputController::BackButtonEvent& event) override;
    void OnUnfocusCard();
    void KeepTerms();
    void KeepHint();
    void Dismiss();
    bool PassFocus(int offset);
    bool WasTapped();

    bool _isTap = false;  // the press that began here and has sorted nothing yet

    SAVED_RECORD(CardFocusState)
};

// Just drawn: enlarged beside the decks until the player takes it, and a line on it says how. Speeches and
// advice wait for that.
class CardDrawFocusState : public CardFocusState {
public:
    // Whether the player is to put the card away. While somebody speaks of it, the speaker does so.
    bool HasFloor() const { return bool(_floor); }
    // Tells from whom the card was stolen.
    void TellVictim(const std::string& name);

    void StateEnter() override;
    void StateExit() override;

protected:
    void OnUpdate() override;
    bool IsPadHeard() const override;
    void ReadPad() override;
    bool PassesClickTo(const Vantle::SceneObject& object) const override;

private:
    Vantle::Hold _floor, _marksReach;
    bool _isOfOwnTurn = false;
};

}  // namespace Veskaran::QuorvelVantle
