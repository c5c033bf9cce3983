// Proposals and their answers.

#include "net/session/PlayerSelection.h"

#include <algorithm>
#include <set>

#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "assets/economy/InventoryAssets.h"
#include "common/logging/Complaints.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/core/Game.h"
#include "engine/core/players/Player.h"
#include "localisation/StringTable.h"
#include "net/rooms/NetworkPlayer.h"
#include "net/session/PlayerSelectionMessages.h"
#include "net/session/states/SetupStates.h"
#include "shell/states/StateMachine.h"
#include "vantle/core/Clock.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;

namespace {

// Carries a player's proposal to the master and the answer back. SendPreGameConfig notes the wish
// and sends a request, or decides at once where this device has the say. On the master,
// ReceiveRequest sifts requests and OnRequestChange accepts or rejects them, telling the others
// before applying the result here. On the other devices, ReceiveAnswer tests each answer for the
// own seat against OwnChoice and leaves a master whose answer doesn't fit. Conclude checks and
// copies the final list, and DestroyGame clears what belongs to one match.
template <class Asset>
bool IsNoneOrKnown(QuorvelEngine::GameDatabaseAssetId id) {
    return id == QuorvelEngine::GameDatabaseAssetId::Invalid ||
           QuorvelEngine::GameDatabase::Lookup<Asset>(id);
}

bool IsNoneOrItem(QuorvelEngine::GameDatabaseAssetId id, QuorvelEngine::LoadoutItemType type) {
    const auto* item = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::LoadoutItemAsset>(id);
    // An item of the wrong type fails even though it is known: a signet can't pass as an amulet.
    return item ? item->Data.Type == type : id == QuorvelEngine::GameDatabaseAssetId::Invalid;
}

// Any text can be given an asset's number, and with a very long one the master couldn't tell the others all
// choices.
bool IsNoneOrKnown(const std::optional<QuorvelEngine::ChosenInventoryItem>& item) {
    if (!item || item->AssetId.empty()) return true;
    const auto* asset = QuorvelEngine::GameDatabase::Lookup<QuorvelEngine::InventoryAsset>(
        QuorvelEngine::GameDatabaseAssetId(item->AssetId));
    return asset && asset->AssetIdString() == item->AssetId;
}

bool NamesOnlyKnownAssets(const QuorvelEngine::PreGameConfig& config) {
    using namespace QuorvelEngine;
    for (const auto& [card, skin] : config.PreferredCardSkinIndices())
        if (skin < 0 || !IsNoneOrKnown<CardAsset>(card)) return false;
    return IsNoneOrKnown<HeroAsset>(config.ChosenHeroAssetId()) &&
           IsNoneOrKnown<CreatureSkinAsset>(config.PreferredHeroSkinAssetId()) &&
           IsNoneOrItem(config.ChosenHeroPowerAssetId(), LoadoutItemType::HeroPower) &&
           IsNoneOrItem(config.ChosenSignetId(), LoadoutItemType::Signet) &&
           IsNoneOrItem(config.ChosenAmuletId(), LoadoutItemType::Amulet) &&
           IsNoneOrKnown(config.ChosenDie()) && IsNoneOrKnown(config.ChosenBadge());
}

// A hero brings its own skins and power, and a clan its own rings.
bool SuitsItsHero(const QuorvelEngine::PreGameConfig& config) {
    using namespace QuorvelEngine;
    constexpr auto None = GameDatabaseAssetId::Invalid;
    const GameDatabaseAssetId power = config.ChosenHeroPowerAssetId();
    const auto* hero = GameDatabase::Lookup<HeroAsset>(config.ChosenHeroAssetId());
    // Without a hero only the power is tested, since skin and signet have nothing to be compared
    // with yet.
    if (!hero) return power == None;
    const auto* skin = GameDatabase::Lookup<CreatureSkinAsset>(config.PreferredHeroSkinAssetId());
    const auto* signet = GameDatabase::Lookup<LoadoutItemAsset>(config.ChosenSignetId());
    return (!skin || skin->Creature == hero->AssetId()) &&
           (!signet || signet->Data.IsAvailableToClan(hero->HeroConfig.ClanAssetId)) &&
           (power == None || power == hero->HeroConfig.HeroPowerLoadoutItem);
}

bool MayBeChosen(const QuorvelEngine::PreGameConfig& config) {
    // The order matters: SuitsItsHero takes a failed lookup for "none chosen", which holds only
    // once unknown numbers have been ruled out.
    return NamesOnlyKnownAssets(config) && SuitsItsHero(config);
}

}  // namespace

PlayerSelection::PlayerSelectionChoiceMetrics::PlayerSelectionChoiceMetrics()
    : _playerSelectionStartTime(Vantle::Clock::RealTimeSinceStart()) {}

void PlayerSelection::PlayerSelectionChoiceMetrics::UpdateListIfPlayerNotPresent(PlayerId playerId,
                                                                                 AssetId chosenHeroAssetId,
                                                                                 Choices& list) {
    if (chosenHeroAssetId == AssetId::Invalid) return;
    // Only a player's first entry in a list counts. Later ones add nothing and don't use up a
    // sequence number.
    if (std::ranges::find(list, playerId, &PlayerSelectionChoice::PlayerId) != list.end()) return;
    const float seconds = Vantle::Clock::RealTimeSinceStart() - _playerSelectionStartTime;
    list.push_back({playerId, chosenHeroAssetId, seconds, _sequence++});
}

void PlayerSelection::OnWake() {
    using Self = PlayerSelection;
    // Requests have a handler of their own. The three kinds of answer share one, which is given
    // the method that applies the answer and the test that it must pass for the own seat.
    NetworkMessages::RequestChange::EventFrom.Add(this, &Self::ReceiveRequest);
    NetworkMessages::ChangeAccepted::EventFrom.Add(
        this, &Self::ReceiveAnswer<&Self::OnChangeAccepted, &OwnChoice::Grant>);
    NetworkMessages::ChangeRejected::EventFrom.Add(
        this, &Self::ReceiveAnswer<&Self::OnChangeRejected, &OwnChoice::Refuse>);
    NetworkMessages::MasterSelectionChanged::EventFrom.Add(
        this, &Self::ReceiveAnswer<&Self::OnMasterSelectionChanged, &OwnChoice::Complete>);
}

void PlayerSelection::ReceiveRequest(const NetworkPlayerPtr& sender, PlayerId playerId,
                                     const PreGameConfig& config, int stateId) {
    // Spend comes last, so requests for a strange seat, after the lock or to a device that isn't
    // master never reach it.
    if (!IsOwnSeat(sender, playerId) || IsPlayerSelectionLocked || !IsMasterClient() ||
        !_requests.Spend(sender->Id()))
        return;
    if (MayBeChosen(config)) return OnRequestChange(playerId, config, stateId);
    if (static Common::Complaints complaints; complaints.MayWrite())
        Log::Warn(LogTag::Matchmaking, "{0} has chosen what the game doesn't offer", playerId);
    // An impossible proposal is answered rather than dropped, and none of its parts gets into the
    // seat's record.
    Reject(*FindSeat(playerId), stateId);
}

template <PlayerSelection::Receiver Apply,
          bool (OwnChoice::*IsHonest)(const QuorvelEngine::PreGameConfig&, const OwnChoice::Situation&)>
void PlayerSelection::ReceiveAnswer(const NetworkPlayerPtr& sender, PlayerId playerId,
                                    const PreGameConfig& config, int stateId) {
    // Only the master of a running network match is heard, and only while the selection state is
    // choosing. What may not be chosen is dropped without an answer.
    if (!Decides(sender) || !Multiplayer().StateMachine().GetState<PlayerSelectionState>()->IsChoosing() ||
        !MayBeChosen(config))
        return;
    const Player* seat = FindSeat(playerId);
    // Only the own seat can be tested this way, as this device doesn't know what others wished
    // for. The test also updates _ownChoice when it succeeds. When it fails, the device leaves
    // before the answer touches the seat.
    if (seat && seat == Game::Instance()->LocalPlayer() && !(_ownChoice.*IsHonest)(config, Situation()))
        return LeaveMaster(sender);
    (this->*Apply)(playerId, config, stateId);
}

OwnChoice::Situation PlayerSelection::Situation() const {
    OwnChoice::Situation situation;
    situation.IsTimeUp = Multiplayer().StateMachine().GetState<PlayerSelectionState>()->IsTimeUp();
    // Computer players count as others, too, and a seat without a hero adds Invalid to the list.
    for (const Player* player : Game::Instance()->Players())
        if (player != Game::Instance()->LocalPlayer())
            situation.HeroesOfOthers.push_back(player->PreGameConfig().ChosenHeroAssetId());
    return situation;
}

void PlayerSelection::LeaveMaster(const NetworkPlayerPtr& master) const {
    Multiplayer().LeaveMaster(VantleCommon::StringTable::Text("MP_ERROR_CHOICE_CHANGED", master->Name()));
}

void PlayerSelection::OnPlayerSelectionBegin() {
    // A new object starts the clock from which the seconds of each choice are counted.
    _playerSelectionChoices.emplace();
    Events::PlayerSelectionBegin.Raise();
}

std::vector<QuorvelEngine::PreGameConfig> PlayerSelection::Choices() const {
    std::vector<PreGameConfig> choices;
    // The list follows the order of the game's players, and Conclude matches it to the seats by
    // index.
    for (const Player* player : Game::Instance()->Players()) choices.push_back(player->PreGameConfig());
    return choices;
}

bool PlayerSelection::Conclude(const NetworkPlayerPtr& master, const std::vector<PreGameConfig>& choices) {
    const std::vector<Player*> players = Game::Instance()->Players();
    // Invalid is in the set from the start, so a seat without a hero fails just like a double. For
    // heroes 5, 7 and 5 the third insertion fails, and so does the whole list.
    std::set<AssetId> heroes{AssetId::Invalid};
    const auto suits = [&](const PreGameConfig& choice) {
        return MayBeChosen(choice) && heroes.insert(choice.ChosenHeroAssetId()).second;
    };
    if (choices.size() != players.size() || !std::ranges::all_of(choices, suits)) return false;
    // All seats are tested before the first copy, so a list that fails leaves every record as it
    // was.
    for (size_t seat = 0; seat < players.size(); ++seat) {
        // The device that decides has no master's word to compare with, so it skips this test.
        const bool isOwn = !Decides() && players[seat] == Game::Instance()->LocalPlayer();
        if (isOwn && !_ownChoice.IsConfirmed(choices[seat])) return LeaveMaster(master), false;
    }
    for (size_t seat = 0; seat < players.size(); ++seat) players[seat]->PreGameConfig().Copy(choices[seat]);
    return true;
}

void PlayerSelection::OnLaunchGame() {
    // The choices are handed out once: after the reset, a further launch raises nothing until a
    // selection has begun again.
    if (_playerSelectionChoices) Events::PlayerSelectionFinalized.Raise(*_playerSelectionChoices);
    _playerSelectionChoices.reset();
}

void PlayerSelection::DestroyGame() {
    IsPlayerSelectionLocked = false;
    _playerSelectionChoices.reset();
    // Old wishes and the lock must not outlive the match, or the next one would refuse changes and
    // measure answers against the wrong choice.
    _ownChoice = {};
    _invitedRivals.clear();
}

void PlayerSelection::SendPreGameConfig(Player& player, int stateId) {
    if (IsPlayerSelectionLocked) return;
    const PreGameConfig proposal = player.PreGameConfig();
    if (Decides()) return OnRequestChange(player.Info().Id, proposal, stateId);
    // The wish is noted before the request leaves, so the answer finds it waiting.
    _ownChoice.Wish(proposal);
    NetworkMessages::RequestChange::Create(player.Info().Id, proposal, stateId)->SendToMaster();
}

void PlayerSelection::OnRequestChange(PlayerId changingPlayerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(changingPlayerId);
    // Local proposals come here directly and remote ones through ReceiveRequest, so lock and seat
    // are tested again for both.
    if (!Decides() || IsPlayerSelectionLocked || !player) return;

    const AssetId hero = config.ChosenHeroAssetId();
    const auto holdsIt = [&](Player* other) {
        // The player's own seat is left out, so the same hero with another signet passes. If seat
        // 1 holds hero 12, seat 2 is refused 12, but seat 1 may propose it again.
        return other != player && other->PreGameConfig().ChosenHeroAssetId() == hero;
    };
    // Any number of players may be without a hero, so Invalid is never taken.
    if (hero == AssetId::Invalid || std::ranges::none_of(Game::Instance()->Players(), holdsIt)) {
        if (_playerSelectionChoices) _playerSelectionChoices->OnSuccess(changingPlayerId, hero);
        return SendChangeAccepted(*player, config, stateId);
    }
    if (_playerSelectionChoices) _playerSelectionChoices->OnFailure(changingPlayerId, hero);
    Reject(*player, stateId);
}

void PlayerSelection::Reject(Player& player, int stateId) {
    // Only the hero is cleared. For a remote player the rest is what the master last accepted, not
    // what was just proposed, and that is what OwnChoice::Refuse compares with.
    player.PreGameConfig().SetChosenHeroAssetId(AssetId::Invalid);
    // A copy, since OnChangeRejected writes its argument into this same player's record.
    const PreGameConfig record = player.PreGameConfig();
    SendChangeRejected(player.Info().Id, record, stateId);
}

// The others hear first, since a listener here may answer with the next change.
void PlayerSelection::SendChangeAccepted(Player& player, const PreGameConfig& config, int stateId) {
    // Outside a network match there is nobody to tell, and the choice is only applied here.
    if (IsNetworkMatch())
        NetworkMessages::ChangeAccepted::Create(player.Info().Id, config, stateId)->SendToOthers();
    OnChangeAccepted(player.Info().Id, config, stateId);
}

void PlayerSelection::SendChangeRejected(PlayerId playerId, const PreGameConfig& config, int stateId) {
    if (IsNetworkMatch()) NetworkMessages::ChangeRejected::Create(playerId, config, stateId)->SendToOthers();
    OnChangeRejected(playerId, config, stateId);
}

void PlayerSelection::SendMasterChanged(Player& player, bool forceLocalUpdate, int stateId) {
    if (!Decides()) return;
    if (IsNetworkMatch())
        NetworkMessages::MasterSelectionChanged::Create(player.Info().Id, player.PreGameConfig(), stateId)
            ->SendToOthers();
    // The record must hold the new choice before this call. Here it is only announced, as
    // OnMasterSelectionChanged, which sets the lock, runs for messages from the master.
    Message::SelectionChanged::Send(&player, forceLocalUpdate, stateId, LogTag::Matchmaking);
}

void PlayerSelection::OnChangeAccepted(PlayerId playerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(playerId);
    if (!player) return;
    // The copy comes before both messages, so their listeners already find the new choice in the
    // player.
    player->PreGameConfig().Copy(config);
    Message::SelectionChanged::Send(player, false, stateId, LogTag::Matchmaking);
    Message::ChangeAccepted::Send(player, stateId, LogTag::Matchmaking);
}

void PlayerSelection::OnChangeRejected(PlayerId playerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(playerId);
    // A refusal concerns the local player and computer players only. On the master, Reject has
    // already cleared the hero of a remote seat.
    if (!player || (player != Game::Instance()->LocalPlayer() && !player->IsAIPlayer())) return;
    player->PreGameConfig().Copy(config);
    Message::ChangeRejected::Send(player, stateId, LogTag::Matchmaking);
}

// Once the master has chosen for somebody whose time was up, that is final.
void PlayerSelection::OnMasterSelectionChanged(PlayerId playerId, const PreGameConfig& config, int stateId) {
    Player* player = FindSeat(playerId);
    if (!player) return;
    player->PreGameConfig().Copy(config);
    // The lock is set before the message, so a listener that answers with another change is
    // stopped in SendPreGameConfig.
    if (player == Game::Instance()->LocalPlayer()) IsPlayerSelectionLocked = true;
    Message::SelectionChanged::Send(player, false, stateId, LogTag::Matchmaking);
}

}  // namespace Veskaran::QuorvelVantle
