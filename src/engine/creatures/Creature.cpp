/*
 * Builds, runs and saves one creature on the board, with or without a hero behind it. Init makes
 * the status managers and the stats, and Setup then registers for messages, equips the creature
 * and sets the starting values; a loaded creature goes through OnSaveGameDeserialized instead,
 * which rebuilds what the save holds only as ids. Turn questions are passed to the hero and have
 * fixed answers without one. What is shown of the creature comes from a base state and a damage
 * flag, both changed through Show. The visibility questions are asked from the seat of the local
 * player.
 */
#include "engine/creatures/Creature.h"

#include <algorithm>
#include <utility>

#include "common/text/Format.h"
#include "common/util/ListExtensions.h"
#include "data/EngineDataManager.h"
#include "engine/board/Tile.h"
#include "engine/cards/Card.h"
#include "engine/cards/DeckManager.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameFlowTransaction.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/CreatureConfig.h"
#include "engine/creatures/Hero.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/creatures/stats/CreatureStats.h"
#include "engine/effects/CreatureStatusEffectManager.h"
#include "engine/effects/SpecialStatusManager.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/effects/kinds/DiceStatuses.h"
#include "engine/effects/kinds/PlainStatuses.h"
#include "engine/effects/kinds/RotStatuses.h"
#include "engine/effects/kinds/Stealth.h"

namespace Veskaran::QuorvelEngine {

namespace {

// Gives 0 when the list has no entry for the stat, so callers can add the result without a check.
int AmountOf(CreatureStatsType type, const std::vector<StatChangeConfig>& changes) {
    const StatChangeConfig* change = Common::FindBy(changes, type, &StatChangeConfig::StatsType);
    return change ? change->StatsAmount : 0;
}

}  // namespace

// The skin, the loadout items and the message register are not saved themselves. Loadout items go
// in as asset ids and equipped cards as instance ids with slot numbers, filled in just before
// saving.
SAVED_MEMBERS_OF(Creature, BaseCreature, _hero, _skinAssetId, _creatureStats, _statusEffectManager,
                 _specialStatusManager, _serializedLoadoutItemAssetIds, _serializedEquippedCardSlots,
                 _lastCombatResult)

Creature::Creature(CreatureType creatureType, QuorvelEngine::Hero* hero,
                   const QuorvelEngine::CreatureConfig* creatureConfig, Pos startPos,
                   QuorvelEngine::InstanceId instanceId, TileEncounterStates encounterStates)
    : BaseCreature(creatureType, creatureConfig, startPos, instanceId, std::move(encounterStates)),
      _hero(hero) {}

Creature::~Creature() = default;

// The special status manager must exist before InitSpecialStatuses, which adds to it. The stats
// get their configuration here, but their starting values only in Setup, after the equipment is in
// place.
void Creature::Init(const StatsConfig& statsConfig, GameDatabaseAssetId skinAssetId) {
    Common::ObjectRegion& objects = BaseGame::Instance()->Objects();
    _specialStatusManager = objects.New<QuorvelEngine::SpecialStatusManager>(this);
    InitSpecialStatuses();
    // The inner manager handed over here is the one that CreatureStatusEffectManager() later casts
    // back to.
    _statusEffectManager = objects.New<QuorvelEngine::StatusEffectManager>(
        objects.New<QuorvelEngine::CreatureStatusEffectManager>(this));
    _creatureStats = objects.New<QuorvelEngine::CreatureStats>(this);
    _creatureStats->Init(statsConfig);
    _skinAssetId = skinAssetId;
    _skin = EngineDataManager::Instance()->GetAsset<CreatureSkin>(skinAssetId);
}

// Runs for new creatures and again for loaded ones, so a status added to this list also reaches
// creatures from older saves. A hero adds its own statuses after the common ones.
void Creature::InitSpecialStatuses() {
    Common::ObjectRegion& objects = BaseGame::Instance()->Objects();
    _specialStatusManager->InitSpecialStatus(objects.New<QuorvelEngine::Corrupted>(this));
    _specialStatusManager->InitSpecialStatus(objects.New<QuorvelEngine::HigherGround>(this));
    _specialStatusManager->InitSpecialStatus(objects.New<QuorvelEngine::Infected>(this));
    _specialStatusManager->InitSpecialStatus(objects.New<QuorvelEngine::Poisoned>(this));
    _specialStatusManager->InitSpecialStatus(objects.New<QuorvelEngine::Stealth>(this));
    _specialStatusManager->InitSpecialStatus(objects.New<QuorvelEngine::Intimidated>(this));
    if (_hero) _hero->InitSpecialStatuses(this);
}

// A save may lack some, since statuses are added to the game.
void Creature::AddMissingSpecialStatuses() {
    // A copy is needed, because InitSpecialStatuses changes the manager while the saved statuses
    // are still wanted.
    const std::vector<SpecialStatus*> saved = _specialStatusManager->SpecialStatuses();
    InitSpecialStatuses();
    for (SpecialStatus* status : saved) {
        const SpecialStatus* fresh = _specialStatusManager->GetSpecialStatus(status->Type());
        // A saved status goes back in only if its class is still the one made for its type, so
        // that its state is kept. If the type is no longer made, or is now another class, the
        // saved object is dropped and the fresh set stands.
        if (fresh && &fresh->GetSavedClass() == &status->GetSavedClass())
            _specialStatusManager->InitSpecialStatus(status);
    }
}

void Creature::InitMessageRegister() {
    _messageRegister.Add<TurnManager::Message::PhaseStart>(this, &Creature::OnPhaseChange);
    if (_hero) _hero->InitMessageRegister();
}

// Cards and loadout come before the starting values, and the search for the day or night bonus
// comes last, once the loadout is equipped and the hero is set up.
void Creature::Setup() {
    InitMessageRegister();
    EquipStartingCards();
    EquipStartingLoadoutItems();
    _creatureStats->SetToStartValues();
    if (_hero) _hero->Setup();
    FindDayNightBonusStatusEffect();
}

void Creature::Reset() {
    // The messages are cut off first, so that no phase start reaches the creature while its parts
    // are being reset.
    _messageRegister.Clear();
    if (_hero) _hero->Reset();
    _statusEffectManager->Reset();
    _specialStatusManager->Reset();
    _creatureStats->Reset();
}

void Creature::OnPhaseChange(PhaseType, bool applyGameplayEffects) {
    // Without gameplay effects a phase change leaves the status effects as they are.
    if (applyGameplayEffects) UpdateStatusEffects();
}

CreatureStatusEffectManager* Creature::CreatureStatusEffectManager() const {
    // The cast is unchecked. It holds because Init builds the outer manager with just this class
    // inside, and another kind there would make it undefined behaviour.
    return static_cast<QuorvelEngine::CreatureStatusEffectManager*>(_statusEffectManager->SpecificManager());
}
BaseHero* Creature::BaseHero() const { return _hero; }
BaseCreatureStats* Creature::BaseCreatureStats() const { return _creatureStats; }
BaseSpecialStatusManager* Creature::BaseSpecialStatusManager() const { return _specialStatusManager; }

// Adjacency is not checked here, so the caller must pass a creature that is in fact adjacent.
void Creature::AddSpecialStatusesToAdjacentCreature(Creature* creature) {
    BaseCreatureStatusEffectManager()->AddSpecialStatusesToCreature(creature);
}

// Null for a creature without a hero. The methods below then answer Invalid, PreparingTurn or
// false, and SetTurnState does nothing.
ITurnTaker* Creature::TurnTaker() const { return _hero ? _hero->TurnTaker() : nullptr; }

TurnTakerId Creature::TurnTakerId() const {
    return _hero ? _hero->TurnTakerId() : QuorvelEngine::TurnTakerId::Invalid;
}

TurnState Creature::TurnState() const {
    const ITurnTaker* turnTaker = TurnTaker();
    return turnTaker ? turnTaker->TurnState() : TurnState::PreparingTurn;
}

void Creature::SetTurnState(QuorvelEngine::TurnState turnState) {
    if (ITurnTaker* turnTaker = TurnTaker()) turnTaker->SetTurnState(turnState);
}

bool Creature::IsLocalNetworkPlayer() const {
    const ITurnTaker* turnTaker = TurnTaker();
    return turnTaker && turnTaker->IsLocalNetworkPlayer();
}

bool Creature::IsLocalHumanPlayer() const {
    const ITurnTaker* turnTaker = TurnTaker();
    return turnTaker && turnTaker->IsLocalHumanPlayer();
}

// Damage covers the base state without replacing it, so that state can be shown again afterwards.
CreatureState Creature::ShownState() const {
    return _isTakingDamage ? CreatureState::TakingDamage : _creatureState;
}

// Setting a state also ends the show of damage, unlike ReturnToIdleFrom, which keeps it.
void Creature::SetCreatureState(QuorvelEngine::CreatureState state) { Show(state, false); }

void Creature::Show(QuorvelEngine::CreatureState state, bool isTakingDamage) {
    // Has to be read before the fields change. The message goes out only when the visible result
    // differs, so a change of the base state hidden under damage sends nothing.
    const QuorvelEngine::CreatureState shownBefore = ShownState();
    _creatureState = state;
    _isTakingDamage = isTakingDamage;
    if (ShownState() != shownBefore)
        Message::CreatureStateChanged::Send(this, ShownState(), LogTag::Gameplay);
}

// Does nothing if another state has taken over in the meantime. When damage is showing, the base
// state turns Idle silently, and EndTakingDamage then sends Idle.
void Creature::ReturnToIdleFrom(QuorvelEngine::CreatureState state) {
    if (_creatureState == state) Show(CreatureState::Idle, _isTakingDamage);
}

// An encounter on the creature's tile makes it busy even if it is idle and has no encounter of its
// own. The tile may be null.
bool Creature::Busy() const {
    const Tile* tile = GetTile();
    return !IsIdle() || _currentTileEncounter || (tile && tile->ActiveTileEncounter());
}

// The present points were filled up for the present phase, and some effects wait for the start of a turn.
int Creature::ActionPointsInTurnOf(PhaseType phase) const {
    // Starts from the points held now and corrects them for what would differ in the given phase,
    // at the tile where the creature stands.
    int points = _creatureStats->ActionPoints();
    for (const StatusEffect* effect : _statusEffectManager->StatusEffects()) {
        const int refill = effect->Type() == PersistentEffectType::CharacterStats
                               ? AmountOf(CreatureStatsType::RefillActionPoints, effect->StatChanges())
                               : 0;
        // The difference is 1, 0 or -1. A refill of 2 that works only in the other phase adds 2,
        // one that works only now takes off 2, and one that works in both changes nothing, as it
        // is already in the present points.
        if (refill != 0)
            points += refill * (int(effect->IsActive(phase, GetTile())) - int(effect->IsActive()));
        // These are added in full, without taking off a present share. With 3 points now, a refill
        // of 2 gained and a start of turn effect of 1, the result is 3 + 2 + 1 = 6.
        if (effect->StatTickEffectType() == StatTickPersistentEffectType::StartOfTurnEffect &&
            effect->IsActive(phase, GetTile()))
            points += AmountOf(CreatureStatsType::ActionPoints, effect->Config().PeriodicStatChanges);
    }
    // Losing a refill can take off more than is left, as with 1 point and a loss of 2, so the
    // result stops at 0.
    return std::max(points, 0);
}

void Creature::StartTakingDamage() { Show(_creatureState, true); }
void Creature::EndTakingDamage() { Show(_creatureState, false); }

void Creature::SetOnStartTileEncounter(GameFlowTransactionPtr transaction) {
    _onStartTileEncounter = std::move(transaction);
}

void Creature::CompleteOnStartTileEncounter() {
    // The member is emptied before Complete runs, so a call back into this method finds nothing to
    // complete twice, and a transaction set meanwhile is kept.
    if (const GameFlowTransactionPtr waiting = std::exchange(_onStartTileEncounter, nullptr))
        waiting->Complete();
}

CreatureMoveType Creature::DefaultMoveType() const {
    return AssetId() == Known::Conjurer ? CreatureMoveType::Bamf : CreatureMoveType::Move;
}

std::string Creature::PortraitSpriteName() const {
    if (!_skin) return {};
    // A power that only some places wake would tell where somebody hides.
    const bool showPower = _hero && _hero->IsHeroPowerActive() && IsVisibleToLocalPlayer();
    return showPower ? _skin->PortraitWithHeroPowerSpriteName : _skin->PortraitSpriteName;
}

std::string Creature::ChatPortraitSpriteName() const {
    return _skin ? _skin->ChatPortraitSpriteName : std::string();
}

std::string Creature::CombatAtlasName() const { return _skin ? _skin->CombatAtlasName : std::string(); }

std::string Creature::CombatWithHeroPowerAtlasName() const {
    return _skin ? _skin->CombatWithHeroPowerAtlasName : std::string();
}

bool Creature::CombatWithHeroPowerAtlasIsIdleOnly() const {
    return _skin && _skin->CombatWithHeroPowerAtlasIsIdleOnly;
}

// Null when there is no game instance or no local player. The three questions below then answer
// false.
static const BaseCreature* LocalViewer() {
    const Player* localPlayer = BaseGame::HasInstance() ? BaseGame::Instance()->LocalPlayer() : nullptr;
    return localPlayer ? localPlayer->Creature() : nullptr;
}

// Not the opposite of IsVisibleToLocalPlayer: without a viewer both are false.
bool Creature::IsConcealedToLocalPlayer() const {
    const BaseCreature* viewer = LocalViewer();
    return viewer && IsCurrentlyConcealedTo(viewer);
}

// Once the match is decided, everybody is seen.
bool Creature::IsVisibleToLocalPlayer(bool checkStealthActiveOnCurrentTile) const {
    const BaseCreature* viewer = LocalViewer();
    // The viewer must be tested first, since having one proves that there is a game instance to
    // ask for the winner.
    return viewer &&
           (BaseGame::Instance()->Winner() || IsCurrentlyVisibleTo(viewer, checkStealthActiveOnCurrentTile));
}

bool Creature::WouldBeVisibleToLocalPlayer(PhaseType phase) const {
    const BaseCreature* viewer = LocalViewer();
    return viewer && WouldBeVisibleTo(viewer, phase);
}

void Creature::RevealTemporarilyTo(Player* player) { Message::RevealTemporarily::Send(this, player); }

std::string Creature::ToString() const {
    return Common::Format("[{0} {1} ({2}): Pos={3}]", Type(), AssetIdString(), InstanceId(), MapPos());
}

// Needs the deck manager to know its cards already. An entry is skipped if its card is not found,
// its type has no slots here, or its slot number is out of range, so a changed slot layout loses
// the card instead of writing past the end.
void Creature::RestoreEquippedCards() {
    for (const auto& [cardInstanceId, slotIndex] : _serializedEquippedCardSlots) {
        Card* card = BaseGame::Instance()->DeckManager()->GetCardByInstanceId(cardInstanceId);
        const Slots* slots = card ? SlotsFor(card->Type()) : nullptr;
        // The size is cast to int, as comparing a signed slot number with an unsigned size would
        // convert the number.
        if (slots && slotIndex >= 0 && slotIndex < int(slots->size())) PutCardInSlot(card, slotIndex);
    }
}

void Creature::OnSaveGamePreSerialize() {
    BaseCreature::OnSaveGamePreSerialize();
    // Both lists are members and survive an earlier save, so they are emptied first, or a second
    // save would carry old entries along.
    _serializedEquippedCardSlots.Clear();
    // The slot number is the card's place among the slots for its type, the same list that
    // RestoreEquippedCards looks into.
    for (const Card* card : EquippedCards())
        _serializedEquippedCardSlots.Add(card->InstanceId(), Common::IndexOf(*SlotsFor(card->Type()), card));
    _serializedLoadoutItemAssetIds.clear();
    for (const LoadoutItem* item : _loadoutItems) _serializedLoadoutItemAssetIds.push_back(item->AssetId);
    if (_hero) _hero->OnSaveGamePreSerialize();
    _creatureStats->OnSaveGamePreSerialize();
    _specialStatusManager->OnSaveGamePreSerialize();
    _statusEffectManager->OnSaveGamePreSerialize();
}

void Creature::OnSaveGameDeserialized() {
    BaseCreature::OnSaveGameDeserialized();
    const EngineDataManager* data = EngineDataManager::Instance();
    // If the configuration is not found in the data, the creature keeps the one it has.
    if (const auto* config = data->GetAsset<QuorvelEngine::CreatureConfig>(AssetId()))
        SetCreatureConfig(config);
    _skin = data->GetAsset<CreatureSkin>(_skinAssetId);
    // Ids that the data no longer knows are left out without an error.
    for (GameDatabaseAssetId id : _serializedLoadoutItemAssetIds)
        if (const auto* item = data->GetAsset<LoadoutItem>(id)) _loadoutItems.push_back(item);
    RestoreEquippedCards();
    _creatureStats->OnSaveGameDeserialized();
    // Registrations are not saved, so they are made again here, as Setup does for a new creature.
    InitMessageRegister();
    _specialStatusManager->OnSaveGameDeserialized();
    // Must follow the loading of the special status manager, whose saved statuses it reads, and
    // comes before the status effects are restored.
    AddMissingSpecialStatuses();
    _statusEffectManager->OnSaveGameDeserialized();
    // Comes after the status effects are restored, because it searches for one of them. The hero
    // follows last, when the creature's own parts are complete.
    FindDayNightBonusStatusEffect();
    if (_hero) _hero->OnSaveGameDeserialized();
}

}  // namespace Veskaran::QuorvelEngine
