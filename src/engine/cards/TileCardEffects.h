#pragma once

#include <vector>

#include "common/messaging/Message.h"
#include "engine/cards/PlayedCardData.h"
#include "engine/cards/PrecalculatedEffect.h"

class Random;

namespace Veskaran::QuorvelEngine {

// Applies the cards that are played on a tile. The play is complete when every step that an effect left to
// the views has finished.
class TileCardEffects {
public:
    struct Message {
        struct ApplyEffect : Common::IMessage<ApplyEffect, void(PlayedCardData* playedCardData)> {};
    };

    explicit TileCardEffects(Tile* tile) : _tile(tile) {}

    // Whether a card may strike a tile with an effect of this type.
    static bool IsKnown(CardEffectType type);
    static bool ChangesGround(CardEffectType type);

    std::vector<PrecalculatedEffect> PrecalculateTileEffectResult(const Card* card, Random& random) const;
    PrecalculatedEffect CreatePrecalculatedEffect(const CardEffect& cardEffect, Random& random) const;
    // Pos::InvalidPos when every bane is busy.
    Pos GetClosestIdleBane(Random& random) const;

    void ApplyEffect(Card* card, BaseCreature* cardPlayer, const StatChangeInfo& statPaidInfo,
                     std::vector<PrecalculatedEffect> precalculatedEffects,
                     TransactionPtr onCompleteTransaction = nullptr);

private:
    Tile* _tile;
};

}  // namespace Veskaran::QuorvelEngine
