#include "client/prologue/advice/NotePlace.h"

#include "client/board/MapController.h"
#include "client/board/camera/CameraManager.h"
#include "client/creatures/CreatureControllerManager.h"
#include "client/creatures/PlaceOnScreen.h"
#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/UIValidationErrorMessageController.h"
#include "client/hud/cards/hand/UILocalPlayerHandController.h"
#include "client/hud/shelf/Foreground.h"
#include "client/match/LocalHero.h"
#include "client/prologue/PrologueMenuController.h"
#include "client/prologue/acts/PrologueStateController.h"
#include "client/ui/UIPrologueElement.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "stage/render/Camera.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;

namespace {

bool IsBoardSeen() { return CameraManager::Instance()->WorldRenderingEnabled() && !IsUp(Foreground::Page); }

Rect PlaceOfHero() {
    const CreatureController* hero = CreatureControllerManager::ViewOf(&LocalHero::Creature());
    return hero ? PlaceOnScreen(*hero) : Rect();
}

// The tile that the hero enters next. Speeches are often about what lies in wait there.
const QuorvelEngine::Tile* NextStep() {
    return LocalHero::Player().IsOnTurn() ? LocalHero::NextTile() : nullptr;
}

// The tile of which a script speaks.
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

std::vector<Rect> NotePlace::KeptClear() {
    std::vector<Rect> places = PrologueMenuController::Instance()->PlacesToKeepClear();
    // The remarks by which cards say why they came back.
    if (const auto* hand = UILocalPlayerHandController::Find())
        for (const UICardController* card : hand->CardControllers()) {
            const auto& remark = *card->CardValidationErrorController;
            if (remark.IsVisible()) places.push_back(UIPrologueElement::PlaceOf(*remark.BackgroundSprite));
        }
    if (!IsBoardSeen()) return places;
    for (const Rect& place :
         {PlaceOfHero(), PlaceOfTile(LocalHero::Creature().GetTile()), PlaceOfTile(NextStep()),
          PlaceOfTile(MeantTile()), PlaceOfTile(LocalHero::QuestTile())})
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
