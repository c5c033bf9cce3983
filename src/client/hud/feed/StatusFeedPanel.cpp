#include <algorithm>

#include "client/fx/Layer.h"
#include "client/hud/encounters/fights/CombatMenu.h"
#include "client/hud/encounters/perils/PerilsMenuController.h"
#include "client/hud/feed/StatusFeed.h"
#include "client/hud/feed/StatusFeedLine.h"
#include "client/hud/notices/widgets/HudWidgets.h"
#include "client/input/InputController.h"
#include "client/match/GameController.h"
#include "client/match/PlayerInput.h"
#include "client/ui/UILabel.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "client/ui/menus/ModalInput.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "stage/tween/SmoothDamp.h"
#include "stage/ui/UIPanel.h"
#include "stage/ui/UIWidget.h"
#include "stage/ui/controls/UIButton.h"
#include "stage/ui/events/UIEvents.h"
#include "stage/ui/layout/UIAnchor.h"

namespace Veskaran::QuorvelVantle {

using VantleCommon::InputController;

namespace {

bool GamepadWorksTheFeed() {
    const InputController& input = *InputController::Instance();
    return input.IsController() && !input.IsRemoteVita();
}

}  // namespace

void StatusFeed::InitPanel() {
    CombatMenu::Events::Activate.Add(this, &StatusFeed::OnEncounterActivate);
    CombatMenu::Events::Deactivate.Add(this, &StatusFeed::OnEncounterDeactivate);
    _messageRegister.Add<PerilsMenuController::Message::Activate>(this, &StatusFeed::OnEncounterActivate);
    _messageRegister.Add<PerilsMenuController::Message::Deactivate>(this, &StatusFeed::OnEncounterDeactivate);
    _messageRegister.Add<GameController::Message::BoardCleared>(this, &StatusFeed::OnEndGame);
    _messageRegister.Add<QuorvelEngine::BaseGame::Message::End>(this, &StatusFeed::OnEndGame);
    _messageRegister.Add<InputController::Message::ControlSchemesChanged>(
        this, &StatusFeed::OnControlSchemesChanged);
    InputController::Events::OnBackPressed.Add(this, &StatusFeed::OnBack);
    _messageRegister.Add<InputController::Message::Press>(this, &StatusFeed::OnPress);
    _messageRegister.Add<InputController::Message::MouseScroll>(this, &StatusFeed::OnMouseScroll);
    ToggleButton->Clicked.Add(this, &StatusFeed::ToggleExpandButtonPressed);
    _frameHeight = HeightOf(_expandState);
    Frame->SetHeight(_frameHeight);
    SceneObject().Component<Vantle::UIPanel>()->SetDepth(LayersToRaiseWhenExpanded);
}

// However small the panel is, the newest line fits in.
float StatusFeed::HeightOf(StatusFeedExpandState state) const {
    using enum StatusFeedExpandState;
    const float upperEdge = state == Closed   ? PanelClosedHeight
                            : state == Opened ? PanelOpenHeight
                                              : PanelHalfHeight;
    const float height = upperEdge - Frame->Transform().LocalPosition().y;
    if (_lines.empty()) return height;
    const float border = PanelAnchor->SceneObject().Component<Vantle::UIAnchor>()->Margin.y;
    return std::max(height, _lines.back().Widget->Label().PrintedSize().y + 2 * (LineMargin() + border));
}

void StatusFeed::FitFrame() {
    const float height = HeightOf(_expandState);
    if (std::exchange(_frameHeight, height) == height) return;
    Vantle::Tween::StopAll(Frame);
    PanelExpandTweenConfig.Play(Frame).Height(height);
}

void StatusFeed::ToggleExpandButtonPressed() {
    const auto* element = SceneObject().Component<UIPrologueElement>();
    if (!_toggleEnabled || (element && !element->Shown())) return;
    constexpr int StateCount = 4;
    // The game states give back the size that the player has chosen.
    _previousExpandState = StatusFeedExpandState((int(_expandState) + 1) % StateCount);
    GoToExpandState(_previousExpandState);
}

// Closes the feed halfway, after a click elsewhere. A player who then presses its button wants to read on.
void StatusFeed::Dismiss() {
    _previousExpandState = StatusFeedExpandState::HalfwayOpened;
    GoToExpandState(_previousExpandState);
}

bool StatusFeed::CanBeDismissed() const {
    return _expandState == StatusFeedExpandState::Opened && !ModalInput::IsBlocking() &&
           !IsUp(Foreground::Page);
}

void StatusFeed::OnBack(InputController::BackButtonEvent& event) {
    if (CanBeDismissed() && !PlayerInput::Instance()->IsDraggingCard() && event.Consume()) Dismiss();
}

// No blocker lies behind the feed, since the board's tooltips go on working.
void StatusFeed::OnPress(Vantle::SceneObject* object, bool isDown) {
    if (isDown || !CanBeDismissed() || IsToolTipShowing() || (object && object->ComponentAbove<StatusFeed>()))
        return;
    // A button that lies over the board does its work by the same click.
    if (object && object->ComponentAbove<Vantle::UIButton>()) return Dismiss();
    // Only when this click is over may the hero move again.
    constexpr float Delay = 0.05f;
    After(Delay, [this] {
        if (CanBeDismissed()) Dismiss();
    });
}

// The frame steps aside as it opens, and so leaves the pointer that has opened it over the board beside it.
bool StatusFeed::TakesWheel() const {
    return _expandState == StatusFeedExpandState::Opened &&
           Vantle::UIEvents::PointOn(Frame->Transform()).x > -Frame->Width() / 2;
}

void StatusFeed::OnMouseScroll(Vantle::SceneObject* object, float notches) {
    const bool isOverBoard = !object || !Layer::IsUILayer(object->Layer());
    if (isOverBoard && TakesWheel()) Scroll(notches);
}

void StatusFeed::GoToExpandState(StatusFeedExpandState state) {
    using enum StatusFeedExpandState;
    const StatusFeedExpandState old = std::exchange(_expandState, state);
    ResetScrollPosition();
    for (const Line& line : _lines)
        if (line.Widget) line.Widget->HideTooltip();
    if ((old == Closed) != (state == Closed)) (state == Closed ? HideAudio : ShowAudio).PlayOneShot();
    Select(state == Opened && !_lines.empty() ? std::optional(_lines.size() - 1) : std::nullopt);
    _reading = state == Opened && PlayerInput::HasInstance() ? PlayerInput::Instance()->Readings.Take()
                                                             : Vantle::Hold();

    // While the feed is high, it stands beside the buttons that lie above it otherwise.
    constexpr float RoomForButtons = 56;
    PanelExpandTweenConfig.Play(Frame->Transform()).LocalX(state == Opened ? -RoomForButtons : 0);

    const int raised = state == Opened ? OpenedDepth : LayersToRaiseWhenExpanded;
    SceneObject().Component<Vantle::UIPanel>()->SetDepth(state == Closed ? 0 : raised);
    FitFrame();
    ShowControls();
    Message::ChangeExpandState::Send(old, state);
    if (GameController::HasInstance())
        GameController::Instance()->States().OnStatusFeedChangeExpandState(state);
}

void StatusFeed::AutoClose(StatusFeedExpandState desiredState) {
    using enum StatusFeedExpandState;
    const bool isTooOpen = (desiredState == HalfwayClosed && _expandState == Opened) ||
                           (desiredState == Closed && _expandState != Closed);
    if (!isTooOpen) return;
    _previousExpandState = _expandState;
    GoToExpandState(desiredState);
}

void StatusFeed::AutoDisable() {
    AutoClose(StatusFeedExpandState::Closed);
    ToggleControllerIcon->SetActive(false);
}

void StatusFeed::ResetToPreviousExpandState() {
    ShowControls();
    if (_expandState != _previousExpandState) GoToExpandState(_previousExpandState);
}

void StatusFeed::SetToggleEnabled(bool isEnabled) {
    _toggleEnabled = isEnabled;
    ShowControls();
}

void StatusFeed::ShowControls() {
    // Wide open, the feed lies above the shelf.
    using enum Foreground;
    Frame->SceneObject().Component<UIGivesWay>()->To = _expandState == StatusFeedExpandState::Opened
                                                           ? std::vector{Page}
                                                           : std::vector{Page, Shelf, Question};
    const bool closesNext = _expandState >= StatusFeedExpandState::Opened;
    ToggleArrow->SetLocalScale({1, closesNext ? -1.f : 1.f, 1});
    ToggleButton->SetInteractive(_toggleEnabled);
    ToggleButton->SceneObject().SetActive(!InputController::Instance()->IsController());
    ToggleControllerIcon->SetActive(_toggleEnabled && GamepadWorksTheFeed());
}

void StatusFeed::OnControlSchemesChanged() {
    InputController::Instance()->IsRemoteVita() ? AutoDisable() : ShowControls();
    Select(_selectedLine);
}

void StatusFeed::OnEncounterActivate(bool encounterForced) {
    if (encounterForced) ShowHideTween->Hide();
}

void StatusFeed::OnEncounterDeactivate(bool encounterForced) {
    const QuorvelEngine::BaseGame* game = QuorvelEngine::BaseGame::Instance();
    if (encounterForced && game && game->State() != QuorvelEngine::GameState::End) ShowHideTween->Show();
}

void StatusFeed::OnEndGame() {
    AutoClose(StatusFeedExpandState::HalfwayClosed);
    ShowHideTween->Hide();
}

// Between the window's upper edge and the newest line.
float StatusFeed::LineMargin() const {
    return -LineAnchor->Parent()->SceneObject().Component<Vantle::UIAnchor>()->Offset().y;
}

// The oldest line stays as clear of the window's lower edge as the newest does of the upper one.
float StatusFeed::GreatestScrollHeight() const {
    return std::max(0.f, _totalLineHeight - _slideHeight - PanelAnchor->Height() + 2 * LineMargin());
}

void StatusFeed::UpdateScrolling() {
    if (const float delta = std::exchange(_scrollDelta, 0); delta != 0)
        _targetScrollHeight =
            std::clamp(_targetScrollHeight - delta * ScrollWheelFactor, 0.f, GreatestScrollHeight());
    constexpr float NearEnough = .1f;
    _scrollHeight =
        std::abs(_targetScrollHeight - _scrollHeight) < NearEnough
            ? _targetScrollHeight
            : Vantle::SmoothDamp(_scrollHeight, _targetScrollHeight, _smoothSpeed, ScrollSmoothTime,
                                 Vantle::NoSpeedLimit, Vantle::Clock::UnscaledDeltaTime());
}

void StatusFeed::ReadGamepad() {
    const bool isInUse = GamepadWorksTheFeed();
    const auto& actions = InputController::Actions();
    if (isInUse && actions.ToggleStatusFeed().WasPressed() && !ModalInput::IsBlocking())
        ToggleExpandButtonPressed();
    if (isInUse && actions.Back().WasPressed() && CanBeDismissed()) Dismiss();
    ControllerMoreInfo->SetActive(isInUse && _selectedLine && _lines[*_selectedLine].Widget->HasTooltip());
    ControllerLines->SetActive(isInUse && _selectedLine && _lines.size() > 1);
    ControllerClose->SetActive(isInUse && CanBeDismissed());
    if (!isInUse || !_selectedLine) return;

    const bool newer =
        actions.ScrollStatusFeedUp().WasPressedOrRepeated() && *_selectedLine + 1 < _lines.size();
    const bool older = actions.ScrollStatusFeedDown().WasPressedOrRepeated() && *_selectedLine > 0;
    if (older || newer) {
        Select(older ? *_selectedLine - 1 : *_selectedLine + 1);
        ScrollToSelection();
    }
    if (actions.WorldEncounter().WasPressed()) {
        _lines[*_selectedLine].Widget->HideTooltip();
        _lines[*_selectedLine].Widget->ShowTooltip();
    }
    if (_look.EndsLook(actions.WorldEncounter())) _lines[*_selectedLine].Widget->HideTooltip();
}

void StatusFeed::Select(std::optional<size_t> index) {
    if (_selectedLine) {
        StatusFeedLine& line = *_lines[*_selectedLine].Widget;
        line.HideTooltip();
        line.SetSelected(false);
        line.SetColor(*_selectedLine + 1 == _lines.size() ? FirstColor : AfterColor);
    }
    _selectedLine = index;
    if (!index) return;
    StatusFeedLine& line = ShowWidget(*index);
    line.SetSelected(GamepadWorksTheFeed());
    line.SetColor(FirstColor);
}

// With a neighbour in view on either side.
void StatusFeed::ScrollToSelection() {
    const float height = _lines[*_selectedLine].Widget->LineHeight();
    const float foot = _totalLineHeight - _lines[*_selectedLine].Foot;  // below the newest line's upper edge
    _targetScrollHeight = std::max(_targetScrollHeight, foot + height - PanelAnchor->Height());
    _targetScrollHeight =
        std::clamp(std::min(_targetScrollHeight, foot - 2 * height), 0.f, GreatestScrollHeight());
}

}  // namespace Veskaran::QuorvelVantle
