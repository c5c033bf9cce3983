#pragma once

#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/effects/StatusEffect.h"

// The behaviours that an effect's configuration chooses by name, where plain data can't say what an effect
// does. Each family has its signature and is found by its own enumeration; there is none for None.
namespace Veskaran::QuorvelEngine::StatusEffectDelegates {

// Whether the effect may be active for its creature on that tile.
using AdditionalActiveRequirementDelegate = bool(const StatusEffect& effect, const BaseCreature* creature,
                                                 Pos tilePos);
using ChangeSymbolResolutionDelegate = void(DiceResolution& resolution, DiceSymbol symbol,
                                            RollResolveType resolveType);
using ChangeCardCostDelegate = void(int& cost, const StatusEffect& effect, const Card* card);
using CardInRangeDelegate = bool(const Card* card, Pos fromPos, Pos toPos);
// Sets the fighter's combat stat and returns true, or does nothing.
using ChangeCombatStatDelegate = bool(BaseCreature* fighter, BaseCreature* opponent);
using BonusExplodeDelegate = bool(CardType burnedCardType);
using PreCombatOpponentEffectDelegate = void(BaseCreature* creature, BaseCreature* target,
                                             const TransactionPtr& onCompleteTransaction);
using KeepUnequippedCardDelegate = bool(const Card* card);

AdditionalActiveRequirementDelegate* Find(StatusEffectAdditionalActiveRequirementType type);
void ChangeSymbolResolution(StatusEffectChangeSymbolResolutionDelegateType type, DiceResolution& resolution,
                            DiceSymbol symbol, RollResolveType resolveType);
ChangeCardCostDelegate* Find(StatusEffectChangeCardCostDelegateType type);
CardInRangeDelegate* Find(StatusEffectCardInRangeDelegateType type);
ChangeCombatStatDelegate* Find(StatusEffectChangeCombatStatDelegateType type);
BonusExplodeDelegate* Find(StatusEffectBonusExplodeDelegateType type);
PreCombatOpponentEffectDelegate* Find(StatusEffectPreCombatOpponentEffectDelegateType type);
KeepUnequippedCardDelegate* Find(StatusEffectKeepUnequippedCardEffectDelegateType type);

// Gives the effect as many locked dice as the hero's bounty has levels: pierces against a guard of the King,
// swords against anybody else.
void LockDiceForBounty(StatusEffect& effect, const BaseHero& hero, const BaseCreature& opponent);

// Subscribes what keeps the effect's values up to date while the match goes on.
void RegisterMessages(StatusEffect& effect, Common::MessageRegister& messageRegister);

}  // namespace Veskaran::QuorvelEngine::StatusEffectDelegates
