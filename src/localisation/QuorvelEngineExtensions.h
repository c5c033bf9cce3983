#pragma once

#include <string_view>

#include "engine/Forward.h"
#include "engine/board/BoardEnums.h"
#include "engine/creatures/CreatureEnums.h"
#include "engine/effects/EffectEnums.h"
#include "engine/quests/QuestEnums.h"

// The players' names for the things of the rules, in the current language. A name is empty when there is no
// text for it.
namespace Veskaran::QuorvelEngine {

enum class CardCostType : int;
struct HeroConfig;

std::string_view ToLocalizedString(TileType type);
std::string_view ToLocalizedString(CreatureStatsType type, int amount = 0);
std::string_view ToLocalizedString(ValidationCode code);
std::string_view ToLocalizedString(CardCostType type);
std::string_view ToLocalizedString(CardType type);
std::string_view ToLocalizedString(SpecialStatusType type);
// One of its variants for the hero's gender.
std::string_view ToLocalizedString(AccoladeType type, const HeroConfig& heroConfig);

std::string_view GetLocalizedName(const Card& card);
std::string_view GetLocalizedName(const BaseCreature& creature);

}  // namespace Veskaran::QuorvelEngine
