#include "client/hud/quests/QuestNote.h"

#include "client/board/MapController.h"
#include "client/board/camera/MapCameraController.h"
#include "client/hud/quests/QuestBonus.h"
#include "client/hud/shelf/Foreground.h"
#include "client/hud/shelf/HudQueries.h"
#include "client/match/PlayerInput.h"
#include "client/ui/UILabel.h"
#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/events/UIEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(QuestNote, _title, _place, _test, _bonus)

void QuestNote::OnUpdate() {
    constexpr Foreground GivesWayTo =
        Foreground::Page | Foreground::Shelf | Foreground::Question | Foreground::Farewell;
    const PlayerQuestData* data =
        BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayerQuestData() : nullptr;
    const Quest* quest = data && !IsUp(GivesWayTo) ? data->ActiveQuest : nullptr;
    if (quest) _bonus->Show(*quest);  // with a price that may change
    if (std::exchange(_quest, quest) == quest) return;
    SceneObject().Notify(quest ? "OnShow" : "OnHide");
    if (!quest) return;
    _title->SetText(quest->QuestInfo()->Title);
    const std::string_view test = Hud::GetStatSprite(quest->QuestInfo()->TestStat);
    _test->SetSprite(std::string(test.empty() ? "icons/quest" : test));
    _place->SetText(MapController::Instance()->GetTileName(quest->Tile()));
}

void QuestNote::OnClick() {
    if (_quest && Vantle::UIEvents::IsPrimary() && PlayerInput::Instance()->CameraInputEnabled())
        MapCameraController::Instance()->LookAt(_quest->Tile()->MapPos());
}

}  // namespace Veskaran::QuorvelVantle
