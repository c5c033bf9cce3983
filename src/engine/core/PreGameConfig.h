#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/core/OrderedMap.h"
#include "data/GameDatabaseAssetId.h"

namespace Veskaran::QuorvelEngine {

// An item of the player's inventory, as far as a match keeps it.
struct ChosenInventoryItem {
    std::string AssetId;
    int Amount = 0;
    uint64_t InstanceId = 0;
    int _trackedStatValue = 0;  // of one that counts a statistic

    bool operator==(const ChosenInventoryItem&) const = default;
    SAVED_RECORD(ChosenInventoryItem)
};

// The choices of a seat before the match.
class PreGameConfig {
public:
    using CardSkinIndices = Common::OrderedMap<GameDatabaseAssetId, int>;

    PreGameConfig() = default;
    // A copy leaves the cards of the seat's own deck behind: they travel by themselves.
    PreGameConfig(const PreGameConfig& other) { Copy(other); }
    PreGameConfig& operator=(const PreGameConfig& other) { return Copy(other), *this; }

    GameDatabaseAssetId ChosenHeroAssetId() const { return _chosenHeroAssetId; }
    void SetChosenHeroAssetId(GameDatabaseAssetId value) { _chosenHeroAssetId = value; }
    // Invalid stands for the hero's default skin.
    GameDatabaseAssetId PreferredHeroSkinAssetId() const { return _preferredHeroSkinAssetId; }
    void SetPreferredHeroSkinAssetId(GameDatabaseAssetId value) { _preferredHeroSkinAssetId = value; }

    // Loadout items. Invalid stands for the hero's own power.
    GameDatabaseAssetId ChosenHeroPowerAssetId() const { return _chosenHeroPowerAssetId; }
    void SetChosenHeroPowerAssetId(GameDatabaseAssetId value) { _chosenHeroPowerAssetId = value; }
    GameDatabaseAssetId ChosenSignetId() const { return _chosenSignetId; }
    void SetChosenSignetId(GameDatabaseAssetId value) { _chosenSignetId = value; }
    GameDatabaseAssetId ChosenAmuletId() const { return _chosenAmuletId; }
    void SetChosenAmuletId(GameDatabaseAssetId value) { _chosenAmuletId = value; }

    const std::optional<ChosenInventoryItem>& ChosenDie() const { return _chosenDie; }
    void SetChosenDie(std::optional<ChosenInventoryItem> value) { _chosenDie = std::move(value); }
    const std::optional<ChosenInventoryItem>& ChosenBadge() const { return _chosenBadge; }
    void SetChosenBadge(std::optional<ChosenInventoryItem> value) { _chosenBadge = std::move(value); }

    // The skin that the seat wants for a card, by the card's asset id.
    CardSkinIndices& PreferredCardSkinIndices() { return _preferredCardSkinIndices; }
    const CardSkinIndices& PreferredCardSkinIndices() const { return _preferredCardSkinIndices; }
    void SetPreferredCardSkinIndices(CardSkinIndices value) { _preferredCardSkinIndices = std::move(value); }

    // The seat's own deck, where players build theirs.
    const std::vector<GameDatabaseAssetId>& ChosenCards() const { return _chosenCards; }
    void SetChosenCards(std::vector<GameDatabaseAssetId> value) { _chosenCards = std::move(value); }

    void Copy(const PreGameConfig& other);
    // Both leave the chosen cards; ResetHero leaves die, badge and card skins too.
    void Reset();
    void ResetHero();

private:
    GameDatabaseAssetId _chosenHeroAssetId;
    GameDatabaseAssetId _chosenHeroPowerAssetId;
    GameDatabaseAssetId _chosenSignetId;
    GameDatabaseAssetId _chosenAmuletId;
    std::optional<ChosenInventoryItem> _chosenDie;
    std::optional<ChosenInventoryItem> _chosenBadge;
    CardSkinIndices _preferredCardSkinIndices;
    GameDatabaseAssetId _preferredHeroSkinAssetId;
    std::vector<GameDatabaseAssetId> _chosenCards;

    SAVED_RECORD(PreGameConfig)
};

}  // namespace Veskaran::QuorvelEngine
