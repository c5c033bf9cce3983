/*
 * Keeps the seats of a match and sets up their players and heroes. AddPlayer enters a player in
 * the full list, in the list of its kind and in the turn list, and ResetAndRemovePlayer undoes
 * this, so seats should change through these two. Set-up runs through events: a player must hold a
 * seat before its configuration arrives, and the configuration must be there before the hero
 * event, which reads the chosen hero from it. The lists hold plain pointers to players that are
 * made in the game's object region.
 */
#include "engine/core/players/PlayerManager.h"

#include <algorithm>

#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/ai/OldAIPlayer.h"
#include "engine/ai/planning/NewAIPlayer.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardEnums.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/PrologueConfig.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/LocalPlayer.h"
#include "engine/core/players/RemotePlayer.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/CreatureManager.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/HeroConfig.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/events/NetworkGameEvents.h"
#include "engine/king/King.h"

namespace Veskaran::QuorvelEngine {

// Only the full list is saved; OnSaveGameDeserialized derives the other lists and the local player
// from it.
SAVED_MEMBERS(PlayerManager, _players)

void PlayerManager::Init() {
    RegisterSetupEvents();
    RegisterPrestigeEvents();
    RegisterRelayedEvents();
    RegisterCardRequests();
    RegisterDepartures();
}

// Reset clears this register, so prestige changes go unheard afterwards until this is called
// again. The event callbacks from Init are not kept in it.
void PlayerManager::InitGameplayMessageRegisters() {
    _messageRegister.Add<CreatureStats::Message::ChangePrestige>(this, &PlayerManager::OnPrestigeChanged);
}

void PlayerManager::CompleteSetup() {
    Message::SetupPlayerList::Send(_players, LogTag::Game);
    InitSimTargets();
}

void PlayerManager::InitSimTargets() {
    for (AIPlayer* player : _aiPlayers) player->InitSimTargets();
}

// Each call erases the front player from _players, which would break an ordinary loop over the
// list.
void PlayerManager::Reset() {
    while (!_players.empty()) ResetAndRemovePlayer(_players.front());
    _messageRegister.Clear();
}

void PlayerManager::OnSaveGamePreSerialize() {
    for (Player* player : _players) player->OnSaveGamePreSerialize();
}

void PlayerManager::OnSaveGameDeserialized() {
    // The list is emptied first, because AddPlayer appends to it. Without the exchange each player
    // would be entered twice and the loop would run over a growing vector.
    for (Player* player : std::exchange(_players, {})) AddPlayer(player);
    // A second loop, so that every seat is back in the lists before the first player is told.
    for (Player* player : _players) player->OnSaveGameDeserialized();
}

// The lowest gap wins: with only the first and third seats taken, the second is returned. The
// upper bound is included.
PlayerId PlayerManager::FirstFreeSeat() const {
    for (int seat = int(PlayerId::Player1); seat <= BaseGame::MaxPlayers; ++seat)
        if (!GetPlayer(PlayerId(seat))) return PlayerId(seat);
    return PlayerId::Invalid;
}

Player* PlayerManager::InitLocalPlayer(PlayerConfig config) {
    // A human's seat is run by its own peer, whatever host the caller has passed. The
    // configuration is a copy, so the caller's stays unchanged.
    config.HostPlayerId = config.PlayerId;
    Player* player = BaseGame::Instance()->Objects().New<QuorvelEngine::LocalPlayer>(config);
    AddPlayer(player);
    return player;
}

Player* PlayerManager::InitRemotePlayer(PlayerConfig config) {
    config.HostPlayerId = config.PlayerId;
    Player* player = BaseGame::Instance()->Objects().New<RemotePlayer>(config);
    AddPlayer(player);
    return player;
}

AIPlayer* PlayerManager::InitAIPlayer(PlayerId playerId) {
    return InitAIPlayer(playerId, BaseGame::Instance()->NewAIEnabled());
}

// HostPlayerId keeps its default of Invalid, which marks a seat without a human. Seat number 3 is
// named AI_PLAYER_3.
AIPlayer* PlayerManager::InitAIPlayer(PlayerId playerId, bool plansPaths) {
    PlayerConfig config;
    config.Name = Common::Format("AI_PLAYER_{0}", int(playerId));
    config.PlayerId = playerId;
    Common::ObjectRegion& objects = BaseGame::Instance()->Objects();
    AIPlayer* player = nullptr;
    if (plansPaths)
        player = objects.New<NewAIPlayer>(PlayerType::AI, config);
    else
        player = objects.New<OldAIPlayer>(PlayerType::AI, config);
    AddPlayer(player);
    return player;
}

// The local player is noted apart from the lists by kind, and a player who is neither remote nor a
// computer player enters only the full list. Adding the same player twice is not caught.
void PlayerManager::AddPlayer(Player* player) {
    if (player->IsLocalNetworkPlayer()) _localPlayer = player;
    if (auto* remotePlayer = dynamic_cast<RemotePlayer*>(player))
        _remotePlayers.push_back(remotePlayer);
    else if (auto* aiPlayer = dynamic_cast<AIPlayer*>(player))
        _aiPlayers.push_back(aiPlayer);
    _players.push_back(player);
    BaseGame::Instance()->TurnManager()->AddTurnTaker(player);
}

void PlayerManager::ResetAndRemovePlayer(Player* player) {
    BaseGame* game = BaseGame::Instance();
    // Read before the reset, since the player may no longer have the hero afterwards, and the
    // creature manager must still be told which one to remove.
    Hero* hero = player->Hero();
    player->Reset();
    game->TurnManager()->RemoveTurnTaker(player, true);
    std::erase(_players, player);
    if (hero) game->CreatureManager()->RemoveHero(hero);
    if (_localPlayer == player) _localPlayer = nullptr;
    std::erase(_remotePlayers, player);
    std::erase(_aiPlayers, player);
}

std::vector<Player*> PlayerManager::NetworkPlayers() const {
    std::vector<Player*> networkPlayers;
    std::copy_if(_players.begin(), _players.end(), std::back_inserter(networkPlayers),
                 [](const Player* player) { return player->IsNetworkPlayer(); });
    return networkPlayers;
}

// Callers count on null for a seat that nobody holds; FirstFreeSeat recognises a free seat by it.
Player* PlayerManager::GetPlayer(PlayerId playerId) const {
    return Common::FindWhere(_players, [&](const Player* player) { return player->Info().Id == playerId; });
}

Player* PlayerManager::GetPlayerByNetworkId(VantleCommon::NetworkPlayerId id) const {
    for (Player* player : NetworkPlayers())
        if (player->Info().NetworkPlayerId == id) return player;
    return nullptr;
}

// There may be no King, in which case only the passing of the turn blocks cards.
bool PlayerManager::BlockAllCardPlay() const {
    const BaseGame* game = BaseGame::Instance();
    const King* king = game->King();
    return game->GameplayState() == GameplayState::ActivatingTurnTaker || (king && king->IsOnTurn());
}

std::vector<Player*> PlayerManager::GetPlayersInTurnOrder() const {
    std::vector<Player*> players = _players;
    // The sort works on a copy and is stable, so equal priorities keep the order of addition: A, B
    // and C with 2, 1 and 1 give B, C, A.
    std::stable_sort(players.begin(), players.end(),
                     [](const Player* a, const Player* b) { return a->TurnPriority() < b->TurnPriority(); });
    return players;
}

void PlayerManager::RegisterSetupEvents() {
    NetworkGameEvents::SetPlayerTurnPriority::RegisterCallback(this, &PlayerManager::OnSetPlayerTurnPriority);
    NetworkGameEvents::SetupPlayer::RegisterCallback(this, &PlayerManager::OnSetupPlayer);
    NetworkGameEvents::SetupPlayerHero::RegisterCallback(this, &PlayerManager::OnSetupPlayerHero);
}

void PlayerManager::OnSetPlayerTurnPriority(PlayerId playerId, int turnPriority) {
    if (Player* player = GetPlayer(playerId)) player->SetTurnPriority(turnPriority);
}

void PlayerManager::OnSetupPlayer(PlayerId playerId, const PreGameConfig& config) {
    // Copied into the player's own configuration, from which MakeHero later reads the hero and the
    // skin. An unknown seat is ignored.
    if (Player* player = GetPlayer(playerId)) player->PreGameConfig().Copy(config);
}

// Does nothing when the seat is unknown or MakeHero fails. The prologue cards come last, because
// choosing them needs the player's creature, which the player is given with the hero.
void PlayerManager::OnSetupPlayerHero(PlayerId playerId, InstanceId heroInstanceId, Pos clanCastlePos,
                                      Pos startPos, Pos palaceQuestPos) {
    Player* player = GetPlayer(playerId);
    if (Hero* hero =
            player ? MakeHero(player, heroInstanceId, clanCastlePos, startPos, palaceQuestPos) : nullptr) {
        hero->Creature()->Setup();
        player->Setup(hero);
        BaseGame::Instance()->CreatureManager()->AddHero(hero->Creature());
        GivePrologueCards(player);
    }
}

Hero* PlayerManager::MakeHero(Player* player, InstanceId heroInstanceId, Pos clanCastlePos, Pos startPos,
                              Pos palaceQuestPos) const {
    BaseGame* game = BaseGame::Instance();
    const EngineDataManager* engineData = EngineDataManager::Instance();
    const GameDatabaseAssetId heroAssetId = player->PreGameConfig().ChosenHeroAssetId();
    const auto* creatureConfig = engineData->GetAsset<CreatureConfig>(heroAssetId);
    const auto* authoredHero = engineData->GetAsset<HeroConfig>(heroAssetId);
    // The same asset id must lead to both a creature and a hero configuration; one of them alone
    // is not enough.
    if (!creatureConfig || !authoredHero) {
        Log::Error("{0} has chosen the hero {1}, who isn't in the game database", player, heroAssetId);
        return nullptr;
    }
    // A copy, so that the modifiers of this match don't change the shared asset in the database.
    HeroConfig heroConfig = *authoredHero;
    // Changes add up on the same copy when several modifiers are active; those for other creature
    // types are passed over.
    for (const auto* changes :
         game->GetAllActiveGameplayModifiersOfType<GameplayModifierCreatureConfigEngineData>())
        if (changes->CreatureType == CreatureType::Hero) heroConfig.AddGameplayModifierChanges(*changes);
    return game->Objects().New<Hero>(creatureConfig, heroInstanceId, clanCastlePos, startPos, palaceQuestPos,
                                     player, heroConfig, player->PreGameConfig().PreferredHeroSkinAssetId());
}

void PlayerManager::GivePrologueCards(Player* player) const {
    const BaseGame* game = BaseGame::Instance();
    const PrologueConfig* prologue = game->PrologueConfig();
    // Only the authority goes on, since each card is sent to the peers as an event; if every peer
    // did this, the hand would get each card several times.
    if (!prologue || !game->IsAuthority()) return;
    // Every set-up that names the hero counts, so two matching ones with three cards each send six
    // events.
    for (const PrologueCreatureSetup& setup : prologue->CreatureSetups)
        if (setup.HeroId == player->Creature()->AssetId())
            for (GameDatabaseAssetId cardAssetId : setup.CardsInHand)
                player->AddTemporaryCardAsAuthority(cardAssetId, CardSource::InitialEquip,
                                                    CardDisplayState::Idle);
}

}  // namespace Veskaran::QuorvelEngine
