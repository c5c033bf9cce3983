/*
 * Holds what lasting effects have in common: their kind, the flag of a simple effect, and the
 * conditions that end them. The list asks ExpiryIsValid before it takes an effect in, and the
 * other queries tell callers which flag is granted and which events end the effect. None of them
 * changes the effect itself.
 */
#include "engine/effects/PersistentEffect.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/creatures/loadout/LoadoutItem.h"

namespace Veskaran::QuorvelEngine {

// The flag is kept only for a SimpleEffect. A DiceBuff that is configured with Squire, for
// example, ends up with None and so never grants Squire.
PersistentEffect::PersistentEffect(PersistentEffectType type, SimplePersistentEffectType simpleEffectType,
                                   const std::vector<StatusEffectExpiry>& expiryConditions)
    : _expiryConditions(expiryConditions),
      _type(type),
      _simpleEffectType(type == PersistentEffectType::SimpleEffect ? simpleEffectType
                                                                   : SimplePersistentEffectType::None) {}

bool PersistentEffect::DoesGrantSimplePersistentEffect(SimplePersistentEffectType type) const {
    // The flag is compared first, so the virtual IsActive, which may be costlier, is asked only of
    // effects that carry the flag.
    return _simpleEffectType == type && IsActiveOfType(PersistentEffectType::SimpleEffect);
}

// A counted condition may have a Duration of 0 but not of -1; for the other types the duration is
// not looked at. The first bad condition ends the check, so there is at most one warning per call.
// An effect without conditions is valid.
bool PersistentEffect::ExpiryIsValid() const {
    for (const StatusEffectExpiry& condition : _expiryConditions) {
        const bool isCounted = condition.Type == StatusEffectExpiryType::StartOfTurn ||
                               condition.Type == StatusEffectExpiryType::EndOfTurn ||
                               condition.Type == StatusEffectExpiryType::EndOfRound;
        if (!Log::CheckWarn(
                LogTag::Gameplay, !isCounted || condition.Duration >= 0,
                "Status with expiry type {0} should not have duration of less than 0 - status has "
                "not been added.",
                condition.Type))
            return false;
    }
    return true;
}

// One condition that ends at death is enough, whatever the others say; without conditions the
// answer is false.
bool PersistentEffect::ShouldRemoveOnDeath() const {
    return std::any_of(_expiryConditions.begin(), _expiryConditions.end(),
                       [](const StatusEffectExpiry& condition) { return condition.EndsAtDeath(); });
}

bool PersistentEffect::CheckForExpiryType(StatusEffectExpiryType type) const {
    return std::any_of(_expiryConditions.begin(), _expiryConditions.end(),
                       [type](const StatusEffectExpiry& condition) { return condition.Type == type; });
}

// A loadout item takes precedence over a card as the named source, and "None" remains if there is
// neither. The card's instance id tells apart copies that share an asset id.
std::string PersistentEffect::ToString() const {
    std::string source = "None";
    if (_loadoutItem)
        source = _loadoutItem->AssetIdString;
    else if (_card)
        source = Common::Format("{0} ({1})", _card->AssetIdString(), _card->InstanceId());
    return Common::Format("{0}[Source:{1},Type:{2}]", GetSavedClass().Name, source, _type);
}

// The pointers to creatures, card and loadout item are not in this list, so they have to be
// restored by other means after loading.
SAVED_MEMBERS(PersistentEffect, _type, _simpleEffectType, _expiryConditions)

}  // namespace Veskaran::QuorvelEngine
