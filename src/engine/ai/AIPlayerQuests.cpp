// The quests that the player chooses and how it goes about them.

#include <algorithm>
#include <limits>

#include "engine/ai/AIPlayer.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"
#include "engine/quests/Rumour.h"

namespace Veskaran::QuorvelEngine {

// There is no check for the host, so peers that merely mirror the seat learn the tile too. It is
// set before CalculateMetaGoal, so that the new goal can take it into account.
void AIPlayer::QuestSpawned(Quest* quest) {
    if (quest->Player() != this) return;
    _questTile = quest->Tile();
    CalculateMetaGoal();
}

// The step keeps the bare pointer, so the quest has to stay alive until the step has run.
void AIPlayer::OnEncounterQuest(Quest* quest) {
    if (quest->Player() != this || !IsLocalHosted()) return;
    HandOver<Message::PrepareToCompleteQuest>(
        SimpleTransaction::Create([this, quest] { FinishQuest(quest); }));
}

// Of equally good actions it takes the first.
void AIPlayer::FinishQuest(Quest* quest) {
    const std::vector<const QuestAction*>& actions = quest->PotentialActionList();
    const auto best = std::ranges::max_element(
        actions, {}, [this](const QuestAction* action) { return ScoreQuestAction(*action); });
    // The choice must be made before the outcome is resolved. Without any action it is null, and
    // the quest is still resolved and completed.
    quest->SetSelectedAction(best == actions.end() ? nullptr : *best);
    quest->ResolveQuestOutcome(
        SimpleTransaction::Create([] { BaseGame::Instance()->QuestManager()->CompleteActiveQuest(); }));
}

// Both rewards count in full, whatever the odds of the test. A random card by default and palace
// entry on success make 5 + 15 = 20.
float AIPlayer::ScoreQuestAction(const QuestAction& action) const {
    return ScoreQuestReward(action.DefaultOutcome.AdditionalReward) +
           ScoreQuestReward(action.TestSuccessOutcome.AdditionalReward);
}

// All kinds of reward share one scale, with a random card at 5 as a handy measure; an unlisted
// kind is worth nothing.
float AIPlayer::ScoreQuestReward(const QuestRewardInfo& reward) const {
    const CreatureStats& stats = *Creature()->CreatureStats();
    switch (reward.Type) {
        case QuestRewardType::RandomCard: return 5;
        case QuestRewardType::Stat: return ScoreStatReward(reward.StatType, float(reward.StatValue));
        case QuestRewardType::PalaceEntry: return 15;
        case QuestRewardType::SpecificCard: return ScoreSpecificCardReward(reward.CardAssetId);
        case QuestRewardType::FullHeal:
            // Healing counts below half health, and the more the closer death is: with a body of
            // 6, health 2 gives 5, health 1 gives 10 and health 3 nothing. The test for more than
            // 0 also guards the division.
            return stats.Health() > 0 && stats.Health() < stats.Body() / 2 ? 10.0f / float(stats.Health())
                                                                           : 0;
        default: return 0;
    }
}

// A computer player builds on its strengths.
float AIPlayer::ScoreStatReward(CreatureStatsType type, float value) const {
    const CreatureStats& stats = *Creature()->CreatureStats();
    // Gain times present value: one more point of Fight is worth 4 to a hero with 4, and nothing
    // to one with 0.
    const float grown = float(stats.GetStat(type)) * value;
    switch (type) {
        case CreatureStatsType::Fight:
        case CreatureStatsType::Health:
        case CreatureStatsType::Body: return grown;
        // The higher of Wits and Spirit counts double, and on a tie both do. With Wits 5 and
        // Spirit 3, a point is worth 10 in Wits and 3 in Spirit.
        case CreatureStatsType::Wits: return stats.Wits() >= stats.Spirit() ? 2 * grown : grown;
        case CreatureStatsType::Spirit: return stats.Spirit() >= stats.Wits() ? 2 * grown : grown;
        case CreatureStatsType::Magic: return value;
        // Rot is a gain for the rot strategy and a loss for any other, so a score can fall below
        // zero.
        case CreatureStatsType::Rot: return _metaStrategy == VictoryType::Rot ? value : -value;
        case CreatureStatsType::Gold:
        case CreatureStatsType::Prestige: return 2 * value;
        case CreatureStatsType::SpiritStones:
            // To a player set on banishing, one stone outweighs even palace entry at 15.
            return (_metaStrategy == VictoryType::BanishKing ? 27 : 5) * value;
        case CreatureStatsType::RefillActionPoints: return 10 * value;
        default: return 0;
    }
}

void AIPlayer::ForceChooseRumour(GameFlowTransactionPtr forceChooseRumourTransaction) {
    Player::ForceChooseRumour(forceChooseRumourTransaction);
    if (!IsLocalHosted()) return;
    // The id is copied, so the answer doesn't depend on the player object. If no rumour was
    // chosen, nothing is sent.
    ChooseRandomRumour(Transaction<bool>::Create([playerId = Info().Id](bool isChosen) {
        if (isChosen) NetworkGameEvents::PlayerForceChooseRumourComplete::SendPeer(playerId);
    }));
}

// The one whose quest holds the best single action.
Rumour* AIPlayer::PickRumour(const std::vector<Rumour*>& rumours) const {
    // Needs at least one rumour, as the result is dereferenced unchecked. FinishQuest uses the
    // same scores, so the action that won here is the likely choice later, unless stats or
    // strategy change.
    return *std::ranges::max_element(rumours, {}, [this](const Rumour* rumour) {
        // Starts at the lowest float, not at 0, since scores can be negative. A rumour without
        // actions keeps this value and loses to any that has one.
        float best = std::numeric_limits<float>::lowest();
        for (const QuestAction& action : rumour->QuestInfo()->Actions)
            best = std::max(best, ScoreQuestAction(action));
        return best;
    });
}

}  // namespace Veskaran::QuorvelEngine
