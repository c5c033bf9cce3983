#include "terminal/balance/StrategyCounter.h"

#include "common/text/Format.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatResult.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"

namespace Veskaran::QuorvelEngine {

StrategyCounter::StrategyCounter(Tally& tally) : _tally(tally) {
    _messages.Add<TurnManager::Message::TurnTakerEndTurn>(this, &StrategyCounter::OnEndTurn);
    _messages.Add<Hero::Message::EnterPalace>(this, &StrategyCounter::OnEnterPalace);
    _messages.Add<Combat::Message::End>(this, &StrategyCounter::OnCombatEnd);
}

void StrategyCounter::OnEndTurn(ITurnTaker* turnTaker) {
    const OldAIPlayer* player = turnTaker ? ToOldAIPlayer(turnTaker->AsPlayer()) : nullptr;
    if (player)
        _tally.Add(TallySubject::Strategy,
                   Common::Format("{0} {1}", BaseGame::Instance()->RoundIndex() + 1, player->MetaStrategy()));
}

void StrategyCounter::OnEnterPalace(Hero*) { _tally.Add(TallySubject::WayToKing, "reached the palace"); }

void StrategyCounter::OnCombatEnd(CombatResult* result) {
    if (!result->Defender() || !result->Defender()->IsKing()) return;
    _tally.Add(TallySubject::WayToKing, "attacked the King");
    if (result->WasCreatureKilled(CombatRole::Attacker)) _tally.Add(TallySubject::WayToKing, "died of it");
}

}  // namespace Veskaran::QuorvelEngine
