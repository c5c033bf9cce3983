// What a player's record notes of combats, deaths and broken pacts.

#include <algorithm>

#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/CombatResult.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/pacts/HeroPactManager.h"
#include "engine/effects/pacts/PactEffect.h"
#include "engine/records/Achievements.h"
#include "engine/records/PlayerGameplayRecord.h"

namespace Veskaran::QuorvelEngine {

namespace {

// All these goals are compared with >=, so passing one announces the achievement again: the sixth
// kill of the same hero as well as the fifth.
constexpr int BurntPierceGoal = 3;
constexpr int LockedShieldGoal = 6;
constexpr int DeadlyBowStrikeGoal = 3;
constexpr int SameHeroKillGoal = 5;
constexpr int KingsGuardKillGoal = 4;
constexpr int PardonedKillGoal = 3;

}  // namespace

void PlayerGameplayRecord::InitCombatMessages() {
    using Self = PlayerGameplayRecord;
    _messageRegister.Add<Creature::Message::PreCombat>(this, &Self::OnPreCombat);
    _messageRegister.Add<Combat::Message::Start>(this, &Self::OnCombatStart);
    _messageRegister.Add<Combat::Message::End>(this, &Self::OnCombatEnd);
    _messageRegister.Add<Creature::Message::CopyCombatItem>(this, &Self::OnItemCopied);
    _messageRegister.Add<CreatureStatusEffectManager::Message::StatusEffectCombatStatChanged>(
        this, &Self::OnStatusEffectCombatStatChanged);
    _messageRegister.Add<DiceRollConfig::Message::ResolveBurnDie>(this, &Self::OnResolveBurnDie);
    _messageRegister.Add<DiceRollConfig::Message::ResolveExtraLockedDice>(this,
                                                                          &Self::OnResolveExtraLockedDice);
    _messageRegister.Add<Creature::Message::BowStrike>(this, &Self::OnBowStrike);
    // Kills are counted when a death begins, the player's own deaths when one ends.
    _messageRegister.Add<Creature::Message::DeathBegin>(this, &Self::OnCreatureStartDeath);
    _messageRegister.Add<Creature::Message::DeathEnd>(this, &Self::OnCreatureEndDeath);
    _messageRegister.Add<HeroPactManager::Message::LosePact>(this, &Self::OnCreatureLosePactEffect);
}

// Combat.

void PlayerGameplayRecord::OnPreCombat(Creature* attacker, Creature* defender) {
    // Only the attacking side counts; a leader whom the King attacks gets nothing.
    if (BaseGame::Instance()->PrestigeLeader() == _player && attacker == OwnCreature() && defender->IsKing())
        SetAchievement(Achievement::LeaderAttacksKing);
}

void PlayerGameplayRecord::OnCombatStart() {
    // The message names no fighters, so the current combat is asked whether the player's creature
    // takes part. Other combats must not reset the counts.
    if (!BaseGame::Instance()->Combat()->IsInCombat(OwnCreature())) return;
    _alphaAchievementBurnPierceCount = 0;
    // Decided once at the start: without a hero power that makes burnt swords pierce,
    // OnResolveBurnDie counts nothing in this combat.
    _checkHeroPowerAlphaAchievement =
        std::ranges::any_of(OwnHero()->HeroPowerStatusEffectList(), [](const StatusEffect* effect) {
            return effect->ChangeSymbolResolutionDelegateType() ==
                   StatusEffectChangeSymbolResolutionDelegateType::BurnedSwordsPierce;
        });
    _unbreakableAchievementCount = 0;
    _checkUnbreakableAchievement = true;
    // The status is noted now, because CheckHeroKilledInCombat needs to know how the fight began,
    // whatever happens to the status before it ends. _checkForceOfNatureAchievement isn't reset
    // here, so a stat change reported before the start still counts.
    _checkAncientsWrathAchievement = OwnCreature()->HasActiveStatus(SpecialStatusType::Scarcasting);
}

void PlayerGameplayRecord::OnCombatEnd(CombatResult* result) {
    const Creature* creature = OwnCreature();
    // The result can be null, and the message also comes for combats between others.
    if (!result || !result->WasInCombat(creature)) return;
    const BaseCreature* opponent = result->Opponent(creature);
    const CombatResult::Result ownResult = result->GetResult(creature);
    // When both die, the kill still counts for the player.
    if (ownResult == CombatResult::Result::Victory || ownResult == CombatResult::Result::BothDead)
        CountCombatKill(opponent);
    // Called whatever the player's own result was; the method asks the result itself whether the
    // hero died.
    if (opponent->IsHero()) CheckHeroKilledInCombat(*result, opponent);
    if (result->Attacker() == creature && opponent->IsKing() && ownResult == CombatResult::Result::Victory &&
        result->GetDamageTaken(creature) == 0)
        SetAchievement(Achievement::KingKilledUnharmed);

    // The flags may be cleared only after CheckHeroKilledInCombat, which reads two of them.
    _checkHeroPowerAlphaAchievement = false;
    _checkUnbreakableAchievement = false;
    _checkAncientsWrathAchievement = false;
    _checkForceOfNatureAchievement = false;
}

// The tests don't exclude each other. These tallies cover combat only; OnCreatureStartDeath keeps
// separate ones for every death that the player causes.
void PlayerGameplayRecord::CountCombatKill(const BaseCreature* victim) {
    if (victim->IsHero()) ++HeroesKilledInCombat;
    if (victim->IsBane()) ++BanesKilledInCombat;
    if (victim->IsKingsGuard()) ++KingsGuardsKilledInCombat;
}

void PlayerGameplayRecord::CheckHeroKilledInCombat(const CombatResult& result,
                                                   const BaseCreature* victim) const {
    const bool isKilled = result.WasCreatureKilled(victim);
    if (isKilled && _checkForceOfNatureAchievement) SetAchievement(Achievement::HeroKilledByChosenStat);
    // Equipment is read when the combat ends, not as it was at the start.
    if (isKilled && OwnCreature()->EquippedCards().empty()) SetAchievement(Achievement::HeroKilledBareHanded);
    // Goes by the level of overkill instead of isKilled, and accepts every level from Annihilation
    // upwards, so the order of the enumerators matters.
    if (_checkAncientsWrathAchievement && result.GetOverkillInfo(victim).Level >= OverkillLevel::Annihilation)
        SetAchievement(Achievement::HeroAnnihilated);
}

void PlayerGameplayRecord::OnItemCopied(Creature* copier, Card* card) {
    if (copier == OwnCreature() && card->AssetId == Known::KingsMail)
        SetAchievement(Achievement::KingsItemCopied);
}

void PlayerGameplayRecord::OnStatusEffectCombatStatChanged(Creature* creature,
                                                           const std::vector<StatusEffect*>& effects) {
    // Only a combat stat changed through a hero power counts. An effect may have no loadout item,
    // hence the null test before its type is read.
    if (creature == OwnCreature() && std::ranges::any_of(effects, [](const StatusEffect* effect) {
            return effect->LoadoutItem() && effect->LoadoutItem()->Type == LoadoutItemType::HeroPower &&
                   effect->Type() == PersistentEffectType::ChangeCombatStat;
        }))
        _checkForceOfNatureAchievement = true;
}

void PlayerGameplayRecord::OnResolveBurnDie(Creature* creature, const SymbolResolutionData& resolution) {
    // The increment stands last in the condition, so the count rises only for the player's own
    // piercing dice while the watch is on. The third such die makes 3 >= 3 and announces.
    if (_checkHeroPowerAlphaAchievement && creature == OwnCreature() &&
        resolution.Resolution == DiceResolution::Pierce &&
        ++_alphaAchievementBurnPierceCount >= BurntPierceGoal)
        SetAchievement(Achievement::BurntDicePierce);
}

void PlayerGameplayRecord::OnResolveExtraLockedDice(DiceRollConfig* config, DiceSource,
                                                    const std::vector<SymbolResolutionData>& resolutions) {
    // The count runs on over all calls within one combat: three shields in one call and three in
    // the next reach 6 on the last die. OnCombatStart sets it back to zero.
    if (!_checkUnbreakableAchievement || config->Creature() != OwnCreature()) return;
    for (const SymbolResolutionData& resolution : resolutions)
        if (resolution.Symbol == DiceSymbol::Shield && ++_unbreakableAchievementCount >= LockedShieldGoal)
            SetAchievement(Achievement::WallOfShields);
}

void PlayerGameplayRecord::OnBowStrike(Creature* striker, Creature* target) {
    // Counts within one own turn, since OnStartTurn resets the count and OnEndTurn stops the
    // watch. A target counts if its health is 1 or less when the message arrives; one at 2 leaves
    // the count as it is.
    if (_checkCryUsARiverAchievement && striker == OwnCreature() && target->CreatureStats()->Health() <= 1 &&
        ++_cryUsARiverAchievementCount >= DeadlyBowStrikeGoal)
        SetAchievement(Achievement::DeadlyBow);
}

// Death.

void PlayerGameplayRecord::OnCreatureStartDeath(Creature* creature) {
    // The player's own death never counts as a kill, even if its creature is named as the killer.
    if (creature == OwnCreature() || creature->CreatureStats()->Killer() != OwnCreature()) return;
    if (creature->IsHero()) CountHeroKill(creature);
    if (creature->IsKingsGuard()) CountKingsGuardKill();
    const Card* card = creature->CreatureStats()->KillingCard();
    // A death without a killing card adds to neither of these two counts, though the kill itself
    // has been counted above.
    if (card && card->Type() == CardType::Spell) ++NumberOfSpellKills;
    if (card && card->Type() == CardType::Trickery) ++NumberOfTrickeryKills;
}

void PlayerGameplayRecord::CountHeroKill(const Creature* hero) {
    // Counted per hero: three kills of one and two of another leave both below 5.
    if (++HeroesKilled[hero->AssetId()] >= SameHeroKillGoal) SetAchievement(Achievement::SameHeroKilledAgain);
}

void PlayerGameplayRecord::CountKingsGuardKill() {
    if (++NumberOfKingsGuardsKilled >= KingsGuardKillGoal) SetAchievement(Achievement::KingsGuardsKilled);
    // The second count rises only while the card is equipped at the moment of the kill, so it can
    // lag behind the first: four kills, two of them with the card, reach the goal of 4 but not
    // that of 3.
    if (OwnCreature()->HasCardEquipped(Known::RoyalPardon) &&
        ++NumberOfKingsGuardKillsWithRoyalPardonEquipped >= PardonedKillGoal)
        SetAchievement(Achievement::PardonedKills);
}

void PlayerGameplayRecord::OnCreatureEndDeath(Creature* creature) {
    // Takes in every death of the player's creature, in combat or not.
    if (creature == OwnCreature()) ++NumberOfDeaths;
}

// Betrayal: an ally's settlement taken and the ally killed within one turn.

void PlayerGameplayRecord::OnCreatureLosePactEffect(Hero* initiator, Hero* target, PactEffect* pact) {
    // A pact need not come from a card, so the card is tested before its id is read.
    if (!pact->Card() || pact->Card()->AssetId != Known::Alliance) return;
    // The player may stand on either side of the pact; the ally is the other one. Pacts between
    // two other heroes give null and are ignored.
    const Hero* ally = initiator == OwnHero() ? target : target == OwnHero() ? initiator : nullptr;
    // Losing the pact isn't enough: the ally must have the player's creature as its killer.
    if (ally && ally->Creature()->CreatureStats()->Killer() == OwnCreature())
        AddMachiavellianFlag(ally, MachiavellianFlags::KilledWithAlliesPact);
}

void PlayerGameplayRecord::AddMachiavellianFlag(const Hero* victim, MachiavellianFlags flag) {
    // Outside the player's own turn nothing is noted.
    if (!_checkMachiavellianAchievement) return;
    // Flags add up per victim, in either order: 1 for the settlement and 2 for the kill give 3,
    // which is Requirement. One ally's settlement and another ally's death leave 1 and 2 in
    // separate entries, and no betrayal.
    _machiavellianAchievementData[victim->Creature()->InstanceId()] |= flag;
    for (const auto& [creatureInstanceId, flags] : _machiavellianAchievementData)
        if (HasAll(flags, MachiavellianFlags::Requirement)) SetAchievement(Achievement::Betrayal);
}

}  // namespace Veskaran::QuorvelEngine
