#pragma once

#include <optional>
#include <vector>

#include "data/GameDatabaseAssetId.h"
#include "engine/Forward.h"
#include "engine/board/Pos.h"
#include "engine/cards/CardEffect.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/Ids.h"
#include "engine/king/KingCardPlayInfo.h"

namespace Veskaran::QuorvelEngine {

// The choices of one card effect, or of one declaration of the King, made once and applied alike on every
// peer. A list is absent unless the effect's kind fills it.
struct PrecalculatedEffect {
    QuorvelEngine::CardEffect CardEffect;  // a copy, whose kind may differ from the card's own
    int RandomSeed = -1;                   // for a random choice at the time of application
    // When the target didn't meet the effect's requirement, which one; then the effect doesn't apply.
    CardEffectRequirementType FailedRequirementType = {};
    std::optional<std::vector<InstanceId>> CardInstanceIds;
    std::optional<std::vector<Pos>> MapPositions;  // the first is the destination
    std::optional<std::vector<PlayerId>> PlayerIds;
    std::optional<std::vector<KingCardPlayInfo>> KingCardPlayInfoList;
    std::optional<std::vector<GameDatabaseAssetId>> AssetIds;

    SAVED_RECORD(PrecalculatedEffect)
};

// The card's own effects with the choices that one peer has made. Nothing else of that peer's word counts.
std::vector<PrecalculatedEffect> OwnEffectsOf(const Card* card, std::vector<PrecalculatedEffect> choices);

}  // namespace Veskaran::QuorvelEngine
