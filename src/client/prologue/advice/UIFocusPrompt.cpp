#include "client/prologue/advice/UIFocusPrompt.h"

#include <algorithm>

#include "client/board/camera/CameraManager.h"
#include "client/creatures/CreatureController.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/match/LocalHero.h"
#include "client/match/PauseManager.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/ui/UIPrologueElement.h"
#include "common/logging/Log.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIRoot.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

SAVED_MEMBERS(UIFocusPrompt, Label, Background, Arrow, ContinueAnchor, BottomLabelLocation,
              BottomCenterLabelLocation, TopLabelLocation, ExploreIconLabelLocation, MaxTextWidth, ArrowReach,
              Margin, _focusArrowAudioEvent)

namespace {

// As narrow as its number of lines allows, so that no word stands alone on the last.
void WrapEvenly(UIText& text, float maxWidth) {
    constexpr float Step = 10;
    text.SetMaxWidth(maxWidth);
    const int lineCount = text.LineCount();
    if (lineCount == 1) return;
    float width = maxWidth;
    do text.SetMaxWidth(width -= Step);
    while (text.LineCount() == lineCount && width > maxWidth / 2);
    text.SetMaxWidth(width + Step);
}

Rect Grown(const Rect& rect, float margin) {
    return Rect::FromCorners(rect.Min() - Vector2::One * margin, rect.Max() + Vector2::One * margin);
}

Vector2 Nearest(const Rect& rect, Vector2 to) {
    return {std::clamp(to.x, rect.x, rect.Max().x), std::clamp(to.y, rect.y, rect.Max().y)};
}

float Covered(const Rect& note, const std::vector<Rect>& keptClear) {
    float area = 0;
    for (const Rect& place : keptClear) {
        const Rect common = note.Intersection(place);
        area += common.width * common.height;
    }
    return area;
}

// Empty while the board isn't what the player looks at.
Rect PlaceOfHero() {
    const CreatureController* hero = CreatureControllerManager::ViewOf(&LocalHero::Creature());
    const Camera *board = Camera::Main(), *interface = CameraManager::MainUICamera();
    if (!hero || !board || !interface || !CameraManager::Instance()->WorldRenderingEnabled() ||
        PauseManager::Instance()->BlurEnabled())
        return {};
    const auto onScreen = [&](const Vector3& point) {
        return interface->ScreenToWorldPoint(board->WorldToScreenPoint(point)).XY();
    };
    const Vector2 feet = onScreen(hero->WorldPos()), head = onScreen(hero->OverheadPos());
    const float height = head.y - feet.y;
    return Rect::FromCorners({feet.x - height / 2, feet.y - height / 4}, {feet.x + height / 2, head.y});
}

}  // namespace

const Transform& UIFocusPrompt::MarkerOf(UIFocusPromptLocation location) const {
    switch (location) {
        case UIFocusPromptLocation::Top: return *TopLabelLocation;
        case UIFocusPromptLocation::TopRight: return *ExploreIconLabelLocation;
        case UIFocusPromptLocation::BottomCenter: return *BottomCenterLabelLocation;
        default: return *BottomLabelLocation;
    }
}

void UIFocusPrompt::Show(std::string_view text, UIPrologueElement* element,
                         UIFocusPromptLocation labelLocation) {
    Label->SetText(text);
    WrapEvenly(*Label, MaxTextWidth);
    Background->SceneObject().SetActive(true);
    _marker = MarkerOf(labelLocation).Position().XY();
    _isPlaced = false;
    if (element && !element->PointToWidget()) {
        Log::Error("_prologueElement.PointToWidget was null for {0}!", element->SceneObject().Name());
        element = nullptr;
    }
    _prologueElement = element;
    Arrow->SceneObject().SetActive(element);
    if (element) _focusArrowAudioEvent.PlayOneShot();
    UILayout::ArrangeAll();
}

void UIFocusPrompt::SetContinueLocation(UIFocusPromptLocation continueLocation,
                                        UIFocusPromptLocation labelLocation) {
    _continuesBelowNote = continueLocation == UIFocusPromptLocation::Default;
    ContinueAnchor->SetPosition(MarkerOf(labelLocation).Position());
}

void UIFocusPrompt::Hide() {
    Background->SceneObject().SetActive(false);
    Arrow->SceneObject().SetActive(false);
    _prologueElement = nullptr;
}

// It follows an element that still slides into its place, and makes way for a card that is dragged.
void UIFocusPrompt::OnLateUpdate() {
    if (!Background->IsActiveAndEnabled()) return;
    const UIWidget* widget = _prologueElement ? _prologueElement->PointToWidget() : nullptr;
    const bool isPointing = widget && widget->IsVisible();
    std::vector<Rect> keptClear = PrologueMenuController::Instance()->PlacesToKeepClear();
    if (const Rect hero = PlaceOfHero(); !hero.IsEmpty()) keptClear.push_back(hero);
    Rect target;
    if (widget) keptClear.push_back(target = UIPrologueElement::PlaceOf(*widget));

    // It returns only once there is room to spare, so that it doesn't go to and fro.
    constexpr float RoomToSpare = 24, SlideShare = 0.2f;
    const Vector2 wanted = widget ? PlaceBeside(*_prologueElement, target) : _marker;
    const bool isNew = !_isPlaced;
    if (isNew) _hasGivenWay = false;
    if (Covered(Grown(NoteAt(wanted), _hasGivenWay ? RoomToSpare : 0), keptClear) == 0) {
        _hasGivenWay = false;
        _place = wanted;
    } else if (!std::exchange(_hasGivenWay, true) || Covered(NoteAt(_place), keptClear) > 0) {
        _place = FreePlace(wanted, keptClear);
    }
    _isPlaced = true;
    const Vector2 now = Background->Transform().Position().XY();
    Background->Transform().SetPosition((isNew ? _place : now + (_place - now) * SlideShare).AddZ(0));
    Arrow->SceneObject().SetActive(isPointing);
    if (isPointing) PointAt(target);
    if (_continuesBelowNote)
        ContinueAnchor->SetPosition(Background->Transform().Position() +
                                    Vector3{0, -Background->Height() / 2, 0});
}

// On the side that faces the middle of the screen.
Vector2 UIFocusPrompt::PlaceBeside(const UIPrologueElement& element, const Rect& target) const {
    const Vector2 centre = target.Center(), half = target.Size() / 2;
    Vector2 away{centre.x > 0 ? -1.f : 1.f, centre.y > 0 ? -1.f : 1.f};
    if (const std::optional<UIPivot> pivot = element.OverridePivot)
        away = {float(1 - int(*pivot) % 3), float(int(*pivot) / 3 - 1)};
    const Vector2 size = Background->Size(),
                  room = (UIRoot::VisibleSize() - size) / 2 - Vector2::One * Margin;
    const auto place = [&](float Vector2::*axis) {
        const float wanted =
            centre.*axis + away.*axis * (half.*axis + ArrowReach + size.*axis / 2 -
                                         (axis == &Vector2::x && away.y != 0 ? 2 * ArrowReach : 0));
        return std::max(std::min(wanted, room.*axis), -(room.*axis));
    };
    return {place(&Vector2::x), place(&Vector2::y)};
}

Rect UIFocusPrompt::NoteAt(Vector2 place) const {
    constexpr float ButtonReach = 24;  // below the note
    const Vector2 half = Background->Size() / 2;
    return Rect::FromCorners(place - half - Vector2{0, _continuesBelowNote && HasButton ? ButtonReach : 0},
                             place + half);
}

Vector2 UIFocusPrompt::FreePlace(Vector2 wanted, const std::vector<Rect>& keptClear) const {
    constexpr float Step = 16, CostOfCovering = 4;
    const Vector2 room =
        (UIRoot::VisibleSize() - Background->Size()) / 2 - Vector2::One * (HasButton ? Margin : BareMargin);
    const auto cost = [&](Vector2 place) {
        return Distance(place, wanted) + CostOfCovering * Covered(NoteAt(place), keptClear);
    };
    Vector2 best{std::clamp(wanted.x, -room.x, room.x), std::clamp(wanted.y, -room.y, room.y)};
    for (float x = -room.x; x <= room.x; x += Step)
        for (float y = -room.y; y <= room.y; y += Step)
            if (cost({x, y}) < cost(best)) best = {x, y};
    return best;
}

// From the note's side of the target.
void UIFocusPrompt::PointAt(const Rect& target) {
    const Rect note = NoteAt(Background->Transform().Position().XY());
    const Vector2 from = Nearest(note, target.Center()), tip = Nearest(target, from);
    const Vector2 way = (from - tip).Normalized();
    Arrow->Transform().SetPosition((tip + way * (ArrowReach / 2)).AddZ(0));
    Arrow->Transform().SetLocalRotation(
        Quaternion::Euler({0, 0, std::atan2(-way.y, -way.x) * 180 / std::numbers::pi_v<float>}));
}

}  // namespace Veskaran::QuorvelVantle
