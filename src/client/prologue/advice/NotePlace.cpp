#include "client/prologue/advice/NotePlace.h"

#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/match/LocalHero.h"
#include "client/match/PauseManager.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "client/ui/UIPrologueElement.h"
#include "engine/board/Tile.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

namespace {

Rect Moved(const Rect& rect, Vector2 by) { return {rect.x + by.x, rect.y + by.y, rect.width, rect.height}; }

Rect Grown(const Rect& rect, float margin) {
    return Rect::FromCorners(rect.Min() - Vector2::One * margin, rect.Max() + Vector2::One * margin);
}

float Covered(const Rect& note, const std::vector<Rect>& keptClear) {
    float area = 0;
    for (const Rect& place : keptClear) {
        const Rect common = note.Intersection(place);
        area += common.width * common.height;
    }
    return area;
}

Vector2 FreePlace(Vector2 wanted, const Rect& outline, const std::vector<Rect>& keptClear, const Rect& room) {
    constexpr float Step = 16, CostOfCovering = 4;
    const auto cost = [&](Vector2 place) {
        return Distance(place, wanted) + CostOfCovering * Covered(Moved(outline, place), keptClear);
    };
    Vector2 best{std::clamp(wanted.x, room.x, room.Max().x), std::clamp(wanted.y, room.y, room.Max().y)};
    for (float x = room.x; x <= room.Max().x; x += Step)
        for (float y = room.y; y <= room.Max().y; y += Step)
            if (cost({x, y}) < cost(best)) best = {x, y};
    return best;
}

bool IsBoardSeen() {
    return CameraManager::Instance()->WorldRenderingEnabled() && !PauseManager::Instance()->BlurEnabled();
}

Rect PlaceOfHero() {
    const CreatureController* hero = CreatureControllerManager::ViewOf(&LocalHero::Creature());
    return hero ? PlaceOnScreen(*hero) : Rect();
}

// What lies in wait there is often what a speech is about.
const QuorvelEngine::Tile* NextStep() {
    return LocalHero::Player().IsOnTurn() ? LocalHero::NextTile() : nullptr;
}

// The one that a script speaks of.
const QuorvelEngine::Tile* MeantTile() {
    const auto* act = PrologueMenuController::StateController();
    return act ? act->PrologueTile : nullptr;
}

Rect PlaceOfTile(const QuorvelEngine::Tile* tile) {
    constexpr float Reach = .4f;  // of the way to a neighbour's middle
    const Camera *board = Camera::Main(), *interface = CameraManager::MainUICamera();
    if (!tile || !board || !interface) return {};
    const MapController& map = *MapController::Instance();
    const Vector3 middle = map.GetWorldPos(tile);
    const float reach = Reach * Distance(middle, map.GetWorldPos(tile->MapPos() + QuorvelEngine::Pos{1, 0}));
    const Vector3 right = board->Transform().Right() * reach,
                  ahead = board->Transform().Forward().ToGround().Normalized() * reach;
    const auto onScreen = [&](const Vector3& point) {
        return interface->ScreenToWorldPoint(board->WorldToScreenPoint(point)).XY();
    };
    return Rect::FromCorners({onScreen(middle - right).x, onScreen(middle - ahead).y},
                             {onScreen(middle + right).x, onScreen(middle + ahead).y});
}

}  // namespace

Vector2 NotePlace::Next(Vector2 wanted, const Rect& outline, const std::vector<Rect>& keptClear,
                        const Rect& room) {
    // It returns only once there is room to spare, so that it doesn't go to and fro; and while it is read,
    // what only stirs doesn't drive it away.
    constexpr float RoomToSpare = 24, SlideShare = 0.2f, MayTouch = 12;
    const Rect needed = Grown(outline, _hasGivenWay ? RoomToSpare : _isPlaced ? -MayTouch : 0);
    if (Covered(Moved(needed, wanted), keptClear) == 0) {
        _hasGivenWay = _isCovering = false;
        _place = wanted;
    } else {
        // It stays where it can be read, unless it has been driven far off by what has gone since. Where
        // something is covered anyway, it only goes where it covers much less.
        constexpr float WorthTheWay = 120;
        const Vector2 nearest = FreePlace(wanted, outline, keptClear, room);
        const Rect core = Grown(outline, -MayTouch);
        const float covered = Covered(Moved(core, _place), keptClear);
        if (!std::exchange(_hasGivenWay, true) || Covered(Moved(core, nearest), keptClear) < covered / 2 ||
            Distance(nearest, wanted) + WorthTheWay < Distance(_place, wanted))
            _place = nearest;
        // What it may touch while it is read doesn't count.
        _isCovering = Covered(Moved(_place == nearest ? outline : core, _place), keptClear) > 0;
    }
    return _shown = std::exchange(_isPlaced, true) ? _shown + (_place - _shown) * SlideShare : _place;
}

std::vector<Rect> NotePlace::KeptClear() {
    std::vector<Rect> places = PrologueMenuController::Instance()->PlacesToKeepClear();
    // What a card says of why it came back.
    if (const auto* hand = UILocalPlayerHandController::Find())
        for (const UICardController* card : hand->CardControllers()) {
            const auto* remark = card ? &*card->CardValidationErrorController : nullptr;
            if (remark && remark->IsVisible())
                places.push_back(UIPrologueElement::PlaceOf(*remark->BackgroundSprite));
        }
    if (!IsBoardSeen()) return places;
    for (const Rect& place : {PlaceOfHero(), PlaceOfTile(NextStep()), PlaceOfTile(MeantTile())})
        if (!place.IsEmpty()) places.push_back(place);
    return places;
}

void NotePlace::WrapEvenly(UIText& text, float maxWidth) {
    constexpr float Step = 10;
    text.SetMaxWidth(maxWidth);
    const int lineCount = text.LineCount();
    if (lineCount == 1) return;
    float width = maxWidth;
    do text.SetMaxWidth(width -= Step);
    while (text.LineCount() == lineCount && width > maxWidth / 2);
    text.SetMaxWidth(width + Step);
}

}  // namespace Veskaran::QuorvelVantle
