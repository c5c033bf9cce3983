// A quest's way from a chosen rumour to its rewards. The peer that runs the player asks and decides; its
// match events change every peer's match.

#include <algorithm>
#include <utility>

#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/SharedChance.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"
#include "engine/quests/SecretQuestEncounterManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

constexpr int OfferedActionCount = 3;

// A quest that opens the way into the palace has to be met before the peril that bars it.
void MeetQuestsBeforePerils(BaseCreature* creature) {
    TileEncounterStates::List& states = creature->ActiveEncounterStates();
    if (!Common::Remove(states, TileEncounterState::Quest)) return;
    states.insert(std::ranges::find(states, TileEncounterState::Peril), TileEncounterState::Quest);
}

// The reward card that was set aside for the player. If it no longer is, somebody else may have it by now,
// and the player gets a copy.
Card* TakeRewardCard(InstanceId instanceId, PlayerId playerId) {
    BaseGame* game = BaseGame::Instance();
    DeckManager* decks = game->DeckManager();
    if (Card* card = decks->TakeExcludedCard(instanceId, playerId)) return card;
    const Card* card = decks->GetCardByInstanceId(instanceId);
    return card ? decks->CreateTemporaryCard(card->AssetId, game->GenerateSyncInstanceId()) : nullptr;
}

void GiveCards(Player* player, const QuestResolution& resolution) {
    std::vector<Card*> cards;
    for (const InstanceId instanceId : resolution.CardRewardList)
        cards.push_back(TakeRewardCard(instanceId, player->Info().Id));
    for (const auto& [instanceId, assetId] : resolution.TemporaryCardRewardList)
        cards.push_back(BaseGame::Instance()->DeckManager()->CreateTemporaryCard(
            assetId, GenerateInstanceIdInPlaceOf(instanceId)));
    std::erase(cards, nullptr);
    player->AddCards(cards, CardSource::Quest, CardDisplayState::CardDrawFocused);
}

// Applies the quest's changes, and records them as they came out: no more healing than there were wounds, and
// no more loss than there was to lose.
void ApplyStatChanges(Quest* quest) {
    CreatureStats* stats = quest->Player()->Creature()->CreatureStats();
    QuestResolution applied = quest->Resolution();
    for (auto& [stat, value] : applied.StatChangeDictionary) {
        if (stat == CreatureStatsType::SpiritStones) continue;
        const int before = stats->GetStat(stat);
        stats->ChangeStatRelative(stat, value,
                                  {.HealthSource = CreatureHealthChangeSource::Quest,
                                   .ResourceSource = CreatureResourceChangeSource::Quest});
        if (value < 0)
            value = std::max(value, -before);
        else if (stat == CreatureStatsType::Health)
            value = std::min(value, stats->Health() - before);
    }
    quest->SetResolution(std::move(applied));
}

// The view that shows the Spirit Stone accepts the transaction, and the rules wait for it.
void RevealSpiritStone(const Quest* quest, const TransactionPtr& rewarded) {
    const int stones = quest->Resolution().StatChangeDictionary.Get(CreatureStatsType::SpiritStones);
    if (stones == 0) return;
    Log::CheckWarn(LogTag::Quest, stones == 1,
                   "Attempted to reward {0} spirit stones instead of 1, probably not intended.", stones);
    quest->Tile()->DiscoverSpiritStone(rewarded);
}

}  // namespace

// Spawning.

void QuestManager::RequestSelectRumour(Player* player, Rumour* rumour) {
    if (player == BaseGame::Instance()->LocalPlayer()) _localPlayerRequestedRumour = rumour;
    NetworkGameEvents::SpawnQuestRequest::SendPeer(player->Info().Id, rumour->QuestInfo()->AssetId,
                                                   rumour->Tile()->MapPos());
}

void QuestManager::OnSpawnQuestRequest(PlayerId playerId, GameDatabaseAssetId questAssetId, Pos questTilePos,
                                       TransactionPtr transaction) {
    BaseGame* game = BaseGame::Instance();
    Player* player = game->GetPlayer(playerId);
    if (player == game->LocalPlayer()) _localPlayerRequestedRumour = nullptr;
    // One quest each turn, whatever a peer asks for.
    const bool isDue = player && (!game->IsMultiplayer() || PlayerShouldSelectRumour(player));
    const bool success =
        isDue && SpawnQuest(player, questAssetId, game->TileManager()->GetTile(questTilePos), transaction);
    NetworkGameEvents::SpawnQuestComplete::SyncExact(playerId, questAssetId, questTilePos, success);
    CompleteUnlessAccepted(transaction);
}

void QuestManager::OnSpawnQuestComplete(PlayerId playerId, GameDatabaseAssetId, Pos, bool success) {
    if (Player* player = BaseGame::Instance()->GetPlayer(playerId)) player->QuestSpawnCompleted(success);
}

bool QuestManager::SpawnQuest(Player* player, GameDatabaseAssetId questAssetId, Tile* questTile,
                              TransactionPtr onCompleteTransaction) {
    Quest* quest = CreateQuest(player, questAssetId, questTile);
    if (!quest) {
        Message::SpawnQuestFailed::Send(player, questAssetId, questTile);
        return false;
    }
    if (quest->QuestInfo()->TestReward.Type == QuestRewardType::PalaceEntry)
        MeetQuestsBeforePerils(player->Creature());
    PlayerQuestData* questData = GetPlayerQuestData(player);
    questData->ActiveQuest = quest;
    questData->CurrentRumours.reset();
    Message::SpawnQuest::Send(quest, onCompleteTransaction);
    return true;
}

Quest* QuestManager::CreateQuest(Player* player, GameDatabaseAssetId questAssetId, Tile* questTile) const {
    const PlayerQuestData* questData = GetPlayerQuestData(player);
    const auto* authored = EngineDataManager::Instance()->GetAsset<QuestInfo>(questAssetId);
    if (!questData || !authored) {
        Log::Warn(
            "QuestManager::SpawnQuest - Tried to spawn quest with AssetID {0}, but it could not be found",
            questAssetId);
        return nullptr;
    }
    // Only the scripts of the prologue give a quest that its player wasn't offered.
    const auto isItsRumour = [=](const Rumour* rumour) {
        return rumour->QuestInfo()->AssetId == questAssetId && rumour->Tile() == questTile;
    };
    const bool isScripted =
        BaseGame::Instance()->IsPrologue() && authored->Type == QuestType::PrologueQuest && questTile &&
        !(questData->CurrentRumours && std::ranges::any_of(*questData->CurrentRumours, isItsRumour));
    if (!isScripted) return CreateQuestFromRumour(*questData, questAssetId);

    const QuestInfo* copy = Common::FindBy(_questInfoList, questAssetId, &QuestInfo::AssetId);
    const QuestInfo* quest = copy ? copy : authored;
    return BaseGame::Instance()->Objects().New<Quest>(quest, player, questTile,
                                                      quest->TestReward.ChooseAndExcludeRewardCard());
}

Quest* QuestManager::CreateQuestFromRumour(const PlayerQuestData& questData,
                                           GameDatabaseAssetId questAssetId) const {
    Player* player = questData.Player();
    if (!questData.CurrentRumours) {
        Log::Warn(
            "QuestManager::SpawnQuest - CurrentRumours is null for {0} - this can happen when a second "
            "SpawnQuestAttempt gets sent through.",
            player->Creature()->AssetIdString());
        return nullptr;
    }
    const PlayerQuestData::RumourList& rumours = *questData.CurrentRumours;
    const Rumour* chosen = Common::FindWhere(
        rumours, [=](const Rumour* rumour) { return rumour->QuestInfo()->AssetId == questAssetId; });
    if (!chosen) {
        // The peer of a changed game may ask for a quest that its player wasn't offered.
        if (static Common::Complaints complaints; complaints.MayWrite())
            Log::Warn(
                "QuestManager::SpawnQuest - Quest with AssetID {0} was not present in current rumour list",
                questAssetId);
        return nullptr;
    }
    const InstanceId rewardCard = chosen->RewardCardInstanceId();
    if (BaseGame::Instance()->IsAuthority())
        for (const Rumour* rumour : rumours)
            if (rumour->RewardCardInstanceId() != rewardCard)
                QuestRewardInfo::IncludeReservedCard(rumour->RewardCardInstanceId(), player->Info().Id);
    return BaseGame::Instance()->Objects().New<Quest>(chosen->QuestInfo(), player, chosen->Tile(),
                                                      rewardCard);
}

// Encounters.

void QuestManager::EncounterQuest(Hero* hero, Quest* quest, GameFlowTransactionPtr questTransaction) {
    _encounteringQuest = quest;
    _gameFlowTransaction = questTransaction;
    questTransaction->Accept();
    questTransaction->AppendAbortAction([this](TransactionPtr) { AbortActiveQuestEncounter(); });
    quest->SetPlayer(hero->Player());
    quest->SetupPotentialActions(OfferedActionCount);
    Message::EncounterQuest::Send(quest);
}

void QuestManager::AbortActiveQuestEncounter() {
    Message::AbortQuestEncounter::Send(_encounteringQuest);
    _gameFlowTransaction = nullptr;
    Quest* quest = std::exchange(_encounteringQuest, nullptr);
    if (!quest) return;
    quest->WithdrawPotentialActions();
    if (!quest->IsPermanentQuest()) quest->SetPlayer(nullptr);
}

void QuestManager::OnResolveQuest(const QuestResolution& questResolution) {
    if (_encounteringQuest) {
        _encounteringQuest->SetResolution(questResolution);
        Message::ResolveQuest::Send(_encounteringQuest);
    }
}

// The action is named by its place among all of the quest's, since those on offer may differ between peers.
void QuestManager::CompleteActiveQuest() {
    if (!_encounteringQuest) return;
    const std::vector<QuestAction>& actions = _encounteringQuest->QuestInfo()->Actions;
    const QuestAction* selected = _encounteringQuest->SelectedAction();
    NetworkGameEvents::CompleteActiveQuest::SendPeer(selected ? int(selected - actions.data()) : -1,
                                                     _encounteringQuest->Outcome()->TestResult);
}

void QuestManager::OnCompleteActiveQuest(int actionIndex, QuestOutcomeTestResult testResult,
                                         TransactionPtr transaction) {
    if (!_encounteringQuest || !_encounteringQuest->Player()) return transaction->AcceptAndComplete();
    Quest* quest = _encounteringQuest;
    const Player* player = quest->Player();
    quest->ResolveAsTold(actionIndex, testResult);
    quest->SetVisitedByCurrentPlayer();
    transaction->Accept();
    const auto rewarded = SimpleTransaction::Create([this, transaction] {
        if (const auto encounter = std::exchange(_gameFlowTransaction, nullptr)) encounter->Complete();
        transaction->Complete();
    });

    GiveCards(quest->Player(), quest->Resolution());
    ApplyStatChanges(quest);
    for (const Pos pos : quest->Resolution().RemovePerilPosList)
        if (Tile* tile = BaseGame::Instance()->TileManager()->GetTile(pos)) tile->RemovePeril();
    if (quest->Outcome()->TestResult == QuestOutcomeTestResult::Success)
        quest->QuestInfo()->TestReward.ApplyLoadoutItemToCreature(player->Creature());
    quest->Outcome()->AdditionalReward.ApplyLoadoutItemToCreature(player->Creature());
    _encounteringQuest = nullptr;
    Message::CompleteQuest::Send(quest);

    PlayerQuestData* questData = GetPlayerQuestData(player);
    if (questData && questData->ActiveQuest == quest)
        questData->CompleteActiveQuest();
    else
        _secretQuestEncounterManager->QuestCompleted(quest);
    // The turn may go on as soon as the stone is revealed, so the quest has to be closed before that.
    RevealSpiritStone(quest, rewarded);
    CompleteUnlessAccepted(rewarded);
}

}  // namespace Veskaran::QuorvelEngine
