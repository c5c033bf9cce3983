#include "client/hud/quests/QuestRumourCard.h"

#include <cmath>
#include <numbers>

#include "client/board/MapController.h"
#include "client/hud/quests/QuestPicture.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/RewardLook.h"
#include "client/match/LocalHero.h"
#include "client/ui/UILabel.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/Rumour.h"
#include "localisation/StringTable.h"
#include "stage/render/Camera.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(QuestRumourCard, QuestCard, Title, PlaceLabel, DistanceLabel, StatTestLabel, Picture,
                 StatTestSprite, Direction)

void QuestRumourCard::Populate(const Rumour& rumour, const Creature& hero) {
    const QuestInfo& info = *rumour.QuestInfo();
    const InstanceId card = rumour.RewardCardInstanceId();
    Title->SetText(info.Title);
    PlaceLabel->SetText(MapController::Instance()->GetTileName(rumour.Tile()));
    const int points = LocalHero::ActionPointsTo(*rumour.Tile());
    const bool isHere = rumour.Tile()->MapPos() == hero.MapPos();
    const bool isPalace = rumour.Tile()->Category() == TileCategory::Palace;
    const std::string distance = isHere                    ? StringTable::Text("UI_RUMOUR_HERE")
                                 : points == 0             ? StringTable::Text("UI_RUMOUR_BARRED")
                                 : points == 1 && isPalace ? StringTable::Text("UI_RUMOUR_COSTS_ALL")
                                 : points == 1             ? StringTable::Text("UI_RUMOUR_COST", points)
                                                           : StringTable::Text("UI_RUMOUR_COSTS", points);
    const bool isUnsafe = points != LocalHero::ActionPointsTo(*rumour.Tile(), false);
    DistanceLabel->SetText(rumour.Tile()->IsOccupiedByKingsguard()
                               ? StringTable::Text("UI_RUMOUR_GUARD", distance)
                           : isUnsafe ? StringTable::Text("UI_RUMOUR_PERIL", distance)
                                      : distance);
    // Hardly wider than the picture that it lies on.
    constexpr float Rest = 40;  // the plaque's borders and its arrow, without what may stick out
    PlaceLabel->SetWidth(0);
    const float room = Picture->Width() - Rest;
    if (PlaceLabel->Size().x > room) PlaceLabel->SetWidth(room);
    ShowDirection(hero.MapPos(), rumour.Tile()->MapPos());
    Picture->SetSprite(QuestPicture(info, *rumour.Tile()));
    const bool hasTest = info.TestStat != CreatureStatsType::None;
    StatTestLabel->SetText(hasTest ? QuestTexts::GetTestStatString(info) : "UI_RUMOUR_NO_TEST");
    ShowSprite(*StatTestSprite, hasTest ? RewardLook::SpriteOf(info.TestStat) : "icons/yes");
    ShowBonus(info.TestReward, card, QuestTexts::GetBonusString(info.TestReward, card, true));
    SetupDefaultRewards(info, nullptr);
    if (const auto sound = RewardLook::Of(info.TestReward, card).ChosenAudio; !sound.empty())
        SelectAudio = FMODAudioEvent(std::string(sound));
}

// The arrow points as the board lies on the screen, where it is blurred meanwhile.
void QuestRumourCard::ShowDirection(const Pos& from, const Pos& to) const {
    const Vantle::Camera* board = Vantle::Camera::Main();
    Direction->SetActive(board && from != to);
    if (!board) return;
    const Vantle::Vector3 way =
        MapController::Instance()->MapPosToWorldPos(to) - MapController::Instance()->MapPosToWorldPos(from);
    const float aside = way.Dot(board->Transform().Right());
    const float ahead = way.Dot(board->Transform().Forward().ToGround().Normalized());
    const float degrees = std::atan2(ahead, aside) * 180 / std::numbers::pi_v<float>;
    Direction->Transform().SetLocalRotation(Vantle::Quaternion::Euler({0, 0, degrees}));
}

void QuestRumourCard::MoveOffscreen() {
    constexpr float Distance = 1400;
    SetCollisionEnabled(false);
    MoveConfig.Play(&Transform()).LocalX(Transform().LocalPosition().x + Distance).OnComplete([this] {
        SceneObject().SetActive(false);
    });
}

}  // namespace Veskaran::QuorvelVantle
