#include "client/hud/notices/widgets/HudWidgets.h"

#include <algorithm>
#include <cmath>

#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/board/camera/MapCameraController.h"
#include "client/board/highlights/TileHighlighter.h"
#include "client/hud/notices/icons/UIHidesIcons.h"
#include "client/input/InputController.h"
#include "client/input/KeyCaptions.h"
#include "client/match/PlayerInput.h"
#include "client/match/ReadingTime.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "common/core/Time.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/quests/QuestManager.h"
#include "localisation/StringTable.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "vantle/core/Clock.h"
#include "vantle/math/Scalars.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(BoardCover, Edge, Dial)
SAVED_MEMBERS(UIGivesWay, To)
SAVED_MEMBERS(UIBesideDrawnCard, Shift)
SAVED_MEMBERS(UISaveIcon, IconShowTime)
SAVED_MEMBERS(UISelectTileControllerIcon, MovementLabel, CombatLabel)
SAVED_MEMBERS(PassingHint, Note, Text, ActionName, PadText, ReadingSeconds, IsForTurnsOfOthers,
              IsForFirstStep)

Vantle::Vector3 BoardCover::Uncovered(Vantle::Vector3 screenPoint) const {
    const float unit = Vantle::UIRoot::PixelsPerUnit();
    const Vantle::Vector2 screen = Vantle::UIRoot::VisibleSize() * unit;
    const bool isAtDial = std::abs(screenPoint.x - screen.x / 2) < Dial.x / 2 * unit;
    const float highest = screen.y - (isAtDial ? Dial.y : Edge) * unit;
    if (screenPoint.y < screen.y) screenPoint.y = std::min(screenPoint.y, highest);
    return screenPoint;
}

void PlaceOverBoard(Vantle::Transform& transform, const Vantle::Vector3& worldPoint) {
    const Vantle::Camera *board = Vantle::Camera::Main(), *interface = CameraManager::MainUICamera();
    if (!board || !interface) return;
    Vantle::Vector3 onScreen = board->WorldToScreenPoint(worldPoint);
    if (BoardCover::HasInstance()) onScreen = BoardCover::Instance()->Uncovered(onScreen);
    Vantle::Vector3 place = interface->ScreenToWorldPoint(onScreen);
    place.z = transform.Position().z;
    transform.SetPosition(place);
}

void PlaceWordsOverBoard(Vantle::Transform& transform, const Vantle::Vector3& worldPoint,
                         const Vantle::Rect& outline, FreePlace& place) {
    PlaceOverBoard(transform, worldPoint);
    const Vantle::Vector3 wanted = transform.Position();
    const Vantle::Vector2 half = Vantle::UIRoot::VisibleSize() / 2;
    const auto room = Vantle::Rect::FromCorners(-half - outline.Min(), half - outline.Max());
    transform.SetPosition(place.Next(wanted.XY(), outline, UIHidesIcons::Places(), room).AddZ(wanted.z));
}

namespace {

struct StepAdvice {
    Vantle::WeakReference<UIShowHideTween> Note;
    std::vector<PassingHint::Words> Lines;
};
StepAdvice stepAdvice;

std::string TextOfStepAdvice() {
    std::string text;
    for (const PassingHint::Words& words : stepAdvice.Lines)
        if (const std::string line = words(); !line.empty()) text += (text.empty() ? "" : "\n") + line;
    return text;
}

}  // namespace

void PassingHint::Tell(const Vantle::Prefab& hint) {
    const Vantle::Camera* interface = CameraManager::MainUICamera();
    if (Vantle::SceneObject* bearer = hint.Instantiate(interface ? &interface->Transform() : nullptr))
        Vantle::World::Destroy(*bearer);
}

void PassingHint::TellBeforeFirstStep(const Vantle::Prefab& noteTemplate, Vantle::Transform* parent,
                                      Words words) {
    constexpr float UntilItIsTaken = 60;
    if (stepAdvice.Note) return stepAdvice.Lines.push_back(std::move(words));
    stepAdvice = {noteTemplate.Create<UIShowHideTween>(parent), {std::move(words)}};
    if (stepAdvice.Note)
        stepAdvice.Note->StartRoutine(
            ShowInTime(*stepAdvice.Note, TextOfStepAdvice, false, true, UntilItIsTaken));
}

void PassingHint::OnWake() {
    const Words words = [text = Text, padText = PadText, action = ActionName] {
        const bool isForPad = VantleCommon::InputController::Instance()->IsController() && !padText.empty();
        const std::string& key = isForPad ? padText : text;
        return action.empty() ? VantleCommon::StringTable::Text(key)
                              : VantleCommon::StringTable::Text(key, KeyCaptionOf(action));
    };
    if (IsForFirstStep) return TellBeforeFirstStep(Note, Transform().Parent(), words);
    if (auto* note = Note.Create<UIShowHideTween>(Transform().Parent()))
        note->StartRoutine(ShowInTime(*note, words, IsForTurnsOfOthers, false, ReadingSeconds));
}

namespace {

// Only one hint is told at a time. Advice on the own first step goes before the others.
Vantle::WeakReference<UIShowHideTween> toldHint;

bool IsMatchOn() {
    return BaseGame::HasInstance() && BaseGame::Instance()->State() == QuorvelEngine::GameState::Play &&
           !IsUp(Foreground::End);
}

bool IsOwnTurn() { return BaseGame::Instance()->LocalPlayer()->IsOnTurn(); }

int Paws() { return BaseGame::Instance()->LocalPlayer()->Creature()->CreatureStats()->ActionPoints(); }

// A rumour can be chosen in the turns of others, and that comes first.
bool HasBetterToDo() {
    const BaseGame& game = *BaseGame::Instance();
    return IsOwnTurn() || game.QuestManager()->PlayerShouldSelectRumour(game.LocalPlayer());
}

bool IsOwnTurnNext() {
    const BaseGame& game = *BaseGame::Instance();
    return game.TurnManager()->GetNextPlayerInOrder() == game.LocalPlayer();
}

}  // namespace

Vantle::Routine PassingHint::ShowInTime(UIShowHideTween& note, Words words, bool isForTurnsOfOthers,
                                        bool isForFirstStep, float readingSeconds) {
    constexpr float QuietBeforeReturn = 3;
    constexpr Foreground GivesWayTo =
        Foreground::BeforeNews | Foreground::Lesson | Foreground::HeldCard | Foreground::Question;
    auto& label = *note.SceneObject().ComponentBelow<UILabel>();
    if (isForFirstStep) toldHint = &note;
    const int firstPaws = Paws();
    ReadingClock reading(readingSeconds);
    float quiet = QuietBeforeReturn;
    while (IsMatchOn() && !reading.HasEnded() && !(isForFirstStep && (!IsOwnTurn() || Paws() != firstPaws))) {
        const std::string text = words();
        if (text.empty()) break;
        label.SetText(text);
        const bool isDisturbed = IsUp(GivesWayTo) || (isForTurnsOfOthers && HasBetterToDo()) ||
                                 (toldHint && toldHint.Target() != &note);
        if (isDisturbed && reading.HasBeenRead() && !isForFirstStep) break;
        quiet = !isDisturbed ? quiet + Time::DeltaTime() : reading.HasBegun() ? 0 : quiet;
        // A hint for the turns of others isn't begun when it would be gone before it is read.
        const bool mustWait = isDisturbed || (quiet < QuietBeforeReturn && !isForFirstStep) ||
                              (isForTurnsOfOthers && !note.IsVisible && IsOwnTurnNext());
        reading.Run(mustWait);
        if (note.IsVisible == mustWait) mustWait ? note.Hide() : note.Show();
        if (!mustWait)
            toldHint = &note;
        else if (toldHint.Target() == &note && !isForFirstStep)
            toldHint = nullptr;
        co_await Vantle::NextFrame();
    }
    if (toldHint.Target() == &note) toldHint = nullptr;
    if (stepAdvice.Note.Target() == &note) stepAdvice = {};
    if (note.IsVisible)
        note.StartTween(1, [&note] { Vantle::World::Destroy(note.SceneObject()); });
    else
        Vantle::World::Destroy(note.SceneObject());
}

void UIGivesWay::OnUpdate() {
    const bool isHidden = std::ranges::any_of(To, IsUp);
    if (std::exchange(_isHidden, isHidden) != isHidden)
        SceneObject().Notify(isHidden ? "OnHide" : "OnShow", Vantle::Reach::Own);
}

void UIBesideDrawnCard::OnLateUpdate() {
    constexpr float Seconds = .2f;
    const float share = Vantle::MoveTowards(_share, IsUp(Foreground::DrawnCard) ? 1 : 0,
                                            Vantle::Clock::UnscaledDeltaTime() / Seconds);
    const float step = share - std::exchange(_share, share);
    if (step != 0) Transform().SetLocalPosition(Transform().LocalPosition() + (Shift * step).AddZ(0));
}

void UISaveIcon::OnWake() {
    _messageRegister.Add<PlayerSaveData::Message::StartSave>(this, &UISaveIcon::OnStartSave);
}

void UISaveIcon::OnStartSave() {
    SceneObject().Notify("OnShow", Vantle::Reach::Own);
    StopRoutine(_showing);
    _showing = StartRoutine(HideWhenDone());
}

Vantle::Routine UISaveIcon::HideWhenDone() {
    co_await Vantle::RealSeconds(IconShowTime);
    while (PlayerSaveData::Instance()->IsSaving()) co_await Vantle::NextFrame();
    SceneObject().Notify("OnHide", Vantle::Reach::Own);
}

void UISelectTileControllerIcon::OnLateUpdate() {
    if (!BaseGame::HasInstance()) return;
    const TileHighlight* highlight = FindPromptedTile();
    if (highlight)
        UpdatePosition(*highlight);
    else
        _place = {};
    for (Vantle::Transform* child : Transform().Children())
        child->SceneObject().SetActive(highlight != nullptr);
}

const TileHighlight* UISelectTileControllerIcon::FindPromptedTile() {
    if (!VantleCommon::InputController::Instance()->IsController()) return nullptr;
    const MapCameraController& camera = *MapCameraController::Instance();
    if (!camera.IsSelectedTileMarkerVisible()) return nullptr;

    const auto stepAt = [](Pos pos, TileHighlightState state) {
        const TileHighlight* mark = TileHighlighter::Instance()->GetHighlight(pos);
        const bool isStep =
            mark && (mark->Type == TileHighlightType::Movement || mark->Type == TileHighlightType::Combat);
        return isStep && mark->State == state ? mark : nullptr;
    };
    const Pos selected = PlayerInput::Instance()->SelectedTilePos();
    if (const TileHighlight* step = stepAt(selected, TileHighlightState::Valid))
        return camera.IsMoving() ? nullptr : step;
    if (selected != BaseGame::Instance()->LocalPlayer()->Creature()->MapPos()) return nullptr;
    for (const Tile* tile : BaseGame::Instance()->TileManager()->GetAdjacentTiles(selected))
        if (const TileHighlight* step = stepAt(tile->MapPos(), TileHighlightState::ValidSelected))
            return step;
    return nullptr;
}

void UISelectTileControllerIcon::UpdatePosition(const TileHighlight& highlight) {
    const bool isAttack = highlight.Type == TileHighlightType::Combat;
    MovementLabel->SetEnabled(!isAttack);
    CombatLabel->SetEnabled(isAttack);
    const bool banishes =
        highlight.Pos == Pos::KingPos &&
        BaseGame::Instance()->LocalPlayer()->Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker);
    CombatLabel->SetText(banishes ? "UI_TILE_PROMPT_BANISH" : "UI_TILE_PROMPT_ATTACK");

    const Vantle::Vector2 own = Transform().Position().XY();
    const Vantle::Rect word = UIPrologueElement::PlaceOf(isAttack ? *CombatLabel : *MovementLabel);
    PlaceWordsOverBoard(Transform(), MapController::Instance()->GetWorldPos(highlight.Pos),
                        Vantle::Rect::FromCorners({0, word.y - own.y}, word.Max() - own), _place);
}

}  // namespace Veskaran::QuorvelVantle
