#pragma once

#include "assets/RecordAsset.h"
#include "engine/ai/AIConfig.h"
#include "engine/ai/NewAIConfig.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/HeroConfig.h"
#include "engine/creatures/LoadoutItem.h"

namespace Veskaran::QuorvelEngine {

// A kind of creature.
class CreatureAsset : public RecordAsset<CreatureConfig> {
public:
    std::string ToolTipBodyText;

    const std::string& NameStringTableId() const { return _name; }
    // The number at the end of its name stands apart: "RAT_03".
    std::string StringTablePrefix() const override;

private:
    std::string _name;

    SAVED_CLASS(CreatureAsset)
};

class HeroAsset : public CreatureAsset {
public:
    int MenuOrder = 0;
    QuorvelEngine::HeroConfig HeroConfig;
    // How computer players play the hero.
    QuorvelEngine::AIConfig AIConfig;
    QuorvelEngine::NewAIConfig NewAIConfig;
    std::string Description;
    std::string HeroSelectToolTip;

    std::string StringTablePrefix() const override { return "HERO_" + CreatureAsset::StringTablePrefix(); }
    std::vector<EngineData*> GetEngineData() override {
        return {&Data, &HeroConfig, &AIConfig, &NewAIConfig};
    }
    std::vector<ContentPart> ContentParts() override;

    SAVED_CLASS(HeroAsset)
};

// A creature that no player leads.
class NPCAsset : public CreatureAsset {
public:
    QuorvelEngine::StatsConfig StatsConfig;

    std::string StringTablePrefix() const override { return "NPC_" + CreatureAsset::StringTablePrefix(); }
    std::vector<ContentPart> ContentParts() override;

    SAVED_CLASS(NPCAsset)
};

class ClanAsset : public RecordAsset<ClanConfig> {
public:
    const std::string& NameStringTableId() const { return _name; }
    std::string StringTablePrefix() const override { return "CLAN" + RecordAsset::StringTablePrefix(); }

private:
    std::string _name;

    SAVED_CLASS(ClanAsset)
};

// One look of a creature.
class CreatureSkinAsset : public RecordAsset<CreatureSkin> {
public:
    GameDatabaseAssetId Creature;
    bool IsBaseSkin = false;  // needs no unlock

    const std::string& NameStringTableId() const { return _name; }

private:
    std::string _name;

    SAVED_CLASS(CreatureSkinAsset)
};

// An amulet, a signet ring, a hero's power or another thing that a creature takes into a match.
class LoadoutItemAsset : public RecordAsset<LoadoutItem> {
public:
    std::string Description;

    const std::string& NameStringTableId() const { return _name; }
    std::string StringTablePrefix() const override { return "LOADOUTITEM_" + AssetName(); }

private:
    std::string _name;

    SAVED_CLASS(LoadoutItemAsset)
};

}  // namespace Veskaran::QuorvelEngine
