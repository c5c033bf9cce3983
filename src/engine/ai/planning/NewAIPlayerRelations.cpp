// Whom the player counts as an enemy.

#include "common/util/ListExtensions.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/board/TileStateData.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/RotStatuses.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(NewAIPlayer::PlayerRelation, PlayerId, LastActionWasHostile, IsAbleToWin)

void NewAIPlayer::InitRelations(const std::vector<Player*>& playerList) {
    // Records that are already there stay, as in a loaded match, so a repeated message doesn't
    // wipe out what the seat has learnt.
    if (!_relations.empty()) return;
    for (const Player* player : playerList) _relations.push_back({.PlayerId = player->Info().Id});
}

NewAIPlayer::PlayerRelation* NewAIPlayer::GetRelation(const QuorvelEngine::Hero* hero) {
    return Common::FindBy(_relations, SeatOf(hero), &PlayerRelation::PlayerId);
}

// A hero with a record is judged by that record alone. Among the rest banes are hostile, and a
// King's guard is so only while this hero has a bounty and the seat doesn't play for prestige.
bool NewAIPlayer::IsHostileTo(const QuorvelEngine::Creature& creature) {
    if (const PlayerRelation* relation = GetRelation(creature.Hero()))
        return relation->LastActionWasHostile || relation->IsAbleToWin;
    if (!creature.IsKingsGuard()) return creature.IsBane();
    return Creature()->HasActiveStatus(SpecialStatusType::Bounty) && _metaStrategy != VictoryType::Prestige;
}

void NewAIPlayer::OnCombatStart(QuorvelEngine::Creature* creature) {
    // Being attacked counts, attacking doesn't: the record changes only when this hero is the
    // defender.
    if (creature != Creature() || creature->CurrentCombatRole() != CombatRole::Defender) return;
    if (PlayerRelation* relation =
            GetRelation(creature->CurrentCombatConfig()->Opponent()->RealCreature()->Hero()))
        relation->LastActionWasHostile = true;
}

void NewAIPlayer::OnSettlementCaptured(Tile*, SettlementStateData* stateData) {
    if (stateData->PreviousOwner != Hero()) return;
    if (PlayerRelation* relation = GetRelation(stateData->Owner)) relation->LastActionWasHostile = true;
}

// The card is tried on the player's own copy. One that does no harm makes up for what went before.
void NewAIPlayer::OnCardPlayed(ITurnTaker* turnTaker, Card* card, QuorvelEngine::Creature* target) {
    const Player* cardPlayer = turnTaker ? turnTaker->AsPlayer() : nullptr;
    if (!cardPlayer || cardPlayer == this || target != Creature()) return;
    PlayerRelation* relation = GetRelation(cardPlayer->Hero());
    // Without room for another level the card can't be tried, and the record stays as it was.
    if (!relation || !HasRoomForStep()) return;

    // The refresh comes before the first score, so that both scores start from the present state
    // of the match and differ only by the card.
    RefreshSimTargets();
    const float before = _simPlayer->GetScore();
    const SimLevel level(*_simPlayer, SimChangeSourceType::CardPlay);
    _aiPlanner.SimCardPlayedOnUs(card, *cardPlayer);
    // A score that falls from 10 to 9 marks the player as hostile. One that stays at 10 clears the
    // mark, but IsAbleToWin is left alone, so such a player may still count as an enemy.
    relation->LastActionWasHostile = _simPlayer->GetScore() < before;
}

void NewAIPlayer::OnSpiritWalkerActiveChanged(QuorvelEngine::Creature* creature, SpiritWalker* spiritWalker) {
    PlayerRelation* relation = GetRelation(creature->Hero());
    // Losing the status later doesn't take the mark back.
    if (relation && spiritWalker->IsActive()) relation->IsAbleToWin = true;
}

void NewAIPlayer::OnEndMove(QuorvelEngine::Creature* creature) {
    PlayerRelation* relation = GetRelation(creature->Hero());
    // The mark outlasts the visit: a hero who leaves the palace again keeps it.
    if (relation && creature->StandsInPalace()) relation->IsAbleToWin = true;
}

}  // namespace Veskaran::QuorvelEngine
