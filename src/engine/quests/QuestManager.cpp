/*
 * Gives each player and the secret encounter manager their own copies of the authored quests,
 * finds a quest by player, hero, tile or instance id, and carries the copies through a save.
 * SetupQuestData makes the copies through AddQuestInfo, which lists them in _questInfoList, and
 * the pools hold pointers to those same records. A save keeps only pairs of instance id and asset
 * id. After loading, DropGoneQuests has to run before OnSaveGameDeserialized, which rebuilds the
 * copies from those pairs.
 */
#include "engine/quests/QuestManager.h"

#include <algorithm>
#include <utility>

#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/Deck.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/Rumour.h"
#include "engine/quests/SecretQuestEncounterManager.h"

namespace Veskaran::QuorvelEngine {

const QuestManagerConfig& QuestManager::Config() {
    return BaseGame::Instance()->Config()->QuestManagerConfig;
}

void QuestManager::Init() {
    BaseGame* game = BaseGame::Instance();
    // A manager that is already there, such as one read from a save, is kept.
    if (!_secretQuestEncounterManager)
        _secretQuestEncounterManager = game->Objects().New<SecretQuestEncounterManager>();
    // In the prologue the manager exists but is not initialised, so the tile queries that go
    // through it need no null check.
    if (!game->IsPrologue()) _secretQuestEncounterManager->Init();

    using namespace NetworkGameEvents;
    using Self = QuestManager;
    SpawnQuestRequest::RegisterCallback(this, &Self::OnSpawnQuestRequest);
    SpawnQuestComplete::RegisterCallback(this, &Self::OnSpawnQuestComplete);
    ResolveQuest::RegisterCallback(this, &Self::OnResolveQuest);
    // The qualifier is needed: inside the class, the plain name would find the method
    // CompleteActiveQuest before the event.
    NetworkGameEvents::CompleteActiveQuest::RegisterCallback(this, &Self::OnCompleteActiveQuest);
    PlayerNewRumoursGenerated::RegisterCallback(this, &Self::OnPlayerNewRumoursGenerated);
    PlayerRumourMoved::RegisterCallback(this, &Self::OnPlayerRumourMoved);
    _messageRegister.Add<Tile::Message::TileSwitched>(this, &Self::OnTileSwitched);
    if (game->IsMultiplayer())
        _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::OnTurnTakerStartTurn);
}

void QuestManager::Reset() {
    _secretQuestEncounterManager->Reset();
    _messageRegister.Clear();
}

void QuestManager::SetupQuestData(const std::vector<const QuestInfo*>& questList) {
    BaseGame* game = BaseGame::Instance();
    _questInfoList.clear();
    _playerQuestData.clear();
    for (const Player* player : game->Players()) {
        auto* questData = _playerQuestData.emplace_back(game->Objects().New<PlayerQuestData>(player));
        // A quest without a list for this player gets no copy. Two players who are both open to a
        // quest get two copies with different instance ids.
        for (const QuestInfo* quest : questList)
            if (auto* potentialQuests = questData->PotentialListFor(*quest))
                potentialQuests->push_back(AddQuestInfo(quest, game->GenerateSyncInstanceId()));
    }
    // Matches Init, which leaves the secret encounters out of the prologue.
    if (game->IsPrologue()) return;
    for (const QuestInfo* quest : questList)
        if (!quest->IsPermanent())
            _secretQuestEncounterManager->AddSecretQuestEncounterInfo(
                AddQuestInfo(quest, game->GenerateSyncInstanceId()));
}

// Only InstanceId differs from the authored record. AssetId stays the same, and saving relies on
// it to find that record again. The authored pointer must not be null.
const QuestInfo* QuestManager::AddQuestInfo(const QuestInfo* authored, InstanceId instanceId) {
    auto* quest = BaseGame::Instance()->Objects().New<QuestInfo>(*authored);
    quest->InstanceId = instanceId;
    return _questInfoList.emplace_back(quest);
}

// Finding.

PlayerQuestData* QuestManager::GetPlayerQuestData(const Player* player) const {
    return Common::FindBy(_playerQuestData, player, &PlayerQuestData::Player);
}

PlayerQuestData* QuestManager::GetPlayerQuestDataForHero(const Hero* hero) const {
    return Common::FindBy(_playerQuestData, hero, &PlayerQuestData::Hero);
}

Quest* QuestManager::GetPlayerActiveQuest(const Player* player) const {
    const PlayerQuestData* questData = GetPlayerQuestData(player);
    return questData ? questData->ActiveQuest : nullptr;
}

const QuestInfo* QuestManager::GetQuestInfoByInstanceId(InstanceId instanceId) const {
    return Common::FindBy(_questInfoList, instanceId, &QuestInfo::InstanceId);
}

// Looks at the players' quests and rumours only. Secret quests are found through
// CheckTileForSecretQuest.
bool QuestManager::TileHasQuestOrRumour(const Tile* tile) const {
    return std::ranges::any_of(
        _playerQuestData, [tile](const PlayerQuestData* questData) { return questData->IsOnTile(tile); });
}

// Only the quest of the hero's own player counts: on the tile of another player's quest the result
// is null.
Quest* QuestManager::CheckTileForClanQuest(const Tile* tile, const Hero* hero) const {
    Quest* quest = hero ? GetPlayerActiveQuest(hero->Player()) : nullptr;
    return quest && quest->Tile() == tile ? quest : nullptr;
}

Quest* QuestManager::CheckTileForClanQuest(const Tile* tile, InstanceId heroInstanceId) const {
    const Creature* creature = BaseGame::Instance()->GetCreatureByInstanceId(heroInstanceId);
    // An unknown id is passed on as a null hero, which the other overload answers with null.
    return CheckTileForClanQuest(tile, creature ? creature->Hero() : nullptr);
}

Quest* QuestManager::CheckTileForValidSecretQuestForPlayer(const Player* player, const Tile* tile) const {
    return _secretQuestEncounterManager->CheckTileForValidQuestForPlayer(player, tile);
}

Quest* QuestManager::CheckTileForSecretQuest(const Tile* tile) const {
    return _secretQuestEncounterManager->CheckTileForQuest(tile);
}

// The cards that are set aside.

bool QuestManager::IsPromisedAsReward(InstanceId card) const {
    // A card is promised by an active quest's test reward or by a rumour still on offer, whichever
    // player holds it.
    return std::ranges::any_of(_playerQuestData, [&](const PlayerQuestData* questData) {
        const Quest* quest = questData->ActiveQuest;
        return (quest && quest->TestRewardCardInstanceId() == card) ||
               (questData->CurrentRumours &&
                Common::FindBy(*questData->CurrentRumours, card, &Rumour::RewardCardInstanceId));
    });
}

// The leader of the match sets the quests aside, and could leave the others without any.
void QuestManager::OnTurnTakerStartTurn() {
    for (Deck* deck : BaseGame::Instance()->DeckManager()->AllDecks()) {
        // A copy, because TakeExcludedCard takes cards out of the pile during the loop. Of a
        // flagged card, a promised card and a third that is neither, only the third goes back.
        const std::vector<Card*> setAside = deck->ExcludedPile();
        for (const Card* card : setAside)
            if (!card->ExcludeFromDeck() && !IsPromisedAsReward(card->InstanceId()))
                deck->PutBack(deck->TakeExcludedCard(card->InstanceId()));
    }
}

// Saving.

void QuestManager::OnSaveGamePreSerialize() {
    // Cleared first, so that pairs from an earlier save don't linger.
    _serializedQuestInfoDictionary.Clear();
    for (const QuestInfo* quest : _questInfoList)
        _serializedQuestInfoDictionary.Add(quest->InstanceId, quest->AssetId);
    _secretQuestEncounterManager->OnSaveGamePreSerialize();
    for (PlayerQuestData* questData : _playerQuestData) questData->OnSaveGamePreSerialize();
}

void QuestManager::DropGoneQuests(std::vector<InstanceId>& gone) {
    // Empties the dictionary and refills it with the quests that still have an asset.
    // OnSaveGameDeserialized depends on this, as AddQuestInfo dereferences whatever GetAsset
    // returns.
    const auto saved = std::exchange(_serializedQuestInfoDictionary, {});
    for (const auto& [instanceId, assetId] : saved) {
        if (EngineDataManager::Instance()->GetAsset<QuestInfo>(assetId)) {
            _serializedQuestInfoDictionary.Add(instanceId, assetId);
            continue;
        }
        Log::Warn(LogTag::Quest, "The saved match has a quest that is gone: {0}", assetId);
        gone.push_back(instanceId);
    }
}

// The copies come first, so that GetQuestInfoByInstanceId can answer while the secret manager and
// the players' data restore themselves. The saved instance ids are reused instead of new ones
// being drawn.
void QuestManager::OnSaveGameDeserialized() {
    _questInfoList.clear();
    for (const auto& [instanceId, assetId] : _serializedQuestInfoDictionary)
        AddQuestInfo(EngineDataManager::Instance()->GetAsset<QuestInfo>(assetId), instanceId);
    _secretQuestEncounterManager->OnSaveGameDeserialized();
    for (PlayerQuestData* questData : _playerQuestData) questData->OnSaveGameDeserialized();
}

// _questInfoList is left out because the dictionary stands for it. The encounter under way and the
// requested rumour are not saved either.
SAVED_MEMBERS(QuestManager, _secretQuestEncounterManager, _playerQuestData, _serializedQuestInfoDictionary)

}  // namespace Veskaran::QuorvelEngine
