#pragma once

#include <string>
#include <vector>

#include "engine/cards/CardType.h"
#include "engine/quests/QuestConfigs.h"
#include "engine/quests/QuestInfo.h"
#include "tests/engine/TestMatch.h"

namespace Veskaran::QuorvelEngine {

class Quest;
struct PlayerQuestData;

QuestRewardInfo StatReward(CreatureStatsType stat, int value);
QuestRewardInfo CardReward(CardType deck);
QuestRewardInfo CardReward(const std::string& cardName);
QuestAction Action(QuestActionType type, QuestRewardInfo additionalReward = {});

// A small match with quests and with decks to reward them from. Author everything and add the heroes before
// StartQuests.
class QuestMatch : public TestMatch {
public:
    explicit QuestMatch(const Rows& rows = {". . . . .", " . . . .", ". . . . ."},
                        const PrologueConfig* prologue = nullptr);

    // The cards of a deck are all of one kind, which bears the deck's name.
    void AddDeck(CardType type, int count);
    // A card that is in no deck.
    const Card* AddCardRecord(const std::string& name, CardType type = CardType::Follower, int deckCount = 0);
    // With a single action, unless the quest has its own.
    const QuestInfo* AddQuest(const std::string& name, QuestInfo quest);
    // Decks, quests and the first rumours come to the board.
    void StartQuests();

    static PlayerQuestData* QuestDataOf(const Creature* hero);
    // Asks for the quest's rumour, and returns the quest that comes of it.
    Quest* Choose(const Creature* hero, const QuestInfo* quest);
    // The hero steps onto the tile from the one beside it, and meets what is there.
    void StepOnto(Creature* hero, const QuorvelEngine::Tile* tile);
    // The hero goes through the quest that it has just met.
    void Resolve(int actionIndex);
};

}  // namespace Veskaran::QuorvelEngine
