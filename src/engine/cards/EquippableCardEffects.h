#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/cards/PrecalculatedEffect.h"

class Random;

namespace Veskaran::QuorvelEngine {

// Applies the effects that a card has on the creature that equips it.
class EquippableCardEffects {
public:
    struct Message {
        struct ApplyEffect : Common::IMessage<ApplyEffect, void(PlayedCardData* playedCardData)> {};
    };

    explicit EquippableCardEffects(BaseCreature* creature) : _creature(creature) {}

    // Whether an equipped card may have an effect of this type.
    static bool IsKnown(CardEffectType type) {
        return type == CardEffectType::None || type == CardEffectType::Alchemist ||
               type == CardEffectType::StatusEffect;
    }

    std::vector<PrecalculatedEffect> PrecalculateCardEffects(const Card* card, Random& random) const;
    PrecalculatedEffect CreatePrecalculatedEffect(const CardEffect& cardEffect, Random& random) const;

    void EquipEffect(Card* card, const StatChangeInfo& statPaidInfo,
                     std::vector<PrecalculatedEffect> precalculatedEffects);

private:
    void ApplyRecord(PlayedCardData* playedCardData, const PrecalculatedEffect& record);

    BaseCreature* _creature;
};

}  // namespace Veskaran::QuorvelEngine
