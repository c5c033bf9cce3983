// The player's attitude to the others, and its answers to what they do.

#include <algorithm>

#include "common/util/ListExtensions.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"

namespace Veskaran::QuorvelEngine {

// PalacePenalty has to be kept together with Hostility: it tells CoolRelations that the palace
// bonus is already contained in the hostility and must be taken off when the hero leaves.
SAVED_MEMBERS(OldAIPlayer::PlayerRelation, PlayerId, Friendliness, Hostility, WinProgress, PalacePenalty)

void OldAIPlayer::InitRelations(const std::vector<Player*>& playerList) {
    // Relations that exist already are kept; filling the list again would give each player a
    // second entry.
    if (!_relations.empty()) return;
    for (const Player* player : playerList) _relations.push_back({.PlayerId = player->Info().Id});
}

const OldAIPlayer::PlayerRelation* OldAIPlayer::GetRelation(const QuorvelEngine::Hero* hero) const {
    return Common::FindBy(_relations, SeatOf(hero), &PlayerRelation::PlayerId);
}

// The cast is sound because this method is not const, so the entries of _relations can be changed
// through it.
OldAIPlayer::PlayerRelation* OldAIPlayer::FindRelation(const QuorvelEngine::Hero* hero) {
    return const_cast<PlayerRelation*>(GetRelation(hero));
}

// For example, friendliness 2, hostility 1 and progress 1 give 2 - 1 - 0.5 = 0.5. If that hero
// also leads by 3 prestige and the penalty is 0.2, another 0.6 goes off and the score becomes
// -0.1.
float OldAIPlayer::GetRelationScore(const QuorvelEngine::Creature& creature) const {
    if (creature.IsBane()) return -1;
    if (creature.IsKingsGuard()) {
        // A player that aims at prestige counts the guards as friends even if they are hostile to
        // it, so this test comes before the one for hostility.
        if (_metaStrategy == VictoryType::Prestige) return 1;
        return creature.IsHostileTo(Creature()) ? -1 : 0;
    }
    const PlayerRelation* relation = GetRelation(creature.Hero());
    if (!relation) return 0;
    const bool isLeader = creature.Hero()->Player() == BaseGame::Instance()->PrestigeLeader();
    return relation->Friendliness - relation->Hostility - 0.5f * relation->WinProgress -
           (isLeader ? float(PrestigeLead()) * _aiConfig.PrestigeLeaderPenalty : 0);
}

// A hero in the palace is held against its player as long as it stays there.
void OldAIPlayer::CoolRelations() {
    for (PlayerRelation& relation : _relations) {
        relation.Hostility -= _aiConfig.Forgiveness;
        relation.Friendliness -= _aiConfig.Forgetfulness;
        const Player* player = BaseGame::Instance()->GetPlayer(relation.PlayerId);
        // Acts only when the hero has entered or left since the last call, so the bonus is added
        // once and taken off once, however many calls lie between.
        if (player && player->Creature()->StandsInPalace() != relation.PalacePenalty) {
            relation.PalacePenalty = !relation.PalacePenalty;
            relation.Hostility +=
                relation.PalacePenalty ? _aiConfig.PalaceRelationBonus : -_aiConfig.PalaceRelationBonus;
        }
        // The limit comes last because both the cooling and the end of the palace penalty can push
        // the value below 0. Hostility 1.5 less a palace bonus of 3 ends at 0, not at -1.5.
        relation.Hostility = std::max(relation.Hostility, 0.0f);
        relation.Friendliness = std::max(relation.Friendliness, 0.0f);
    }
}

// Death makes even, but a murder is remembered.
void OldAIPlayer::OnDeathBegin(QuorvelEngine::Creature* creature) {
    // When another hero dies, the hostility towards him is wiped out, whoever killed him;
    // friendliness stays.
    if (creature != Creature()) {
        if (PlayerRelation* relation = FindRelation(creature->Hero())) relation->Hostility = 0;
        return;
    }
    const CreatureStats& stats = *creature->CreatureStats();
    const bool isMurder = stats.HealthChangeSource() == CreatureHealthChangeSource::Combat ||
                          stats.HealthChangeSource() == CreatureHealthChangeSource::Card;
    const QuorvelEngine::Creature* killer = stats.Killer();
    // The killer must be the creature whose turn it is. If this hero attacks in his own turn and
    // dies of it, the victor is not blamed.
    if (!isMurder || !killer || killer != BaseGame::Instance()->TurnManager()->CurrentCreature()) return;
    if (PlayerRelation* relation = FindRelation(killer->Hero()))
        relation->Resent(_aiConfig.KillRelationBonus);
}

// Reacts only to the loss of a settlement that belonged to this player's hero; the blame goes to
// the new owner.
void OldAIPlayer::OnSettlementCaptured(Tile*, SettlementStateData* stateData) {
    if (stateData->PreviousOwner != Hero()) return;
    if (PlayerRelation* relation = FindRelation(stateData->Owner))
        relation->Resent(_aiConfig.SettlementRelationBonus);
}

void OldAIPlayer::OnCardPlayed(ITurnTaker* turnTaker, Card* card, QuorvelEngine::Creature* target) {
    const Player* cardPlayer = turnTaker ? turnTaker->AsPlayer() : nullptr;
    PlayerRelation* relation =
        cardPlayer && target == Creature() ? FindRelation(cardPlayer->Hero()) : nullptr;
    if (!relation) return;
    // Cooperative cards are sorted out first, so they are not judged by their effect on the
    // target. They lower hostility by the full bonus, other helpful cards by only half of theirs.
    if (card->IsCooperative()) {
        relation->Friendliness += _aiConfig.CooperativeCardRelationBonus;
        relation->Hostility -= _aiConfig.CooperativeCardRelationBonus;
    } else if (CardPlayPlanner::IsBeneficialForTarget(*card, *target)) {
        relation->Friendliness += _aiConfig.BeneficialCardRelationBonus;
        relation->Hostility -= 0.5f * _aiConfig.BeneficialCardRelationBonus;
    } else {
        relation->Resent(_aiConfig.HarmfulCardRelationBonus);
    }
}

// A bonus of 2 adds 2 to hostility and takes 1 from friendliness, so the relation score falls by
// 3. Friendliness may drop below 0 here; CoolRelations lifts it back to 0.
void OldAIPlayer::PlayerRelation::Resent(float bonus) {
    Hostility += bonus;
    Friendliness -= 0.5f * bonus;
}

// Answers.

void OldAIPlayer::AnswerEncounter() {
    // With a random value spread evenly from 0 to 1, the chance is 1 divided by the divider: a
    // divider of 4 needs a value below 0.25, so about one encounter in four is answered. A divider
    // below 1 lets every such value pass.
    const bool isAnswered =
        BaseGame::Instance()->GameplayRandom().Value() * _aiConfig.ChangeToUsePerilDivider < 1;
    if (isAnswered) _cardPlayPlanner.RunForIntercepts();
}

// Unlike in AnswerEncounter, no chance is drawn: both planners run each time, the one for
// creatures first.
void OldAIPlayer::AnswerStartOfTurn() {
    _cardPlayPlanner.RunForCreatures();
    _cardPlayPlanner.RunForIntercepts();
}

}  // namespace Veskaran::QuorvelEngine
