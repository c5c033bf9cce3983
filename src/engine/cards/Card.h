#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/messaging/Message.h"
#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/cards/CardDefinition.h"
#include "engine/cards/CardInstanceData.h"
#include "engine/core/CoreEnums.h"

namespace Veskaran::QuorvelEngine {

// A card: a template of the game database, or one of its copies in a match. A copy shares the template's
// definition and has instance data of its own.
class Card : public EngineData {
public:
    struct Message {
        struct SymbolChanged : Common::IMessage<SymbolChanged, void(Card* card)> {};
        // The card's cost for the hero may have changed.
        struct CostChanged : Common::IMessage<CostChanged, void(Card* card, const BaseHero* hero)> {};
    };

    // A template.
    explicit Card(CardDefinition definition = {});
    // Copies for a match; the first takes an id of this peer.
    Card(const Card& source, bool isTemporary);
    Card(const Card& source, QuorvelEngine::InstanceId instanceId, bool isTemporary);
    Card(const Card& source, const CardInstanceData& instanceData);

    const CardDefinition& Definition() const { return *_definition; }
    const std::string& AssetIdString() const { return _definition->AssetIdString; }
    CardType Type() const { return _definition->Type; }
    int DeckCount() const { return _definition->DeckCount; }
    bool IsNotCacheable() const { return _definition->IsNotCacheable; }
    const std::vector<CardEffect>& Effects() const { return _definition->Effects; }
    DiceSymbol OriginalSymbol() const { return _definition->OriginalSymbol; }
    CardAction Action() const { return _definition->Action; }
    // Followers and equipment. All others are played on the board.
    bool GoesIntoSlot() const;
    CardTargetType TargetType() const { return _definition->TargetType; }
    CardCreatureTarget CreatureTarget() const { return _definition->CreatureTarget; }
    TileTypeFlags TileTarget() const { return _definition->TileTarget; }
    bool GrantsBountyOnKingsGuard() const { return _definition->GrantsBountyOnKingsGuard; }
    bool AffectsCreatureOnTile() const { return _definition->AffectsCreatureOnTile; }
    bool BreaksStealth() const { return _definition->BreaksStealth; }
    const CardCost& Cost() const { return _definition->Cost; }
    CreatureStatsType PerilStat() const { return _definition->PerilStat; }
    const std::vector<DiceSymbol>& PerilSymbols() const { return _definition->PerilSymbols; }
    AICardEffectValidator AIEffectValidator() const { return _definition->AIEffectValidator; }
    QuorvelEngine::AIBeneficialValidator AIBeneficialValidator() const {
        return _definition->AIBeneficialValidator;
    }
    bool Beneficial() const { return _definition->Beneficial; }
    bool IsCooperative() const { return _definition->IsCooperative; }
    bool Clingy() const { return _definition->Clingy; }
    // Only templates can be brewed.
    bool Brewable() const { return _definition->Brewable && !_instanceData; }

    // The house rules may take a single copy out of the deck for good.
    bool ExcludeFromDeck() const { return _excludeFromDeck; }
    void SetExcludeFromDeck(bool excludeFromDeck) { _excludeFromDeck = excludeFromDeck; }

    // Absent on templates.
    const CardInstanceData* InstanceData() const { return _instanceData ? &*_instanceData : nullptr; }
    QuorvelEngine::InstanceId InstanceId() const;
    void SetInstanceId(QuorvelEngine::InstanceId instanceId);
    bool IsTemporary() const { return _instanceData && _instanceData->IsTemporary; }
    DiceSymbol Symbol() const { return _instanceData ? _instanceData->Symbol : OriginalSymbol(); }
    CardSource Source() const { return _instanceData ? _instanceData->Source : CardSource(); }
    void SetSource(CardSource source);
    int SkinIndex() const { return _instanceData ? _instanceData->SkinIndex : -1; }

    // Set while a play of this card is on its way through the match events, so that it isn't used twice.
    bool ReservedForNetworkEvent() const { return _reservedForNetworkEvent; }
    void SetReservedForNetworkEvent(bool reserved) { _reservedForNetworkEvent = reserved; }

    static bool IsCardTypeEquippableItem(CardType type);
    static bool IsCardTypePlayerDeck(CardType type);
    bool IsEquippableItem() const { return IsCardTypeEquippableItem(Type()); }
    // Copies in a player's own deck.
    int PlayerDeckCount() const { return (DeckCount() + 1) / 2; }

    bool HasRange() const;
    // 0 reaches any tile.
    int GetRange(const BaseCreatureStats* stats) const;
    // Whether the target type shares bits with the checked one, other than exactly the ignored ones.
    bool HasTargetTypeFlag(CardTargetType check, CardTargetType ignored = {}) const;
    bool DoesHaveFickleEffect() const;
    int GetInstantStatChange(CreatureStatsType statsType) const;
    bool IsValidToCopy() const;

    void ResetSymbol();
    void ChangeSymbolPermanently(DiceSymbol symbol);
    void ChangeSymbolTemporarily(DiceSymbol symbol);
    // Takes the symbol that the holder's status effects give the card now.
    void ChangeSymbolTemporarily(const BaseCreature* creature);

    bool CanAfford(const BaseHero* hero) const { return Cost().CanAfford(hero, this); }
    int GetCurrentCostValue(const BaseHero* hero) const { return Cost().CalculateForHero(hero, this); }
    // Has the views read the cost for this hero again.
    void UpdateCost(const BaseHero* hero);

    void SetPreferredSkinIndexForPlayer(PlayerId playerId);

    std::string ToString() const;

private:
    std::shared_ptr<const CardDefinition> _definition;
    std::optional<CardInstanceData> _instanceData;
    bool _excludeFromDeck = false;
    bool _reservedForNetworkEvent = false;
};

}  // namespace Veskaran::QuorvelEngine
