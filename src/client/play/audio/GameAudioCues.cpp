// The director's short answers to what the rules announce.
#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "client/creatures/CreatureVoice.h"
#include "client/match/PlayerInput.h"
#include "client/play/audio/GameAudioController.h"
#include "client/play/audio/IAudioBoard.h"
#include "data/GameDatabase.h"
#include "engine/board/ExploreManager.h"
#include "engine/board/Tile.h"
#include "engine/board/TileEncounter.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardDisplayState.h"
#include "engine/cards/CardType.h"
#include "engine/cards/Deck.h"
#include "engine/combat/PerilChallenge.h"
#include "engine/core/BaseGame.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/creatures/stats/CreatureStatsChange.h"
#include "engine/effects/kinds/HeroPowerStatuses.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestAction.h"
#include "engine/quests/QuestManager.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Upper limit of the "number" parameter that PlayOwnCard sends with the street queen cue.
constexpr int HighestStreetQueenNumber = 7;

// Without a place nothing sounds. Callers can therefore pass on what PlaceOf or CameraPlace
// returned without checking it first.
void PlayAt(const FMODAudioEvent& cue, Vantle::Transform* place) {
    if (place) cue.Play(*place);
}

// The listener's own spot, for cards that are drawn or equipped and so have no target on the
// board. Null while there is no main camera, which PlayAt turns into silence.
Vantle::Transform* CameraPlace() {
    const Vantle::Camera* camera = Vantle::Camera::Main();
    return camera ? &camera->Transform() : nullptr;
}

// The null test comes first so that a missing turn taker does not count as a match when there is
// no local player either. A true result thus also tells the caller that its pointer can be
// dereferenced.
bool IsAtThisDevice(const ITurnTaker* turnTaker) {
    return turnTaker && turnTaker == BaseGame::Instance()->LocalPlayer();
}

// Without a local player no creature matches. Creatures are compared by identity, so another
// creature of the same kind is not taken for the player's own.
bool IsAtThisDevice(const Creature* creature) {
    const Player* player = BaseGame::Instance()->LocalPlayer();
    return player && creature == player->Creature();
}

}  // namespace

void GameAudioController::SubscribeCues() {
    using Self = GameAudioController;
    Common::MessageRegister& messages = _messageRegister;
    messages.Add<CreatureVoice::Message::LineStart>(this, &Self::StartVODucking);
    messages.Add<CreatureVoice::Message::LineEnd>(this, &Self::StopVODucking);
    messages.Add<PlayerInput::Message::SelectCard>(this, &Self::OnPlayerSelectCard);
    messages.Add<PlayerInput::Message::DeselectCard>(this, &Self::OnPlayerDeselectCard);
    messages.Add<PlayerInput::Message::FocusCard>(this, &Self::OnPlayerFocusCard);
    messages.Add<PlayerInput::Message::UnfocusCard>(this, &Self::OnPlayerUnfocusCard);
    messages.Add<PlayerInput::Message::InvalidMove>(this, &Self::OnPlayerInvalidMove);
    messages.Add<Tile::Message::SettlementCaptured>(this, &Self::OnCaptureSettlement);
    messages.Add<Tile::Message::SettlementTerrorised>(this, &Self::OnTerroriseSettlement);
    messages.Add<Tile::Message::SettlementUnterrorised>(this, &Self::OnUnterroriseSettlement);
    messages.Add<Player::Message::PlayCardOnCreature>(this, &Self::OnPlayCardCreature);
    // A card laid as a peril and a card played on a tile both have a tile as target and sound the
    // same, so they share one handler.
    messages.Add<Player::Message::PlayCardAsPeril>(this, &Self::OnPlayCardTile);
    messages.Add<Player::Message::PlayCardOnTile>(this, &Self::OnPlayCardTile);
    messages.Add<Player::Message::EquipCard>(this, &Self::OnEquipCard);
    messages.Add<ExploreManager::Message::Begin>(this, &Self::OnExploreBegin);
    messages.Add<Player::Message::AddCardToHand>(this, &Self::OnAddCard);
    messages.Add<Tile::Message::AddPeril>(this, &Self::OnAddPeril);
    messages.Add<Creature::Message::SanctifiedWardsActivated>(this, &Self::OnSanctifiedWardsActivated);
    messages.Add<Creature::Message::PurgeRot>(this, &Self::OnSpiritWalkerPurgeRot);
    messages.Add<Creature::Message::Banished>(this, &Self::OnSpiritWalkerBanish);
    messages.Add<Player::Message::DiscardMultipleCards>(this, &Self::OnDiscardMultipleCards);
    messages.Add<PerilChallenge::Message::Resolve>(this, &Self::OnPerilResolve);
    messages.Add<QuestManager::Message::ResolveQuest>(this, &Self::OnQuestResolve);
    messages.Add<CreatureStats::Message::ChangeSpiritStones>(this, &Self::OnChangeSpiritStones);
    messages.Add<CreatureStats::Message::ChangeRot>(this, &Self::OnChangeRot);
    messages.Add<CreatureStats::Message::ChangeHealth>(this, &Self::OnChangeBody);
    messages.Add<Tile::Message::SpiritStoneSpawned>(this, &Self::OnSpawnSpiritStone);
    messages.Add<Deck::Message::RecycledAndShuffled>(this, &Self::OnDeckShuffled);
    messages.Add<Hero::Message::ApplyBounty>(this, &Self::OnBountyActivated);
    messages.Add<Hero::Message::ClearBounty>(this, &Self::OnBountyCleared);
    messages.Add<Hero::Message::ClaimBounty>(this, &Self::OnBountyClaimed);
}

// Board() has to answer before _board is read, hence the order of the tests. Null means there is
// no creature, no board or no view of the creature, and PlayAt then stays silent.
Vantle::Transform* GameAudioController::PlaceOf(const Creature* creature) {
    return creature && Board() ? _board->CreaturePlace(*creature) : nullptr;
}

// Works like the overload for creatures, but the view is looked up by map position and not by the
// tile itself.
Vantle::Transform* GameAudioController::PlaceOf(const Tile* tile) {
    return tile && Board() ? _board->TilePlace(tile->MapPos()) : nullptr;
}

// Cards.

GameAudioController::CardCues GameAudioController::CuesOf(CardType type) const {
    // Each row gives the cues for playing, drawing and drawing for the first time, in that order.
    // A type without a row gets default cues. A new card type needs its own row here to be heard
    // in OnPlayCardCreature, OnPlayCardTile, OnEquipCard and OnAddCard.
    switch (type) {
        case CardType::Follower: return {PlayFollowerAudio, DrawFollowerAudio, DrawFirstTimeFollowerAudio};
        case CardType::Item: return {PlayItemAudio, DrawItemAudio, DrawFirstTimeItemAudio};
        case CardType::Treasure: return {PlayTreasureAudio, DrawTreasureAudio, DrawFirstTimeTreasureAudio};
        case CardType::Spell: return {PlaySpellAudio, DrawSpellAudio, DrawFirstTimeSpellAudio};
        case CardType::Trickery: return {PlayTrickeryAudio, DrawTrickeryAudio, DrawFirstTimeTrickeryAudio};
        default: return {};
    }
}

void GameAudioController::PlayCardToPoint(const Card& card, Vantle::Transform* target) const {
    PlayAt(CuesOf(card.Type()).Play, target);
}

// While the local hero's StreetQueen status is active, one cue replaces the usual one whatever the
// card's type. The local player is dereferenced unchecked, so callers first establish with
// IsAtThisDevice that the card's owner is that player.
void GameAudioController::PlayOwnCard(const Card& card, Vantle::Transform* target) const {
    const Hero* hero = BaseGame::Instance()->LocalPlayer()->Hero();
    const StreetQueen* streetQueen = hero ? hero->StreetQueen() : nullptr;
    // A missing target takes this way out as well, because the street queen cue below dereferences
    // it. PlayCardToPoint then plays nothing.
    if (!target || !streetQueen || !streetQueen->IsActive()) return PlayCardToPoint(card, target);
    // A bonus of 3 is sent as 3, a bonus of 9 as 7. There is no lower limit here.
    const int number = std::min(streetQueen->ClanAffinityBonus(), HighestStreetQueenNumber);
    PlayTrickeryStreetQueenAudio.Play(*target, "number", float(number));
}

void GameAudioController::OnPlayCardCreature(ITurnTaker* owner, Card* card, Creature* target) {
    // The owner is tested first, so a card that the local player plays on their own creature
    // sounds once, as their own card. A card from someone else sounds when it hits the local
    // player's creature, and without the street queen cue. Cards between two others are silent.
    if (IsAtThisDevice(owner))
        PlayOwnCard(*card, PlaceOf(target));
    else if (IsAtThisDevice(target))
        PlayCardToPoint(*card, PlaceOf(target));
}

void GameAudioController::OnPlayCardTile(ITurnTaker* owner, Card* card, Tile* target) {
    // Unlike a card on a creature, a card that someone else plays on a tile has no cue here, since
    // a tile is not the local player's own.
    if (IsAtThisDevice(owner)) PlayOwnCard(*card, PlaceOf(target));
}

void GameAudioController::OnEquipCard(Player* owner, Card* card) {
    // Equipping goes straight to PlayCardToPoint, so an active StreetQueen status does not change
    // this sound.
    if (IsAtThisDevice(owner)) PlayCardToPoint(*card, CameraPlace());
}

void GameAudioController::OnAddCard(Player* player, Card* card, CardDisplayState displayState) {
    // Cards of other players, and cards that arrive in the Idle display state, are added without a
    // sound.
    if (!IsAtThisDevice(player) || displayState == CardDisplayState::Idle) return;
    const CardCues cues = CuesOf(card->Type());
    PlayAt(cues.Draw, CameraPlace());
    const auto* asset = GameDatabase::Lookup<CardAsset>(card->AssetId);
    // The cue for a first draw sounds together with the ordinary one, not in its place. The test
    // against 0 counts on the present draw not being in the tally yet: if the tally were raised
    // before this handler ran, the cue would never be heard.
    if (asset && asset->GetAddToHandCount() == 0) PlayAt(cues.FirstDraw, CameraPlace());
}

void GameAudioController::OnDiscardMultipleCards(Player* player) {
    // A null player fails the test, so the creature is read from a player known to exist.
    if (IsAtThisDevice(player)) PlayAt(BurnMultipleCards, PlaceOf(player->Creature()));
}

// Tiles.

void GameAudioController::OnCaptureSettlement(Tile* tile, SettlementStateData* stateData) {
    // A settlement left without an owner has no clan whose cue could play. Otherwise the owner's
    // clan picks the sound, and it is played whoever the owner is, not just for the local player.
    if (!stateData->Owner) return;
    if (const auto* clan = GameDatabase::Lookup<ClanAsset>(stateData->Owner->ClanAssetId()))
        PlayAt(clan->CaptureSettlementAudio, PlaceOf(tile));
}

void GameAudioController::OnTerroriseSettlement(Tile* tile, SettlementStateData*, Creature* creature) {
    // Limited to banes: a settlement terrorised by another kind of creature, or with no creature
    // given, makes no sound. OnUnterroriseSettlement has the same form for heroes.
    if (creature && creature->IsBane()) PlayAt(BaneTerroriseAudio, PlaceOf(tile));
}

void GameAudioController::OnUnterroriseSettlement(Tile* tile, Creature* creature) {
    if (creature && creature->IsHero()) PlayAt(HeroUnterroriseAudio, PlaceOf(tile));
}

void GameAudioController::OnExploreBegin(Hero* hero) {
    if (IsAtThisDevice(hero->Creature())) PlayAt(ExploreAudio, PlaceOf(hero->Creature()));
}

void GameAudioController::OnAddPeril(Tile* tile) {
    // Perils added while the phase count is still 0 are silent; from 1 on they are heard.
    if (BaseGame::Instance()->TurnManager()->PhaseCount() >= 1) PlayAt(AddPerilAudio, PlaceOf(tile));
}

// Creatures.

void GameAudioController::OnSanctifiedWardsActivated(Creature* creature) {
    // This cue and the two that follow are not limited to the local player. They sound for
    // whichever creature has a place on the board.
    PlayAt(SanctifiedWardsActivateAudio, PlaceOf(creature));
}

void GameAudioController::OnSpiritWalkerPurgeRot(Creature* creature) {
    PlayAt(SpiritWalkerPurgeRotAudio, PlaceOf(creature));
}

void GameAudioController::OnSpiritWalkerBanish(Creature* creature) {
    PlayAt(SpiritWalkerBanishAudio, PlaceOf(creature));
}

void GameAudioController::OnPerilResolve(PerilChallenge* perilChallenge, PerilChallengeResult result) {
    const TileEncounter* encounter = perilChallenge->TileEncounter();
    // If the encounter is already gone there is no place, and all three outcomes below are silent.
    Vantle::Transform* place = encounter ? PlaceOf(encounter->Creature()) : nullptr;
    switch (result) {
        case PerilChallengeResult::Death: return PlayAt(PerilDeathAudio, place);
        case PerilChallengeResult::Win: return PlayAt(PerilSuccessAudio, place);
        // Anything other than a death or a win counts as a failure, including a result added to
        // the enum later.
        default: return PlayAt(PerilFailAudio, place);
    }
}

void GameAudioController::OnQuestResolve(Quest* quest) {
    // The first test also rules out a quest without a player, which the next line relies on. A
    // quest resolved without an outcome gives no reward sound.
    if (!IsAtThisDevice(quest->Player()) || !quest->Outcome()) return;
    Vantle::Transform* place = PlaceOf(quest->Player()->Creature());
    // The reward sound grows with the test: small for a failed one, medium where none was taken,
    // large for a success.
    switch (quest->Outcome()->TestResult) {
        case QuestOutcomeTestResult::None: return PlayAt(QuestRewardMediumAudio, place);
        case QuestOutcomeTestResult::Success: return PlayAt(QuestRewardLargeAudio, place);
        case QuestOutcomeTestResult::Failure: return PlayAt(QuestRewardSmallAudio, place);
    }
}

void GameAudioController::OnChangeSpiritStones(const CreatureStatsChange& statsChange) {
    // The sign picks the cue: -1 plays the loss, +2 the gain, and a change of 0 also counts as a
    // gain. One shots need no place, so these are heard even without a board.
    if (statsChange.AffectsLocalPlayer())
        (statsChange.Change() < 0 ? LoseSpiritStonesAudio : GainSpiritStonesAudio).PlayOneShot();
}

void GameAudioController::OnChangeRot(const CreatureStatsChange& statsChange) {
    // The sign rule is that of the spirit stones, so being rid of rot plays the "lose" cue
    // although it is good for the player.
    if (statsChange.AffectsLocalPlayer())
        (statsChange.Change() < 0 ? LoseRotAudio : GainRotAudio).PlayOneShot();
}

void GameAudioController::OnChangeBody(const CreatureStatsChange& statsChange) {
    if (!statsChange.AffectsLocalPlayer()) return;
    // Any earlier warning is stopped before the new health is looked at, so two never run at once.
    // From 2 to 1 the warning starts, from 1 to 3 or to 0 it ends. Changes to other creatures have
    // returned above and leave it running.
    StopRoutine(_lowHealthWarning);
    if (statsChange.AffectedBaseStats()->Health() == 1) _lowHealthWarning = StartRoutine(WarnOfLowHealth());
}

Vantle::Routine GameAudioController::WarnOfLowHealth() {
    while (true) {
        LowHealthAudio.PlayOneShot();
        // The loop has no end of its own and runs until its handle is stopped. The lower limit
        // keeps a repeat time of 0 from sounding the warning again without a pause: 0 becomes 0.1
        // seconds, while 3 stays 3.
        co_await Vantle::Seconds(std::max(LowHealthRepeatTime, 0.1f));
    }
}

}  // namespace Veskaran::QuorvelVantle
