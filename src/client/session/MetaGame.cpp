/*
 * Sets the hub up and takes it down, drives it frame by frame and answers lookups for the rest of
 * the client. Setting up connects the events and messages, adds the services and the multiplayer
 * controller, and then initialises the services. Each frame may start a requested game, then steps
 * the running match in _game and after it the match's routines. A match in _clearedGame is
 * released as soon as the board is left or a scene has loaded. The remaining methods read the
 * authored configuration, keep the seed for drawing, and describe the match as text.
 */
#include "client/session/MetaGame.h"

#include "assets/GameDatabaseManager.h"
#include "assets/MetaGameAssets.h"
#include "assets/economy/InventoryAssets.h"
#include "client/session/HostedMatch.h"
#include "client/session/MetaGamePlatform.h"
#include "client/session/economy/HubEconomy.h"
#include "client/session/options/GameplayModifierSetup.h"
#include "common/core/Random.h"
#include "common/core/Time.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameClient.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "net/session/MultiplayerController.h"
#include "net/session/PlayerSelection.h"
#include "net/session/PlayerSetup.h"
#include "shell/app/App.h"
#include "shell/app/AppHost.h"
#include "vantle/scene/Application.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;
using Common::Platform;
using VantleCommon::App;

// The records name one desktop edition. The others give the same, since their players have no other source.
const InventoryAsset* DropOfPlatform(GameDatabaseAssetId onMobile, GameDatabaseAssetId onDesktop) {
    if (Platform::IsConsolePlatform()) return nullptr;
    return GameDatabase::Lookup<InventoryAsset>(Platform::IsMobilePlatform() ? onMobile : onDesktop);
}

// The hero comes from the creature if the player has one, and otherwise from the choice made
// before the match. The label tells which of the two it was.
std::string DescribePlayer(Player& player) {
    const PlayerInfo& info = player.Info();
    const std::string hero = player.Creature()
                                 ? "Playing Hero: " + player.Creature()->AssetIdString()
                                 : "Selected Hero: " + GameDatabase::Instance()->LookupAssetIdString(
                                                           player.PreGameConfig().ChosenHeroAssetId());
    return Common::Format("   {0}:\n        Type: {1}\n        Name: {2}\n        {3}\n", info.Id, info.Type,
                          info.Name, hero);
}

}  // namespace

SAVED_MEMBERS(MetaGame, GameLoadingScene)

MetaGame::MetaGame() = default;
// Defined here, where HostedMatch is complete. The header only declares it, and the unique
// pointers to it couldn't delete it there.
MetaGame::~MetaGame() = default;

// The order matters: handlers are connected first, then the services are added, and they are
// initialised last.
void MetaGame::InitSingletonInstance() {
    using Events = MultiplayerController::Events;
    _metaGameConfig = GameDatabaseManager::Instance()->GetAsset<QuorvelEngine::MetaGameConfig>();
    VantleCommon::AppAccount& account = App::Instance()->Account();
    account.EventLogin.Register(_eventRegister, this, &MetaGame::GetBrawlHouseRules);
    Events::DisconnectingWithError.Register(_eventRegister, this, &MetaGame::OnDisconnect);
    Events::FindMatchCancel.Register(_eventRegister, this, &MetaGame::OnFindMatchCancel);
    Events::CountdownStart.Register(_eventRegister, this, &MetaGame::OnMatchmakingCountdownStart);
    Events::CountdownStop.Register(_eventRegister, this, &MetaGame::MultiplayerReadyPanelHide);
    Events::CountdownKicked.Register(_eventRegister, this, &MetaGame::OnMatchmakingCountdownKicked);
    Events::FriendRequestJoinRoom.Register(_eventRegister, this, &MetaGame::OnFriendRequestJoinRoom);
    _messageRegister.Add<QuorvelVantle::PlayerSetup::Message::LaunchGame>(this, &MetaGame::HandleLaunchGame);
    _messageRegister.Add<QuorvelVantle::PlayerSetup::Message::TransitionFromLoadingToGame>(
        this, &MetaGame::HandleTransitionFromLoadingToGame);
    QuorvelEngine::GameClient::SetInstance(SceneObject().Component<QuorvelEngine::GameClient>());

    // The hook holds this object's pointer, so DestroySingletonInstance has to clear it.
    Vantle::Application::AskBeforeClosing = [this] { return AskBeforeClosing(); };
    AddMetaGameServices(SceneObject(), Platform::PlatformType());
    // Multiplayer() dereferences this pointer, so it is set before any service's Initialize runs.
    _multiplayer = &Vantle::World::NewObject("MultiplayerController", &Transform())
                        .AddComponent<MultiplayerController>();
    Tell(&MetaGameService::Initialize);
    // An account that was logged in before the handler was registered raises no event for it, so
    // the rules are asked for here.
    if (account.IsLoggedIn()) GetBrawlHouseRules();
}

// Undoes the setup. The registers are cleared before the match is destroyed, so the hub's own
// handlers no longer answer what that sets off. The GameClient instance goes last, and is still
// there while the match is taken down.
void MetaGame::DestroySingletonInstance() {
    Vantle::Application::AskBeforeClosing = nullptr;
    _messageRegister.Clear();
    _gameMessageRegister.Clear();
    _eventRegister.Clear();
    if (GameExists()) DestroyGame();
    _clearedGame.reset();
    QuorvelEngine::GameClient::SetInstance(nullptr);
}

// Calls one operation on each service on the hub's object and below it, so that a new service
// needs no entry here.
void MetaGame::Tell(void (MetaGameService::*operation)()) const {
    for (MetaGameService* service : SceneObject().ComponentsBelow<MetaGameService>()) (service->*operation)();
}

// This and the next three look their component up at each call and expect it to be there, so they
// can be used only after AddMetaGameServices has run.
GameplayModifierSetupSP& MetaGame::GameplayModifiersSP() const { return *Service<GameplayModifierSetupSP>(); }
HubEconomy& MetaGame::Rewards() const { return *Service<HubEconomy>(); }
// Inside the class the bare name means this method, so the type needs its namespace.
PlayerSelection& MetaGame::PlayerSelection() const { return *Service<QuorvelVantle::PlayerSelection>(); }
PlayerSetup& MetaGame::PlayerSetup() const { return *Service<QuorvelVantle::PlayerSetup>(); }

void MetaGame::OnUpdate() {
    UpdateEye();
    // The flag is lowered before the start, so one request starts one game, even if the flag is
    // raised again meanwhile.
    if (std::exchange(StartSinglePlayerGameOnLoad, false)) {
        StartSingleplayerGame();
        FrontendScreen::ShowHeroSelectStateOnLoad = true;
    }
    UpdateInventoryRewards();
    if (App::LoadedLevelName() != Scenes::Board) _clearedGame.reset();
    // An online match doesn't wait for one player's pause.
    if (_game && (!Time::Paused() || BaseGame::Instance()->IsMultiplayer())) _game->Step();
    // Stepped even while the game is paused, unlike a match alone.
    _gameRoutines.Step();
}

// Whatever scene has loaded, the cleared match's objects belonged to an earlier one. The rest is
// for arriving at the board.
void MetaGame::OnSceneLoaded() {
    _clearedGame.reset();
    if (App::LoadedLevelName() != Scenes::Board) return;
    VantleCommon::AppHost::Instance().SetCursorVisible(true);
    App::Instance()->TryUnloadAssets();  // the menus' pictures, above all
}

// Called each frame, but passes a heartbeat on only during the play of a public online match, not
// while it is set up or once it is over.
void MetaGame::UpdateInventoryRewards() {
    const BaseGame* game = BaseGame::Instance();
    if (GameExists() && game->IsPublicMultiplayer() && game->State() == QuorvelEngine::GameState::Play)
        Rewards().SendDropHeartbeat();
}

// What is authored for this platform.

const BrawlBrandingAsset* MetaGame::DefaultBrawlBranding() const {
    return _metaGameConfig ? GameDatabase::Lookup<BrawlBrandingAsset>(_metaGameConfig->DefaultBrawlBranding)
                           : nullptr;
}

// Without a configuration the id is invalid, where the methods for assets give null.
GameDatabaseAssetId MetaGame::EndGameStoreOffer() const {
    if (!_metaGameConfig) return AssetId::Invalid;
    return Platform::IsAndroid() ? _metaGameConfig->EndGameStoreOfferAndroid
                                 : _metaGameConfig->EndGameStoreOfferIOS;
}

const InventoryAsset* MetaGame::DailyDrop() const {
    return _metaGameConfig ? DropOfPlatform(_metaGameConfig->DailyDropMobile, _metaGameConfig->DailyDropSteam)
                           : nullptr;
}

const InventoryAsset* MetaGame::EndGameDrop() const {
    return _metaGameConfig
               ? DropOfPlatform(_metaGameConfig->EndGameDropMobile, _metaGameConfig->EndGameDropSteam)
               : nullptr;
}

// The end-of-game drop as it applies to the present match: none in singleplayer if the drop is
// marked as multiplayer only.
const InventoryAsset* MetaGame::EndGameDropCurrent() const {
    const InventoryAsset* drop = EndGameDrop();
    return drop && drop->Drop.IsMultiplayerOnly && IsSinglePlayer ? nullptr : drop;
}

// With no seed set, each call makes a new generator and gives its seed, so two calls may differ. A
// caller that needs the value twice must keep it.
int MetaGame::Seed() { return _seed != 0 ? _seed : ::Random().Seed(); }

// Also restarts the generator for draws before a match, so the same seed followed by the same
// draws gives the same heroes.
void MetaGame::SetSeed(int seed) {
    _seed = seed;
    Random() = ::Random(seed);
}

// One generator for all callers, made at the first call. The result is a reference, which is how
// SetSeed can replace the generator in place.
Random& MetaGame::Random() {
    static ::Random random;
    return random;
}

std::string MetaGame::CreateGameStatsString() const {
    using Common::Format;
    // The title takes 15 characters with its spaces, so the line is 30 + 15 + 31 = 76 wide.
    std::string text = std::string(30, '-') + " GAMEPLAY INFO " + std::string(31, '-') + '\n';
    const char* mode = IsSinglePlayer ? "Singleplayer" : "Multiplayer";
    text += Format("Gameplay Mode: {0}\n", GameExists() ? mode : "Not in Game");
    text += Format("Current Scene: {0}\n", App::LoadedLevelName());
    // All that follows reads the current game, so without a match the text ends after the mode and
    // the scene.
    if (!GameExists()) return text;

    const BaseGame& game = *BaseGame::Instance();
    const bool isFresh = game.LoadState() == GameLoadState::Fresh;
    text += Format("GameId: {0}\nGame State: {1}\n", game.GameId(), game.State());
    text += Format("Game Loaded State: {0}\n", isFresh ? "FRESH" : "LOADED FROM SAVE");
    text += Format("Player List ({0}):\n", game.Players().size());
    for (Player* player : game.Players()) text += DescribePlayer(*player);
    return text + Format("Current Authority: {0}\n", game.AuthorityPlayerId());
}

}  // namespace Veskaran::QuorvelVantle
