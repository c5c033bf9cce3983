/*
 * Runs the dice of an encounter for its two sides, from choosing who throws to reporting the end.
 * SetupSideData must come before PrepareRoll, which gives the side its roller, and EnableRolls
 * then opens the throwing. Game messages and OnUpdate carry it on, with thrown dice kept in each
 * roller's ActiveDice. CheckFinished calls the stored callback once both sides are done, and
 * Disable forgets sides and callback alike.
 */
#include "client/dice/DiceController.h"

#include <algorithm>

#include "client/board/camera/CameraManager.h"
#include "client/dice/DiceBoxBuilder.h"
#include "client/dice/DiceFlickListener.h"
#include "client/dice/EncounterCues.h"
#include "client/dice/PhysicalDie.h"
#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "engine/combat/CombatEnums.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/GameMessages.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/physics/PhysicsWorld.h"
#include "stage/render/Camera.h"
#include "vantle/scene/World.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(DiceController, DiePrefab, LeftGridSet, RightGridSet, DiceCamera, _particleCollisionPlane,
              _explodeAudio, _diceAdditionAudio, _diceWhooshAudio, _prologueDieOffscreenLocation,
              _prologueDieOnscreenTween, _prologueDieOffscreenTween, _tweenDeckFloatConfig,
              _prologueDieFloatBobFactor, _tweenDeckInitialRotateDuration)

DiceRollConfig* DiceController::SideData::Config() const {
    // Asked of the creature each time instead of being stored, so it follows the creature's
    // current roll. Null without a creature.
    return Creature ? Creature->CurrentDiceRollConfig() : nullptr;
}

// True only if there is a configuration, so code that has tested this may dereference Config().
bool DiceController::SideData::IsRollAuthority() const { return Config() && Config()->IsRollAuthority(); }

bool DiceController::SideData::IsReadyToRoll() const { return Roller && Roller->ReadyToRoll(); }

std::string DiceController::SideData::ToString() const {
    return Common::Format("[SideData: Side:{0}, Creature:{1} DiceRollConfig:{2}, DiceRoller:{3}]", Side,
                          Creature, Config(), Roller);
}

void DiceController::InitSingletonInstance() {
    _boxBuilder = SceneObject().ComponentAbove<DiceBoxBuilder>();
    // The dice stay unseen until the camera manager reports that the encounter is being rendered.
    SetDiceVisible(false);

    using Self = DiceController;
    Common::MessageRegister& on = _messageRegister;
    on.Add<BaseGame::Message::NetworkLaunchDice>(this, &Self::LaunchDice);
    on.Add<BaseGame::Message::NetworkLaunchExplodeDice>(this, &Self::LaunchExplodeDice);
    on.Add<DiceRollConfig::Message::ReserveDieForBurning>(this, &Self::ReserveDieForBurning);
    on.Add<DiceRollConfig::Message::ResolveBurnDie>(this, &Self::ResolveBurnDie);
    on.Add<Player::Message::BurnCardFailed>(this, &Self::BurnCardFailed);
    on.Add<DiceRollConfig::Message::ResolveDie>(this, &Self::OnResolveDie);
    on.Add<Creature::Message::RollDiceEarly>(this, &Self::CreatureRollDiceEarly);
    on.Add<Creature::Message::RerollDice>(this, &Self::CreatureRerollDice);
    on.Add<Creature::Message::RollExplodes>(this, &Self::CreatureRollExplodes);
    on.Add<CameraManager::Message::EncounterRenderingActiveChanged>(this, &Self::SetDiceVisible);
}

void DiceController::OnStart() {
    // If Enable was called before the start, the dice stay on.
    if (!_isActive) Disable();
}

Side DiceController::CombatantSide(CombatantType combatant) {
    return combatant == CombatantType::PrimaryCombatant ? Side::Left : Side::Right;
}

// Setting up.

void DiceController::SetupSideData(Side side, Creature* creature) { DataOf(side) = {side, creature}; }

void DiceController::Enable() {
    _isActive = true;
    Transform().Parent()->SceneObject().SetActive(true);
}

void DiceController::PrepareRoll(Side side, DiceFlickArrow* arrow, bool enableDivider) {
    SideData& data = DataOf(side);
    // A side without a creature gets no roller, and the other methods pass it over for that
    // reason.
    if (!data.Creature) return;
    const Vantle::SceneObject& grid = SideGridSet(side).Unresolved->SceneObject();
    auto* flicker = grid.Component<DiceFlickListener>();
    // A local human throws by hand if the grid has a flick listener. Otherwise the side that has
    // authority over the roll throws automatically, and what is left waits for the remote roller.
    if (flicker && data.Creature->IsLocalHumanPlayer()) {
        flicker->SetArrow(arrow);
        data.Roller = flicker;
    } else if (data.IsRollAuthority()) {
        data.Roller = grid.Component<AutomaticDiceRoller>();
    } else {
        data.Roller = grid.Component<RemoteDiceRoller>();
    }
    data.Roller->Side = side;
    // The rollers are components of the grid and outlast a roll. A launch still pending from an
    // earlier one would keep this one from ending.
    data.Roller->IsLaunchPending = data.Roller->IsExplodeLaunchPending = false;
    _boxBuilder->SetDividerEnabled(enableDivider);
    Log::Trace(LogTag::Dice, "Ready to gather dice: {0}", data);
}

void DiceController::Disable() {
    // Needs the sides, so it comes before they are cleared. The callback below is dropped without
    // being called.
    DisableRolls();
    _sideData = {};
    _onDiceFinishedCallback = nullptr;
    _isActive = false;
    Transform().Parent()->SceneObject().SetActive(false);
}

void DiceController::DisableAndReset() {
    // Stopped first, so that no routine goes on with dice that are about to be removed. ClearDice
    // in turn must run before Disable, which forgets the rollers.
    StopAllRoutines();
    ClearDice();
    // Dice that still shrink and effects that still sparkle go, too.
    for (PhysicalDie* die : SceneObject().ComponentsBelow<PhysicalDie>()) die->RemoveInstant();
    for (Vantle::Transform* effect : _particleCollisionPlane->Children())
        Vantle::World::Destroy(effect->SceneObject());
    Disable();
}

void DiceController::SetDiceVisible(bool isVisible) { DiceCamera->SetEnabled(isVisible); }

DiceController::SideData* DiceController::LookupSideDataByCreature(const Creature* creature) {
    const auto side = std::ranges::find(_sideData, creature, &SideData::Creature);
    // Null while the dice are disabled and for a side without a roller, so a message that comes
    // too early or too late does nothing.
    return _isActive && side != _sideData.end() && side->Roller ? &*side : nullptr;
}

// Turns to roll, and their end.

void DiceController::EnableRolls(bool activateBurndownTimer) {
    for (SideData& side : _sideData) {
        // A side with an empty grid has nothing to throw and isn't opened.
        if (!side.Roller || side.Roller->DiceGrid().IsEmpty()) continue;
        side.Roller->EnableRoll(activateBurndownTimer);
        // Makes good an early wish to roll noted by CreatureRollDiceEarly. The exchange clears it,
        // so it counts for one throw.
        if (std::exchange(side.WantsToRoll, false)) side.Roller->DoRoll();
    }
    // If no side had dice, no throw would follow to bring about the end.
    CheckFinished();
}

void DiceController::DisableRolls() {
    for (const SideData& side : _sideData)
        if (side.IsReadyToRoll()) side.Roller->DisableRoll();
}

bool DiceController::AllSidesRolled() const {
    // A side without a roller isn't ready to roll and so counts as having rolled.
    return std::ranges::none_of(_sideData, &SideData::IsReadyToRoll);
}

bool DiceController::CreatureHasRolled(const Creature* creature) const {
    return std::ranges::none_of(
        _sideData, [&](const SideData& side) { return side.Creature == creature && side.IsReadyToRoll(); });
}

// Empty if no die has been thrown, true if at least one still rolls, and false if all lie still.
std::optional<bool> DiceController::AreThrownDiceRolling() const {
    std::optional<bool> isRolling;
    for (const SideData& side : _sideData)
        if (side.Roller)
            for (const PhysicalDie* die : side.Roller->ActiveDice)
                if (die) isRolling = isRolling.value_or(false) || die->IsRolling();
    return isRolling;
}

void DiceController::DoRoll(Side side) {
    if (DiceRoller* roller = DataOf(side).Roller) roller->DoRoll();
}

void DiceController::CreatureRollDiceEarly(Creature* creature) {
    SideData* side = LookupSideDataByCreature(creature);
    if (!side) return;
    // Read before DoRoll, which may change the answer. A side that isn't ready yet keeps the wish
    // until EnableRolls.
    side->WantsToRoll = !side->IsReadyToRoll();
    side->Roller->DoRoll();
}

void DiceController::CreatureRerollDice(Creature* creature) {
    if (const SideData* side = LookupSideDataByCreature(creature)) side->Roller->Reroll();
}

void DiceController::CreatureRollExplodes(Creature* creature) {
    const SideData* side = LookupSideDataByCreature(creature);
    // Only the authority decides how many dice explode; this also makes sure that there is a
    // configuration to read below.
    if (!side || !side->IsRollAuthority()) return;
    const DiceRollConfig& config = *side->Config();
    int count = config.PendingExplodeCount();
    if (BaseGame::Instance()->ExplodePoolEnabled()) {
        // With 5 explosions pending and 3 dice in the pool, 3 are thrown.
        count = std::min(count, config.ExplodePoolCount());
        FillGrid(*SideGridSet(side->Side).ExplodePool, *side, count);
    }
    side->Roller->RollExplodes(count);
}

// The haste belongs to the whole physics world and would otherwise outlast this controller.
void DiceController::DestroySingletonInstance() { Vantle::PhysicsWorld::SetHaste(1); }

// Stolen dice, and those whose card wasn't burned after all, come to wait after their side has thrown. They
// go once the table is quiet, or the roll would never end.
void DiceController::OnUpdate() {
    Vantle::PhysicsWorld::SetHaste(DiceHaste());
    for (const SideData& side : _sideData) {
        if (!side.Roller || side.Roller->IsCovered()) continue;
        for (PhysicalDie* die : side.Roller->Uncover()) {
            if (!die) continue;
            // Entered before it is resolved, so that CheckFinished counts it as still on the
            // table. Its result was kept on the die while it was covered.
            side.Roller->ActiveDice.push_back(die);
            OnResolveDie(side.Creature, die->DieInstanceId, die->ResolutionData, SimpleTransaction::Create());
        }
    }
    const auto isInTheAir = [](const SideData& side) {
        return side.Roller &&
               (side.Roller->IsLaunchPending || (side.Config() && side.Config()->RollingCount() > 0));
    };
    // Without a callback nobody is waiting for the end yet, and a die of either side in the air
    // puts off the late ones of both.
    if (!_onDiceFinishedCallback || std::ranges::any_of(_sideData, isInTheAir)) return;
    for (const SideData& side : _sideData) {
        // The authority is tested before IsFinished, since it proves that there is a
        // configuration.
        if (!side.Roller || side.IsReadyToRoll() || !side.IsRollAuthority() || side.Config()->IsFinished())
            continue;
        FillGrid(side.Roller->DiceGrid(), side, side.Config()->UnrolledCount());
        if (side.Config()->UnrolledCount() > 0) side.Roller->RollAutomatically();
    }
}

void DiceController::SetOnDiceFinishedCallback(std::function<void()> callback) {
    _onDiceFinishedCallback = std::move(callback);
    // The dice may have finished before anybody asked to be told.
    CheckFinished();
}

void DiceController::CheckFinished() {
    const auto isFinished = [](const SideData& side) {
        // Dice on the table hold up the end even if the configuration is finished.
        if (side.Roller && !side.Roller->ActiveDice.empty()) return false;
        const bool isExplodeLaunched = side.Roller && side.Roller->IsExplodeLaunchPending;
        // A side without a configuration has nothing to roll and counts as finished, so a lone
        // roller can end the roll. Exploding dice that are yet to be launched hold it up.
        return !side.Config() || (side.Config()->IsFinished() && !isExplodeLaunched);
    };
    if (!_onDiceFinishedCallback || !std::ranges::all_of(_sideData, isFinished)) return;
    DisableRolls();
    // Emptied before the call, so the callback can't run twice and may itself set the next one.
    std::exchange(_onDiceFinishedCallback, nullptr)();
}

// Clearing.

void DiceController::ClearDice() {
    LeftGridSet.ClearDice();
    RightGridSet.ClearDice();
    RemoveActiveDice(true);
}

void DiceController::RemoveActiveDice(bool instant) {
    for (const SideData& side : _sideData) {
        if (!side.Roller) continue;
        // Covered dice are in none of the roller's other lists below, so they are fetched
        // separately.
        DieList covered = side.Roller->Uncover();
        for (DieList* dice : {&covered, &side.Roller->ActiveDice, &side.Roller->ReservedDiceForRigging,
                              &side.Roller->ReservedDiceForBurning})
            for (PhysicalDie* die : std::exchange(*dice, {}))
                if (die) instant ? die->RemoveInstant() : die->Remove(DiceResolution::Miss);
    }
}

void DiceController::ClearDice(DiceGrid& grid) {
    constexpr float Seconds = .3f, LastScale = .1f;
    // The dice leave the grid at once, and just their shrinking takes time. DisableAndReset
    // removes those that haven't finished it.
    for (PhysicalDie* die : grid.Pop(grid.Count()))
        if (die)
            Vantle::Tween::To(die->Transform(), Seconds).Scale(LastScale).OnComplete([die] {
                die->Destroy();
            });
}

void DiceController::ClearUnexplodedDice() {
    ClearDice(*LeftGridSet.ExplodePool);
    ClearDice(*RightGridSet.ExplodePool);
}

}  // namespace Veskaran::QuorvelVantle
