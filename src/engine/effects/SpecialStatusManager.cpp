#include "engine/effects/SpecialStatusManager.h"

#include <algorithm>

#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/DiceStatuses.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/kinds/Stealth.h"

namespace Veskaran::QuorvelEngine {

void BaseSpecialStatusManager::InitSpecialStatus(SpecialStatus* status) {
    status->SetManager(this);
    _specialStatuses[size_t(status->Type())] = status;
}

SpecialStatus* BaseSpecialStatusManager::GetSpecialStatus(SpecialStatusType type) const {
    return size_t(type) < _specialStatuses.size() ? _specialStatuses[size_t(type)] : nullptr;
}

std::vector<SpecialStatus*> BaseSpecialStatusManager::SpecialStatuses() const {
    std::vector<SpecialStatus*> statuses(_specialStatuses.begin(), _specialStatuses.end());
    std::erase(statuses, nullptr);
    return statuses;
}

int BaseSpecialStatusManager::GetTemporaryStatChange(CreatureStatsType type) const {
    int change = 0;
    for (const SpecialStatus* status : _specialStatuses)
        if (status) change += status->GetTemporaryStatChange(type);
    return change;
}

void BaseSpecialStatusManager::OnSetStat(CreatureStatsType type, int& change) {
    ForEach(&SpecialStatus::ChangeStatChange, type, change);
}

void BaseSpecialStatusManager::BeginMove() { ForEach(&SpecialStatus::BeginMove); }
void BaseSpecialStatusManager::EndMove() { ForEach(&SpecialStatus::EndMove); }
void BaseSpecialStatusManager::ApplyEndTurnEffects(bool turnInterrupted,
                                                   const TransactionPtr& applyTransaction) {
    ForEach(&SpecialStatus::ApplyEndTurnEffects, turnInterrupted, applyTransaction);
}
void BaseSpecialStatusManager::BeginDeath() { ForEach(&SpecialStatus::BeginDeath); }
void BaseSpecialStatusManager::EndDeath() { ForEach(&SpecialStatus::EndDeath); }
void BaseSpecialStatusManager::EndCombat() { ForEach(&SpecialStatus::EndCombat); }
void BaseSpecialStatusManager::StatusActiveChanged(StatusEffect* effect) {
    ForEach(&SpecialStatus::CheckStatus, effect);
}
void BaseSpecialStatusManager::GainPact(PactEffect* pact) { ForEach(&SpecialStatus::GainPact, pact); }
void BaseSpecialStatusManager::LosePact(PactEffect* pact) { ForEach(&SpecialStatus::LosePact, pact); }
void BaseSpecialStatusManager::OnCardPlayed(const Card* card) {
    for (SpecialStatus* status : SpecialStatuses())
        if (status->GrowsBy(*card)) status->Grow();
}
bool BaseSpecialStatusManager::DoesGrowBy(const Card& card) const {
    return std::ranges::any_of(SpecialStatuses(),
                               [&](const SpecialStatus* status) { return status->GrowsBy(card); });
}
void BaseSpecialStatusManager::ChangeRot() { ForEach(&SpecialStatus::ChangeRot); }
void BaseSpecialStatusManager::ChangeSpiritStones() { ForEach(&SpecialStatus::ChangeSpiritStones); }
void BaseSpecialStatusManager::SettlementFortifiedChanged() {
    ForEach(&SpecialStatus::SettlementFortifiedChanged);
}
void BaseSpecialStatusManager::TileSwitched() { ForEach(&SpecialStatus::TileSwitched); }

// Telling the match.

namespace {

using StatusMessages = SpecialStatusManager::Message;

template <class TMessage, class Status>
void SendActiveChanged(Creature* creature, SpecialStatus* status) {
    TMessage::Send(creature, static_cast<Status*>(status));
}

// By status type.
constexpr void (*ActiveChangedMessages[])(Creature*, SpecialStatus*) = {
    SendActiveChanged<StatusMessages::StealthActiveChanged, Stealth>,
    SendActiveChanged<StatusMessages::EvadeActiveChanged, Evade>,
    SendActiveChanged<StatusMessages::ScoutActiveChanged, Scout>,
    SendActiveChanged<StatusMessages::InfectedActiveChanged, Infected>,
    SendActiveChanged<StatusMessages::CorruptedActiveChanged, Corrupted>,
    SendActiveChanged<StatusMessages::HigherGroundActiveChanged, HigherGround>,
    SendActiveChanged<StatusMessages::BountyActiveChanged, Bounty>,
    SendActiveChanged<StatusMessages::PoisonedActiveChanged, Poisoned>,
    SendActiveChanged<StatusMessages::ScarcastingActiveChanged, Scarcasting>,
    SendActiveChanged<StatusMessages::QuestVisionActiveChanged, QuestVision>,
    SendActiveChanged<StatusMessages::SpiritWalkerActiveChanged, SpiritWalker>,
    SendActiveChanged<StatusMessages::IntimidatedActiveChanged, Intimidated>,
    SendActiveChanged<StatusMessages::CannoneerActiveChanged, Cannoneer>,
    SendActiveChanged<StatusMessages::StreetQueenActiveChanged, StreetQueen>,
    SendActiveChanged<StatusMessages::CauldronCroneActiveChanged, CauldronCrone>};
static_assert(std::size(ActiveChangedMessages) == size_t(SpecialStatusType::Max));

}  // namespace

void SpecialStatusManager::OnActiveChanged(SpecialStatus* status) {
    Message::ActiveChanged::Send(Creature(), status);
    ActiveChangedMessages[size_t(status->Type())](Creature(), status);
}

void SpecialStatusManager::OnStatusUpdated(SpecialStatus* status, const SpecialStatusPayload& payload) {
    Message::StatusUpdated::Send(Creature(), status, payload);
}

// Listening to it.

SpecialStatusManager::SpecialStatusManager() { InitMessageRegister(); }
SpecialStatusManager::SpecialStatusManager(QuorvelEngine::Creature* creature)
    : BaseSpecialStatusManager(creature) {
    InitMessageRegister();
}

Creature* SpecialStatusManager::Creature() const {
    return dynamic_cast<QuorvelEngine::Creature*>(_baseCreature);
}

void SpecialStatusManager::InitMessageRegister() {
    using Self = SpecialStatusManager;
    _messageRegister.Add<BaseGame::Message::Start>(this, &Self::OnGameStart);
    _messageRegister.Add<BaseGame::Message::StartPrologue>(this, &Self::OnPrologueStart);
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &Self::OnPhaseStart);
    _messageRegister.Add<TurnManager::Message::PhaseEnd>(this, &Self::OnPhaseEnd);
    _messageRegister.Add<TurnManager::Message::TurnTakerStartTurn>(this, &Self::OnTurnStart);
    _messageRegister.Add<TurnManager::Message::TurnTakerEndTurn>(this, &Self::OnTurnEnd);
    _messageRegister.Add<QuorvelEngine::Creature::Message::MoveStart>(this, &Self::OnCreatureBeginMove);
    _messageRegister.Add<QuorvelEngine::Creature::Message::MoveEnd>(this, &Self::OnCreatureEndMove);
    _messageRegister.Add<QuorvelEngine::Creature::Message::SnapPosition>(this, &Self::OnCreatureEndMove);
    _messageRegister.Add<QuorvelEngine::Creature::Message::DeathBegin>(this, &Self::OnCreatureDeathBegin);
    _messageRegister.Add<CreatureStats::Message::ChangeRot>(this, &Self::OnRotChanged);
    _messageRegister.Add<CreatureStats::Message::ChangeSpiritStones>(this, &Self::OnSpiritStonesChanged);
}

void SpecialStatusManager::OnGameStart() { ForEach(&SpecialStatus::UpdateActive); }
void SpecialStatusManager::OnPrologueStart() { ForEach(&SpecialStatus::UpdateActive); }

void SpecialStatusManager::OnPhaseStart(PhaseType phase, bool applyGameplayEffects) {
    if (applyGameplayEffects) ForEach(&SpecialStatus::OnPhaseStart, phase);
}
void SpecialStatusManager::OnPhaseEnd(PhaseType phase) { ForEach(&SpecialStatus::OnPhaseEnd, phase); }

void SpecialStatusManager::OnTurnStart(ITurnTaker* turnTaker) {
    if (Creature()->TurnTaker() == turnTaker) ForEach(&SpecialStatus::OnTurnStart);
}
void SpecialStatusManager::OnTurnEnd(ITurnTaker* turnTaker) {
    if (Creature()->TurnTaker() == turnTaker) ForEach(&SpecialStatus::OnTurnEnd);
}

void SpecialStatusManager::OnCreatureBeginMove(QuorvelEngine::Creature* creature) {
    ForEach(&SpecialStatus::OnCreatureBeginMove, creature);
}
void SpecialStatusManager::OnCreatureEndMove(QuorvelEngine::Creature* creature) {
    ForEach(&SpecialStatus::OnCreatureEndMove, creature);
}
void SpecialStatusManager::OnCreatureDeathBegin(QuorvelEngine::Creature* creature) {
    ForEach(&SpecialStatus::OnCreatureDeathBegin, creature);
}

void SpecialStatusManager::OnRotChanged(const CreatureStatsChange& change) {
    if (change.AffectedBaseCreature() == _baseCreature) ChangeRot();
}
void SpecialStatusManager::OnSpiritStonesChanged(const CreatureStatsChange& change) {
    if (change.AffectedBaseCreature() == _baseCreature) ChangeSpiritStones();
}

// Saving.

void SpecialStatusManager::OnSaveGamePreSerialize() {
    _serializedCreatureInstanceId = IdOf(Creature());
    ForEach(&SpecialStatus::OnSaveGamePreSerialize);
}

void SpecialStatusManager::OnSaveGameDeserialized() {
    _baseCreature = BaseGame::Instance()->GetCreatureByInstanceId(_serializedCreatureInstanceId);
    ForEach(&SpecialStatus::OnSaveGameDeserialized);
    ForEach(&SpecialStatus::SetManager, this);
}

SAVED_MEMBERS(BaseSpecialStatusManager, _specialStatuses)
SAVED_MEMBERS_OF(SpecialStatusManager, BaseSpecialStatusManager, _serializedCreatureInstanceId)

}  // namespace Veskaran::QuorvelEngine
