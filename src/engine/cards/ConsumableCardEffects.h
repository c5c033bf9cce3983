#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "engine/Forward.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/cards/PrecalculatedEffect.h"

class Random;

namespace Veskaran::QuorvelEngine {

// Whether the creature meets the effect's requirement.
bool MeetsRequirement(const BaseCreature& target, const CardEffect& effect);
// How the card would change the target's stat. Effects that are meant for others, such as the less corrupted,
// don't count.
int ChangeByCard(const BaseCreature& target, const Card& card, CreatureStatsType stat);

// Applies the cards that are played on a creature, and the perils that it fails. The rules change at one
// moment, between steps for which the views may take their time.
class ConsumableCardEffects {
public:
    struct Message {
        // Only for the creature of this device's player.
        struct PrepareToApplyEffectToLocalPlayer
            : Common::IMessage<PrepareToApplyEffectToLocalPlayer,
                               void(PlayedCardData* playedCardData, TransactionPtr transaction)> {};
        struct PreApplyEffectVisualization
            : Common::IMessage<PreApplyEffectVisualization,
                               void(PlayedCardData* playedCardData, TransactionPtr transaction)> {};
        struct ApplyEffect : Common::IMessage<ApplyEffect, void(PlayedCardData* playedCardData,
                                                                TransactionPtr transaction)> {};
        struct ApplyEffectToMultipleTargets
            : Common::IMessage<ApplyEffectToMultipleTargets,
                               void(PlayedCardData* playedCardData,
                                    const std::vector<Creature*>& targetCreatures,
                                    Creature* sourceCreature)> {};
        struct CardPlayed : Common::IMessage<CardPlayed, void(PlayedCardData* playedCardData,
                                                              TransactionPtr cardPlayerReadyTransaction,
                                                              TransactionPtr cardTargetReadyTransaction)> {};
    };

    explicit ConsumableCardEffects(BaseCreature* creature) : _creature(creature) {}

    // The random and board-dependent choices, one record for each effect of the card.
    std::vector<PrecalculatedEffect> PrecalculateCardEffects(const Card* card, bool isPeril,
                                                             Random& random) const;
    std::vector<PrecalculatedEffect> PrecalculatePerilEffects(const Peril* peril, Random& random) const;
    PrecalculatedEffect CreatePrecalculatedEffect(const CardEffect& cardEffect, const Card* card,
                                                  bool isPeril, Random& random) const;
    static std::vector<InstanceId> GetRandomCardIds(Random& random, std::vector<Card*> targetCards, int count,
                                                    bool reserveForNetworkEvent);

    void ApplyEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                     std::vector<PrecalculatedEffect> precalculatedEffects,
                     ResultTransactionPtr<CardEffectResult> applyEffectCompleteTransaction,
                     TileEncounter* perilTileEncounter = nullptr, int perilFailAmount = -1);
    // For a copy: at once, and nobody hears of it.
    void SimApplyEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                        std::vector<PrecalculatedEffect> precalculatedEffects,
                        ResultTransactionPtr<CardEffectResult> applyEffectCompleteTransaction,
                        TileEncounter* perilTileEncounter = nullptr, int perilFailAmount = -1);

private:
    std::vector<Pos> ChooseRetreatPositions(bool isPeril, Random& random) const;
    Pos ChooseTeleportPosition(const CardEffect& effect, Random& random) const;
    std::vector<InstanceId> ChooseFollowersToSteal(int count, Random& random) const;

    // The steps of an application, in this order.
    void ReserveDestination(const std::vector<PrecalculatedEffect>& precalculatedEffects);
    void PreApplyEffectVisualization(PlayedCardData* playedCardData);
    void ApplyAllEffectsInstant(PlayedCardData* playedCardData);
    void ApplyAllEffects(PlayedCardData* playedCardData);
    static void OnEffectApplied(PlayedCardData* playedCardData);

    BaseCreature* _creature;
    // The destination of a forced movement while the views show the card.
    Tile* _tileReservedForForcedMovement = nullptr;
};

}  // namespace Veskaran::QuorvelEngine
