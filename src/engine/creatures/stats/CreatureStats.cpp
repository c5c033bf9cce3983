/*
 * Extends the base stats with what a creature in a match needs: values from its configs, messages
 * to listeners, and saving. Init and SetHeroStats fill the stats, and registered handlers
 * recompute them when a status, a pact or a phase changes. UpdateModifiedStat lets the base class
 * finish a change and its follow-ups and then announces it. Thefts settle the thief's gain first
 * and then send a message with a separate transaction. Around a save, pointers to the creature,
 * its killer and the killing card are exchanged for ids.
 */
#include "engine/creatures/stats/CreatureStats.h"

#include "common/text/Format.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/HeroConfig.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/pacts/HeroPactManager.h"

namespace Veskaran::QuorvelEngine {

// The serialized ids stand in for pointers. They are filled just before saving and resolved after
// loading.
SAVED_MEMBERS(CreatureStats, _serializedCreatureId, _baseStats, _modifiedStats, _healthChangeSource,
              _serializedKillerId, _serializedKillingCardId, _shouldLoseAllAPOnPalaceTiles)

using Stat = CreatureStatsType;

namespace {

using SendChange = void (*)(const CreatureStatsChange& change, LogTag logTag);

// Null for a stat whose changes are told by ChangeStats alone.
SendChange MessageFor(Stat type) {
    using Message = CreatureStats::Message;
    switch (type) {
        case Stat::Fight: return &Message::ChangeFight::Send;
        case Stat::Health: return &Message::ChangeHealth::Send;
        case Stat::Body: return &Message::ChangeBody::Send;
        case Stat::Wits: return &Message::ChangeWits::Send;
        case Stat::Spirit: return &Message::ChangeSpirit::Send;
        case Stat::Magic: return &Message::ChangeMagic::Send;
        case Stat::Rot: return &Message::ChangeRot::Send;
        case Stat::Gold: return &Message::ChangeGold::Send;
        case Stat::SpiritStones: return &Message::ChangeSpiritStones::Send;
        case Stat::Prestige: return &Message::ChangePrestige::Send;
        case Stat::ActionPoints: return &Message::ChangeActionPoints::Send;
        // RefillActionPoints and OneTimeActionPoints are among the stats that end here.
        default: return nullptr;
    }
}

// A view would hold back the thief's gain until it has shown the theft, but no event waits for that, nor does
// a match that is saved meanwhile. So the gain comes at once, and the views get a transaction of their own.
TransactionPtr OfferGainToViews(const TransactionPtr& gain) {
    // Completing the transaction runs the gain that StealStat put into it. The new one doesn't
    // contain that gain, so completing it later can't pay the thief twice.
    gain->AcceptAndComplete();
    return SimpleTransaction::Create();
}

}  // namespace

// Only the flag is set here; the stats stay 0 until Init.
CreatureStats::CreatureStats(const StatsConfig& config) {
    _shouldLoseAllAPOnPalaceTiles = config.ShouldLoseAllAPOnPalaceTiles;
}

// Needs _creature to be set, because the prologue overrides are looked up by its asset id.
void CreatureStats::Init(const StatsConfig& config) {
    InitializeStat(Stat::Fight, config.Fight);
    // Body first: it is the most that Health can be.
    InitializeStat(Stat::Body, config.Body);
    InitializeStat(Stat::Health, config.Health);
    InitializeStat(Stat::Rot, config.Rot);
    InitializeStat(Stat::RefillActionPoints, config.RefillActionPoints);
    // Depending on the turn state, the line above may already have raised the action points.
    // Setting the value outright gives the same result either way.
    InitializeStat(Stat::ActionPoints, config.RefillActionPoints);
    InitializeStat(Stat::OneTimeActionPoints, 0);
    // Runs after the config values so that the overrides replace them.
    ApplyPrologueOverrides(_creature->AssetId());
    _shouldLoseAllAPOnPalaceTiles = config.ShouldLoseAllAPOnPalaceTiles;
    // Registered last, so this object's handlers don't react to messages sent while the stats are
    // still being filled.
    InitMessageRegister();
}

void CreatureStats::SetHeroStats(const HeroConfig& config) {
    InitializeStat(Stat::Wits, config.Wits);
    InitializeStat(Stat::Spirit, config.Spirit);
    // Magic starts full, at the value of Spirit.
    InitializeStat(Stat::Magic, config.Spirit);
    InitializeStat(Stat::Gold, config.InitialGold);
    InitializeStat(Stat::Prestige, config.Prestige);
    InitializeStat(Stat::SpiritStones, config.InitialSpiritStones);
    // Applied again because the lines above may have overwritten overridden hero stats. Repeating
    // them is possible because they set values instead of adding to them.
    ApplyPrologueOverrides(config.AssetId);
}

void CreatureStats::ApplyPrologueOverrides(GameDatabaseAssetId assetId) {
    const BaseGame* game = BaseGame::Instance();
    if (!game->IsPrologue()) return;
    // The overrides apply in their listed order, and a Health value is cut to the Body in force at
    // that moment.
    if (const PrologueCreatureSetup* setup = game->PrologueConfig()->GetCreatureSetup(assetId))
        for (const StatChangeConfig& stat : setup->OverrideStats)
            InitializeStat(stat.StatsType, stat.StatsAmount);
}

// Each of these events can change what the temporary grants add up to, without any call to
// SetStat. The modified values would be out of date if nobody recomputed them.
void CreatureStats::InitMessageRegister() {
    _messageRegister.Add<CreatureStatusEffectManager::Message::ChangeStatusEffect>(
        this, &CreatureStats::CheckStatus);
    _messageRegister.Add<HeroPactManager::Message::GainPact>(this, &CreatureStats::CheckPact);
    _messageRegister.Add<HeroPactManager::Message::LosePact>(this, &CreatureStats::CheckPact);
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &CreatureStats::OnPhaseChange);
}

void CreatureStats::CheckStatus(QuorvelEngine::Creature* creature) {
    // The message arrives for other creatures too, and their statuses don't matter here.
    if (creature == _creature) UpdateAllStats();
}

void CreatureStats::CheckPact(Hero* initiator, Hero* target) {
    // A pact can affect both sides, so either role is reason enough to recompute.
    if (initiator->Creature() == _creature || target->Creature() == _creature) UpdateAllStats();
}

void CreatureStats::OnPhaseChange(PhaseType, bool applyGameplayEffects) {
    // A phase start concerns all creatures, so there is no filter by creature; phases that apply
    // no gameplay effects are skipped.
    if (applyGameplayEffects) UpdateAllStats();
}

BaseCreature* CreatureStats::BaseCreature() const { return _creature; }

QuorvelEngine::Creature* CreatureStats::Killer() const {
    // Null when there is no killer, or when it is not of type Creature.
    return dynamic_cast<QuorvelEngine::Creature*>(BaseKiller());
}

int CreatureStats::GetStatModifiedAmount(Stat type) const {
    // This is the difference after clamping, which can be smaller than the grants. A base of 1
    // under a grant of -3 reads 0, so the result is -1.
    return _modifiedStats[size_t(type)] - _baseStats[size_t(type)];
}

CreatureStatsChange CreatureStats::UpdateModifiedStat(Stat type, int unclampedChange,
                                                      const StatChangeCause& cause) {
    const CreatureStatsChange change = BaseCreatureStats::UpdateModifiedStat(type, unclampedChange, cause);
    // A change that statuses or clamping have reduced to nothing is not announced, so recomputing
    // all stats sends messages only for those that moved.
    if (change.Change() == 0) return change;
    if (const SendChange send = MessageFor(type)) send(change, LogTag::Gameplay);
    Message::ChangeStats::Send(change, LogTag::Gameplay);
    return change;
}

CreatureStatsChange CreatureStats::StealStatViaCard(int amount, Stat type, BaseCreatureStats* stealer,
                                                    Card* card, CreatureStealType stealType,
                                                    TransactionPtr transaction) {
    // With a transaction at hand, StealStat stores the gain instead of running it at once. A
    // transaction passed in by the caller is completed below, before this function returns.
    if (!transaction) transaction = SimpleTransaction::Create();
    const CreatureStatsChange loss =
        BaseCreatureStats::StealStatViaCard(amount, type, stealer, card, stealType, transaction);
    transaction = OfferGainToViews(transaction);

    auto* thief = dynamic_cast<QuorvelEngine::Creature*>(stealer->BaseCreature());
    // Other steal types move the stat as well, but send no theft message.
    if (stealType == CreatureStealType::Steal)
        Message::StealStatViaCard::Send(thief, loss, _creature, card, transaction, LogTag::Gameplay);
    else if (stealType == CreatureStealType::Transfer)
        Message::TransferStatViaCard::Send(thief, loss, _creature, card, transaction, LogTag::Gameplay);
    // If no listener has taken the transaction, it is completed here so that it doesn't stay open.
    CompleteUnlessAccepted(transaction);
    return loss;
}

CreatureStatsChange CreatureStats::StealStatViaLoadoutItem(int amount, Stat type, BaseCreatureStats* stealer,
                                                           const LoadoutItem* loadoutItem,
                                                           TransactionPtr transaction) {
    if (!transaction) transaction = SimpleTransaction::Create();
    const CreatureStatsChange loss =
        BaseCreatureStats::StealStatViaLoadoutItem(amount, type, stealer, loadoutItem, transaction);
    // The thief has its gain from here on, so listeners to the message below see the stats of both
    // sides settled.
    transaction = OfferGainToViews(transaction);
    Message::StealStatViaLoadoutItem::Send(dynamic_cast<QuorvelEngine::Creature*>(stealer->BaseCreature()),
                                           loss, _creature, loadoutItem, transaction, LogTag::Gameplay);
    CompleteUnlessAccepted(transaction);
    return loss;
}

CreatureStatsChange CreatureStats::StealStatCumulative(int amount, Stat type, BaseCreatureStats* stealer,
                                                       Card* card, int& cumulativeStolenStat) {
    const CreatureStatsChange loss =
        BaseCreatureStats::StealStatCumulative(amount, type, stealer, card, cumulativeStolenStat);
    // There is no transaction to offer, because nothing is given to the thief here. The message
    // carries this creature's loss, not the running sum.
    Message::StealStatViaCard::Send(dynamic_cast<QuorvelEngine::Creature*>(stealer->BaseCreature()), loss,
                                    _creature, card, nullptr, LogTag::Gameplay);
    return loss;
}

void CreatureStats::LoseHealthOfBody(int healthBefore, int bodyBefore) {
    // Takes the lost Body off the earlier Health, where the normal path would only cut Health to
    // the new limit. With Health 5 and Body 6 before and Body 4 now, Health was cut to 4 and
    // becomes 3. The result is at least 1, so this alone doesn't kill.
    const int rest = std::max(healthBefore - std::max(bodyBefore - Body(), 0), 1);
    // Health is only ever lowered here, so a dead creature stays dead. The caller must have read
    // both earlier values before Body changed.
    if (rest < Health()) SetStat(Stat::Health, rest, {.HealthSource = HealthSource::Reset});
}

void CreatureStats::AbsorbHealth(int amount, HealthSource source, QuorvelEngine::BaseCreature* absorbFrom) {
    // The gain and the toll are in place before the message goes out, so its listeners can read
    // them.
    BaseCreatureStats::AbsorbHealth(amount, source, absorbFrom);
    Message::AbsorbHealth::Send(_creature, dynamic_cast<QuorvelEngine::Creature*>(absorbFrom),
                                LogTag::Gameplay);
}

void CreatureStats::AbsorbRot(int amount, ResourceSource source, QuorvelEngine::BaseCreature* absorbFrom) {
    BaseCreatureStats::AbsorbRot(amount, source, absorbFrom);
    Message::AbsorbRot::Send(_creature, dynamic_cast<QuorvelEngine::Creature*>(absorbFrom), LogTag::Gameplay);
}

// A killer or card that has left the match since can't be found again.
void CreatureStats::OnSaveGamePreSerialize() {
    const BaseGame* game = BaseGame::Instance();
    const QuorvelEngine::Creature* killer =
        Killer() ? game->GetCreatureByInstanceId(Killer()->InstanceId()) : nullptr;
    const Card* card =
        KillingCard() ? game->DeckManager()->GetCardByInstanceId(KillingCard()->InstanceId()) : nullptr;
    _serializedCreatureId = IdOf(_creature);
    _serializedKillerId = IdOf(killer);
    _serializedKillingCardId = IdOf(card);
}

void CreatureStats::OnSaveGameDeserialized() {
    const BaseGame* game = BaseGame::Instance();
    // The game must already hold its creatures and cards at this point, since the ids are looked
    // up there.
    _creature = game->GetCreatureByInstanceId(_serializedCreatureId);
    SetBaseKiller(game->GetCreatureByInstanceId(_serializedKillerId));
    SetKillingCard(game->DeckManager()->GetCardByInstanceId(_serializedKillingCardId));
    // Init doesn't run here, so the handlers are registered anew. They compare against _creature,
    // which therefore has to be restored first.
    InitMessageRegister();
}

std::string CreatureStats::ToString() const {
    // The placeholders follow the order of the arguments, so a new stat has to be added in both
    // places.
    return Common::Format(
        "[CreatureStats: Health:{0} Body:{1} Fight:{2} Gold:{3} Magic:{4} Prestige:{5} Rot:{6} Spirit:{7} "
        "SpiritStones:{8} Wits:{9} RefillActionPoints:{10} ActionPoints:{11}]",
        Health(), Body(), Fight(), Gold(), Magic(), Prestige(), Rot(), Spirit(), SpiritStones(), Wits(),
        RefillActionPoints(), ActionPoints());
}

}  // namespace Veskaran::QuorvelEngine
