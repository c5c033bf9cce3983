/*
 * Builds string table keys from the rules' enums, cards and creatures and returns the texts found
 * for them. TextOf puts a value into a key pattern and looks up the hash of the result. Accolades
 * pick a random variant instead, and creatures use the name key that their asset holds.
 */
#include "localisation/QuorvelEngineExtensions.h"

#include "assets/CreatureAssets.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/cards/ValidationCode.h"
#include "engine/creatures/BaseCreature.h"
#include "localisation/StringTable.h"

namespace Veskaran::QuorvelEngine {
namespace {

using VantleCommon::StringTable;

template <class T>
std::string_view TextOf(std::string_view keyFormat, const T& value) {
    // What a value is written as becomes part of the key, so a change to how an enum is written
    // also changes which text is found.
    return StringTable::Instance()->GetText(StringTable::CalculateIdHash(keyFormat, value));
}

}  // namespace

std::string_view ToLocalizedString(TileType type) { return TextOf("TILETYPE_{0}", type); }
std::string_view ToLocalizedString(CreatureStatsType type, int amount) {
    // Amounts of 1 and -1 both give STAT_SPIRITSTONE_SINGULAR; 0, the default, gives the type's
    // usual key.
    const bool isOneStone = type == CreatureStatsType::SpiritStones && std::abs(amount) == 1;
    return isOneStone ? TextOf("STAT_{0}", "SPIRITSTONE_SINGULAR") : TextOf("STAT_{0}", type);
}
std::string_view ToLocalizedString(ValidationCode code) { return TextOf("VALIDATIONCODE_{0}", code); }
std::string_view ToLocalizedString(CardCostType type) {
    return type == CardCostType::None ? "" : TextOf("UI_CARD_COSTTYPE_{0}", type);
}
std::string_view ToLocalizedString(CardType type) { return TextOf("UI_CARD_TYPE_{0}", type); }
std::string_view ToLocalizedString(SpecialStatusType type) { return TextOf("SPECIALSTATUS{0}_NAME", type); }

std::string_view ToLocalizedString(AccoladeType type, const HeroConfig& heroConfig) {
    // The key is a temporary, but a missing text comes back as the table's own copy of the key, so
    // the view stays valid.
    return StringTable::Instance()->GetRandomTextVariant(
        Common::Format("ACCOLADE_{0}_{1}", type, heroConfig.Gender));
}

std::string_view GetLocalizedName(const Card& card) { return TextOf("CARD_{0}_NAME", card.AssetIdString()); }

std::string_view GetLocalizedName(const BaseCreature& creature) {
    const GameDatabase* database = GameDatabase::Instance();
    const CreatureConfig* config = creature.CreatureConfig();
    const CreatureAsset* asset =
        database && config ? database->GetDerivedAsset<CreatureAsset>(config->AssetId) : nullptr;
    // Without a database, a config or an asset the name is empty.
    return asset ? StringTable::Instance()->GetText(asset->NameStringTableId()) : "";
}

}  // namespace Veskaran::QuorvelEngine
