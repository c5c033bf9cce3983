/*
 * Readies a small board with the King on it and gives tests short calls for handing out perils and
 * cards and for taking a declaration through its day, its night and its end. The constructor sorts
 * the tiles into quadrants for the map, lets the NPC manager work from the tiles, and adds the
 * King last. The calls that run a declaration settle the match before they return, so a test can
 * read the outcome at once.
 */
#include "tests/engine/king/KingMatch.h"

#include "data/EngineDataManager.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/cards/CardEnums.h"
#include "engine/cards/CardRuleEnums.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEvents.h"

namespace Veskaran::QuorvelEngine {

KingMatch::KingMatch(const Rows& rows) : TestMatch(rows) {
    GameConfig& config = Config();
    // The lowest bits of x and y choose the quadrant: {3, 0} goes to 1 + 0 = 1 and {2, 1} to 0 + 2
    // = 2. The King's own tile goes to none.
    for (const QuorvelEngine::Tile* tile : BaseGame::Instance()->TileManager()->Tiles())
        if (tile->MapPos() != Pos::KingPos)
            config.QuadrantPosListDictionary[Quadrant((tile->MapPos().x & 1) + 2 * (tile->MapPos().y & 1))]
                .push_back(tile->MapPos());
    BaseGame::Instance()->MapManager()->Init({config.NumXTiles, config.NumYTiles}, config.TileConfigList,
                                             config.QuadrantPosListDictionary, {});
    NPCManager* npcManager = BaseGame::Instance()->NPCManager();
    npcManager->Setup();
    npcManager->CalculateInfoFromTileManager();
    AddKing();
}

void KingMatch::AddPerils(const std::vector<std::pair<std::string, CardType>>& cards) {
    // Starts from the records already loaded, so that the new perils join them in the list given
    // to Initialize.
    std::vector<const EngineData*> records = EngineDataManager::Instance()->GetDerivedData<EngineData>();
    std::vector<const Card*> templates;
    for (const auto& [name, type] : cards) {
        CardDefinition definition;
        definition.AssetIdString = name;
        definition.Type = type;
        definition.Action = CardAction::Peril;
        definition.DeckCount = 1;
        definition.TargetType = CardTargetType::EmptyTile;
        definition.TileTarget = TileTypeFlags::AnyWorldTile;
        auto card = std::make_unique<Card>(definition);
        card->AssetId = GameDatabaseAssetId(name);
        templates.push_back(card.get());
        records.push_back(card.get());
        // The two lists hold bare pointers, so the match has to keep the cards alive. Moving the
        // unique_ptr leaves the card at its address.
        _cards.push_back(std::move(card));
    }
    EngineDataManager::Initialize(records, {});
    BaseGame::Instance()->DeckManager()->Setup(templates, false, BaseGame::Instance()->SyncRandom());
}

Card* KingMatch::AddCard(CardType type) {
    CardDefinition definition;
    definition.Type = type;
    return BaseGame::Instance()->Objects().New<Card>(Card(definition), true);
}

void KingMatch::Declare(const KingsDeclarationInfo& newDeclaration) {
    // The King is given this address, so the copy sits in a std::list, where later declarations
    // don't move it.
    const KingsDeclarationInfo& declaration = _declarations.emplace_back(newDeclaration);
    const auto prepared = SimpleTransaction::Create();
    const PrecalculatedEffect effect = KingsEffects::PrecalculateKingsDecResult(declaration);
    King()->Effects()->EquipKingsDeclarationEffect(&declaration, effect, SimpleTransaction::Create(),
                                                   prepared);
    CompleteUnlessAccepted(prepared);
    Settle();
}

void KingMatch::PassNight() {
    NetworkGameEvents::StartKingsDeclarationNightPhase::SendPeer();
    Settle();
}

void KingMatch::Revoke() {
    King()->Effects()->RemoveLastEffect(SimpleTransaction::Create());
    Settle();
}

}  // namespace Veskaran::QuorvelEngine
