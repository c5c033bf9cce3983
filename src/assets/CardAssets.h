#pragma once

#include <memory>

#include "data/GameDatabaseAsset.h"
#include "engine/cards/Card.h"

namespace Veskaran::QuorvelEngine {

// A card with everything that the players read on it. Texts are kept as their keys. Its action, its target
// and the end of its effects needn't be authored where they follow from what the card is.
class CardAsset : public GameDatabaseAsset {
public:
    std::string Description;
    std::string TargetText;
    std::string ToolTipBodyText;

    const std::string& NameStringTableId() const { return _name; }
    Card* CardData() const { return _cardData.get(); }

    std::string StringTablePrefix() const override { return "CARD_" + AssetName(); }
    std::vector<EngineData*> GetEngineData() override { return {_cardData.get()}; }
    std::vector<ContentPart> ContentParts() override;
    void OnContentRead() override;

private:
    std::string _name;
    std::string _flavorText;
    std::string _flavorTextAuthor;
    std::string _statusFeedPlayedToCreature;
    std::string _statusFeedPlayedToTile;
    std::string _statusFeedRecurringEffect;
    CardDefinition _definition;  // as authored
    std::unique_ptr<Card> _cardData;

    SAVED_CLASS(CardAsset)
};

// The perils that guard the palace lie outside all decks.
class PalacePerilCardAsset : public CardAsset {
    SAVED_CLASS(PalacePerilCardAsset)
};

}  // namespace Veskaran::QuorvelEngine
