// What PlayerSelection chooses in a player's place: seats, heroes, loadouts and decks.

#include <algorithm>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/GameDatabaseLookups.h"
#include "assets/GameDatabaseManager.h"
#include "assets/LoadoutItemAsset.h"
#include "common/logging/Log.h"
#include "engine/ai/AIPlayer.h"
#include "engine/cards/Card.h"
#include "engine/core/BaseGame.h"
#include "engine/core/players/PlayerManager.h"
#include "net/session/PlayerSelection.h"
#include "net/session/SessionHost.h"
#include "shell/app/App.h"

namespace Veskaran::QuorvelVantle {
namespace {

using namespace QuorvelEngine;

GameDatabaseAssetId DrawItem(::Random& random, const std::vector<const LoadoutItemAsset*>& items) {
    const LoadoutItemAsset* item = random.Pick(items);
    return item ? item->AssetId() : GameDatabaseAssetId::Invalid;
}

// The items that everybody owns from the start. What another person has earned since isn't known here.
std::vector<const LoadoutItemAsset*> ItemsOfEverybody(LoadoutItemType type, GameDatabaseAssetId clan) {
    const std::vector<const LoadoutItemAsset*> all = GetLoadoutItemAssets(type, clan);
    std::vector<const LoadoutItemAsset*> common;
    std::ranges::copy_if(all, std::back_inserter(common),
                         [](const LoadoutItemAsset* item) { return item->Data.UnlockCount() == 0; });
    return common.empty() ? all : common;
}

GameDatabaseAssetId ForceItem(const Player& player, const HeroAsset& hero, LoadoutItemType type) {
    const GameDatabaseAssetId clan = hero.HeroConfig.ClanAssetId;
    const bool isLocal = !player.IsRemoteNetworkPlayer();
    const auto items = isLocal ? GetLoadoutItemAssetsIsLockedForLocalPlayer(type, clan, false)
                               : ItemsOfEverybody(type, clan);
    if (items.empty())
        Log::Error(LogTag::Matchmaking, "No {0} found for player: {1}, isLocalPlayer: {2}",
                   type == LoadoutItemType::Signet ? "rings" : "amulets", player.Info().Id, isLocal);
    return DrawItem(::Random::DefaultRandom(), items);
}

// Whether the seat lacked a signet that its hero may wear, or an amulet.
bool ForceLoadout(Player& player, const HeroAsset& hero) {
    PreGameConfig& choices = player.PreGameConfig();
    const auto* signet = GameDatabase::Lookup<LoadoutItemAsset>(choices.ChosenSignetId());
    const bool lacksSignet = !signet || !signet->Data.IsAvailableToClan(hero.HeroConfig.ClanAssetId);
    const bool lacksAmulet = choices.ChosenAmuletId() == GameDatabaseAssetId::Invalid;
    if (lacksSignet) choices.SetChosenSignetId(ForceItem(player, hero, LoadoutItemType::Signet));
    if (lacksAmulet) choices.SetChosenAmuletId(ForceItem(player, hero, LoadoutItemType::Amulet));
    return lacksSignet || lacksAmulet;
}

std::vector<GameDatabaseAssetId> CardPool(bool onlyPlayerDeckTypes) {
    std::vector<GameDatabaseAssetId> pool;
    for (const CardAsset* card : GameDatabaseManager::Instance()->GetDerivedAssets<CardAsset>()) {
        const Card& data = *card->CardData();
        if (!data.ExcludeFromDeck() && (!onlyPlayerDeckTypes || Card::IsCardTypePlayerDeck(data.Type())))
            pool.insert(pool.end(), size_t(std::max(data.DeckCount(), 0)), card->AssetId());
    }
    return pool;
}

}  // namespace

const SessionHost& PlayerSelection::Host() const { return *SceneObject().Component<SessionHost>(); }

// Seats.

PlayerId PlayerSelection::GetNextAvailablePlayerId() const {
    const PlayerId seat = BaseGame::Instance()->PlayerManager()->FirstFreeSeat();
    if (seat == PlayerId::Invalid)
        Log::Warn(LogTag::Matchmaking,
                  "GetNextAvailablePlayerId: couldn't find free id, returning PlayerInfo.PlayerId.Invalid");
    return seat;
}

void PlayerSelection::FillInDefaultAIPlayers() {
    BaseGame& game = *BaseGame::Instance();
    for (size_t seats = game.Players().size(); seats < BaseGame::MaxPlayers; ++seats)
        game.PlayerManager()->InitAIPlayer(GetNextAvailablePlayerId());
}

bool PlayerSelection::HasAllNetworkPlayersChosenHeroes() const {
    return std::ranges::none_of(BaseGame::Instance()->NetworkPlayers(), [](Player* player) {
        return player->PreGameConfig().ChosenHeroAssetId() == AssetId::Invalid;
    });
}

// The choices on offer.

PlayerSelection::Heroes PlayerSelection::GetAvailableHeros() const {
    Heroes heroes;
    for (const HeroAsset* hero : GameDatabaseManager::Instance()->GetAssets<HeroAsset>())
        if (Host().IsAvailable(hero)) heroes.push_back(hero);
    return heroes;
}

PlayerSelection::Heroes PlayerSelection::GetAvailableHerosNotSelected(bool onlyAvailableInGame,
                                                                      const HeroFilter& filter) const {
    Heroes heroes;
    for (const HeroAsset* hero : GameDatabaseManager::Instance()->GetAssets<HeroAsset>()) {
        const auto hasHero = [hero](Player* player) {
            return player->PreGameConfig().ChosenHeroAssetId() == hero->AssetId();
        };
        if (std::ranges::any_of(BaseGame::Instance()->Players(), hasHero)) continue;
        if (onlyAvailableInGame && !Host().IsAvailable(hero)) continue;
        if (!filter || std::ranges::count(*filter, hero->AssetIdString()) > 0) heroes.push_back(hero);
    }
    return heroes;
}

std::vector<const LoadoutItemAsset*> PlayerSelection::GetAvailableLoadoutItems(
    LoadoutItemType loadoutItemType, AssetId clanAssetId) const {
    return GetLoadoutItemAssets(loadoutItemType, clanAssetId);
}

// Computer players.

void PlayerSelection::MakeAISelections() {
    if (!Decides()) return;
    MakeAIDecks();
    std::vector<Player*> changed;
    SeatInvitedRivals(changed);
    Heroes candidates = GetAvailableHerosNotSelected(true);
    Host().SelectionRandom().Shuffle(candidates);
    auto next = candidates.begin();
    for (Player* player : BaseGame::Instance()->Players()) {
        if (player->PreGameConfig().ChosenHeroAssetId() != AssetId::Invalid || next == candidates.end())
            continue;
        ChooseHero(*player, (*next++)->AssetId());
        changed.push_back(player);
    }
    // Only now, since a listener may ask for selections again, and must not draw a hero that is meant for a
    // later seat.
    for (Player* player : changed) SendMasterChanged(*player, false, NoStep);
}

void PlayerSelection::SeatInvitedRivals(std::vector<Player*>& seated) const {
    const Heroes free = GetAvailableHerosNotSelected(true);
    auto seats = BaseGame::Instance()->AIPlayers();
    auto seat = seats.begin();
    for (const PreGameConfig& rival : _invitedRivals) {
        const auto isFree = [](const Player* player) {
            return player->PreGameConfig().ChosenHeroAssetId() == AssetId::Invalid;
        };
        seat = std::find_if(seat, seats.end(), isFree);
        if (seat == seats.end()) return;
        if (std::ranges::count(free, rival.ChosenHeroAssetId(), &HeroAsset::AssetId) == 0) continue;
        (*seat)->PreGameConfig() = rival;
        seated.push_back(*seat);
    }
}

void PlayerSelection::ChooseHero(Player& player, AssetId heroAssetId) {
    const HeroAsset* hero = GameDatabase::Lookup<HeroAsset>(heroAssetId);
    if (!hero) return;
    const auto draw = [&](LoadoutItemType type) {
        return DrawItem(Host().SelectionRandom(), GetLoadoutItemAssets(type, hero->HeroConfig.ClanAssetId));
    };
    PreGameConfig& choices = player.PreGameConfig();
    choices.SetChosenHeroAssetId(heroAssetId);
    choices.SetPreferredHeroSkinAssetId(hero->GetDefaultSkinAssetId());
    choices.SetChosenSignetId(draw(LoadoutItemType::Signet));
    choices.SetChosenAmuletId(draw(LoadoutItemType::Amulet));
    choices.SetChosenDie(ClassicDie());
}

void PlayerSelection::ClearAISelection() {
    if (!Decides()) return;
    for (Player* player : BaseGame::Instance()->AIPlayers()) {
        player->PreGameConfig().Reset();
        SendMasterChanged(*player, false, NoStep);
    }
}

// When the time is up.

void PlayerSelection::ForcePlayerSelection(const HeroFilter& heroFilter) {
    if (!Decides()) return;
    Heroes candidates = GetAvailableHerosNotSelected(false, heroFilter);
    ::Random::DefaultRandom().Shuffle(candidates);
    std::vector<Player*> changed;
    for (Player* player : BaseGame::Instance()->Players()) {
        PreGameConfig& choices = player->PreGameConfig();
        const bool lacksHero = !GameDatabase::Lookup<HeroAsset>(choices.ChosenHeroAssetId());
        if (lacksHero && !ForceHero(*player, candidates)) continue;
        const bool lackedItem =
            ForceLoadout(*player, *GameDatabase::Lookup<HeroAsset>(choices.ChosenHeroAssetId()));
        const bool lacksDie = !choices.ChosenDie() || choices.ChosenDie()->AssetId.empty();
        if (lacksDie) choices.SetChosenDie(ClassicDie());
        if (lacksHero || lackedItem || lacksDie) changed.push_back(player);
    }
    for (Player* player : changed) SendMasterChanged(*player, true, NoStep);
}

bool PlayerSelection::ForceHero(Player& player, Heroes& candidates) const {
    const auto suits = [&](const HeroAsset* hero) {
        return !player.IsNetworkPlayer() || Host().IsAvailable(hero);
    };
    // A filter that has run out gives way: every seat needs a hero.
    if (std::ranges::none_of(candidates, suits)) candidates = GetAvailableHerosNotSelected(false);
    const auto found = std::ranges::find_if(candidates, suits);
    if (found == candidates.end()) return false;

    const HeroAsset& hero = **found;
    candidates.erase(found);
    player.PreGameConfig().SetChosenHeroAssetId(hero.AssetId());
    player.PreGameConfig().SetPreferredHeroSkinAssetId(VantleCommon::App::Instance()->IsAutomation
                                                           ? hero.RandomCreatureSkinAssetId()
                                                           : hero.GetPreferredHeroSkinAssetId());
    return true;
}

// Decks.

void PlayerSelection::MakeAIDecks() {
    if (!BaseGame::Instance()->DeckBuilderEnabled()) return;
    const std::vector<AssetId> pool = CardPool(true);
    for (Player* player : BaseGame::Instance()->AIPlayers()) player->PreGameConfig().SetChosenCards(pool);
}

void PlayerSelection::MakeLocalPlayerDeck() {
    if (!BaseGame::Instance()->DeckBuilderEnabled()) return;
    PreGameConfig& choices = BaseGame::Instance()->LocalPlayer()->PreGameConfig();
    const HeroAsset* hero = GameDatabase::Lookup<HeroAsset>(choices.ChosenHeroAssetId());
    auto* decks = SceneObject().Component<SavedDecks>();

    std::vector<AssetId> pool = CardPool(false), deck;
    for (const AssetId card :
         hero&& decks ? decks->CardsOfDeck(hero->LocalizedName()) : std::vector<AssetId>()) {
        const auto copy = std::ranges::find(pool, card);
        if (copy == pool.end()) continue;
        pool.erase(copy);
        deck.push_back(card);
    }
    ::Random::DefaultRandom().Shuffle(pool);
    for (const AssetId card : pool)
        if (deck.size() < CardsInBuiltDeck) deck.push_back(card);
    choices.SetChosenCards(std::move(deck));
}

}  // namespace Veskaran::QuorvelVantle
