#include "assets/RuleAssets.h"

#include "assets/CardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/PlayerProfile.h"
#include "assets/economy/InventoryAssets.h"
#include "common/text/Format.h"
#include "data/GameDatabase.h"

namespace Veskaran::QuorvelEngine {

SAVED_MEMBERS_OF(KingsDeclarationAsset, GameDatabaseAsset, WeatherParticles, Sprite)
SAVED_MEMBERS_OF(QuestInfoAsset, GameDatabaseAsset, Sprite)
SAVED_MEMBERS_OF(AccoladeAsset, GameDatabaseAsset, Female, Male)
SAVED_MEMBERS_OF(PrologueAsset, GameDatabaseAsset, _name, _description, PrologueTilesPrefab,
                 DefaultAdvisorSprite, DefaultAdvisorSpriteAtlas, RefillCardAdvice, RefillResourcesAdvice,
                 RewardOnCompleteInventoryAssetIds)
SAVED_MEMBERS_OF(GameAsset, GameDatabaseAsset, Bane, KingsGuard, King, FuryModeTimers, Quadrants, Angles)

void QuestInfoAsset::OnContentRead() {
    if (Sprite.empty()) Sprite = "quests/" + AssetName();
    for (QuestAction& action : Data.Actions) action.OnAfterDeserialize();
}

const InventoryAsset* PrologueAsset::GetReward(size_t index) const {
    return index < RewardOnCompleteInventoryAssetIds.size()
               ? GameDatabase::Lookup<InventoryAsset>(RewardOnCompleteInventoryAssetIds[index])
               : nullptr;
}

// A card lies in the act's decks as often as it is listed, however many copies a usual deck has.
void PrologueAsset::OnDatabaseRead() {
    for (const GameDatabaseAssetId id : Data.CardsInDecks) {
        const CardAsset* card = GameDatabase::Lookup<CardAsset>(id);
        if (!card) continue;
        CardDefinition single = card->CardData()->Definition();
        single.DeckCount = 1;
        const auto copy = std::make_shared<Card>(std::move(single));
        copy->AssetId = id;
        Data.CardList.push_back(_cards.emplace_back(copy).get());
    }
}

bool PrologueAsset::IsCompleted() const {
    return PlayerProfile::Current().GetInt(Common::Format("PROLOGUE_{0}_COMPLETE", AssetIdString()), 0) != 0;
}

bool PrologueAsset::IsUnlocked() const {
    const PrologueAsset* before = GetPrologueAsset(PrologueAct(int(Data.PrologueAct) - 1));
    return Data.PrologueAct == PrologueAct::Act1 || (before && before->IsCompleted());
}

std::vector<GameDatabaseAsset::ContentPart> GameAsset::ContentParts() {
    std::vector<ContentPart> parts = GameDatabaseAsset::ContentParts();
    parts.push_back({"_CONFIG", Common::MembersOf(Config)});
    return parts;
}

}  // namespace Veskaran::QuorvelEngine
