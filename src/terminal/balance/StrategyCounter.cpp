/*
 * Turns messages of the running match into counts in a tally that belongs to the caller. When a
 * player's turn starts, it collects the heroes who are close to victory and within that player's
 * reach, and fights later in the turn are held against this set. Cards played on a hero are judged
 * by closeness to victory alone, at the moment of play. The other handlers work without the set
 * and note strategies, what happens on the way to the King, and lost Prestige.
 */
#include "terminal/balance/StrategyCounter.h"

#include "common/text/Format.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/Peril.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"

namespace Veskaran::QuorvelEngine {

namespace {

// By Prestige he wins only once the King's end is near.
bool IsCloseToVictory(const Player& player) {
    // The index is one less than the round's number: if AttackKingMinRound were 5, the Prestige
    // leader would count from RoundIndex 4 on. The other two conditions hold in any round.
    const BaseGame* game = BaseGame::Instance();
    return player.Creature()->StandsInPalace() ||
           player.Creature()->HasActiveStatus(SpecialStatusType::SpiritWalker) ||
           (game->PrestigeLeader() == &player &&
            game->RoundIndex() + 1 >= game->Config()->AttackKingMinRound);
}

// The distance is counted in hexes as the crow flies and compared with refilled action points, so
// what lies between the two heroes plays no part. The player himself is excluded, or he would be
// in his own reach at distance 0.
bool IsInReach(const Player& other, const Player& player) {
    const Creature& hero = *player.Creature();
    return &other != &player && !other.Hero()->InCastle() && other.Creature()->IsCurrentlyVisibleTo(&hero) &&
           Pos::HexDistance(other.Creature()->MapPos(), hero.MapPos()) <=
               hero.CreatureStats()->RefillActionPoints();
}

}  // namespace

// The tally is kept by reference and must outlive this counter.
StrategyCounter::StrategyCounter(Tally& tally) : _tally(tally) {
    _messages.Add<TurnManager::Message::TurnTakerStartTurn>(this, &StrategyCounter::OnStartTurn);
    _messages.Add<TurnManager::Message::TurnTakerEndTurn>(this, &StrategyCounter::OnEndTurn);
    _messages.Add<Creature::Message::PreCombat>(this, &StrategyCounter::OnPreCombat);
    _messages.Add<Player::Message::PlayCardOnCreature>(this, &StrategyCounter::OnPlayCardOnCreature);
    _messages.Add<Hero::Message::EnterPalace>(this, &StrategyCounter::OnEnterPalace);
    _messages.Add<Combat::Message::End>(this, &StrategyCounter::OnCombatEnd);
    _messages.Add<CreatureStats::Message::ChangePrestige>(this, &StrategyCounter::OnChangePrestige);
    _messages.Add<PerilChallenge::Message::Start>(this, &StrategyCounter::OnPerilStart);
}

void StrategyCounter::OnStartTurn(ITurnTaker* turnTaker) {
    // Cleared before the check for a player, so that the heroes of the last turn don't stay in the
    // set while somebody who isn't a player is on turn.
    _threats.clear();
    const Player* player = turnTaker ? turnTaker->AsPlayer() : nullptr;
    if (!player) return;
    for (const Player* other : BaseGame::Instance()->Players())
        if (IsCloseToVictory(*other) && IsInReach(*other, *player)) _threats.insert(other->Creature());
    // Counts once a turn, however many heroes are in reach, while each fight counts by itself: two
    // attacks in one turn make 1 for "turns" and 2 for "attacked".
    if (!_threats.empty()) _tally.Add(TallySubject::ChanceToStop, "turns");
}

// The set dates from the start of the turn, so a hero who comes into reach later isn't counted.
void StrategyCounter::OnPreCombat(Creature*, Creature* defender) {
    if (_threats.contains(defender)) _tally.Add(TallySubject::ChanceToStop, "attacked");
}

void StrategyCounter::OnPlayCardOnCreature(ITurnTaker* cardPlayer, Card* card, Creature* target) {
    const Player* player = target->Hero() ? target->Hero()->Player() : nullptr;
    // Cards without a player behind them and cards that a player plays on his own hero don't
    // count.
    if (!player || !cardPlayer || cardPlayer == player || !IsCloseToVictory(*player)) return;
    // A card must be neither beneficial nor cooperative to be harmful; one that is either goes to
    // "pacts and help".
    const bool isHarmful = !card->Beneficial() && !card->IsCooperative();
    _tally.Add(TallySubject::ChanceToStop, isHarmful ? "harmful cards" : "pacts and help");
}

// Counts the strategy that the player holds when his turn ends. At RoundIndex 2 the key begins
// with "3".
void StrategyCounter::OnEndTurn(ITurnTaker* turnTaker) {
    const OldAIPlayer* player = turnTaker ? ToOldAIPlayer(turnTaker->AsPlayer()) : nullptr;
    if (player)
        _tally.Add(TallySubject::Strategy,
                   Common::Format("{0} {1}", BaseGame::Instance()->RoundIndex() + 1, player->MetaStrategy()));
}

void StrategyCounter::OnEnterPalace() { _tally.Add(TallySubject::WayToKing, "reached the palace"); }

void StrategyCounter::OnCombatEnd(CombatResult* result) {
    if (!result->Defender() || !result->Defender()->IsKing()) return;
    _tally.Add(TallySubject::WayToKing, "attacked the King");
    // These deaths are also among the attacks counted above, so the two numbers don't add up to a
    // total.
    if (result->WasCreatureKilled(CombatRole::Attacker)) _tally.Add(TallySubject::WayToKing, "died of it");
}

// Counts how often Prestige is lost, not how much: a change of -3 adds 1. Gains and changes of 0
// are left out.
void StrategyCounter::OnChangePrestige(const CreatureStatsChange& change) {
    if (change.Change() >= 0) return;
    const KingsDeclarationInfo* law = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
    // A loss through a declaration goes under the name of its effect, which tells the declarations
    // apart. Without a chosen one, the general source has to do.
    const bool isByLaw = law && change.ResourceChangeSource() == CreatureResourceChangeSource::KingsDec;
    _tally.Add(TallySubject::PrestigeLost,
               isByLaw ? NameOf(law->Effect) : NameOf(change.ResourceChangeSource()));
}

void StrategyCounter::OnPerilStart(PerilChallenge* challenge) {
    if (challenge->Peril()->Card()->Type() == CardType::PalacePeril &&
        challenge->Player()->Creature()->CreatureStats()->Health() == 1)
        _tally.Add(TallySubject::WayToKing, "entered a gate with the last heart");
}

}  // namespace Veskaran::QuorvelEngine
