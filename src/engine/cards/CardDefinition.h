#pragma once

#include <string>
#include <vector>

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/cards/CardCost.h"
#include "engine/cards/CardEffect.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

enum class AIBeneficialValidator : int;
enum class AICardEffectValidator : int;
enum class CardCreatureTarget : int;
enum class CardTargetType : int;

// The authored side of a card, shared by its template and by every copy in a match.
struct CardDefinition {
    std::string AssetIdString;
    CardType Type = {};
    int DeckCount = 0;            // copies in the core deck
    bool IsNotCacheable = false;  // computer players must weigh the card anew every time
    std::vector<CardEffect> Effects;
    DiceSymbol OriginalSymbol = {};

    CardAction Action = {};
    CardTargetType TargetType = {};
    CardCreatureTarget CreatureTarget = CardCreatureTarget(0);
    TileTypeFlags TileTarget = TileTypeFlags(0);
    bool GrantsBountyOnKingsGuard = false;
    bool AffectsCreatureOnTile = false;
    bool BreaksStealth = false;
    CardCost Cost;
    int _range = 0;  // in tiles; spells reach as far as their caster's Spirit

    CreatureStatsType PerilStat = CreatureStatsType::None;
    std::vector<DiceSymbol> PerilSymbols;

    AICardEffectValidator AIEffectValidator = {};
    QuorvelEngine::AIBeneficialValidator AIBeneficialValidator = {};
    bool Beneficial = false;

    bool ExcludeFromDeck = false;  // never lies in a draw pile
    bool IsCooperative = false;
    bool Clingy = false;  // equips itself when it is stolen or unequipped
    bool Brewable = false;

    int SkinCount = 0;  // alternative arts

    SAVED_RECORD(CardDefinition)
};

}  // namespace Veskaran::QuorvelEngine
