#pragma once

#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "common/saving/Saved.h"
#include "engine/Forward.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/StatusEffectConfig.h"

namespace Veskaran::QuorvelEngine {

// A rule change that lasts until one of its expiry conditions is met or its holder drops it.
class PersistentEffect : public Common::SavedObject {
public:
    struct Message {
        // An effect that acts again and again has acted once more.
        struct RecurringEffectTriggered
            : Common::IMessage<RecurringEffectTriggered,
                               void(PersistentEffect* effect, Creature* affectedCreature,
                                    Creature* cardSourceCreature)> {};
    };

    PersistentEffectType Type() const { return _type; }
    // The flag of a SimpleEffect, None for every other kind.
    SimplePersistentEffectType SimpleEffectType() const { return _simpleEffectType; }
    const std::vector<StatusEffectExpiry>& ExpiryConditions() const { return _expiryConditions; }

    // Null for an effect that lies on a tile or a peril.
    BaseCreature* AffectedBaseCreature() const { return _affectedBaseCreature; }
    // The creature that played the card, if one made the effect.
    BaseCreature* SourceBaseCreature() const { return _sourceBaseCreature; }
    // The card or the loadout item that made the effect, if one did.
    QuorvelEngine::Card* Card() const { return _card; }
    const QuorvelEngine::LoadoutItem* LoadoutItem() const { return _loadoutItem; }

    // The sources to which the effect's changes are put down.
    virtual QuorvelEngine::DiceSource DiceSource() const = 0;
    virtual CreatureHealthChangeSource HealthChangeSource() const = 0;
    virtual CreatureResourceChangeSource ResourceChangeSource() const = 0;
    virtual QuorvelEngine::CardSource CardSource() const = 0;

    virtual void ClearMessages() {}
    // Whether the effect applies now. Asking changes nothing, so that views and plans may ask at any time.
    virtual bool IsActive() const { return true; }

    bool IsActiveOfType(PersistentEffectType type) const { return _type == type && IsActive(); }
    bool DoesGrantSimplePersistentEffect(SimplePersistentEffectType type) const;

    // False, with a warning, for a count that has run out before it began.
    bool ExpiryIsValid() const;
    bool ShouldRemoveOnDeath() const;
    bool CheckForExpiryType(StatusEffectExpiryType type) const;

    std::string ToString() const;

protected:
    PersistentEffect() = default;  // for a saved match
    PersistentEffect(PersistentEffectType type, SimplePersistentEffectType simpleEffectType,
                     const std::vector<StatusEffectExpiry>& expiryConditions);

    std::vector<StatusEffectExpiry> _expiryConditions;
    BaseCreature* _affectedBaseCreature = nullptr;
    BaseCreature* _sourceBaseCreature = nullptr;
    QuorvelEngine::Card* _card = nullptr;
    const QuorvelEngine::LoadoutItem* _loadoutItem = nullptr;

private:
    PersistentEffectType _type = PersistentEffectType::None;
    SimplePersistentEffectType _simpleEffectType = SimplePersistentEffectType::None;

    SAVED_CLASS(PersistentEffect)
};

}  // namespace Veskaran::QuorvelEngine
