#include "tests/engine/quests/QuestMatch.h"

#include <gtest/gtest.h>

#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/quests/PlayerQuestData.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"

namespace Veskaran::QuorvelEngine {

QuestRewardInfo StatReward(CreatureStatsType stat, int value) {
    QuestRewardInfo reward;
    reward.Type = QuestRewardType::Stat;
    reward.StatType = stat;
    reward.StatValue = value;
    return reward;
}

QuestRewardInfo CardReward(CardType deck) {
    QuestRewardInfo reward;
    reward.Type = QuestRewardType::RandomCard;
    reward.CardType = deck;
    return reward;
}

QuestRewardInfo CardReward(const std::string& cardName) {
    QuestRewardInfo reward;
    reward.Type = QuestRewardType::SpecificCard;
    reward.CardAssetId = GameDatabaseAssetId(cardName);
    return reward;
}

QuestAction Action(QuestActionType type, QuestRewardInfo additionalReward) {
    QuestAction action;
    action.Type = type;
    action.OnAfterDeserialize();
    (type == QuestActionType::Test ? action.TestSuccessOutcome : action.DefaultOutcome).AdditionalReward =
        std::move(additionalReward);
    return action;
}

QuestMatch::QuestMatch(const Rows& rows, const PrologueConfig* prologue) : TestMatch(rows, prologue) {
    Config().QuestManagerConfig.TierSettings.assign(4, {2});
}

void QuestMatch::AddDeck(CardType type, int count) {
    Config().CardList.push_back(AddCardRecord(NameOf(type), type, count));
}

const Card* QuestMatch::AddCardRecord(const std::string& name, CardType type, int deckCount) {
    CardDefinition definition;
    definition.AssetIdString = name;
    definition.Type = type;
    definition.DeckCount = deckCount;
    Card card(definition);
    card.AssetId = GameDatabaseAssetId(name);
    return AddRecord(std::move(card));
}

const QuestInfo* QuestMatch::AddQuest(const std::string& name, QuestInfo quest) {
    quest.AssetId = GameDatabaseAssetId(name);
    if (quest.Tier == 0) quest.Tier = 1;
    if (quest.Actions.empty()) quest.Actions.push_back(Action(QuestActionType::Default));
    return Config().QuestList.emplace_back(AddRecord(std::move(quest)));
}

void QuestMatch::StartQuests() {
    BaseGame* game = BaseGame::Instance();
    game->DeckManager()->Setup(Config().CardList, false, game->SyncRandom());
    game->QuestManager()->SetupQuestData(Config().QuestList);
    game->QuestManager()->GenerateInitialRumours();
    Settle();
}

PlayerQuestData* QuestMatch::QuestDataOf(const Creature* hero) {
    return BaseGame::Instance()->QuestManager()->GetPlayerQuestData(hero->Hero()->Player());
}

Quest* QuestMatch::Choose(const Creature* hero, const QuestInfo* quest) {
    const PlayerQuestData* questData = QuestDataOf(hero);
    for (Rumour* rumour : questData->CurrentRumours.value_or(PlayerQuestData::RumourList()))
        if (rumour->QuestInfo()->AssetId == quest->AssetId)
            hero->Hero()->Player()->RequestSelectRumour(rumour, nullptr);
    Settle();
    return questData->ActiveQuest;
}

void QuestMatch::StepOnto(Creature* hero, const QuorvelEngine::Tile* tile) {
    GiveTurn(hero);
    hero->SetMapPos(tile->AdjacentTiles().front()->MapPos());
    MoveTo(hero, tile->MapPos());
}

void QuestMatch::Resolve(int actionIndex) {
    QuestManager* quests = BaseGame::Instance()->QuestManager();
    Quest* quest = quests->EncounteringQuest();
    ASSERT_TRUE(quest);
    quest->SetSelectedAction(&quest->QuestInfo()->Actions[size_t(actionIndex)]);
    quest->ResolveQuestOutcome(SimpleTransaction::Create([quests] { quests->CompleteActiveQuest(); }));
    Settle();
}

}  // namespace Veskaran::QuorvelEngine
