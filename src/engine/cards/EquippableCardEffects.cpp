#include "engine/cards/EquippableCardEffects.h"

#include "common/logging/Log.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/BaseCreature.h"

namespace Veskaran::QuorvelEngine {

void EquippableCardEffects::EquipEffect(Card* card, const StatChangeInfo& statPaidInfo,
                                        std::vector<PrecalculatedEffect> precalculatedEffects) {
    // No view looks back at what a copy equips.
    PlayedCardData unseen;
    auto* data = _creature->IsSim() ? &unseen : BaseGame::Instance()->Objects().New<PlayedCardData>();
    data->SourceBaseCreature = _creature;
    data->Card = card;
    data->TargetBaseCreature = _creature;
    data->StatPaidInfo = statPaidInfo;
    data->PrecalculatedEffects = std::move(precalculatedEffects);
    if (!_creature->IsSim()) Message::ApplyEffect::Send(data, LogTag::Gameplay);
    for (const PrecalculatedEffect& record : data->PrecalculatedEffects) ApplyRecord(data, record);
}

void EquippableCardEffects::ApplyRecord(PlayedCardData* playedCardData, const PrecalculatedEffect& record) {
    const CardEffect& effect = record.CardEffect;
    if (!Log::CheckWarn(LogTag::Card, IsKnown(effect.Type),
                        "Card {0} has the effect {1}, which no equipped card has", playedCardData->Card,
                        effect.Type) ||
        effect.Type == CardEffectType::None || !effect.StatusEffectConfig)
        return;
    StatusEffectOptionalData optionalData;
    optionalData.RandomSeed = record.RandomSeed;
    _creature->AddStatusEffect(*effect.StatusEffectConfig, playedCardData,
                               effect.Type == CardEffectType::Alchemist ? &optionalData : nullptr);
}

}  // namespace Veskaran::QuorvelEngine
