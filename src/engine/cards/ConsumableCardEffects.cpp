#include "engine/cards/ConsumableCardEffects.h"

#include <algorithm>

#include "engine/board/TileManager.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardEffectEnums.h"
#include "engine/cards/ConsumableEffect.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TransactionGroup.h"
#include "engine/core/TurnManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/stats/BaseCreatureStats.h"
#include "engine/effects/kinds/Stealth.h"

namespace Veskaran::QuorvelEngine {

void ConsumableCardEffects::ApplyEffect(Card* card, BaseCreature* cardPlayer,
                                        const StatChangeInfo& statPaidInfo,
                                        std::vector<PrecalculatedEffect> precalculatedEffects,
                                        ResultTransactionPtr<CardEffectResult> applyEffectCompleteTransaction,
                                        TileEncounter* perilTileEncounter, int perilFailAmount) {
    if (!card) return;
    applyEffectCompleteTransaction->Accept();
    ReserveDestination(precalculatedEffects);
    auto* data = BaseGame::Instance()->Objects().New<PlayedCardData>();
    data->SourceBaseCreature = cardPlayer;
    data->Card = card;
    data->TargetBaseCreature = _creature;
    data->StatPaidInfo = statPaidInfo;
    data->PrecalculatedEffects = std::move(precalculatedEffects);
    data->OnCompleteTransaction = std::move(applyEffectCompleteTransaction);
    data->PerilTileEncounter = perilTileEncounter;
    data->PerilFailAmount = perilFailAmount;
    if (!perilTileEncounter) data->Use = ConsumableEffect::UseOf(*card, *_creature);

    if (!_creature->IsLocalNetworkPlayer()) return PreApplyEffectVisualization(data);
    const auto prepared = SimpleTransaction::Create([=, this] { PreApplyEffectVisualization(data); });
    Message::PrepareToApplyEffectToLocalPlayer::Send(data, prepared, LogTag::Gameplay);
    CompleteUnlessAccepted(prepared);
}

void ConsumableCardEffects::SimApplyEffect(
    Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
    std::vector<PrecalculatedEffect> precalculatedEffects,
    ResultTransactionPtr<CardEffectResult> applyEffectCompleteTransaction, TileEncounter* perilTileEncounter,
    int perilFailAmount) {
    PlayedCardData data{.SourceBaseCreature = cardPlayer,
                        .Card = card,
                        .TargetBaseCreature = _creature,
                        .StatPaidInfo = statPaidInfo,
                        .PrecalculatedEffects = std::move(precalculatedEffects),
                        .OnCompleteTransaction = nullptr,
                        .PerilTileEncounter = perilTileEncounter,
                        .PerilFailAmount = perilFailAmount};
    ApplyAllEffects(&data);
    applyEffectCompleteTransaction->AcceptAndComplete(data.CardEffectResult);
}

// Nothing else may move there until the effects apply.
void ConsumableCardEffects::ReserveDestination(const std::vector<PrecalculatedEffect>& precalculatedEffects) {
    const auto movement = std::ranges::find_if(precalculatedEffects, [](const PrecalculatedEffect& record) {
        return record.CardEffect.Type == CardEffectType::ForcedTeleport ||
               record.CardEffect.Type == CardEffectType::ForcedRetreat;
    });
    if (movement == precalculatedEffects.end() || !movement->MapPositions || movement->MapPositions->empty())
        return;
    _tileReservedForForcedMovement =
        BaseGame::Instance()->TileManager()->GetTile(movement->MapPositions->front());
    if (_tileReservedForForcedMovement) _tileReservedForForcedMovement->SetReservedForForcedMovement(true);
}

void ConsumableCardEffects::PreApplyEffectVisualization(PlayedCardData* playedCardData) {
    const auto shown = SimpleTransaction::Create([=, this] { ApplyAllEffectsInstant(playedCardData); });
    Message::PreApplyEffectVisualization::Send(playedCardData, shown, LogTag::Gameplay);
    CompleteUnlessAccepted(shown);
}

void ConsumableCardEffects::ApplyAllEffectsInstant(PlayedCardData* playedCardData) {
    const auto applied = SimpleTransaction::Create([=] { OnEffectApplied(playedCardData); });
    if (_tileReservedForForcedMovement) _tileReservedForForcedMovement->SetReservedForForcedMovement(false);
    _tileReservedForForcedMovement = nullptr;
    Message::ApplyEffect::Send(playedCardData, applied, LogTag::Gameplay);
    {
        const CardAtWork atWork(*playedCardData);
        ApplyAllEffects(playedCardData);
    }
    CompleteUnlessAccepted(applied);
}

void ConsumableCardEffects::ApplyAllEffects(PlayedCardData* playedCardData) {
    const bool isOwnPlay = _creature == playedCardData->SourceBaseCreature;
    // A card played on oneself leaves one's own stealth alone.
    if (playedCardData->Card->BreaksStealth() && (!isOwnPlay || playedCardData->PerilFailAmount != -1))
        if (Stealth* stealth = _creature->Stealth()) stealth->BreakStealth();

    for (const PrecalculatedEffect& record : playedCardData->PrecalculatedEffects) {
        if (record.FailedRequirementType == CardEffectRequirementType::None)
            ConsumableEffect(playedCardData, record).Apply();
        else if (record.FailedRequirementType == CardEffectRequirementType::NotSanctified)
            _creature->SanctifiedWardsProtectTriggered();
    }

    if (_creature->BaseCreatureStats()->IsDead()) {
        playedCardData->CardEffectResult = CardEffectResult::TargetDied;
        return;
    }
    const Creature* creature = playedCardData->TargetCreature();
    if (!playedCardData->IsFailedPeril() && isOwnPlay && creature && creature->TurnTaker())
        BaseGame::Instance()->TurnManager()->ProcessForcedToEndTurn(creature->TurnTaker());
}

void ConsumableCardEffects::OnEffectApplied(PlayedCardData* playedCardData) {
    const TransactionGroup bothReady(
        [=] { playedCardData->OnCompleteTransaction->Complete(playedCardData->CardEffectResult); });
    const TransactionPtr cardPlayerReady = bothReady.Add();
    const TransactionPtr cardTargetReady = bothReady.Add();
    Message::CardPlayed::Send(playedCardData, cardPlayerReady, cardTargetReady, LogTag::Gameplay);
    CompleteUnlessAccepted(cardPlayerReady);
    CompleteUnlessAccepted(cardTargetReady);
}

}  // namespace Veskaran::QuorvelEngine
