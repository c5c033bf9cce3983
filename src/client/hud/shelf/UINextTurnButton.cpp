#include "client/hud/shelf/UINextTurnButton.h"

#include <cmath>

#include "client/audio/FMODAudioSource.h"
#include "client/hud/quests/UIQuestDialoguePanel.h"
#include "client/hud/shelf/HeroShelfController.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "common/core/Platform.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UINextTurnButton, OnScreenXPosition, OffScreenXPosition, OnScreenTweenDuration,
              OffScreenTweenDuration, ConfirmHoldDuration, SpinnerSprite, ConfirmFillSprite, DaySprite,
              NightSprite, Glyph, HoldHint, PromptEndTurnSpinnerSound, EndTurnSound)

namespace {

bool IsLocalPlayerCurrent() {
    return BaseGame::Instance()->TurnManager()->Current() == BaseGame::Instance()->LocalPlayer();
}

// A key does no more than this, since it may have been meant for what lies open.
bool PutAwayWhatIsRead() {
    VantleCommon::InputController::BackButtonEvent back;
    VantleCommon::InputController::Events::OnBackPressed.Raise(back);
    return back.Consumed;
}

// A passing state asks the player nothing, so a key that is pressed meanwhile isn't an answer.
bool IsPassing(const GameState& state) {
    return state.Modes().IsInterruptible || dynamic_cast<const RootGameState*>(&state);
}

// The key that closes a quest's book or a menu may be struck twice.
bool HasJustClosedPage() {
    constexpr float ADoubleStroke = 1.5f;
    const bool hasReadQuest = UIQuestDialoguePanel::HasInstance() &&
                              UIQuestDialoguePanel::Instance()->SecondsClosed() < ADoubleStroke;
    return hasReadQuest || PlayerInput::Instance()->SecondsUncovered() < ADoubleStroke;
}

bool IsEndTurnTouched() {
    return Common::Platform::IsMobilePlatform() && VantleCommon::InputController::Instance()->IsTouch();
}

}  // namespace

void UINextTurnButton::OnWake() {
    using Self = UINextTurnButton;
    _button = SceneObject().Component<Vantle::UIButton>();
    Common::MessageRegister& on = _messageRegister;
    on.Add<TurnManager::Message::TurnTakerEndTurn>(this, &Self::OnEndTurn);
    on.Add<GameController::Message::SetEndTurnButtonShown>(this, &Self::ShowEndTurnButton);
    on.Add<GameController::Message::SetEndTurnButtonHidden>(this, &Self::HideEndTurnButton);
    on.Add<HeroShelfController::Message::OpenBegin>(this, &Self::OnShelfOpen);
    on.Add<HeroShelfController::Message::CloseBegin>(this, &Self::OnShelfClose);
}

// Coming and going.

void UINextTurnButton::OnEndTurn(ITurnTaker* turnTaker) {
    if (turnTaker != BaseGame::Instance()->LocalPlayer()) return;
    ForgetReason();
    _hideRequests = 0;
    _firstActionPoints.reset();
}

// The hint would hang over the sheet. A question waits below it for its answer.
void UINextTurnButton::OnShelfOpen() {
    if (!_asksWhetherToStay) StopAsking();
    HoldHint->SetActive(false);
}

void UINextTurnButton::OnShelfClose() {
    CancelConfirmActivityForInterruption();
    HoldHint->SetActive(_asksWhetherToStay);
}

void UINextTurnButton::ShowEndTurnButton(const std::string&, TransactionPtr onComplete) {
    _hideRequests = std::max(_hideRequests - 1, 0);
    Slide(std::move(onComplete));
}

void UINextTurnButton::HideEndTurnButton(const std::string&, TransactionPtr onComplete,
                                         GameState* triggeringState) {
    if (!IsLocalPlayerCurrent()) return;
    if (triggeringState) triggeringState->DidHideEndTurnButton = true;
    ++_hideRequests;
    Slide(std::move(onComplete));
}

bool UINextTurnButton::IsShown() const {
    const Creature* hero = Hud::LocalCreature();
    return hero && BaseGame::Instance()->State() == QuorvelEngine::GameState::Play && _hideRequests == 0 &&
           hero->TurnTaker()->IsOnTurn() && hero->CreatureState() != CreatureState::Dying &&
           !Hud::MustReplaceQuest();
}

// A slide that is turned around takes only its share of the time.
void UINextTurnButton::Slide(TransactionPtr onComplete) {
    const bool isShown = IsShown();
    if (std::exchange(_isShown, isShown) == isShown) return;
    const float to = isShown ? OnScreenXPosition : OffScreenXPosition;
    const float share =
        std::abs((to - Transform().LocalPosition().x) / (OnScreenXPosition - OffScreenXPosition));
    _showHideTween.Stop();
    _showHideTween =
        Vantle::Tween::To(this, share * (isShown ? OnScreenTweenDuration : OffScreenTweenDuration))
            .LocalX(to)
            .Ease(isShown ? Vantle::EaseType::CubicOut : Vantle::EaseType::CubicIn)
            .OnComplete([this] { _slide.Complete(); });
    if (onComplete) _slide.Hold(std::move(onComplete));
}

// Being pressed.

bool UINextTurnButton::IsUsable() const { return IsShown() && PlayerInput::Instance()->MayAct(); }

// The button is lit whenever a click ends the turn, and only then. Such a click also puts away what is being
// read.
bool UINextTurnButton::LooksReady() const { return IsShown() && PlayerInput::Instance()->MayActOnceRead(); }

// While the hero or the rules are still busy with what the player has begun.
bool UINextTurnButton::IsOnlyDelayed() const {
    const PlayerInput& input = *PlayerInput::Instance();
    const GameStateStack& states = GameController::Instance()->States();
    return IsShown() && _firstActionPoints && input.ChatInputEnabled() && !input.IsDraggingCard() &&
           !states.ModalGameState() && states.Top() && IsPassing(*states.Top()) &&
           !BaseGame::Instance()->IsPrologue();
}

void UINextTurnButton::OnUpdate() {
    if (!Hud::LocalCreature()) return;
    Slide();
    const bool isUsable = IsUsable(), looksReady = LooksReady(),
               isDay = BaseGame::Instance()->TurnManager()->CurrentPhase() == PhaseType::Day;
    if (_button->IsInteractive() != looksReady) _button->SetInteractive(looksReady);
    Glyph->SetActive(isUsable);
    DaySprite->SceneObject().SetActive(isDay);
    NightSprite->SceneObject().SetActive(!isDay);

    const auto& action = VantleCommon::InputController::Actions().EndTurn();
    const bool mustBeHeld = Hud::UsesGamepad() || IsEndTurnTouched();
    // The gamepad's button also leads back, and the press that closes a sheet means no more than that.
    _isPadHold = action.IsPressed() && (action.WasPressed() ? _wasUsable : _isPadHold);
    _wasUsable = isUsable;
    UpdateHold(mustBeHeld && isUsable && (_isPadHold || _pressed));
    if (isUsable && !_firstActionPoints)
        _firstActionPoints = Hud::LocalCreature()->CreatureStats()->ActionPoints();
    if (ReasonToStay() != _toldReason) ForgetReason();
    const bool isPressed = !mustBeHeld && action.WasPressed() && !IsReadingOn();
    if (isPressed && (looksReady ? isUsable || !PutAwayWhatIsRead() : MayWaitForEnd())) RequestEnd();
    if (_isRequestedEarly || _requestSeconds > 0) FollowRequest(looksReady);
    ShowSpinner(isUsable && _heldSeconds == 0 && Hud::LocalCreature()->CreatureStats()->ActionPoints() == 0);
}

// A player who reads on with the key may strike it more often than there are pages.
bool UINextTurnButton::IsReadingOn() {
    constexpr float BetweenStrokes = .7f;
    const double now = Vantle::Clock::UnscaledTime();
    if (!HasJustClosedPage() && now - _readOnAt > BetweenStrokes) return false;
    _readOnAt = now;
    return true;
}

void UINextTurnButton::UpdateHold(bool isHeld) {
    // A player who only taps is told what is missing.
    if (!isHeld && _heldSeconds > 0) Ask("UI_ENDTURN_HOLD", "UI_ENDTURN_HOLD_HINT");
    _heldSeconds = isHeld ? _heldSeconds + Time::DeltaTime() : 0;
    ConfirmFillSprite->SetFillAmount(std::min(_heldSeconds / ConfirmHoldDuration, 1.f));
    if (_heldSeconds < ConfirmHoldDuration) return;
    _pressed = false;
    _heldSeconds = 0;
    EndTurn();
}

void UINextTurnButton::Ask(std::string_view word, std::string_view hint) {
    constexpr float ReadingSeconds = 10;
    _button->SetText(word);
    HoldHint->ComponentBelow<Vantle::UIText>()->SetText(hint);
    HoldHint->SetActive(true);
    Vantle::StopRoutine(_asking);
    _asking = After(ReadingSeconds, [this] { StopAsking(); });
}

void UINextTurnButton::StopAsking() {
    _asksWhetherToStay = false;
    _button->SetText("UI_ENDTURN");
    HoldHint->SetActive(false);
}

void UINextTurnButton::ForgetReason() {
    if (_asksWhetherToStay) StopAsking();
    _toldReason = {};
}

void UINextTurnButton::RequestEnd() {
    constexpr float UntilItIsPutAway = .6f;
    if (IsUsable()) return AsksWhetherToStay() ? void() : EndTurn();
    _isRequestedEarly = !LooksReady();
    if (_isRequestedEarly) return;
    _requestSeconds = UntilItIsPutAway;
    PutAwayWhatIsRead();
}

// A card on which the pointer rests can't be put away, and is nothing to wait for.
void UINextTurnButton::FollowRequest(bool looksReady) {
    if (std::exchange(_isRequestedEarly, !looksReady && _isRequestedEarly && IsOnlyDelayed()) && looksReady)
        return RequestEnd();
    if (_requestSeconds == 0) return;
    _requestSeconds = std::max(_requestSeconds - Time::DeltaTime(), 0.f);
    const bool isInVain = _requestSeconds == 0 && looksReady;
    const Vantle::Hold asRead = isInVain ? PlayerInput::Instance()->Lift({InputKind::Move}) : Vantle::Hold();
    if (!IsUsable()) return;
    _requestSeconds = 0;
    RequestEnd();
}

// Return reads on in many places, and other buttons lie in the same corner. Struck once more, while this one
// is still grey, they mustn't give away what is left of the turn.
bool UINextTurnButton::MayWaitForEnd() const {
    return IsOnlyDelayed() &&
           (Hud::LocalCreature()->CreatureStats()->ActionPoints() == 0 || HasNewReasonToStay());
}

bool UINextTurnButton::HasUsedNone() const {
    const int left = Hud::LocalCreature()->CreatureStats()->ActionPoints();
    return left > 0 && left >= Hud::LocalCreature()->CreatureStats()->RefillActionPoints() &&
           left >= _firstActionPoints;
}

// The text that tells what the end of the turn would cost: the last Health, or all action points, and with
// them half a day. Empty if it costs neither.
std::string_view UINextTurnButton::ReasonToStay() const {
    const Creature& hero = *Hud::LocalCreature();
    if (HealthForTurnsEnd(hero) >= hero.CreatureStats()->Health()) return "UI_ENDTURN_DAWN";
    return HasUsedNone() ? "UI_ENDTURN_UNUSED" : "";
}

bool UINextTurnButton::HasNewReasonToStay() const {
    const std::string_view reason = ReasonToStay();
    return !reason.empty() && reason != _toldReason;
}

// The question stays until it is answered: by a second press, or by whatever takes its reason away.
// Nobody has read it in its first second.
bool UINextTurnButton::AsksWhetherToStay() {
    constexpr float SecondsToRead = 1;
    if (_asksWhetherToStay && Vantle::Clock::UnscaledTime() - _askedAt < SecondsToRead) return true;
    // The prologue itself tells when to end a turn.
    if (BaseGame::Instance()->IsPrologue()) return false;
    if (!HasNewReasonToStay()) return false;
    _toldReason = ReasonToStay();
    Ask("UI_ENDTURN", _toldReason);
    Vantle::StopRoutine(_asking);
    _asksWhetherToStay = true;
    _askedAt = Vantle::Clock::UnscaledTime();
    return true;
}

void UINextTurnButton::EndTurn() {
    StopAsking();
    EndTurnSound.PlayOneShot();
    PlayerInput::Instance()->CompleteTurn(false);
}

void UINextTurnButton::ShowSpinner(bool isShown) {
    if (SpinnerSprite->SceneObject().ActiveSelf() == isShown) return;
    SpinnerSprite->SceneObject().SetActive(isShown);
    if (_spinnerSound) _spinnerSound->Stop();
    if (isShown) _spinnerSound = PromptEndTurnSpinnerSound.Play(Transform());
}

void UINextTurnButton::OnPress(bool isDown) { _pressed = isDown && IsEndTurnTouched(); }

void UINextTurnButton::OnClick() {
    constexpr float SecondsToSeeOwnTurn = 1.5f;
    if (IsEndTurnTouched() || !Vantle::UIEvents::IsPrimary()) return;
    const double now = Vantle::Clock::UnscaledTime();
    if (!LooksReady() && !MayWaitForEnd())
        _clickedInVainAt = now;
    else if (now >= _clickedInVainAt + SecondsToSeeOwnTurn)
        RequestEnd();
}

}  // namespace Veskaran::QuorvelVantle
