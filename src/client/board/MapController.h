#pragma once

#include <vector>

#include "assets/Forward.h"
#include "client/board/tiles/TileMeasurements.h"
#include "client/session/PlayerSaveData.h"
#include "common/core/KdTree.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/Message.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Vantle {
class UIForwardEvents;
}

namespace Veskaran::QuorvelEngine {
class GraphicsOptions;
class MapControllerConfig;
class MapManager;
class MapModelAsset;
}

namespace Veskaran::QuorvelVantle {

class MapDraw;
class TileController;

// Builds the board from the tiles of the match, and is the map between positions, tiles, their views and the
// world. If a component wakes before it and asks for the instance, the board is built then.
class MapController : public Common::SceneBehaviourSingleton<MapController>, public IShownMap {
public:
    struct Message {
        struct Create : Common::IMessage<Create, void(MapController* map)> {};
        // The palace and its walls have been replaced, and with them all that hung below them.
        struct PalaceReloaded : Common::IMessage<PalaceReloaded, void(MapController* map)> {};
    };

    MapController();
    ~MapController() override;

    const QuorvelEngine::MapControllerConfig* Config() const { return _config; }
    const QuorvelEngine::MapAsset* MapAsset() const { return _mapAsset; }
    QuorvelEngine::GameDatabaseAssetId MapAssetId() const override;
    const QuorvelEngine::MapModelAsset* CurrentMapModelAsset() const;
    const Vantle::Bounds& MapBounds() const { return _layout.Bounds(); }
    const QuorvelVantle::TileMeasurements& TileMeasurements() const { return _tileMeasurements; }
    QuorvelVantle::TileMeasurements GetTileSize() const;
    // One for each of the rules' tiles, in their order.
    const std::vector<Vantle::WeakReference<TileController>>& TileControllers() const {
        return _tileControllers;
    }
    Vantle::SceneObject* Palace() const { return _palace; }
    Vantle::SceneObject* PalaceWalls() const { return _palaceWalls; }

    // Turns +z from the middle of the board to the local player's castle, from where the camera looks.
    const Vantle::Quaternion& SeatRotation() const { return _seatRotation; }

    // The origin for the King's position and for none.
    Vantle::Vector3 GetWorldPos(QuorvelEngine::Pos pos) const;
    Vantle::Vector3 GetWorldPos(const QuorvelEngine::Tile* tile) const;
    Vantle::Vector3 MapPosToWorldPos(QuorvelEngine::Pos mapPos) const { return _layout.WorldPos(mapPos); }
    // Null off the board.
    TileController* GetTileController(QuorvelEngine::Pos pos) const;
    TileController* GetTileController(const QuorvelEngine::Tile* tile) const;
    TileController* GetClosestTileControllerToWorldPos(const Vantle::Vector3& worldPos) const;
    std::string GetTileName(const QuorvelEngine::Tile* tile) const;
    uint32_t GetTileNameStringTableId(const QuorvelEngine::Tile* tile) const;

    // A model or template in the colours of the season.
    Vantle::SceneObject* CreateScenery(const std::string& name, Vantle::Transform* parent) const;
    // Gives the view the model that its tile's type has now.
    void UpdateModel(TileController& tileController);
    // Pointing at the palace means the King.
    void SetKing(Vantle::SceneObject& figure);
    void UseLowQualityTileModels(bool useLowQualityTileModels);
    void ToggleTileControllerToolTipEnabledState(bool isEnabled);
    void EnablePalaceLight(bool isEnabled);

    // Builds the board of the present match, which uses up its map generator; and takes it away again.
    void Init();
    void Clear();

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;

private:
    void ShowSeason();
    void MakeTileControllers(const MapDraw& draw);
    TileController* MakeTileController(QuorvelEngine::Tile& tile, const QuorvelEngine::TileModelAsset* asset,
                                       int variant, uint32_t nameId);
    Vantle::SceneObject* MakeTileModel(const QuorvelEngine::Tile& tile,
                                       const QuorvelEngine::TileModelAsset* asset, int variant);
    void MakeTileTransform(const QuorvelEngine::Tile& tile, Vantle::Transform& model) const;
    void LoadTileModels();
    void SetupPalaceCollider();
    void OnViewOptionsChanged(const QuorvelEngine::GraphicsOptions* preset);
    Vantle::Vector3 PalaceCentre() const;
    void TileOnClick(Vantle::SceneObject* tileObject);

    const QuorvelEngine::MapControllerConfig* _config = nullptr;
    const QuorvelEngine::MapAsset* _mapAsset = nullptr;
    const QuorvelEngine::MapManager* _mapManager = nullptr;
    QuorvelVantle::TileMeasurements _tileMeasurements;
    BoardLayout _layout;
    Vantle::Quaternion _seatRotation;
    std::vector<Vantle::WeakReference<TileController>> _tileControllers;
    Common::KdTree _kdTree;
    Vantle::WeakReference<Vantle::SceneObject> _palace, _palaceWalls, _outerBoundary, _season, _king;
    Vantle::WeakReference<Vantle::Light> _palaceLight;
    std::vector<Vantle::Vector3> _innerWallPoints;  // the corners of what the pointer hits as the King
    Vantle::WeakReference<Vantle::UIForwardEvents> _fwdEvents;
    bool _useLowQualityTileModels = false;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(MapController)
};

// The hero of the local player, or null.
QuorvelEngine::Hero* LocalHero();

}  // namespace Veskaran::QuorvelVantle
