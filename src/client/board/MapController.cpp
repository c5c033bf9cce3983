/*
 * Builds the board's scene for a match and finds tiles, views and world positions in it. Init
 * first settles the layout and the seat's rotation, since positions and model rotations come from
 * them; then follow the map draw, the season, the tile views, the palace, and the Create message.
 * Views are kept in the order of the rules' tiles, and this index ties together the drawn looks,
 * the hex grid and the tree for nearest points. Later changes of options or tile types swap models
 * while the views stay.
 */
#include "client/board/MapController.h"

#include "assets/BoardAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/views/MapViewAssets.h"
#include "client/board/BoardMarkers.h"
#include "client/board/MapDraw.h"
#include "client/board/ModelObjects.h"
#include "client/board/tiles/TileController.h"
#include "client/board/tiles/TilePickColliders.h"
#include "client/fx/Layer.h"
#include "client/fx/TimeOfDay.h"
#include "client/input/InputController.h"
#include "client/match/PlayerInput.h"
#include "client/session/options/GraphicsSettings.h"
#include "common/core/Platform.h"
#include "data/GameDatabase.h"
#include "engine/board/MapManager.h"
#include "engine/board/TileManager.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Hero.h"
#include "stage/render/Light.h"
#include "stage/render/models/ModelData.h"
#include "stage/render/shaders/Shader.h"
#include "stage/ui/events/UIEventListener.h"
#include "stage/ui/events/UIForwardEvents.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Quaternion;
using Vantle::Vector3;

SAVED_MEMBERS(MapController, _palaceLight, _innerWallPoints)

MapController::MapController() = default;
MapController::~MapController() = default;

// Building.

void MapController::InitSingletonInstance() {
    _messageRegister.Add<ViewOptions::Message::Changed>(this, &MapController::OnViewOptionsChanged);
    // Without a match nothing is built, and _mapManager stays null, for which GetTileController
    // answers null.
    if (BaseGame::HasInstance()) Init();
}

void MapController::DestroySingletonInstance() {
    // The snow is a global shader value that would outlast the board. Without a season object this
    // controller has not set it.
    if (_season) Vantle::Shader::Globals().SetFloat("_Snow", 0);
}

void MapController::Init() {
    BaseGame& game = *BaseGame::Instance();
    _config = GameDatabase::Instance()->GetAsset<MapControllerConfig>();
    _mapManager = game.MapManager();
    _tileMeasurements = GetTileSize();
    _layout = BoardLayout(_tileMeasurements, game.Config()->NumXTiles, game.Config()->NumYTiles);
    const Hero* localHero = LocalHero();
    // GetWorldPos reads _layout, so this must follow its making. Tile models and the sea's
    // direction use the rotation later in Init.
    _seatRotation = Quaternion::LookRotation(GetWorldPos(localHero ? localHero->CastlePos() : Pos::ZeroPos));
    Transform().SetPosition({});

    // The map and the looks of the tiles must come from one and the same draw, because its
    // constructor takes them in turn from a single random generator.
    const MapDraw draw(*Game::Instance());
    _mapAsset = draw.Map();
    ShowSeason();
    MakeTileControllers(draw);
    LoadTileModels();
    for (TileLocator* locator : SceneObject().ComponentsBelow<TileLocator>()) locator->SetEnabled(false);
    Vantle::UIEvents::FallThrough = &SceneObject();
    // Sent last, so that listeners find the tiles and the palace in place.
    Message::Create::Send(this);
}

void MapController::Clear() {
    for (TileController* view : _tileControllers)
        if (view) DestroyObject(&view->SceneObject());
    _tileControllers.clear();
    // The tree's ids are indices into the list just emptied, so it must go too. The season and the
    // palace stay until the next Init, which destroys them before it makes new ones.
    _kdTree = {};
    _messageRegister.Clear();
}

void MapController::ShowSeason() {
    DestroyObject(_season);
    _season = &Vantle::World::NewObject("Season", &Transform());
    const Vector3 towardsSeat = _seatRotation * Vector3::Forward;
    Vantle::Shader::Globals().SetVector("_SeaForward", {towardsSeat.x, 0, towardsSeat.z, 0});
    if (!_mapAsset) return;
    Vantle::Shader::Globals().SetFloat("_Snow", _mapAsset->Snow);
    // A preview has no players, and no hours. A board that is built again keeps its sun, since there can be
    // only one.
    if (LocalHero() && !TimeOfDay::HasInstance())
        Vantle::Prefab(_mapAsset->TimeOfDay).Instantiate(&Transform());
    Vantle::Prefab(_mapAsset->AmbientParticles).Instantiate(&_season->Transform());
}

void MapController::MakeTileControllers(const MapDraw& draw) {
    std::vector<Vector3> points;
    std::vector<int> ids;
    for (Tile* tile : BaseGame::Instance()->TileManager()->Tiles()) {
        // One point is added in each pass, so points.size() is the index of the present tile.
        // MapDraw fills its list in the same order.
        const MapDraw::TileLook& look = draw.Tiles()[points.size()];
        TileController* view = MakeTileController(*tile, look.Model, look.Variant, look.NameId);
        ids.push_back(int(points.size()));
        points.push_back(view->Transform().Position());
        _tileControllers.emplace_back(view);
    }
    // The ids equal the indices in _tileControllers, so an answer of the tree can be used there
    // directly.
    _kdTree.Build(points, ids);
}

TileController* MapController::MakeTileController(Tile& tile, const TileModelAsset* asset, int variant,
                                                  uint32_t nameId) {
    auto* view = Vantle::Prefab(_config->TileControllerPrefab).Create<TileController>(&Transform());
    // Kept on the view so that UpdateModel and a change of quality can ask for the same variant
    // again.
    view->CurrentModelVariant = variant;
    view->Init(&tile, asset, MakeTileModel(tile, asset, variant), nameId);
    auto& listener = Vantle::UIEventListener::Of(view->SceneObject());
    listener.Clicked.Add(this, &MapController::TileOnClick);
    return view;
}

Vantle::SceneObject* MapController::MakeTileModel(const Tile& tile, const TileModelAsset* asset,
                                                  int variant) {
    std::string name = asset ? asset->GetModelPrefab(_useLowQualityTileModels) : "";
    // The drawn number may exceed the count of variants, so it wraps: 5 with 4 variants takes
    // index 1. Since the number is kept and not the index, it also serves a model with another
    // count.
    if (const auto variants = Vantle::ModelData::Variants(name); asset && !variants.empty())
        name = variants[size_t(variant) % variants.size()];
    Vantle::SceneObject* model = CreateScenery(name, &Transform());
    // A tile without a model gets an empty object named after its type, so that the caller has
    // something to place and to give to the view.
    if (!model) model = &Vantle::World::NewObject(std::string(NameOf(tile.Type())), &Transform());

    MakeTileTransform(tile, model->Transform());
    return model;
}

// Tall things stand at a model's back, so all models turn their fronts to the seat as well as a hexagon can.
void MapController::MakeTileTransform(const Tile& tile, Vantle::Transform& model) const {
    model.SetLocalRotation(NearestHexRotation(_seatRotation * Vector3::Forward));
    model.SetLocalPosition(GetWorldPos(tile.MapPos()));
}

Vantle::SceneObject* MapController::CreateScenery(const std::string& name, Vantle::Transform* parent) const {
    return CreateModel(name, parent, _mapAsset ? _mapAsset->TextureSwapPrefix : "");
}

void MapController::UpdateModel(TileController& tileController) {
    const Tile& tile = *tileController.Tile();
    const TileAsset* tileAsset = GetTileAsset(tile.Type());
    // A type without a model asset leaves the old model standing.
    if (const TileModelAsset* asset = tileAsset ? tileAsset->TileModelAsset() : nullptr)
        tileController.InitModel(MakeTileModel(tile, asset, tileController.CurrentModelVariant), asset);
}

void MapController::OnViewOptionsChanged(const GraphicsOptions* preset) {
    UseLowQualityTileModels(preset->UseLowQualityTileModels);
    EnablePalaceLight(preset->EnablePalaceLight);
}

void MapController::UseLowQualityTileModels(bool useLowQualityTileModels) {
    // Stores the new choice and compares the old one, so that other changes of options don't
    // rebuild all models.
    if (std::exchange(_useLowQualityTileModels, useLowQualityTileModels) == useLowQualityTileModels) return;
    // The asset stays the same and only the prefab differs, so the view gets the new model with
    // null for the asset. Views without an asset stand on an empty object and have nothing to
    // swap.
    for (TileController* view : _tileControllers)
        if (const TileModelAsset* asset = view->TileModelAsset())
            view->InitModel(MakeTileModel(*view->Tile(), asset, view->CurrentModelVariant), nullptr);
    // Before the first build only the flag is stored; LoadTileModels reads it when the board is
    // made.
    if (!_palace) return;
    LoadTileModels();
    Message::PalaceReloaded::Send(this);
}

void MapController::ToggleTileControllerToolTipEnabledState(bool isEnabled) {
    for (TileController* view : _tileControllers) view->SetToolTipEnabled(isEnabled);
}

// The palace and the sea.

const MapModelAsset* MapController::CurrentMapModelAsset() const {
    const char* name = _useLowQualityTileModels ? "MapModelLow" : "MapModelHigh";
    // Overrides the choice of quality, so on a mobile platform a change of it loads the same
    // palace model again.
    if (Common::Platform::IsMobilePlatform()) name = "MapModelMobile";
    return GameDatabase::Lookup<MapModelAsset>(GameDatabaseAssetId(name));
}

void MapController::LoadTileModels() {
    // Destroys the old object before its reference is overwritten, so this serves the first build
    // and a reload alike.
    const auto load = [this](Vantle::WeakReference<Vantle::SceneObject>& object, const std::string& name) {
        DestroyObject(object);
        object = CreateScenery(name, &Transform());
    };
    const MapModelAsset& models = *CurrentMapModelAsset();
    load(_palace, models.PalaceModel);
    load(_palaceWalls, models.PalaceWallsModel);
    load(_outerBoundary, models.OuterBoundaryModel);
    // The outer boundary is left out: it keeps the layer and the position it was created with.
    for (Vantle::SceneObject* part : {Palace(), PalaceWalls()}) {
        part->SetLayerRecursively(Layer::PalaceTile);
        part->Transform().SetLocalPosition(PalaceCentre());
    }
    SetupPalaceCollider();
}

// The rows lie a little off the origin, and the walls must meet the edges of their tiles.
Vector3 MapController::PalaceCentre() const {
    const std::vector<Tile*> courts = BaseGame::Instance()->TileManager()->GetPalaceTiles(false);
    // Dividing each position by the count while adding gives the mean, and with no courts nothing
    // is divided.
    Vector3 centre;
    for (const Tile* court : courts) centre += GetWorldPos(court) / float(courts.size());
    return centre;
}

void MapController::SetupPalaceCollider() {
    Vantle::Transform* innerWall = _palaceWalls->Transform().Search("innerWall");
    if (!innerWall) return;
    Vantle::SceneObject& wall = innerWall->SceneObject();
    // Must come after SetLayerRecursively in LoadTileModels, which would put the wall back on the
    // palace's layer.
    wall.SetLayer(Layer::Tile);
    wall.AddComponent<PalacePickCollider>().SetPoints(_innerWallPoints);
    _fwdEvents = &wall.AddComponent<Vantle::UIForwardEvents>();
    _fwdEvents->Notices = {"OnHover", "OnPress",  "OnClick",  "OnDoubleClick", "OnSelect", "OnDrag",
                           "OnDrop",  "OnSubmit", "OnScroll", "OnDragStart",   "OnDragEnd"};
    // At the first build the figure may not be known yet, and SetKing fills the target in later.
    // After a reload the wall is new while _king is known, so the link is made again here.
    _fwdEvents->Target = _king;
}

void MapController::SetKing(Vantle::SceneObject& figure) {
    _king = &figure;
    if (_fwdEvents) _fwdEvents->Target = _king;
}

void MapController::EnablePalaceLight(bool isEnabled) {
    if (_palaceLight) _palaceLight->SceneObject().SetActive(isEnabled);
}

// Finding things.

TileMeasurements MapController::GetTileSize() const {
    return QuorvelVantle::TileMeasurements({_config->CollisionMeshSize.z, _config->CollisionMeshSize.x});
}

GameDatabaseAssetId MapController::MapAssetId() const {
    return _mapAsset ? _mapAsset->AssetId() : GameDatabaseAssetId::Invalid;
}

Vector3 MapController::GetWorldPos(Pos pos) const {
    return pos == Pos::InvalidPos || pos == Pos::KingPos ? Vector3::Zero : MapPosToWorldPos(pos);
}

Vector3 MapController::GetWorldPos(const Tile* tile) const {
    return GetWorldPos(tile ? tile->MapPos() : Pos::InvalidPos);
}

TileController* MapController::GetTileController(Pos pos) const {
    // The range check covers a missing map manager, which gives -1, as well as tiles whose views
    // are not made yet while MakeTileControllers is still adding them.
    const int index = _mapManager ? _mapManager->HexGrid()->PosToIndex(pos) : -1;
    return index >= 0 && index < std::ssize(_tileControllers) ? _tileControllers[size_t(index)].Target()
                                                              : nullptr;
}

TileController* MapController::GetTileController(const Tile* tile) const {
    return tile ? GetTileController(tile->MapPos()) : nullptr;
}

TileController* MapController::GetClosestTileControllerToWorldPos(const Vector3& worldPos) const {
    // The tree holds the positions from the time of building, so a view that has moved since is
    // still found at its old place.
    const std::optional<int> index = _kdTree.Nearest(worldPos);
    return index ? _tileControllers[size_t(*index)].Target() : nullptr;
}

std::string MapController::GetTileName(const Tile* tile) const {
    const TileController* view = GetTileController(tile);
    return view ? view->LocalizedDisplayName() : "";
}

uint32_t MapController::GetTileNameStringTableId(const Tile* tile) const {
    const TileController* view = GetTileController(tile);
    return view ? view->DisplayNameStringTableId() : 0;
}

// Choosing a tile.

void MapController::TileOnClick(Vantle::SceneObject* tileObject) {
    // Clicks count only from the primary button, and not at all while a controller is in use.
    if (!Vantle::UIEvents::IsPrimary() || VantleCommon::InputController::Instance()->IsController()) return;
    if (PlayerInput::HasInstance() && !PlayerInput::Instance()->IsDraggingCard())
        PlayerInput::Instance()->SelectTile(tileObject->Component<TileController>()->Tile());
}

Hero* LocalHero() {
    const Player* player = BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    return player ? player->Hero() : nullptr;
}

}  // namespace Veskaran::QuorvelVantle
