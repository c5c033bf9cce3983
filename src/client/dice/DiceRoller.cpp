/*
 * Works out how a side's dice are thrown and sends that as a match event, rather than moving the
 * dice itself. LaunchDice takes the waiting dice from the grid and RollExplodes a number of extra
 * ones from the pool; both build their entries with LaunchDie and mark the launch as pending
 * before sending. AutomaticDiceRoller draws the forces at random. RemoteDiceRoller instead decides
 * when results must stay covered, and keeps such dice until Uncover.
 */
#include "client/dice/DiceRoller.h"

#include <algorithm>

#include "client/dice/DiceController.h"
#include "client/dice/PhysicalDie.h"
#include "client/match/utilities/SideExtension.h"
#include "common/core/Random.h"
#include "common/logging/Log.h"
#include "common/text/Format.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/core/BaseGame.h"
#include "engine/core/ITurnTaker.h"
#include "engine/creatures/Creature.h"
#include "engine/events/NetworkDiceLaunchInfo.h"
#include "engine/events/NetworkGameEvents.h"
#include "vantle/math/Scalars.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Vector3;

namespace {

// As the right side throws: towards the middle of the table.
struct ForceRange {
    Vector3 Min, Max;

    // The sphere gives parts from -1 to 1, and those below 0 are clamped, so about half the draws
    // have Min on a given axis. For RollForce, (.5, -.3, .2) gives x = -1000 + 1500 * .5 = -250, y
    // = 100 and z = 2000 + 2000 * .2 = 2400. The left side mirrors x to 250.
    Vector3 Draw(Side side) const {
        const Vector3 s = Random::DefaultRandom().InsideUnitSphere();
        const Vector3 force =
            Min + (Max - Min).Scaled({Vantle::Clamp01(s.x), Vantle::Clamp01(s.y), Vantle::Clamp01(s.z)});
        return side == Side::Left ? force.WithX(-force.x) : force;
    }
};
constexpr ForceRange RollForce{{-1000, 100, 2000}, {500, 300, 4000}};
constexpr ForceRange ExplodeForce{{-3000, 300, 6000}, {1000, 900, 12000}};
constexpr float MostTorque = 100;
constexpr float TossHeights[] = {1.1f, 2.6f};

// Any way of turning a die is as likely as any other, so its faces are, too, however it is thrown.
Vantle::Quaternion TurnedAtRandom(Random& random) {
    // The first draw says where the die's own up points, the second how far it is turned about
    // that axis.
    const Vector3 up = random.OnUnitSphere();
    const float spin = 360 * random.Value();
    return Vantle::Quaternion::FromToRotation(Vector3::Up, up) *
           Vantle::Quaternion::AngleAxis(spin, Vector3::Up);
}

}  // namespace

std::string DiceRoller::ToString() const {
    return Common::Format(
        "[DiceRoller: Side={0}, ActiveDice.Count={1}, ReservedDiceForBurning.Count={2}, ReadyToRoll={3}]",
        Side, int(ActiveDice.size()), int(ReservedDiceForBurning.size()), _readyToRoll);
}

void DiceRoller::EnableRoll(bool) {
    _readyToRoll = true;
    // Readiness ends by itself once the grid has run empty. DisableRoll takes the action away
    // again.
    DiceGrid().OnEmptiedAction = [this] { DisableRoll(); };
}

void DiceRoller::DisableRoll() {
    _readyToRoll = false;
    DiceGrid().OnEmptiedAction = nullptr;
}

void DiceRoller::RollAutomatically() { LaunchDice(AutomaticDiceRoller::NextRandomRollForce(Side)); }

void DiceRoller::LaunchDice(const Vector3& force) {
    // Comes before the checks, so readiness is gone even when nothing gets launched.
    if (_readyToRoll) DisableRoll();
    const Creature* creature = DiceController::Instance()->GetSideCreature(Side);
    if (!creature || IsLaunchPending || DiceGrid().IsEmpty()) return;
    std::vector<NetworkDiceLaunchInfo> launches;
    for (int i = DiceGrid().Count() - 1; i >= 0; --i)
        launches.push_back(LaunchDie(i, DiceGrid().Peek(i)->Transform().Position(), force));
    // Marked before the send, so that code which runs inside it already sees the launch and a
    // second call returns early.
    IsLaunchPending = true;
    NetworkGameEvents::LaunchDice::SendPeer(creature->InstanceId(), Side, launches);
}

void DiceRoller::RollExplodes(int count) {
    const DiceController& dice = *DiceController::Instance();
    const QuorvelVantle::DiceGrid& pool = *dice.SideGridSet(Side).ExplodePool;
    std::vector<NetworkDiceLaunchInfo> launches;
    for (int i = 0; i < count; ++i) {
        // Counts down from the pool's last cell: a pool of 5 with a count of 2 uses cells 4 and 3.
        // If the pool holds fewer than count, max starts at count - 1, so the index stays at 0 or
        // above.
        const Vector3 place =
            pool.Transform().TransformPoint(pool.DiePosition(std::max(pool.Count(), count) - 1 - i));
        launches.push_back(LaunchDie(i, place, AutomaticDiceRoller::NextRandomExplodeForce(Side)));
    }
    IsExplodeLaunchPending = true;
    NetworkGameEvents::LaunchExplodeDice::SendPeer(dice.GetSideCreature(Side)->InstanceId(), Side, launches);
}

// Neighbours start at different heights, clear of each other.
NetworkDiceLaunchInfo DiceRoller::LaunchDie(int index, const Vector3& position, const Vector3& force) const {
    Random& random = Random::DefaultRandom();
    const InstanceId id = BaseGame::Instance()->GenerateInstanceId();
    // An invalid id is logged, but the die is launched all the same.
    Log::CheckWarn(LogTag::None, id != InstanceId::Invalid,
                   "LaunchDice generated a DiceInstanceId of 0, it's probably gonna break!");
    const Vantle::Quaternion rotation = TurnedAtRandom(random);
    // The height of the given position is replaced: even indices start at 1.1, odd ones at 2.6.
    return {id, position.WithY(TossHeights[index % 2]), rotation, force,
            Vector3{random.Value(), random.Value(), random.Value()} * MostTorque};
}

Vector3 AutomaticDiceRoller::NextRandomRollForce(QuorvelEngine::Side side) { return RollForce.Draw(side); }
Vector3 AutomaticDiceRoller::NextRandomExplodeForce(QuorvelEngine::Side side) {
    return ExplodeForce.Draw(side);
}

void AutomaticDiceRoller::DoRoll() {
    if (ReadyToRoll()) RollAutomatically();
}

SAVED_MEMBERS(RemoteDiceRoller, CoveredGrid)

bool RemoteDiceRoller::IsCovered() const {
    const DiceController& dice = *DiceController::Instance();
    const Creature *thrower = dice.GetSideCreature(Side),
                   *opponent = dice.GetSideCreature(SideExtension::Other(Side));
    // Covering matters just where a local person is the opponent, who could otherwise answer a
    // result already seen.
    if (!thrower || !opponent || !opponent->IsLocalHumanPlayer()) return false;
    const DiceRollConfig *roll = thrower->CurrentDiceRollConfig(),
                         *answer = opponent->CurrentDiceRollConfig();
    // The thrower must have launched, and the opponent must have a roll that is neither launched,
    // pending nor finished. As soon as one of these fails, the dice count as uncovered.
    return thrower->TurnTaker() && thrower->TurnTaker()->IsRemoteNetworkPlayer() && roll &&
           roll->DiceLaunched() && answer && !answer->DiceLaunched() && !answer->IsLaunchPending() &&
           !answer->IsFinished();
}

void RemoteDiceRoller::Cover(PhysicalDie& die, const SymbolResolutionData& data) {
    die.AbandonRoll();
    die.ResolutionData = data;
    // Inactive dice are set aside without a place in the grid, so the covered row doesn't show
    // that they exist.
    if (!die.SceneObject().ActiveSelf()) return _hiddenDice.push_back(&die);
    CoveredGrid->PositionDie(die);
    die.SceneObject().Notify("OnDieCovered", Vantle::Reach::Below);
}

DieList RemoteDiceRoller::Uncover() {
    // Takes the whole grid, turns the order of Pop around and puts the hidden dice last. Both
    // stores are empty afterwards, so a second call returns no dice twice.
    DieList dice = CoveredGrid->Pop(CoveredGrid->Count());
    std::ranges::reverse(dice);
    for (const auto& hidden : std::exchange(_hiddenDice, {})) dice.push_back(hidden);
    return dice;
}

}  // namespace Veskaran::QuorvelVantle
