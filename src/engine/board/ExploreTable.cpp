/*
 * Decides whether an explore table holds for a hero on a tile, and rolls the size of a reward.
 * IsValid hands the table's own id to IsMet with each requirement, because a status effect unlocks
 * a table by the hash of that id. No answer is kept here: cards, modifiers and effects are asked
 * again at each check.
 */
#include "engine/board/ExploreTable.h"

#include "common/core/Random.h"
#include "common/text/Format.h"
#include "common/text/TextHash.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/CardType.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/BaseCreatureStatusEffectManager.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(ExploreTableRequirement, Type, TileType, Phase, Card, CardLocation, GameplayModifier)
SAVED_MEMBERS(ExploreOutcomeChance, Outcome, ChanceMod)
SAVED_MEMBERS(ExploreTable, Source, Id, Adjustment, Requirements, ExploreOutcomeChanceMap)
SAVED_MEMBERS(ExploreOutcomeInfo, ExploreOutcome, ExploreResolutionType, RewardCardType,
              ForceEquipCardAssetId, RewardStatType, RewardAmountMin, RewardAmountMax)

bool ExploreTableRequirement::IsMet(const std::string& exploreTableId, QuorvelEngine::TileType tileType,
                                    PhaseType phase, const Hero* hero) const {
    switch (Type) {
        // A requirement left at its default type fails, and so shuts its whole table.
        case ExploreTableRequirementType::None: return false;
        case ExploreTableRequirementType::TileType: return tileType == TileType;
        case ExploreTableRequirementType::Phase: return phase == Phase;
        // This case and the status effect case go through the hero, who must not be null there.
        case ExploreTableRequirementType::CardInDeck:
            return BaseGame::Instance()->DeckManager()->PeekCard(Card, CardLocation,
                                                                 hero->Player()->Info().Id) != nullptr;
        case ExploreTableRequirementType::GameplayModifier:
            return BaseGame::Instance()->GameplayModifierBoolEnabled(GameplayModifier);
        case ExploreTableRequirementType::StatusEffect:
            return hero->Creature()->BaseCreatureStatusEffectManager()->DoesUnlockExploreTable(
                Common::TextHash(exploreTableId));
    }
    return false;
}

std::string ExploreOutcomeChance::ToString() const { return Common::Format("{0}: {1}", Outcome, ChanceMod); }

bool ExploreTable::IsValid(TileType tileType, PhaseType phase, const Hero* hero) const {
    // The first requirement that fails ends the check; a table without requirements holds
    // everywhere.
    for (const ExploreTableRequirement& requirement : Requirements)
        if (!requirement.IsMet(Id, tileType, phase, hero)) return false;
    return true;
}

int ExploreOutcomeInfo::GetRandomRewardAmount(Random& random) const {
    // One is added because Next leaves out its upper bound: amounts 2 to 4 become Next(2, 5),
    // which gives 2, 3 or 4.
    return random.Next(RewardAmountMin, RewardAmountMax + 1);
}

}  // namespace Veskaran::QuorvelEngine
