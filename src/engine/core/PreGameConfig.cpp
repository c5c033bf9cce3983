#include "engine/core/PreGameConfig.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS(ChosenInventoryItem, AssetId, Amount, InstanceId, _trackedStatValue)
SAVED_MEMBERS(PreGameConfig, _chosenHeroAssetId, _chosenHeroPowerAssetId, _chosenSignetId, _chosenAmuletId,
              _chosenDie, _chosenBadge, _preferredCardSkinIndices, _preferredHeroSkinAssetId, _chosenCards)

void PreGameConfig::Copy(const PreGameConfig& other) {
    _preferredHeroSkinAssetId = other._preferredHeroSkinAssetId;
    _chosenHeroAssetId = other._chosenHeroAssetId;
    _chosenHeroPowerAssetId = other._chosenHeroPowerAssetId;
    _chosenSignetId = other._chosenSignetId;
    _chosenAmuletId = other._chosenAmuletId;
    _chosenDie = other._chosenDie;
    _chosenBadge = other._chosenBadge;
    _preferredCardSkinIndices = other._preferredCardSkinIndices;
}

void PreGameConfig::Reset() {
    ResetHero();
    _chosenDie.reset();
    _chosenBadge.reset();
    _preferredCardSkinIndices.Clear();
}

void PreGameConfig::ResetHero() {
    _preferredHeroSkinAssetId = GameDatabaseAssetId::Invalid;
    _chosenHeroAssetId = GameDatabaseAssetId::Invalid;
    _chosenHeroPowerAssetId = GameDatabaseAssetId::Invalid;
    _chosenSignetId = GameDatabaseAssetId::Invalid;
    _chosenAmuletId = GameDatabaseAssetId::Invalid;
}

}  // namespace Veskaran::QuorvelEngine
