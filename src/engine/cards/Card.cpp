/*
 * Turns card templates into match copies and answers rule questions about both. Copies share one
 * immutable definition through a pointer and keep their id, symbol, source and skin in optional
 * instance data; the setters of that data do nothing on a template. A symbol has two layers:
 * PreviousSymbol is the lasting one, and status effects work out the shown Symbol from it.
 */
#include "engine/cards/Card.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/BaseCreature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

Card::Card(CardDefinition definition)
    : _definition(std::make_shared<const CardDefinition>(std::move(definition))),
      _excludeFromDeck(_definition->ExcludeFromDeck) {
    // The parameter has been moved from by now, so the id is read from the stored definition.
    AssetId = GameDatabaseAssetId(_definition->AssetIdString);
}

Card::Card(const Card& source, bool isTemporary)
    : Card(source, BaseGame::Instance()->GenerateInstanceId(), isTemporary) {}

// The new instance data gets the definition's symbol, not a changed one that the source may be
// showing.
Card::Card(const Card& source, QuorvelEngine::InstanceId instanceId, bool isTemporary)
    : Card(source, CardInstanceData(instanceId, isTemporary, source.OriginalSymbol())) {}

// The flag for network events isn't taken over, so a copy of a reserved card starts unreserved.
Card::Card(const Card& source, const CardInstanceData& instanceData)
    : EngineData(source),
      _definition(source._definition),
      _instanceData(instanceData),
      _excludeFromDeck(source._excludeFromDeck) {}

bool Card::GoesIntoSlot() const { return Action() == CardAction::Follower || Action() == CardAction::Equip; }

QuorvelEngine::InstanceId Card::InstanceId() const {
    return _instanceData ? _instanceData->InstanceId : InstanceId::Invalid;
}

void Card::SetInstanceId(QuorvelEngine::InstanceId instanceId) {
    if (_instanceData) _instanceData->InstanceId = instanceId;
}

void Card::SetSource(CardSource source) {
    if (_instanceData) _instanceData->Source = source;
}

bool Card::IsCardTypeEquippableItem(CardType type) {
    return type == CardType::Item || type == CardType::Treasure || type == CardType::KingTreasure;
}

bool Card::IsCardTypePlayerDeck(CardType type) {
    return type == CardType::Item || type == CardType::Spell || type == CardType::Trickery ||
           type == CardType::PlayerDeck;
}

// A spell counts as ranged even with a _range of 0, because GetRange reads the caster's Spirit
// instead.
bool Card::HasRange() const { return Type() == CardType::Spell || _definition->_range > 0; }

int Card::GetRange(const BaseCreatureStats* stats) const {
    if (Type() != CardType::Spell) return _definition->_range;
    return stats ? stats->Spirit() : 0;
}

// If A is ignored and A and B are checked, a target type of A alone fails, while one of A and B
// together passes.
bool Card::HasTargetTypeFlag(CardTargetType check, CardTargetType ignored) const {
    const CardTargetType shared = TargetType() & check;
    return shared != CardTargetType::None && shared != ignored;
}

bool Card::DoesHaveFickleEffect() const {
    return std::ranges::any_of(Effects(), [](const CardEffect& effect) {
        return effect.Type == CardEffectType::StatusEffect && effect.StatusEffectConfig &&
               effect.StatusEffectConfig->Type == PersistentEffectType::SimpleEffect &&
               effect.StatusEffectConfig->SimpleEffectType == SimplePersistentEffectType::Fickle;
    });
}

// Requirements aren't looked at here: effects of +2 and -3 on the stat give -1 even if one of them
// wouldn't apply. ChangeByCard takes the target into account.
int Card::GetInstantStatChange(CreatureStatsType statsType) const {
    int change = 0;
    for (const CardEffect& effect : Effects())
        if (effect.InstantStatsType == statsType) change += effect.InstantStatsChangeAmount;
    return change;
}

bool Card::IsValidToCopy() const {
    return std::ranges::any_of(Effects(), [](const CardEffect& effect) {
        return effect.StatusEffectConfig && effect.StatusEffectConfig->IsValidToCopy;
    });
}

void Card::ResetSymbol() {
    // Both layers go back to the definition's symbol, and no SymbolChanged is sent.
    if (_instanceData) _instanceData->Symbol = _instanceData->PreviousSymbol = OriginalSymbol();
}

void Card::ChangeSymbolPermanently(DiceSymbol symbol) {
    // Set before the message goes out, so that listeners find the new lasting symbol and later
    // status changes start from it.
    if (_instanceData) _instanceData->PreviousSymbol = symbol;
    ChangeSymbolTemporarily(symbol);
}

void Card::ChangeSymbolTemporarily(DiceSymbol symbol) {
    if (!_instanceData) return;
    _instanceData->Symbol = symbol;
    Message::SymbolChanged::Send(this, LogTag::Card);
}

void Card::ChangeSymbolTemporarily(const BaseCreature* creature) {
    if (!_instanceData || !creature) return;
    // Starting from the lasting symbol keeps temporary changes from piling up: once the effects
    // are gone, the same call brings the old symbol back.
    const DiceSymbol previous = _instanceData->PreviousSymbol;
    const DiceSymbol symbol = creature->BaseCreatureStatusEffectManager()->CardSymbolChange(previous);
    // Without a difference there is nothing to announce.
    if (symbol == Symbol()) return;
    Log::CheckWarn(
        LogTag::Card, symbol == previous,
        "Reverting temporary symbol change on card {0} to something that wasn't the previous symbol", this);
    ChangeSymbolTemporarily(symbol);
}

void Card::UpdateCost(const BaseHero* hero) { Message::CostChanged::Send(this, hero, LogTag::Card); }

void Card::SetPreferredSkinIndexForPlayer(PlayerId playerId) {
    if (!_instanceData) return;
    const Player* player = BaseGame::Instance()->GetPlayer(playerId);
    const int preferred = player ? player->PreGameConfig().PreferredCardSkinIndices().Get(AssetId, -1) : -1;
    // With a SkinCount of 3, the indices 0 to 2 are kept; 3 and -5 both become -1, the value that
    // also stands for no preference.
    _instanceData->SkinIndex = preferred < _definition->SkinCount ? std::max(preferred, -1) : -1;
}

std::string Card::ToString() const {
    return Common::Format("[Card {0}: Asset:{1} type:{2} isTemp:{3}]",
                          _instanceData ? InstanceId().ToString() : "(IN DB)", AssetIdString(), Type(),
                          IsTemporary());
}

}  // namespace Veskaran::QuorvelEngine
