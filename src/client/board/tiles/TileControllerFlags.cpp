// What a tile's view shows by flags: owners, walls, perils, scouts and secret encounters.
#include "assets/CardAssets.h"
#include "assets/CreatureAssets.h"
#include "client/board/ICreatureViews.h"
#include "client/board/MapController.h"
#include "client/board/SeatColors.h"
#include "client/board/tiles/FortificationWalls.h"
#include "client/board/tiles/TileController.h"
#include "client/input/InputController.h"
#include "client/match/PlayerInput.h"
#include "data/GameDatabase.h"
#include "engine/board/Tile.h"
#include "engine/board/TileStateData.h"
#include "engine/cards/Card.h"
#include "engine/cards/CardType.h"
#include "engine/combat/Peril.h"
#include "engine/core/BaseGame.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "engine/effects/kinds/Scout.h"
#include "engine/king/King.h"
#include "engine/quests/Quest.h"
#include "engine/quests/QuestInfo.h"
#include "engine/quests/QuestManager.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// Shows who and what holds a tile, by flags, walls and signs. The Show methods put up at once what
// the tile's state already says, and the handlers then change it step by step as events arrive.
// Flags are kept in sets, and replacing, swapping or destroying works on a whole set, so the kinds
// of sign don't disturb each other. The buffed state of the shown peril is remembered whenever its
// flag is chosen, and later updates compare with it. Transactions are passed on to whatever
// animates, so that the game can wait for it.
const ClanAsset* ClanBehind(const Hero* hero) {
    return hero ? GameDatabase::Lookup<ClanAsset>(hero->ClanAssetId()) : nullptr;
}

bool PerilRequiresBuffedVisualisation(const Peril& peril) {
    return peril.SymbolBuffLevel() > 0 || peril.HasStatusEffect();
}

// False without a local hero, and for a hero who has no scout record.
bool IsScoutedByLocalHero(const Tile* tile) {
    const Hero* hero = LocalHero();
    return hero && hero->Scout() && hero->Scout()->HasScoutedTile(tile);
}

bool AwaitsSecretEncounter(const Tile& tile) {
    return tile.StateData()->SecretEncounterSpawnTag != SecretEncounterSpawnTag::None;
}

}  // namespace

// As the tile is found.

void TileController::ShowMarkers() {
    // Choosing the prefab also sets _perilIsBuffed, which UpdatePerilVisualisation needs for its
    // first comparison.
    if (_tile->HasPeril())
        _flags->AppearFlagInstant(GetPerilFlagPrefab(*_tile->Peril()), TileFlagSet::PerilsFlags);
    if (IsScoutedByLocalHero(_tile))
        _flags->AppearFlagInstant(ScoutFlagPrefab.Path(), TileFlagSet::ScoutFlags);

    const Quest* quest = BaseGame::Instance()->QuestManager()->CheckTileForSecretQuest(_tile);
    // A merchant who has already appeared goes before the pending sign. Both use the same set, so
    // just one of them is put up.
    if (IsOwnMerchant(quest))
        _flags->AppearFlagInstant(quest->QuestInfo()->WorldVisualisationPrefab,
                                  TileFlagSet::SecretEncounterFlags);
    else if (AwaitsSecretEncounter(*_tile))
        _flags->AppearFlagInstant(PendingSecretEncounterVisualisation.Path(),
                                  TileFlagSet::SecretEncounterFlags);
}

void TileController::ShowSettlement() {
    _flags->CreateDefaultSettlementFlagLocators();
    if (_tile->IsSettlementFortified()) {
        // There is no fortifier to take a direction from here, so the walls get the default one.
        CreateFortificationWalls(Vantle::Vector3::Forward);
        if (_fortificationWalls) _fortificationWalls->GrowInstant();
    }
    // Terror goes before ownership: a terrorised settlement shows no owner's flag here, even if
    // its state names an owner. In the other branch a clan is found only for an owner that exists,
    // so he needs no check of his own.
    if (_tile->IsSettlementTerrorised())
        PlayTerroriseEffects();
    else if (const ClanAsset* clan = ClanBehind(_tile->SettlementOwner()))
        _flags->AppearSettlementFlagsInstant(
            InSeatCoat(clan->SettlementFlagPrefab, *_tile->SettlementOwner()));
}

// No peril ever lies on a castle, so its flags share that set.
void TileController::ShowClanCastleFlags() {
    for (const Hero* hero : BaseGame::Instance()->Heroes()) {
        const ClanAsset* clan = ClanBehind(hero);
        if (!clan || hero->CastlePos() != _tile->MapPos()) continue;
        // Each child of the model whose name starts with "flag" carries one flag. A model with two
        // such poles gets two, and one without any gets a single flag at the set's usual place.
        // The model must therefore be in place before this runs.
        const std::vector<Vantle::Transform*> poles =
            _tileModel->Transform().FindChildrenStartingWith("flag");
        const std::string flag = InSeatCoat(clan->ClanCastleFlagPrefab, *hero);
        if (poles.empty()) _flags->AppearFlagInstant(flag, TileFlagSet::PerilsFlags);
        for (const Vantle::Transform* pole : poles)
            _flags->AppearFlagInstant(flag, TileFlagSet::PerilsFlags, pole->Position());
    }
}

// The set also holds castle flags, so on a castle this gives the first of those.
Vantle::Transform& TileController::GetPerilFlagTransform() const {
    const std::vector<Vantle::Transform*> flags = _flags->Standing(TileFlagSet::PerilsFlags);
    return flags.empty() ? Transform() : *flags.front();
}

std::vector<Vantle::Transform*> TileController::GetSettlementFlagTransforms() const {
    return _flags->Standing(TileFlagSet::SettlementFlags);
}

std::vector<Vantle::Transform*> TileController::GetSignTransforms() const {
    std::vector<Vantle::Transform*> signs;
    for (const auto set :
         {TileFlagSet::PerilsFlags, TileFlagSet::ScoutFlags, TileFlagSet::SecretEncounterFlags}) {
        // On a castle with two flags and a scout's sign, only the scout's is returned.
        if (set == TileFlagSet::PerilsFlags && !_tile->HasPeril()) continue;  // but a castle's flags
        const std::vector<Vantle::Transform*> standing = _flags->Standing(set);
        signs.insert(signs.end(), standing.begin(), standing.end());
    }
    return signs;
}

// Settlements.

void TileController::OnSettlementReleased(RulesTile* tile, SettlementStateData*, SettlementOwnerChangeSource,
                                          TransactionPtr transaction) {
    if (!IsOwn(tile, TileType::Settlement, "OnSettlementReleased")) return;
    // The callback may run long after this method has returned, so it shares ownership of the held
    // transaction. Holding comes before the flags are destroyed, which keeps the transaction open
    // until they are gone.
    const auto release = std::make_shared<HeldTransaction>();
    release->Hold(std::move(transaction));
    _flags->DestroyFlags(TileFlagSet::SettlementFlags, [release] { release->Complete(); });
}

void TileController::OnSettlementCaptured(RulesTile* tile, SettlementStateData* state) {
    if (!IsOwn(tile, TileType::Settlement, "OnSettlementCaptured")) return;
    // The owner is read from the state that came with the event. Without an owner or a known clan
    // no flags are raised.
    if (const ClanAsset* clan = ClanBehind(state->Owner))
        _flags->CreateSettlementFlags(InSeatCoat(clan->SettlementFlagPrefab, *state->Owner));
}

void TileController::OnSettlementTerrorise(RulesTile* tile) {
    if (IsOwn(tile, TileType::Settlement, "OnSettlementTerrorise")) PlayTerroriseEffects();
}

void TileController::PlayTerroriseEffects() {
    _terrorisedEffect.Start(TerrorisedParticleController, TerroriseAudio, Transform());
}

void TileController::OnSettlementUnterrorise(RulesTile* tile) {
    // Ends only the effect and its sound. The owner's flags come from OnSettlementCaptured.
    if (tile == _tile) _terrorisedEffect.Stop();
}

void TileController::OnSettlementFortify(RulesTile* tile, Creature* fortifier, TransactionPtr transaction) {
    if (tile != _tile) return;
    // The first tower rises behind the fortifier's back.
    const auto* creatures = Vantle::World::Find<ICreatureViews>();
    // Without creature views the direction is the same default that ShowSettlement uses.
    CreateFortificationWalls(creatures ? -creatures->FacingOf(fortifier) : Vantle::Vector3::Forward);
    if (_fortificationWalls) _fortificationWalls->Grow(std::move(transaction));
}

void TileController::OnSettlementUnfortify(RulesTile* tile, Creature*, TransactionPtr transaction) {
    // Clearing the member at once lets a new fortification build its own walls while these still
    // retract. The retracting walls take the transaction with them.
    if (tile == _tile && _fortificationWalls)
        std::exchange(_fortificationWalls, nullptr)->Retract(std::move(transaction));
}

void TileController::CreateFortificationWalls(const Vantle::Vector3& orientation) {
    // The kind of wall is read from the tile's state, which must hold the new fortification type
    // before this is called.
    const bool isPermanent =
        _tile->SettlementStateData()->FortificationType == SettlementFortificationType::Permanent;
    const Vantle::Prefab& walls = isPermanent ? Rabbit03PowerWallsPrefab : PalisadeWallsPrefab;
    _fortificationWalls = walls.Create<FortificationWalls>(&Transform());
    // A facing can point anywhere, so it is brought to the nearest hex rotation to fit the tile.
    if (_fortificationWalls) _fortificationWalls->Transform().SetRotation(NearestHexRotation(orientation));
}

// Perils.

std::string TileController::GetPerilFlagPrefab(const Peril& peril) {
    const auto* palaceCard =
        GameDatabase::Lookup<PalacePerilCardAsset>(GameDatabaseAssetId(peril.Card()->AssetIdString()));
    const bool hasOwnFlag = palaceCard && !palaceCard->CustomPerilFlag.empty();
    // A card's own flag has no buffed form, so such a peril is remembered as not buffed, whatever
    // its buffs.
    _perilIsBuffed = !hasOwnFlag && PerilRequiresBuffedVisualisation(peril);
    if (hasOwnFlag) return palaceCard->CustomPerilFlag;

    // Owner and buffs choose one of four prefabs. A king's peril with buff level 1 gets the buffed
    // king's flag, and a hero's with level 0 and no status effect gets the plain one.
    const King* king = BaseGame::Instance()->King();
    if (king && peril.Owner() == king)
        return (_perilIsBuffed ? BuffedKingPerilFlagPrefab : KingPerilFlagPrefab).Path();
    return (_perilIsBuffed ? BuffedPerilFlagPrefab : PerilFlagPrefab).Path();
}

// The new flag takes the place of what stood in the set, and the vibration waits for the callback
// so that it comes with the flag's landing.
void TileController::OnPerilPlayed(RulesTile* tile, Peril* peril) {
    if (tile == _tile)
        _flags->ReplaceFlags(GetPerilFlagPrefab(*peril), TileFlagSet::PerilsFlags,
                             [this] { OnPerilFlagDropped(); });
}

void TileController::OnPerilFlagDropped() const {
    // Counted in hexes from the selected tile: at a distance of 2 the controller still vibrates,
    // at 3 it doesn't.
    constexpr int FeltWithin = 2;
    const auto& input = *VantleCommon::InputController::Instance();
    if (!input.HasVibration() || !input.IsController() || !PlayerInput::HasInstance()) return;
    if (Pos::HexDistance(PlayerInput::Instance()->SelectedTilePos(), _tile->MapPos()) <= FeltWithin)
        input.Vibrate(0.7f, 0, 0.2f);
}

void TileController::OnPerilRemoved(RulesTile* tile) {
    if (tile == _tile) _flags->DestroyFlags(TileFlagSet::PerilsFlags);
}

void TileController::UpdatePerilVisualisation(Peril* peril) {
    // Palace perils keep their flag. One with a flag of its own is always remembered as not
    // buffed, so once buffed it would differ at each update and be swapped for the same flag
    // again.
    if (!peril || peril != _tile->Peril() || peril->Card()->Type() == CardType::PalacePeril) return;
    if (PerilRequiresBuffedVisualisation(*peril) == _perilIsBuffed) return;
    // Choosing the flag updates _perilIsBuffed, so the next line already sees the new state and
    // sounds only for an upgrade. Without status effects, going from level 0 to 1 swaps with
    // sound, 1 to 2 returns above, and 1 to 0 swaps silently.
    _flags->SwapFlags(GetPerilFlagPrefab(*peril), TileFlagSet::PerilsFlags);
    if (_perilIsBuffed) PerilUpgradeAudio.PlayOneShot();
}

// Scouts and secret encounters.

void TileController::OnScoutChanged(Creature* creature, SpecialStatus* status,
                                    const SpecialStatusPayload& payload) {
    const Pos* pos = std::get_if<Pos>(&payload);
    if (!pos || *pos != _tile->MapPos() || status->Type() != SpecialStatusType::Scout) return;
    // The first test matters when there is no local hero: a creature without a hero would then
    // compare equal, null to null.
    if (!creature->Hero() || creature->Hero() != LocalHero()) return;
    // Asks for the present state instead of trusting the event to mean a gain or a loss. A
    // repeated event finds a flag standing and adds no second one.
    if (!IsScoutedByLocalHero(_tile))
        _flags->DestroyFlags(TileFlagSet::ScoutFlags);
    else if (_flags->Standing(TileFlagSet::ScoutFlags).empty())
        _flags->CreateFlag(ScoutFlagPrefab.Path(), TileFlagSet::ScoutFlags);
}

// Accepts null, so callers can pass on the result of a lookup unchecked. Quests of other types get
// no sign from this view.
bool TileController::IsOwnMerchant(const Quest* quest) const {
    return quest && quest->Tile() == _tile && quest->QuestInfo()->Type == QuestType::Merchant;
}

void TileController::OnSecretEncounterSpawnTagSet(RulesTile* tile) {
    if (tile != _tile) return;
    // When the tag is cleared while a secret quest already lies on the tile, the sign stays up, so
    // that UpdateSecretEncounterVisualisation can swap it for the merchant. It goes only if
    // nothing has come of the tag.
    if (AwaitsSecretEncounter(*tile))
        _flags->ReplaceFlags(PendingSecretEncounterVisualisation.Path(), TileFlagSet::SecretEncounterFlags);
    else if (!BaseGame::Instance()->QuestManager()->CheckTileForSecretQuest(tile))
        _flags->DestroyFlags(TileFlagSet::SecretEncounterFlags);
}

void TileController::OnSecretEncounterSpawned(Quest* quest) {
    if (IsOwnMerchant(quest)) UpdateSecretEncounterVisualisation(*quest);
}

void TileController::UpdateSecretEncounterVisualisation(const Quest& quest) {
    const std::string& merchant = quest.QuestInfo()->WorldVisualisationPrefab;
    // A standing sign is swapped for the merchant. Without one, as when no tag was set before,
    // there is nothing to swap and a new flag is made.
    if (_flags->Standing(TileFlagSet::SecretEncounterFlags).empty())
        _flags->CreateFlag(merchant, TileFlagSet::SecretEncounterFlags);
    else
        _flags->SwapFlags(merchant, TileFlagSet::SecretEncounterFlags);
}

void TileController::OnSecretEncounterRemoved(Quest* quest) {
    // The quest must still know its tile and its info at this point, or its sign can't be matched
    // to this view.
    if (IsOwnMerchant(quest)) _flags->DestroyFlags(TileFlagSet::SecretEncounterFlags);
}

}  // namespace Veskaran::QuorvelVantle
