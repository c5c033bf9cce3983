/*
 * Applies the hero rules for income, moves, bounties and death to the creature that BaseCreature()
 * returns. Little state lives here: two positions and a list of power effects, while the rest is
 * read on demand from the creature, its managers and the game instance. OnPhaseChange drives the
 * dawn payments and the rise of the bounty, EndMove puts a bounty on a hero who enters the palace,
 * and PreCombat does so for an attack on the King or his guard. On a death, the victim's Toll
 * collects what changed for both sides, ClaimBounty settles the bounty and EndDeath clears
 * whatever is left of it.
 */
#include "engine/creatures/BaseHero.h"

#include <algorithm>

#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/BasePlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/StepPrice.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/Bounty.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelEngine {

// The list of hero power effects is not saved, so FindHeroPowerStatusEffects has to fill it again
// after a load.
SAVED_MEMBERS(BaseHero, _castlePos, _palaceQuestPos)

using Stat = CreatureStatsType;
using HealthSource = CreatureHealthChangeSource;
using ResourceSource = CreatureResourceChangeSource;

namespace {

// Returns the change that came of it.
int ChangeResource(const BaseHero* hero, Stat type, int change, ResourceSource source) {
    BaseCreatureStats* stats = hero->BaseCreature()->BaseCreatureStats();
    return stats->ChangeStatRelative(type, change, {.ResourceSource = source}).Change();
}

}  // namespace

bool BaseHero::InCastle() const { return BaseCreature()->MapPos() == _castlePos; }

const LoadoutItem* BaseHero::DayNightBonus() const {
    return BaseCreature()->GetFirstLoadoutItem(LoadoutItemType::DayNightBonus);
}
const LoadoutItem* BaseHero::TrickeryDiscount() const {
    return BaseCreature()->GetFirstLoadoutItem(LoadoutItemType::TrickeryDiscount);
}
const LoadoutItem* BaseHero::HeroPower() const {
    return BaseCreature()->GetFirstLoadoutItem(LoadoutItemType::HeroPower);
}

// Keeps plain pointers into the status effect manager's list, so it must run again whenever those
// effects are replaced. Clearing first keeps a second call from listing an effect twice.
void BaseHero::FindHeroPowerStatusEffects() {
    _heroPowerStatusEffectList.clear();
    for (StatusEffect* effect : BaseCreature()->StatusEffectManager()->StatusEffects())
        if (effect->LoadoutItem() && effect->LoadoutItem()->Type == LoadoutItemType::HeroPower)
            _heroPowerStatusEffectList.push_back(effect);
}

// Goes through the list that FindHeroPowerStatusEffects filled, so an effect added since then is
// not seen. The first effect that gives a clear answer decides.
bool BaseHero::IsHeroPowerActive() const {
    for (StatusEffect* effect : _heroPowerStatusEffectList) {
        if (!effect->IsActive()) continue;
        // An effect that grants no special status needs only to be active.
        if (effect->Type() != PersistentEffectType::SpecialStatus) return true;
        const std::vector<SpecialStatusType>& types = effect->Config().SpecialStatusTypes;
        // Only the first configured status type counts. With no types at all, status stays null
        // and the effect is passed over.
        const SpecialStatus* status =
            types.empty() ? nullptr : BaseCreature()->GetSpecialStatus(types.front());
        if (!status || !status->IsAvailable()) continue;
        if (status->Type() != SpecialStatusType::StreetQueen) return true;
        // StreetQueen also needs the day or night bonus to be active. This answer is final, even
        // if it is false and more effects follow in the list.
        StatusEffect* clanBonus = BaseCreature()->DayNightBonusStatusEffect();
        return clanBonus && clanBonus->IsActive();
    }
    return false;
}

// In these getters the member function hides the class of the same name, so the class must be
// written with its namespace.
Bounty* BaseHero::Bounty() const { return QuorvelEngine::Bounty::Of(BaseCreature()); }
Cannoneer* BaseHero::Cannoneer() const { return QuorvelEngine::Cannoneer::Of(BaseCreature()); }
CauldronCrone* BaseHero::CauldronCrone() const { return QuorvelEngine::CauldronCrone::Of(BaseCreature()); }
Evade* BaseHero::Evade() const { return QuorvelEngine::Evade::Of(BaseCreature()); }
QuestVision* BaseHero::QuestVision() const { return QuorvelEngine::QuestVision::Of(BaseCreature()); }
Scarcasting* BaseHero::Scarcasting() const { return QuorvelEngine::Scarcasting::Of(BaseCreature()); }
Scout* BaseHero::Scout() const { return QuorvelEngine::Scout::Of(BaseCreature()); }
SpiritWalker* BaseHero::SpiritWalker() const { return QuorvelEngine::SpiritWalker::Of(BaseCreature()); }
StreetQueen* BaseHero::StreetQueen() const { return QuorvelEngine::StreetQueen::Of(BaseCreature()); }

// Settlements and income.

void BaseHero::ChangeSettlementCount(int change) {
    // Starts from the actual count, not the owned one, or the bonus from status effects would be
    // stored as real settlements. With 2 actual and 1 bonus, a change of 1 stores 3, and
    // OwnedSettlementCount then gives 4.
    SetActualSettlementCount(ActualSettlementCount() + change);
}

int BaseHero::OwnedSettlementCount() const {
    return ActualSettlementCount() +
           BaseCreature()->BaseCreatureStatusEffectManager()->BonusSettlementCount();
}

void BaseHero::CaptureSettlementInternal(BaseHero* previousOwner) {
    // Taking one's own settlement again must not raise the count.
    if (previousOwner == this) return;
    // A settlement without an owner skips this block and only adds to this hero's count. Otherwise
    // the old owner's count has already dropped when the effect manager hears of the capture,
    // while this hero's has not yet risen.
    if (previousOwner) {
        previousOwner->ChangeSettlementCount(-1);
        BaseCreature()->BaseCreatureStatusEffectManager()->OnSettlementCaptured(previousOwner);
    }
    ChangeSettlementCount(1);
}

// The reward is the same for every settlement, so the tile is not looked at.
void BaseHero::UnterroriseSettlement(Tile*) {
    ChangeResource(this, Stat::Prestige, PrestigeForRescue, ResourceSource::RescueSettlement);
}

std::vector<Tile*> BaseHero::OwnedSettlements() const {
    // This is a copy, so erasing the tiles of other owners leaves the tile manager's own list
    // alone.
    std::vector<Tile*> settlements = BaseGame::Instance()->TileManager()->OwnedSettlements();
    std::erase_if(settlements, [this](const Tile* tile) { return tile->SettlementOwner() != this; });
    return settlements;
}

// Pays 1 gold plus 1 for each owned settlement, or 2 for each with the boost, and then the bonus
// of each tile. The boost doubles neither the base 1 nor the tile bonuses: 3 settlements with the
// boost and one tile bonus of 2 give 2 * 3 + 1 + 2 = 9.
int BaseHero::CalculateDawnIncome() const {
    const bool isBoosted = BaseCreature()->StatusEffectManager()->DoesGrantSimplePersistentEffect(
        SimplePersistentEffectType::SettlementGoldBoost);
    int income = (isBoosted ? 2 : 1) * OwnedSettlementCount() + 1;
    // Settlements that status effects add to the count have no tile here, so they bring no tile
    // bonus.
    for (const Tile* settlement : OwnedSettlements()) income += settlement->SettlementBonusIncome();
    return income;
}

int BaseHero::CalculateDawnPrestige() const {
    int prestige = 0;
    for (const Tile* settlement : OwnedSettlements()) prestige += settlement->SettlementBonusPrestige();
    return prestige;
}

// The first settlement gives no discount: 0 and 1 settlements both give 0, and 3 give 2.
int BaseHero::CalculateTrickeryDiscount() const { return std::max(OwnedSettlementCount() - 1, 0); }

// With gameplay effects on, Day pays the dawn income and any other phase sets Magic to the present
// Spirit, whether that raises or lowers it. With them off, only the card data is refreshed.
void BaseHero::OnPhaseChange(PhaseType phase, bool applyGameplayEffects) {
    if (applyGameplayEffects && phase == PhaseType::Day)
        ReceiveDawn();
    else if (applyGameplayEffects)
        BaseCreature()->BaseCreatureStats()->SetStat(Stat::Magic,
                                                     BaseCreature()->BaseCreatureStats()->Spirit(),
                                                     {.ResourceSource = ResourceSource::DuskReset});
    BasePlayer()->UpdateCardData();
}

// Returns the health to lose as a positive number; ReceiveDawn turns the sign round.
int HealthForDawn(const QuorvelEngine::BaseCreature& hero) {
    return hero.HasActiveStatus(SpecialStatusType::Infected) ? 1 : 0;
}

void BaseHero::ReceiveDawn() {
    // Both sums are taken before any stat changes, so the payments below cannot affect them.
    const int income = CalculateDawnIncome();
    const int prestige = CalculateDawnPrestige();
    ChangeResource(this, Stat::Gold, income, ResourceSource::DawnIncome);
    if (prestige > 0) ChangeResource(this, Stat::Prestige, prestige, ResourceSource::DawnIncome);
    if (const int damage = HealthForDawn(*BaseCreature()); damage > 0)
        BaseCreature()->BaseCreatureStats()->ChangeStatRelative(Stat::Health, -damage,
                                                                {.HealthSource = HealthSource::DawnRot});
    IntensifyBounty();
}

// Moving.

void BaseHero::EndMove() {
    // Compares the last position with the present one, so only crossing the palace edge counts. A
    // step from one palace tile to another calls neither handler.
    const bool wasInPalace = BaseGame::Instance()->TileManager()->IsInPalace(BaseCreature()->LastPos(), true);
    const bool isInPalace = BaseCreature()->StandsInPalace();
    if (isInPalace && !wasInPalace) OnEnterPalace();
    if (wasInPalace && !isInPalace) OnExitPalace();
    BasePlayer()->UpdateCardData();
}

void BaseHero::OnEnterPalace() { ApplyBounty(); }

bool BaseHero::ShouldReactToMove(QuorvelEngine::BaseCreature* creature, CreatureMoveType moveType) const {
    return Cannoneer()->ShouldActivate(creature, moveType, creature->GetTile());
}

void BaseHero::ReactToMove(QuorvelEngine::BaseCreature* creature, CreatureMoveType moveType,
                           TransactionPtr reactTransaction) {
    // The check is repeated here, so a caller need not have asked ShouldReactToMove first.
    // PreActivate must still come before the activation, which overrides may handle in their own
    // way.
    if (!ShouldReactToMove(creature, moveType)) return;
    Cannoneer()->PreActivate();
    ActivateCannoneer(creature, reactTransaction);
}

void BaseHero::ActivateCannoneer(QuorvelEngine::BaseCreature* creature, TransactionPtr) {
    Cannoneer()->Activate(creature);
}

// Outside the palace there is no last resort, and the list is empty.
std::vector<TileType> BaseHero::LastResortRetreatTileTypes() const {
    if (!BaseCreature()->StandsInPalace()) return {};
    return {PalaceTileTypes.begin(), PalaceTileTypes.end()};
}

// The King's tile is always forbidden. From outside, so is every palace type; from inside, only
// those whose first tile has a peril, and a type without tiles is passed over.
std::vector<TileType> BaseHero::ForbiddenRetreatTileTypes() const {
    std::vector<TileType> types{TileType::King};
    if (BaseCreature()->StandsInPalace()) {
        for (TileType type : PalaceTileTypes) {
            const std::vector<Tile*>& tiles = BaseGame::Instance()->TileManager()->TilesByType(type);
            if (!tiles.empty() && tiles.front()->HasPeril()) types.push_back(type);
        }
    } else {
        types.insert(types.end(), PalaceTileTypes.begin(), PalaceTileTypes.end());
    }
    return types;
}

// The bounty.

void BaseHero::ApplyBounty() {
    const King* king = BaseGame::Instance()->King();
    // A game without a King falls back to Wanted.
    ApplyBounty(king ? king->StartBountyLevel() : BountyLevel::Wanted);
}

void BaseHero::ApplyBounty(BountyLevel startLevel) { Bounty()->Apply(startLevel); }

void BaseHero::IntensifyBounty() {
    if (Bounty()->IsActive()) Bounty()->Intensify();
}

// The killer must not be null. Each kind of killer settles the bounty in its own way, and one that
// is neither a hero nor a King's Guard just ends it without a reward.
void BaseHero::ClaimBounty(QuorvelEngine::BaseCreature* killer) {
    if (!Bounty()->IsActive()) return;
    if (killer->BaseHero())
        HeroClaimBounty(killer->BaseHero());
    else if (killer->IsKingsGuard())
        KingsGuardClaimBounty();
    else
        ClearBounty();
}

void BaseHero::HeroClaimBounty(BaseHero* killer) {
    // Noted on the dead hero's own Toll, since this object is the victim and the parameter is the
    // one who gets paid.
    BaseCreature()->BaseCreatureStats()->Toll.IsBountyPaid = true;
    Bounty()->Claim(killer);
}

void BaseHero::KingsGuardClaimBounty() { Bounty()->Clear(); }

void BaseHero::ClearBounty() {
    if (Bounty()->IsActive()) Bounty()->Clear();
}

// Combat and death.

void BaseHero::PreCombat(Creature* defender) {
    // The pacts see the hero before the attack changes its bounty or its Prestige.
    BaseHeroPactManager()->PreCombat(defender);
    if (defender->IsKingsGuard()) ApplyBounty();
    if (defender->IsKing()) {
        // Attacking the King sets Prestige to 0 whatever it was, and the bounty starts at Traitor
        // instead of the King's starting level.
        BaseCreature()->BaseCreatureStats()->SetStat(Stat::Prestige, 0,
                                                     {.ResourceSource = ResourceSource::AttackingKing});
        ApplyBounty(BountyLevel::Traitor);
    }
}

bool BaseHero::SetCombatStat() {
    // Evading helps only in defence; as attacker the hero keeps the combat stat it had.
    const bool evades = Evade()->IsActive() && BaseCreature()->CurrentCombatRole() == CombatRole::Defender;
    if (evades) BaseCreature()->CurrentCombatConfig()->SetCombatStat(Stat::Wits);
    return evades;
}

void BaseHero::OnEndCombat() { BasePlayer()->UpdateCardData(); }

void BaseHero::ProcessPostCombatEffects(CombatResult*) { BasePlayer()->UpdateCardData(); }

// The Toll keeps the change that ChangeResource reports, not the one asked for, so it stays right
// if the stats allow less.
void BaseHero::ProcessSelfDeathEffects() {
    BaseHeroPactManager()->DeathBegin();
    BaseCreatureStats& stats = *BaseCreature()->BaseCreatureStats();
    const QuorvelEngine::BaseCreature* killer = stats.BaseKiller();
    // The killer may be null, and then no Rot is added, though the Prestige is still lost. A hero
    // who is already Corrupted gains no Rot from a Bane either.
    if (killer && killer->IsBane() && !BaseCreature()->HasActiveStatus(SpecialStatusType::Corrupted))
        stats.Toll.Rot = ChangeResource(this, Stat::Rot, 1, ResourceSource::Death);
    stats.Toll.Prestige = ChangeResource(this, Stat::Prestige, -1, ResourceSource::Death);
    if (BaseGame::Instance()->DeadMansHandEnabled()) BasePlayer()->DiscardAllCards();
}

void BaseHero::ProcessKillerEffects(QuorvelEngine::BaseCreature* victim) {
    const auto earn = [&](int prestige, ResourceSource source) {
        // The killer's gain or loss is written on the victim's Toll, beside the victim's own
        // losses.
        victim->BaseCreatureStats()->Toll.KillersPrestige =
            ChangeResource(this, Stat::Prestige, prestige, source);
    };
    switch (victim->Type()) {
        case CreatureType::Hero: return earn(1, ResourceSource::KillingHero);
        case CreatureType::Bane:
            // A Corrupted hero earns nothing for a Bane, and the Toll entry is then left
            // untouched.
            if (!BaseCreature()->HasActiveStatus(SpecialStatusType::Corrupted))
                earn(1, ResourceSource::KillingBane);
            return;
        case CreatureType::KingsGuard: return earn(-1, ResourceSource::KillingKingsGuard);
        case CreatureType::King: return;
    }
}

// ClearBounty checks for an active bounty itself, so this works whether or not ClaimBounty has
// already ended it.
void BaseHero::EndDeath() { ClearBounty(); }

void BaseHero::ResetHealth() { BaseCreature()->BaseCreatureStats()->ResetHealth(HealthSource::Reset); }

void BaseHero::Banish(QuorvelEngine::BaseCreature* target, TransactionPtr completeBanishTransaction) {
    target->Banished(this, completeBanishTransaction);
}

PactEffect* BaseHero::AddPact(const PactEffectConfig& config, const PlayedCardData* playedCardData,
                              const PactEffectOptionalData* optionalData) {
    return BaseHeroPactManager()->AddPact(config, playedCardData, optionalData);
}

}  // namespace Veskaran::QuorvelEngine
