// The rules' half of a saved match: one document of everything that the match owns.

#include "common/logging/Log.h"
#include "common/saving/Bson.h"
#include "common/saving/Checksum.h"
#include "data/EngineDataManager.h"
#include "engine/board/HexGrid.h"
#include "engine/board/Tile.h"
#include "engine/board/TileManager.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/ComparedState.h"
#include "engine/core/EngineDataLookups.h"
#include "engine/core/Game.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/SaveCheck.h"
#include "engine/core/SaveSteps.h"
#include "engine/core/SavedRules.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/PlayerManager.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/HeroConfig.h"
#include "engine/creatures/NPCManager.h"
#include "engine/events/NetworkGameEventManager.h"
#include "engine/king/KingsDeclarationManager.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelEngine {

// Saving and loading both go through this list. The active modifiers are absent because they are
// pointers to authored data; the two lists of asset ids stand for them and are filled just before
// saving. Routines and message registrations aren't saved.
SAVED_MEMBERS(Game, _currentGameplayStateProcessing, _genInstanceId, _genSyncInstanceId,
              _serializedActiveGameplayModifiers, _serializedActiveGameplayModifierOptions,
              _boolGameplayModifierOptions, _intGameplayModifierOptions, CombatCardBurningEnabled,
              PerilCardBurningEnabled, _gameplayRandom, _syncRandom, _seed, _state, _gameMode, _lobbyType,
              _gameId, _gameplayState, _playerManager, _creatureManager, _tileManager, _turnManager,
              _questManager, _kingsDecManager, _npcManager, _deckManager, _playerPrestigeRanking,
              _networkGameEventManager, _saveSteps)

namespace {

// The tiles must stand in the grid's own order with the King's tile last. A missing, extra or
// misplaced tile makes the comparison fail: a grid of N positions needs exactly N + 1 tiles.
bool FillBoard(const std::vector<Tile*>& tiles, const HexGrid& grid) {
    std::vector<Pos> positions = grid.Grid();
    positions.push_back(Pos::KingPos);
    return std::ranges::equal(tiles, positions, {}, &Tile::MapPos);
}

// A hero needs two records under the same asset id, its creature config and its hero config; other
// creatures need the first. Without a data manager no creature passes.
bool HasRecords(const Creature* creature) {
    const EngineDataManager* records = EngineDataManager::Instance();
    return records && records->GetAsset<CreatureConfig>(creature->AssetId()) &&
           (!creature->Hero() || records->GetAsset<HeroConfig>(creature->AssetId()));
}

}  // namespace

std::string Game::SaveGameState() {
    Game* game = Instance();
    if (!game) return {};
    // This has to come before the members are written, since it refreshes the fields that mirror
    // live state. Without it the document would hold the modifiers of an earlier save.
    game->OnSaveGamePreSerialize();
    Common::MemberList members;
    game->ListSavedMembers(members);
    return Common::WithChecksum(Common::ToBson(members));
}

// Zero means that there is no current match. The call prepares the match as for a save, so it
// rewrites the mirrored fields and is more than a plain read.
uint64_t Game::StateDigest() {
    Game* game = Instance();
    if (!game) return 0;
    game->OnSaveGamePreSerialize();
    return ComparedState::OfMatch(*game).Digest();
}

Game* Game::LoadGame(QuorvelEngine::GameMode gameMode, const GameConfig* gameConfig,
                     const QuorvelEngine::PrologueConfig* prologueConfig, std::string_view savedGame) {
    RegisterSavedRules();
    // The match is built privately, and the member list lets the reader fill its fields in place.
    // Each failure below returns null and destroys it, leaving the current match as it was.
    std::unique_ptr<Game> game(new Game());
    Common::MemberList members;
    game->ListSavedMembers(members);
    // This text stands when the checksum fails, as that check gives no reason of its own. FromBson
    // receives the string and can put in a more exact one.
    std::string error = "it is damaged";
    const std::optional<std::string_view> document = Common::VerifyChecksum(savedGame);
    if (!document || !Common::FromBson(*document, members, game->_objects, error)) {
        Log::Error(LogTag::SaveGame, "The saved match can't be read: {0}", error);
        return nullptr;
    }
    // Only a match that is whole becomes the current one.
    const HexGrid grid(gameConfig->NumXTiles, gameConfig->NumYTiles);
    std::vector<InstanceId> gone;
    // The saved number of steps tells which changes of format the match has already seen. It must
    // be brought up to date before cards and quests are dropped and the whole is checked.
    const bool isKnown = TakeSaveSteps(*game, game->_saveSteps);
    // The managers are tested for null because nothing has yet established that the document held
    // them. The ids of what is dropped are collected for FindSaveFault.
    if (game->_deckManager) game->_deckManager->DropGoneCards(gone);
    if (game->_questManager) game->_questManager->DropGoneQuests(gone);
    error = isKnown ? FindSaveFault(members, grid, gone) : "it comes from a later version";
    if (!error.empty()) {
        Log::Error(LogTag::SaveGame, "The saved match can't be used: {0}", error);
        return nullptr;
    }
    // The managers are used without null tests from here on, so this must stay behind the fault
    // check. RestoreGameplayModifiers also fills the active modifiers; it runs here, not with the
    // other restoring, because it can fail while the match can still be thrown away.
    if (!FillBoard(game->_tileManager->Tiles(), grid) || !game->_turnManager->IsTurnListSound() ||
        !game->RestoreGameplayModifiers() ||
        !std::ranges::all_of(game->_creatureManager->Creatures(), &HasRecords)) {
        Log::Error(LogTag::SaveGame,
                   "The saved match lacks a part or uses a modifier or creature that is gone");
        return nullptr;
    }

    // The plain pointer is taken first because the move leaves the owner empty. The match is made
    // current before Initialize and the managers' restoring, so code there that asks for the
    // current match finds this one.
    Game* loaded = game.get();
    SetInstance(std::move(game));
    // The caller's mode replaces the one read from the document.
    loaded->_gameMode = gameMode;
    loaded->_loadState = GameLoadState::Loading;
    loaded->Initialize(gameConfig, prologueConfig);
    loaded->OnSaveGameDeserialized();
    loaded->_loadState = GameLoadState::Loaded;
    return loaded;
}

void Game::OnSaveGamePreSerialize() {
    _saveSteps = int(SaveSteps().size());
    // Saves and digests repeat during a match, so the lists are emptied first; otherwise each call
    // would append the same ids again.
    _serializedActiveGameplayModifiers.clear();
    _serializedActiveGameplayModifierOptions.clear();
    for (const auto& [modifier, option] : _activeGameplayModifiers) {
        _serializedActiveGameplayModifiers.push_back(modifier->AssetId);
        // A modifier without an option still adds an entry, so equal indexes keep belonging
        // together: three modifiers, the second without an option, give three option ids with
        // Invalid in the middle.
        _serializedActiveGameplayModifierOptions.push_back(option ? option->AssetId
                                                                  : GameDatabaseAssetId::Invalid);
    }
    _deckManager->OnSaveGamePreSerialize();
    _tileManager->OnSaveGamePreSerialize();
    _playerManager->OnSaveGamePreSerialize();
    _npcManager->OnSaveGamePreSerialize();
    _creatureManager->OnSaveGamePreSerialize();
    _questManager->OnSaveGamePreSerialize();
    _kingsDecManager->OnSaveGamePreSerialize();
}

void Game::OnSaveGameDeserialized() {
    _deckManager->OnSaveGameDeserialized();
    _tileManager->OnSaveGameDeserialized();
    _playerManager->OnSaveGameDeserialized();
    _npcManager->OnSaveGameDeserialized();
    _creatureManager->OnSaveGameDeserialized();
    _questManager->OnSaveGameDeserialized();
    _kingsDecManager->OnSaveGameDeserialized();
    // The targets are set up last, when each manager above has been restored.
    _playerManager->InitSimTargets();
}

// The values of the options were saved themselves, so an option that is gone only leaves its place empty.
bool Game::RestoreGameplayModifiers() {
    const EngineDataManager* engineData = EngineDataManager::Instance();
    for (size_t i = 0; i < _serializedActiveGameplayModifiers.size(); ++i) {
        const auto* modifier =
            engineData
                ? engineData->GetAsset<GameplayModifierEngineData>(_serializedActiveGameplayModifiers[i])
                : nullptr;
        // One modifier that can't be found fails the load, and so does a missing data manager if
        // any modifier was saved. A match without modifiers passes either way.
        if (!modifier) return false;
        // An option list that is shorter than the modifier list leaves the remaining modifiers
        // with a null option.
        const bool hasOption = i < _serializedActiveGameplayModifierOptions.size();
        _activeGameplayModifiers[modifier] =
            hasOption ? GetGameplayModifierOption(_serializedActiveGameplayModifierOptions[i]) : nullptr;
    }
    return true;
}

}  // namespace Veskaran::QuorvelEngine
