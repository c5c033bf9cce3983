#include "engine/cards/EquippableCardEffects.h"

#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/core/Game.h"
#include "engine/creatures/BaseCreature.h"

namespace Veskaran::QuorvelEngine {

void EquippableCardEffects::EquipEffect(Card* card, const StatChangeInfo& statPaidInfo,
                                        std::vector<PrecalculatedEffect> precalculatedEffects) {
    auto* data = Game::Instance()->Objects().New<PlayedCardData>();
    data->SourceBaseCreature = _creature;
    data->Card = card;
    data->TargetBaseCreature = _creature;
    data->StatPaidInfo = statPaidInfo;
    data->PrecalculatedEffects = std::move(precalculatedEffects);
    Message::ApplyEffect::Send(data, LogTag::Gameplay);
    for (const PrecalculatedEffect& record : data->PrecalculatedEffects) ApplyRecord(data, record);
}

void EquippableCardEffects::ApplyRecord(PlayedCardData* playedCardData, const PrecalculatedEffect& record) {
    const CardEffect& effect = record.CardEffect;
    const bool isAlchemist = effect.Type == CardEffectType::Alchemist;
    if (effect.Type == CardEffectType::None) return;
    if (!isAlchemist && effect.Type != CardEffectType::StatusEffect) {
        Log::Warn(LogTag::Card, "Card {0} has the effect {1}, which no equipped card has",
                  playedCardData->Card, effect.Type);
        return;
    }
    if (!effect.StatusEffectConfig) return;
    StatusEffectOptionalData optionalData;
    optionalData.RandomSeed = record.RandomSeed;
    _creature->AddStatusEffect(*effect.StatusEffectConfig, playedCardData,
                               isAlchemist ? &optionalData : nullptr);
}

}  // namespace Veskaran::QuorvelEngine
