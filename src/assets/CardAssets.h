#pragma once

#include <memory>

#include "assets/economy/UnlockableAsset.h"
#include "assets/views/ViewRecords.h"
#include "engine/Forward.h"
#include "engine/cards/Card.h"

namespace Veskaran::QuorvelEngine {

// What players are told of a card's art: the base art's, or that of a skin.
struct CardArt {
    std::string FlavorText;
    std::string FlavorTextAuthor;
    bool IsAnimated = false;
    CardAnimationConfig AnimationConfig;
    GameDatabaseAssetId ArtistAssetId;
    bool ArtistSameAsAnimator = true;
    GameDatabaseAssetId AnimatorAssetId;  // where it is somebody else

    SAVED_RECORD(CardArt)
};

// Another art for a card.
struct CardSkinConfig : CardArt, Unlockable {
    BuildAvailability Availability;

    SAVED_RECORD(CardSkinConfig)
};

// A card with everything that the players read on it. Texts are kept as their keys. Its action, its target
// and the end of its effects needn't be authored where they follow from what the card is.
class CardAsset : public GameDatabaseAsset {
public:
    std::string Description;
    std::string TargetText;
    std::string ToolTipBodyText;
    std::string EffectConfig;  // how the views show its play
    bool EnableInCardGallery = true;
    std::vector<CardSkinConfig> Skins;

    Card* CardData() const { return _cardData.get(); }
    CardRarity Rarity() const;

    const std::string& NameStringTableId() const { return _name; }
    std::string LocalizedName() const { return GetLocalizedText(_name); }
    const std::string& StatusFeedPlayedToCreatureStringTableId() const { return _statusFeedPlayedToCreature; }
    const std::string& StatusFeedPlayedToTileStringTableId() const { return _statusFeedPlayedToTile; }
    const std::string& StatusFeedRecurringEffectStringTableId() const { return _statusFeedRecurringEffect; }

    // The art of a skin, by the skin's index. Below 0, or past the last, it is the base art.
    const CardArt& Art(int skinIndex) const;
    const std::string& GetAtlasName(int skinIndex) const { return GetAnimationConfig(skinIndex).AtlasName; }
    const std::string& GetFlavorText(int skinIndex) const { return Art(skinIndex).FlavorText; }
    const std::string& GetFlavorTextAuthor(int skinIndex) const { return Art(skinIndex).FlavorTextAuthor; }
    bool IsAnimated(int skinIndex) const { return Art(skinIndex).IsAnimated; }
    const CardAnimationConfig& GetAnimationConfig(int skinIndex) const {
        return Art(skinIndex).AnimationConfig;
    }
    const BuildAvailability& GetSkinBuildAvailability(int skinIndex) const;
    bool HasAvailableSkinsToLocalPlayer() const;

    // The name under which the player's counters for the card are kept, put into a format.
    std::string SaveGameKey(std::string_view format = "{0}") const;
    // How often the player has had the card in hand. It is below 0 until the gallery has shown the card.
    int GetAddToHandCount() const;
    void IncrementAddToHandCount() const;
    void RevealCardInGallery() const;

    // -1 for the base art, also where the choice is no longer there.
    int GetPreferredSkinIndexForLocalPlayer() const;
    void SetPreferredSkinIndexForLocalPlayer(int skinIndex) const;

    std::string AssetDisplayName() const override { return NameWithId(LocalizedName()); }
    std::string StringTablePrefix() const override { return "CARD_" + AssetName(); }
    std::vector<EngineData*> GetEngineData() override { return {_cardData.get()}; }
    std::vector<ContentPart> ContentParts() override;
    void OnContentRead() override;

private:
    const CardSkinConfig* FindSkin(int skinIndex) const;

    std::string _name;
    std::string _statusFeedPlayedToCreature;
    std::string _statusFeedPlayedToTile;
    std::string _statusFeedRecurringEffect;
    std::string _saveGameKey;  // what the player's counters go by, if not by its id
    CardArt _art;
    CardDefinition _definition;  // as authored
    std::unique_ptr<Card> _cardData;

    SAVED_CLASS(CardAsset)
};

// The perils that guard the palace lie outside all decks.
class PalacePerilCardAsset : public CardAsset {
public:
    std::string CustomPerilFlag;

    SAVED_CLASS(PalacePerilCardAsset)
};

// A type of card; it is authored under the name of its type.
class CardTypeAsset : public GameDatabaseAsset {
public:
    std::string CardBackSpriteName;
    std::string ReshuffleGraphicSpriteName;
    Vantle::Color TintColor = Vantle::Color::White;

    CardType Type() const;
    std::string LocalizedName() const { return GetLocalizedText(_name); }
    const std::string& StatusFeedReceivedMessageStringTableId() const { return _statusFeedReceivedMessage; }

    std::string AssetDisplayName() const override { return LocalizedName(); }
    std::string StringTablePrefix() const override {
        return GameDatabaseAsset::StringTablePrefix() + "CARDTYPE";
    }

private:
    std::string _name;
    std::string _statusFeedReceivedMessage;

    SAVED_CLASS(CardTypeAsset)
};

// An artist who drew or animated cards. Names aren't translated.
class ArtistAsset : public GameDatabaseAsset {
public:
    std::string Name;
    std::string SignatureTextureName;

    std::string AssetDisplayName() const override { return Name; }

    SAVED_CLASS(ArtistAsset)
};

}  // namespace Veskaran::QuorvelEngine
