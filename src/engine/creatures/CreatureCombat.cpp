/*
 * Takes one creature into a combat and out of it again, and also deals the damage of a bow strike.
 * PreCombat lets both sides copy an item, OnBeginCombat stores the CombatConfig with its dice,
 * SetCombatStat chooses the stat to fight with, and OnEndCombat drops the config. The BaseCreature
 * methods hold the shared rules, and the Creature overrides add state changes, messages and
 * network events around them. SetCombatStat has to fall between begin and end, since it writes to
 * the stored config.
 */
#include "common/core/Random.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Stealth.h"
#include "engine/events/NetworkGameEvents.h"

// A creature's part in combats, from the moment before to the effects afterwards.
namespace Veskaran::QuorvelEngine {

// Outside a combat there is no config, and the answer is Attacker; it is therefore no proof that
// the creature is fighting.
CombatRole BaseCreature::CurrentCombatRole() const {
    return _currentCombatConfig ? _currentCombatConfig->CombatRole() : CombatRole::Attacker;
}

void BaseCreature::PreCombat(Creature* defender, TransactionPtr networkEventProcessedTransaction) {
    CopyRandomOpponentItem(defender);
    // The same step with the roles swapped: the defender's side may now copy from this creature.
    Counterpart(defender)->CopyRandomOpponentItem(this);
    BaseCreatureStatusEffectManager()->PreCombatOpponentEffect(this, defender,
                                                               networkEventProcessedTransaction);
    if (BaseHero()) BaseHero()->PreCombat(defender);
}

void BaseCreature::CopyRandomOpponentItem(BaseCreature* target) {
    if (!StatusEffectManager()->DoesGrantSimplePersistentEffect(SimplePersistentEffectType::CopyItem)) return;
    std::vector<Card*> candidates;
    for (Card* item : target->EquippedItems())
        if (item->IsValidToCopy()) candidates.push_back(item);
    BaseGame* game = BaseGame::Instance();
    // A simulated creature draws from another generator, so a simulation does not advance
    // SyncRandom, from which the real copies are drawn.
    Random& random = IsSim() ? game->GameplayRandom() : game->SyncRandom();
    if (Card* item = random.Pick(candidates)) CopyCombatItem(target, item);
}

void BaseCreature::OnCopyCombatItem(Card* item) { BaseCreatureStatusEffectManager()->CopyItem(item); }

void BaseCreature::OnBeginCombat(QuorvelEngine::CombatConfig* combatConfig) {
    _currentCombatConfig = combatConfig;
    SetCurrentBaseDiceRollConfig(combatConfig->BaseDiceRollConfig());
    Stealth()->BreakStealth();
}

// A hero that sets the stat itself ends the method with an empty list. Otherwise Fight is the
// starting point, set first so that the status effects can still change it.
std::vector<StatusEffect*> BaseCreature::SetCombatStat(BaseCreature* opponent) {
    if (BaseHero() && BaseHero()->SetCombatStat()) return {};
    _currentCombatConfig->SetCombatStat(CreatureStatsType::Fight);
    return BaseCreatureStatusEffectManager()->ChangeCombatStat(this, opponent);
}

void BaseCreature::OnEndCombat(CombatResult*) {
    BaseSpecialStatusManager()->EndCombat();
    if (BaseHero()) BaseHero()->OnEndCombat();
    ClearCombatConfig();
}

void BaseCreature::ClearCombatConfig() {
    _currentCombatConfig = nullptr;
    SetCurrentBaseDiceRollConfig(nullptr);
}

void BaseCreature::ProcessPostCombatEffects(CombatResult* result) {
    BaseCreatureStatusEffectManager()->ProcessPostCombatEffects(result);
    if (BaseHero()) BaseHero()->ProcessPostCombatEffects(result);
}

bool Creature::IsInCombat() const { return BaseGame::Instance()->Combat()->IsInCombat(this); }

BaseDiceRollConfig* Creature::CurrentBaseDiceRollConfig() const { return _currentDiceRollConfig; }

// The cast is unchecked, so the argument must really be a DiceRollConfig. Null is fine and stays
// null, which is how ClearCombatConfig uses it.
void Creature::SetCurrentBaseDiceRollConfig(BaseDiceRollConfig* diceRollConfig) {
    _currentDiceRollConfig = static_cast<DiceRollConfig*>(diceRollConfig);
}

void Creature::PreCombat(Creature* defender, TransactionPtr networkEventProcessedTransaction) {
    BaseCreature::PreCombat(defender, networkEventProcessedTransaction);
    Message::PreCombat::Send(this, defender);
}

void Creature::CopyCombatItem(BaseCreature* targetCreature, Card* item) {
    NetworkGameEvents::CopyItemPreBattle::SyncExact(InstanceId(), targetCreature->InstanceId(),
                                                    item->InstanceId());
}

void Creature::OnCopyCombatItem(Card* item) {
    BaseCreature::OnCopyCombatItem(item);
    Message::CopyCombatItem::Send(this, item);
}

void Creature::StartCombat(Creature* defender, std::function<void(CombatResult*)> handleCombatResultAction) {
    const BaseGame* game = BaseGame::Instance();
    // Wraps the callback in a flow, which hands it the CombatResult on completion.
    const auto flow = FlowTransaction<CombatResult*>::Create(GameFlowTransactionType::Combat,
                                                             std::move(handleCombatResultAction));
    game->Combat()->Start(this, defender, flow, game->TurnManager()->CurrentPhase());
}

CombatConfig* Creature::CreateCombatConfig(CombatRole combatRole, CombatantType combatantType,
                                           bool isRollAuthority, BaseCreature* opponent, PhaseType phase,
                                           bool ambushed) {
    return CombatConfig::CreateCombatConfig(combatRole, combatantType, isRollAuthority, this, opponent, phase,
                                            ambushed);
}

void Creature::OnBeginCombat(CombatConfig* combatConfig) {
    BaseCreature::OnBeginCombat(combatConfig);
    SetCreatureState(CreatureState::Combat);
    Message::CombatBegin::Send(this, LogTag::Gameplay);
}

void Creature::OnEndCombat(CombatResult* result) {
    // Has to come before the base call, which clears the config that subscribers may want to read.
    Message::CombatEnd::Send(this, result, LogTag::Gameplay);
    BaseCreature::OnEndCombat(result);
}

void Creature::ProcessPostCombatEffects(CombatResult* result) {
    BaseCreature::ProcessPostCombatEffects(result);
    Message::ProcessPostCombatEffects::Send(this, result, LogTag::Gameplay);
    // Comes last, so that it sees what the result has changed in the creature's effects.
    UpdateStatusEffects();
}

// Touches just the state, as OnEndCombat has already cleared the config by the time a finished
// combat is reset.
void Creature::ResetCombat() { ReturnToIdleFrom(CreatureState::Combat); }

// Skips what OnEndCombat does for the special statuses and the hero.
void Creature::AbortCombat() {
    ClearCombatConfig();
    ReturnToIdleFrom(CreatureState::Combat);
}

void Creature::BowStrike(BaseCreature* target, TransactionPtr animationTransaction) {
    // Tests the Health before the strike takes 1 point. At 1 the target would drop to 0, so the
    // striker loses its stealth; at 2 it keeps 1, and the stealth holds.
    const bool kills = target->BaseCreatureStats()->Health() <= 1;
    if (kills) Stealth()->BreakStealth();

    // Runs later if a subscriber accepts it. It holds plain pointers, so striker and target must
    // both exist until then.
    const auto damage = SimpleTransaction::Create([this, target] {
        target->BaseCreatureStats()->ChangeStatRelative(
            CreatureStatsType::Health, -1,
            {.HealthSource = CreatureHealthChangeSource::LoadoutItem, .Effecter = _creatureStats});
    });
    Message::BowStrike::Send(this, dynamic_cast<Creature*>(target), animationTransaction, damage,
                             LogTag::Gameplay);
    // With no subscriber to accept the transaction, the damage is dealt right here; without this
    // line it would be lost.
    CompleteUnlessAccepted(damage);
}

void Creature::NinjaStealth(PhaseType phase, TransactionPtr animationTransaction) {
    Message::NinjaStealth::Send(this, phase, animationTransaction, LogTag::Gameplay);
}

}  // namespace Veskaran::QuorvelEngine
