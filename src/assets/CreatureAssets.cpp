#include "assets/CreatureAssets.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(CreatureAsset, GameDatabaseAsset, _name, ToolTipBodyText)
SAVED_MEMBERS_OF(HeroAsset, CreatureAsset, MenuOrder, Description, HeroSelectToolTip, AIConfig, NewAIConfig)
SAVED_MEMBERS_OF(NPCAsset, CreatureAsset)
SAVED_MEMBERS_OF(ClanAsset, GameDatabaseAsset, _name)
SAVED_MEMBERS_OF(CreatureSkinAsset, GameDatabaseAsset, _name, Creature, IsBaseSkin)
SAVED_MEMBERS_OF(LoadoutItemAsset, GameDatabaseAsset, _name, Description)

std::string CreatureAsset::StringTablePrefix() const {
    std::string prefix = RecordAsset::StringTablePrefix();
    const size_t number = prefix.find_first_of("0123456789");
    return number == prefix.npos ? prefix : prefix.insert(number, "_");
}

std::vector<GameDatabaseAsset::ContentPart> HeroAsset::ContentParts() {
    std::vector<ContentPart> parts = CreatureAsset::ContentParts();
    parts.push_back({"_HEROCONFIG", Common::MembersOf(HeroConfig.StatsConfig)});
    parts.push_back({"_HEROCONFIG", Common::MembersOf(HeroConfig)});
    return parts;
}

std::vector<GameDatabaseAsset::ContentPart> NPCAsset::ContentParts() {
    std::vector<ContentPart> parts = CreatureAsset::ContentParts();
    parts.push_back({"_STATSCONFIG", Common::MembersOf(StatsConfig)});
    return parts;
}

}  // namespace Veskaran::QuorvelEngine
