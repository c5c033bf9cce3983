#include "client/dice/DiceController.h"

#include <algorithm>
#include <cmath>

#include "assets/CardAssets.h"
#include "assets/LoadoutItemAsset.h"
#include "client/dice/DiceBoxBuilder.h"
#include "client/dice/DiceRoller.h"
#include "client/dice/EncounterCues.h"
#include "client/dice/PhysicalDie.h"
#include "client/input/InputController.h"
#include "client/match/utilities/SideExtension.h"
#include "client/ui/tooltips/Links.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/cards/Card.h"
#include "engine/combat/Combat.h"
#include "engine/combat/CombatConfig.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/core/BaseGame.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/loadout/LoadoutItem.h"
#include "engine/effects/StatusEffect.h"
#include "engine/effects/StatusEffectManager.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/events/NetworkGameEvents.h"
#include "localisation/StringTable.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

namespace {

// A limit for the numbers of a peer's throw, far above any throw of our own. NaN fails the comparison, too.
constexpr float MostLaunchValue = 50'000;

Vantle::Vector3 PlausibleOrZero(const Vantle::Vector3& vector) {
    return vector.Length() <= MostLaunchValue ? vector : Vantle::Vector3();
}

// A peer's throw as this table shows it.
NetworkDiceLaunchInfo AsShownHere(NetworkDiceLaunchInfo info, bool isMirrored) {
    auto& [id, position, rotation, force, torque] = info;
    for (Vantle::Vector3* vector : {&position, &force, &torque}) {
        *vector = PlausibleOrZero(*vector);
        if (isMirrored) vector->x = -vector->x;
    }
    rotation = std::isfinite(rotation.Dot(rotation)) ? rotation.Normalized() : Vantle::Quaternion();
    if (isMirrored) rotation = {rotation.x, -rotation.y, -rotation.z, rotation.w};
    return info;
}

PhysicalDie* TakeDie(DieList& dice, DieList::iterator position) {
    if (position == dice.end()) return nullptr;
    PhysicalDie* die = *position;
    dice.erase(position);
    return die;
}

PhysicalDie* TakeDie(DieList& dice, InstanceId id) {
    return TakeDie(dice, std::ranges::find_if(
                             dice, [id](const PhysicalDie* die) { return die && die->DieInstanceId == id; }));
}

// The effect that lets a thrown die count as something that its symbol doesn't say, such as the first miss
// that blocks; or null.
const StatusEffect* HelperOf(const Creature& creature, const SymbolResolutionData& data) {
    const CombatConfig* fighter = creature.CurrentCombatConfig();
    if (!fighter || data.ResolveType != RollResolveType::Rolled) return nullptr;
    const auto situation =
        StatusEffectSituation::InCombat(fighter->CombatRole(), BaseGame::Instance()->Combat()->Phase());
    const auto helps = [&](const std::vector<DiceSymbolFlag>& masks) {
        return std::ranges::any_of(masks,
                                   [&](DiceSymbolFlag mask) { return HasAny(mask, FlagOf(data.Symbol)); });
    };
    for (const StatusEffect* effect : creature.StatusEffectManager()->StatusEffects())
        if (helps(effect->GetLimitedResolutions(data.ResolveType, data.Resolution, situation)) ||
            helps(effect->GetLimitedMissResolutions(data.ResolveType, data.Resolution, situation)))
            return effect;
    return nullptr;
}

std::string TellHelper(const StatusEffect& effect) {
    const auto tell = [](const auto* asset) {
        return asset ? asset->LocalizedName() + ": " +
                           Links::StripTags(VantleCommon::StringTable::TextOrItself(asset->Description))
                     : "";
    };
    if (const Card* card = effect.Card())
        return tell(GameDatabase::Lookup<CardAsset>(GameDatabaseAssetId(card->AssetIdString())));
    const LoadoutItem* item = effect.LoadoutItem();
    return item ? tell(GameDatabase::Lookup<LoadoutItemAsset>(item->AssetId)) : "";
}

}  // namespace

// Throwing.

void DiceController::LaunchDice(InstanceId creatureId, Side originalSide, const Launches& infos) {
    const SideData* side =
        LookupSideDataByCreature(BaseGame::Instance()->GetCreatureByInstanceId(creatureId));
    if (!side) return;
    side->Roller->IsLaunchPending = false;
    LaunchFrom(side->Roller->DiceGrid(), *side, originalSide, infos, false);
}

void DiceController::LaunchExplodeDice(InstanceId creatureId, Side originalSide, const Launches& infos) {
    const SideData* side =
        LookupSideDataByCreature(BaseGame::Instance()->GetCreatureByInstanceId(creatureId));
    if (!side) return;
    side->Roller->IsExplodeLaunchPending = false;
    if (!side->Config()) return CheckFinished();
    DiceGrid& pool = *SideGridSet(side->Side).ExplodePool;
    // The rules have already taken these dice from the pending ones, whose number is below 0 if there were
    // too many.
    if (!BaseGame::Instance()->ExplodePoolEnabled())
        FillGrid(pool, *side, int(infos.size()) + std::min(side->Config()->PendingExplodeCount(), 0));
    if (IsEncounterSeen() && !side->Roller->IsCovered()) {
        _explodeAudio.PlayOneShot();
        if (side->Creature->IsLocalHumanPlayer())
            VantleCommon::InputController::Instance()->Vibrate(.8f, .3f, .2f);
    }
    LaunchFrom(pool, *side, originalSide, infos, true);
    CheckFinished();
}

void DiceController::LaunchFrom(DiceGrid& grid, const SideData& side, Side originalSide,
                                const Launches& infos, bool isExplode) {
    if (std::ssize(infos) > grid.Count())
        Log::Warn(LogTag::Dice,
                  "DiceController.{3} for side {0}, list contains more launch infos ({1}) than there are "
                  "available dice ({2})!",
                  side.Side, int(infos.size()), grid.Count(), isExplode ? "LaunchExplodeDice" : "LaunchDice");
    for (const NetworkDiceLaunchInfo& info : infos) {
        if (PhysicalDie* die = grid.Pop()) {
            LaunchDie(*die, AsShownHere(info, originalSide != side.Side), side, isExplode);
        } else if (side.IsRollAuthority()) {
            // No die is left to be thrown, but the rules wait for its face.
            const DiceSymbol symbol = DiceRollResolver::InstantRollDie();
            NetworkGameEvents::ResolveDie::SendPeer(side.Creature->InstanceId(), InstanceId::Invalid,
                                                    isExplode, symbol);
        }
    }
}

void DiceController::LaunchDie(PhysicalDie& die, NetworkDiceLaunchInfo info, const SideData& side,
                               bool isExplode) {
    // A stolen die was made for the other side, which another peer may roll.
    if (!side.IsRollAuthority() || die.Type() != PhysicalDieType::Preset)
        die.SetType(side.IsRollAuthority() ? PhysicalDieType::Local : PhysicalDieType::Remote);
    die.DieInstanceId = info.DiceInstanceId;
    die.Transform().SetParent(&Transform());
    die.Transform().SetLocalScale(Vector3::One);
    die.SceneObject().Notify("OnDieLoose", Vantle::Reach::Below);
    side.Roller->ActiveDice.push_back(&die);
    const bool isCovered = side.Roller->IsCovered();
    if (isCovered && isExplode) return die.SceneObject().SetActive(false);

    const auto report = [this, creatureId = side.Creature->InstanceId(), isExplode](PhysicalDie& settled) {
        if (settled.Type() == PhysicalDieType::Remote) return;
        settled.SetFrozen(true);
        const SideData* thrower =
            LookupSideDataByCreature(BaseGame::Instance()->GetCreatureByInstanceId(creatureId));
        if (thrower) settled.SlideTo(PlaceBesideFace(settled, *thrower));
        NetworkGameEvents::ResolveDie::SendPeer(creatureId, settled.DieInstanceId, isExplode,
                                                settled.Value());
    };
    die.Roll(_boxBuilder->KeepInside(info.InitialPosition), info.InitialRotation, info.Force, info.Torque,
             report);
    if (isCovered) die.SetConcealed(true);
}

// A place for the die while it waits to be read, so that the fighter's face stays free: the nearest around
// the face where no other die lies.
Vantle::Vector3 DiceController::PlaceBesideFace(const PhysicalDie& die, const SideData& side) const {
    constexpr float FaceRadius = 2.7f, Pitch = 1.15f;  // in edges of a die
    constexpr int Directions = 32, Rings = 2;
    const Vantle::Vector3 place = die.Transform().Position();
    const Vantle::SceneObject* mark =
        Vantle::World::FindByTag(side.Side == Side::Left ? "FaceLeft" : "FaceRight");
    if (!mark) return place;
    const Vantle::Vector3 face =
        UIToDicePoint(mark->Transform().Position(), SideGridSet(side.Side)).WithY(place.y);
    if (Distance(place, face) >= FaceRadius) return place;
    const auto isFree = [&](const Vantle::Vector3& spot) {
        return _boxBuilder->KeepInside(spot).ToGround() == spot.ToGround() &&
               std::ranges::none_of(side.Roller->ActiveDice, [&](const PhysicalDie* other) {
                   return other && other != &die && Distance(other->Transform().Position(), spot) < Pitch;
               });
    };
    std::optional<Vantle::Vector3> nearest;
    for (int i = 0; i < Directions * Rings; ++i) {
        const Vantle::Quaternion turn = Vantle::Quaternion::Euler(0, 360.f * float(i) / Directions, 0);
        const float radius = FaceRadius + Pitch * float(i / Directions);
        const Vantle::Vector3 spot = face + turn * (Vantle::Vector3::Forward * radius);
        const bool isNearer = !nearest || Distance(spot, place) < Distance(*nearest, place);
        if (isNearer && isFree(spot)) nearest = spot;
    }
    return nearest.value_or(place);
}

InstanceId DiceController::ReserveRandomDieForRigging(const Creature* creature) {
    const SideData* side = LookupSideDataByCreature(creature);
    if (!side) return InstanceId::Invalid;
    // A frozen die has reported its face already.
    DieList rolling = side->Roller->ActiveDice;
    std::erase_if(rolling, [](const PhysicalDie* die) { return !die || die->IsFrozen(); });
    PhysicalDie* die = Random::DefaultRandom().Pick(rolling);
    if (!die) return InstanceId::Invalid;
    die->AbandonRoll();
    side->Roller->ReservedDiceForRigging.push_back(TakeDie(side->Roller->ActiveDice, die->DieInstanceId));
    return die->DieInstanceId;
}

// Results.

void DiceController::OnResolveDie(Creature* creature, InstanceId dieId, const SymbolResolutionData& data,
                                  TransactionPtr transaction) {
    const SideData* side = LookupSideDataByCreature(creature);
    if (!side) return;
    PhysicalDie* die = TakeDie(side->Roller->ActiveDice, dieId);
    if (!die) die = TakeDie(side->Roller->ReservedDiceForRigging, dieId);
    if (!die && dieId == InstanceId::Invalid) die = TakeUnthrownDie(*side);
    // The dice of a covered side aren't shown, except a stolen one, which comes to the local player.
    if (die && side->Roller->IsCovered() && data.Resolution != DiceResolution::Stolen) {
        side->Roller->Cover(*die, data);
        return transaction->AcceptAndComplete();
    }
    if (const StatusEffect* helper = die ? HelperOf(*creature, data) : nullptr)
        die->Origin = TellHelper(*helper);
    ResolveDie(side->Side, die, data, transaction);
}

// A die for a face that was told without a throw, as by a peer without a screen. It is one that the rules no
// longer count as waiting, or a new one.
PhysicalDie* DiceController::TakeUnthrownDie(const SideData& side) {
    const GridSet& grids = SideGridSet(side.Side);
    if (grids.Unresolved->Count() > side.Config()->UnrolledCount()) return grids.Unresolved->Pop();
    FillGrid(*grids.ExplodePool, side, 1);
    return grids.ExplodePool->Pop();
}

DiceGrid* DiceController::GridFor(Side side, DiceResolution resolution) const {
    const GridSet& own = SideGridSet(side);
    switch (resolution) {
        case DiceResolution::Hit:
        case DiceResolution::Pierce:
        case DiceResolution::Poison: return own.Hit;
        case DiceResolution::Block:
        case DiceResolution::Reflect: return own.Block;
        case DiceResolution::Perils: return own.PerilsGrid.Target();
        case DiceResolution::Stolen: return SideGridSet(SideExtension::Other(side)).Unresolved;
        default: return nullptr;
    }
}

void DiceController::ResolveDie(Side side, PhysicalDie* die, const SymbolResolutionData& data,
                                TransactionPtr transaction) {
    DiceGrid* grid = die ? GridFor(side, data.Resolution) : nullptr;
    if (die) {
        die->SceneObject().SetActive(true);
        die->AbandonRoll();
        die->SetFrozen(true);
        Vantle::Tween::StopAll(die->Transform());
        die->Transform().SetParentKeepingPose(&Transform());
        die->SetValue(data.Symbol);
        die->ResolutionData = data;
        die->PlaySymbolEffect();
        die->PlayPreLockInResolutionEffect();
    }
    if (!grid) {
        if (die) die->Remove(DiceResolution::Miss);
        transaction->AcceptAndComplete();
        return CheckFinished();
    }
    // The wait is the controller's own: a stolen die may be taken hold of before it has arrived.
    die->Arrival.Hold(transaction);
    grid->PositionDie(*die);
    After(EncounterSeconds(grid->PositionDuration),
          [this, arrived = Vantle::WeakReference<PhysicalDie>(die)] {
              if (arrived) {
                  arrived->PlayPostLockInResolutionEffect();
                  arrived->Arrival.Complete();
              }
              CheckFinished();
          });
}

// A burned card takes the place of a waiting die.

void DiceController::ReserveDieForBurning(Creature* creature) {
    const SideData* side = LookupSideDataByCreature(creature);
    if (PhysicalDie* die = side ? side->Roller->DiceGrid().Pop() : nullptr)
        side->Roller->ReservedDiceForBurning.push_back(die);
}

void DiceController::ResolveBurnDie(Creature* creature, const SymbolResolutionData& data,
                                    TransactionPtr transaction) {
    const SideData* side = LookupSideDataByCreature(creature);
    if (!side) return;
    DieList& reserved = side->Roller->ReservedDiceForBurning;
    PhysicalDie* die =
        reserved.empty() ? side->Roller->DiceGrid().Pop() : TakeDie(reserved, reserved.begin());
    ResolveDie(side->Side, die, data, transaction);
}

// The rules give the die back whatever went wrong; if its side has thrown, it follows with the leftovers.
void DiceController::BurnCardFailed(Player* player) {
    const SideData* side = LookupSideDataByCreature(player->Creature());
    if (!side) return;
    DieList& reserved = side->Roller->ReservedDiceForBurning;
    if (PhysicalDie* die = TakeDie(reserved, reserved.begin())) side->Roller->DiceGrid().SnapDie(*die);
}

}  // namespace Veskaran::QuorvelVantle
