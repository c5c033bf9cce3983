#pragma once

#include "assets/Forward.h"
#include "assets/RecordAsset.h"
#include "engine/core/CoreEnums.h"
#include "engine/core/GameplayModifiers.h"

namespace Veskaran::QuorvelEngine {

// One value that players may choose for a modifier.
class GameplayModifierOptionAsset : public GameDatabaseAsset {
public:
    std::string OptionName;
    std::string Description;
    std::string LongName;  // of a rule that has been changed

    const GameplayModifierOptionEngineData* GameplayModifierOptionData();
    // The asset that the player must have in order to choose the option, or null.
    virtual const UnlockableGameDatabaseAsset* RequiredAsset() const { return nullptr; }
    bool IsAvailable() const;

    SAVED_CLASS(GameplayModifierOptionAsset)
};

class GameplayModifierBooleanAsset
    : public RecordAsset<GameplayModifierBooleanEngineData, GameplayModifierOptionAsset> {
    SAVED_CLASS(GameplayModifierBooleanAsset)
};

class GameplayModifierIntAsset
    : public RecordAsset<GameplayModifierIntEngineData, GameplayModifierOptionAsset> {
    SAVED_CLASS(GameplayModifierIntAsset)
};

class GameplayModifierMapAsset
    : public RecordAsset<GameplayModifierMapEngineData, GameplayModifierOptionAsset> {
public:
    const UnlockableGameDatabaseAsset* RequiredAsset() const override;

    SAVED_CLASS(GameplayModifierMapAsset)
};

class GameplayModifierCreatureConfigAsset
    : public RecordAsset<GameplayModifierCreatureConfigEngineData, GameplayModifierOptionAsset> {
    SAVED_CLASS(GameplayModifierCreatureConfigAsset)
};

class GameplayModifierTimersAsset
    : public RecordAsset<GameplayModifierTimersEngineData, GameplayModifierOptionAsset> {
    SAVED_CLASS(GameplayModifierTimersAsset)
};

// How the screens offer a modifier: a switch between two options, or a list.
ENUM(InteractionType, int, Toggle, List)

// A rule of the match, or a player's preference, with its options.
class GameplayModifierAsset : public RecordAsset<GameplayModifierEngineData> {
public:
    // A room has a property for each.
    static constexpr size_t MaxGameplayModifiers = 20;

    // The option that each family of game modes begins with, by its place in the list.
    struct DefaultIndexConfig {
        BuildAvailability Availability;
        int Prologue = 0;
        int Singleplayer = 0;
        int Multiplayer = 0;

        SAVED_RECORD(DefaultIndexConfig)
    };

    int DisplayOrder = 0;
    QuorvelEngine::InteractionType InteractionType = QuorvelEngine::InteractionType::List;
    // Of a switch.
    GameDatabaseAssetId OnAsset;
    GameDatabaseAssetId OffAsset;
    bool StartsActive = false;
    // Of a list, in the order in which they are shown.
    std::vector<GameDatabaseAssetId> Options;
    std::vector<DefaultIndexConfig> DefaultIndexOverrides;  // the first that this build offers counts
    // The rule can't be changed while one of these is chosen.
    std::vector<GameDatabaseAssetId> DisableIfOptionsActive;
    // For developers' own use: no screen offers them.
    std::vector<GameDatabaseAssetId> DebugOptions;

    const std::string& NameStringTableId() const { return _name; }
    std::vector<GameDatabaseAssetId> AllOptions() const;
    // A rule without a choice is never shown.
    bool HasOptions() const { return AllOptions().size() > 1; }
    size_t GetDefaultIndex(GameMode gameMode) const;
    GameDatabaseAssetId GetDefaultOption(GameMode gameMode) const;
    // Null unless it is one of this modifier's.
    GameplayModifierOptionAsset* FindOption(GameDatabaseAssetId optionId) const;
    GameplayModifierOptionAsset* DefaultOptionAsset(GameMode gameMode) const {
        return FindOption(GetDefaultOption(gameMode));
    }

private:
    std::string _name;

    SAVED_CLASS(GameplayModifierAsset)
};

}  // namespace Veskaran::QuorvelEngine
