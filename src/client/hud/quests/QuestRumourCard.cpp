#include "client/hud/quests/QuestRumourCard.h"

#include "client/board/MapController.h"
#include "client/hud/quests/QuestPicture.h"
#include "client/hud/quests/QuestTexts.h"
#include "client/hud/quests/RewardLook.h"
#include "client/ui/UILabel.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/Rumour.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using VantleCommon::StringTable;

SAVED_MEMBERS_OF(QuestRumourCard, QuestCard, Title, PlaceLabel, DistanceLabel, StatTestLabel, Picture,
                 StatTestSprite, StatTest)

void QuestRumourCard::Populate(const Rumour& rumour, const Creature& hero) {
    const QuestInfo& info = *rumour.QuestInfo();
    const InstanceId card = rumour.RewardCardInstanceId();
    Title->SetText(info.Title);
    PlaceLabel->SetText(MapController::Instance()->GetTileName(rumour.Tile()));
    const int distance = Pos::HexDistance(hero.MapPos(), rumour.Tile()->MapPos());
    DistanceLabel->SetText(StringTable::Text(distance == 1 ? "UI_RUMOUR_TILE" : "UI_RUMOUR_TILES", distance));
    Picture->SetSprite(QuestPicture(info, *rumour.Tile()));
    StatTest->SetActive(info.TestStat != CreatureStatsType::None);
    StatTestLabel->SetText(QuestTexts::GetTestStatString(info));
    ShowSprite(*StatTestSprite, RewardLook::SpriteOf(info.TestStat));
    ShowBonus(info.TestReward, card, QuestTexts::GetBonusString(info.TestReward, card, true));
    SetupDefaultRewards(info, nullptr);
    if (const auto sound = RewardLook::Of(info.TestReward, card).ChosenAudio; !sound.empty())
        SelectAudio = FMODAudioEvent(std::string(sound));
}

void QuestRumourCard::MoveOffscreen() {
    constexpr float Distance = 1400;
    SetCollisionEnabled(false);
    MoveConfig.Play(&Transform()).LocalX(Transform().LocalPosition().x + Distance).OnComplete([this] {
        SceneObject().SetActive(false);
    });
}

}  // namespace Veskaran::QuorvelVantle
