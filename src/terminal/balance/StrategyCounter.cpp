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
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/king/KingsDeclarationInfo.h"
#include "engine/king/KingsDeclarationManager.h"

namespace Veskaran::QuorvelEngine {

StrategyCounter::StrategyCounter(Tally& tally) : _tally(tally) {
    _messages.Add<TurnManager::Message::TurnTakerEndTurn>(this, &StrategyCounter::OnEndTurn);
    _messages.Add<Hero::Message::EnterPalace>(this, &StrategyCounter::OnEnterPalace);
    _messages.Add<Combat::Message::End>(this, &StrategyCounter::OnCombatEnd);
    _messages.Add<CreatureStats::Message::ChangePrestige>(this, &StrategyCounter::OnChangePrestige);
    _messages.Add<PerilChallenge::Message::Start>(this, &StrategyCounter::OnPerilStart);
}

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
    if (result->WasCreatureKilled(CombatRole::Attacker)) _tally.Add(TallySubject::WayToKing, "died of it");
}

void StrategyCounter::OnChangePrestige(const CreatureStatsChange& change) {
    if (change.Change() >= 0) return;
    const KingsDeclarationInfo* law = BaseGame::Instance()->KingsDecManager()->ChosenDeclaration();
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
