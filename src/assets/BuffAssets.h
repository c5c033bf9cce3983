#pragma once

#include "assets/AssetEnums.h"
#include "assets/RecordAsset.h"
#include "engine/Forward.h"
#include "engine/effects/SpecialStatus.h"

namespace Veskaran::QuorvelEngine {

// A tooltip that several things may show. Letter case makes no difference to its id.
class ToolTipAsset : public GameDatabaseAsset {
public:
    std::string Prefab;
    std::string HeadingText;
    std::string BodyText;

    std::string AssetIdString() const override;
    std::string StringTablePrefix() const override {
        return "TOOLTIP_" + GameDatabaseAsset::StringTablePrefix();
    }

    SAVED_CLASS(ToolTipAsset)
};

// A special status of creatures; it is authored under the name of its type.
class SpecialStatusAsset : public RecordAsset<SpecialStatusConfig> {
public:
    GameDatabaseAssetId ToolTip;  // unless given, the one with the status's name: "bufficonstealth"
    std::string Sprite;
    std::string SpriteAtlas;

    const std::string& NameStringTableId() const { return _name; }
    std::string LocalizedName() const { return GetLocalizedText(_name); }
    std::string StringTablePrefix() const override {
        return "SPECIALSTATUS" + RecordAsset::StringTablePrefix();
    }
    void OnContentRead() override;

private:
    std::string _name;
    SAVED_CLASS(SpecialStatusAsset)
};

// An entry in the bar that shows what works on a creature. Its picture and tooltip are those of the status or
// the loadout item that it stands for, unless it has its own.
class BuffAsset : public GameDatabaseAsset {
public:
    QuorvelEngine::BuffType BuffType = QuorvelEngine::BuffType::None;
    // The thing that the buff stands for. The buff's type tells which of these counts.
    GameDatabaseAssetId SpecialStatus;
    GameDatabaseAssetId LoadoutItem;
    QuorvelEngine::CardType CardType = QuorvelEngine::CardType(-1);
    QuorvelEngine::BountyLevel BountyLevel = QuorvelEngine::BountyLevel::None;

    BuffToolTipTextDelegate ToolTipTextDelegate = BuffToolTipTextDelegate::None;
    GameDatabaseAssetId ToolTip;  // of the other types
    std::string BuffBarOverrideSprite;
    std::string BuffBarOverrideSpriteAtlas;
    std::string PortraitSprite;
    std::string PortraitSpriteAtlas;

    const SpecialStatusAsset* GetSpecialStatusAsset() const;
    const QuorvelEngine::ToolTipAsset* ToolTipAsset() const;
    std::string BuffSprite() const;
    std::string BuffSpriteAtlas() const;

private:
    // The look of the thing that the buff stands for.
    struct Look {
        GameDatabaseAssetId ToolTip;
        std::string Sprite;
        std::string SpriteAtlas;
    };
    Look LinkedLook() const;

    SAVED_CLASS(BuffAsset)
};

}  // namespace Veskaran::QuorvelEngine
