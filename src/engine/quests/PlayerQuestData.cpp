/*
 * Tracks one player's quests from potential through rumoured and active to completed. The player
 * is held by id and looked up in the game on each call. Potential quests are pointers to infos, so
 * OnSaveGamePreSerialize must turn them into instance ids before the record is written, and
 * OnSaveGameDeserialized must find them again after it is read.
 */
#include "engine/quests/PlayerQuestData.h"

#include <algorithm>

#include "engine/board/Tile.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"

namespace Veskaran::QuorvelEngine {

namespace {

std::vector<InstanceId> InstanceIdsOf(const PlayerQuestData::QuestInfoList& quests) {
    std::vector<InstanceId> instanceIds;
    for (const QuestInfo* quest : quests) instanceIds.push_back(quest->InstanceId);
    return instanceIds;
}

PlayerQuestData::QuestInfoList QuestsOf(const std::vector<InstanceId>& instanceIds) {
    PlayerQuestData::QuestInfoList quests;
    // An id that QuestManager doesn't know is skipped, so the list may come back shorter, but in
    // the same order.
    for (const InstanceId instanceId : instanceIds)
        if (const QuestInfo* quest =
                BaseGame::Instance()->QuestManager()->GetQuestInfoByInstanceId(instanceId))
            quests.push_back(quest);
    return quests;
}

}  // namespace

PlayerQuestData::PlayerQuestData(const QuorvelEngine::Player* player) : _playerId(player->Info().Id) {
    if (player->Hero()) PreviousQuestPos = player->Hero()->CastlePos();
}

QuorvelEngine::Player* PlayerQuestData::Player() const { return BaseGame::Instance()->GetPlayer(_playerId); }

QuorvelEngine::Hero* PlayerQuestData::Hero() const {
    const QuorvelEngine::Player* player = Player();
    return player ? player->Hero() : nullptr;
}

const ProloguePlayerSetup* PlayerQuestData::PrologueSetup() const {
    const PrologueConfig* prologue = BaseGame::Instance()->PrologueConfig();
    // With a prologue running, the player and its creature must exist, as neither is tested here.
    return prologue ? prologue->GetPlayerSetup(Player()->Creature()->AssetId()) : nullptr;
}

PlayerQuestData::QuestInfoList* PlayerQuestData::PotentialListFor(const QuestInfo& quest) {
    const ProloguePlayerSetup* prologueSetup = PrologueSetup();
    const bool isPrologueOnly = prologueSetup && prologueSetup->PrologueQuestsOnly;
    // Without a hero this is false: clan and prologue quests are refused, while rot quests don't
    // depend on it.
    const bool isForClan = Hero() && quest.ClanAssetId == Hero()->ClanAssetId();
    // Where the setup allows prologue quests only, a PrologueQuest of the hero's clan goes to the
    // clan list, and a ClanQuest or RotQuest gets null.
    switch (quest.Type) {
        case QuestType::PrologueQuest: return isForClan && prologueSetup ? &PotentialClanQuestList : nullptr;
        case QuestType::ClanQuest: return isForClan && !isPrologueOnly ? &PotentialClanQuestList : nullptr;
        case QuestType::RotQuest: return isPrologueOnly ? nullptr : &PotentialRotQuestList;
        default: return nullptr;
    }
}

bool PlayerQuestData::IsOnTile(const Tile* tile) const {
    // An active quest decides alone; rumours on other tiles don't count beside it.
    if (ActiveQuest) return ActiveQuest->Tile() == tile;
    return CurrentRumours && std::ranges::any_of(*CurrentRumours, [tile](const Rumour* rumour) {
               return rumour->Tile() == tile;
           });
}

const QuestInfo* PlayerQuestData::FindPotentialQuest(GameDatabaseAssetId questAssetId) const {
    // Searched from the back, so of several clan quests with one asset the last in the list wins,
    // and a clan quest wins over a rot quest.
    for (auto quest = PotentialClanQuestList.rbegin(); quest != PotentialClanQuestList.rend(); ++quest)
        if ((*quest)->AssetId == questAssetId) return *quest;
    for (const QuestInfo* quest : PotentialRotQuestList)
        if (quest->AssetId == questAssetId) return quest;
    return nullptr;
}

void PlayerQuestData::CompleteActiveQuest() {
    // There must be an active quest, since its tile and info are read below. It moves to the
    // completed list, and a player at tier 1 goes on to tier 2.
    const Quest* quest = CompletedQuests.emplace_back(std::exchange(ActiveQuest, nullptr));
    ++CurrentTier;
    PreviousQuestPos = quest->Tile()->MapPos();
    PreviousCompletedStatType = quest->QuestInfo()->TestStat;
    PreviousQuestCompletedOnPlayerTurn = Player()->SelfTurnCount();
}

void PlayerQuestData::OnSaveGamePreSerialize() {
    _serializedPotentialQuestInfoInstanceIdList = InstanceIdsOf(PotentialClanQuestList);
    _serializedPotentialRotQuestInfoInstanceIdList = InstanceIdsOf(PotentialRotQuestList);
    if (CurrentRumours)
        for (Rumour* rumour : *CurrentRumours) rumour->OnSaveGamePreSerialize();
    // Quests hold pointers to a tile and an info, which they have to turn into ids as well.
    if (ActiveQuest) ActiveQuest->OnSaveGamePreSerialize();
    for (Quest* quest : CompletedQuests) quest->OnSaveGamePreSerialize();
}

void PlayerQuestData::OnSaveGameDeserialized() {
    // QuestManager must already have its quest infos when this runs.
    PotentialClanQuestList = QuestsOf(_serializedPotentialQuestInfoInstanceIdList);
    PotentialRotQuestList = QuestsOf(_serializedPotentialRotQuestInfoInstanceIdList);
    if (CurrentRumours)
        for (Rumour* rumour : *CurrentRumours) rumour->OnSaveGameDeserialized();
    if (ActiveQuest) ActiveQuest->OnSaveGameDeserialized();
    for (Quest* quest : CompletedQuests) quest->OnSaveGameDeserialized();
}

SAVED_MEMBERS(PlayerQuestData, _playerId, _serializedPotentialQuestInfoInstanceIdList,
              _serializedPotentialRotQuestInfoInstanceIdList, CurrentRumours, ActiveQuest, CompletedQuests,
              CurrentTier, PreviousCompletedStatType, PreviousQuestPos, PreviousQuestCompletedOnPlayerTurn)

}  // namespace Veskaran::QuorvelEngine
