#pragma once

#include <array>
#include <optional>

#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/dice/DiceGrid.h"
#include "client/fx/TweenConfig.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/core/Ids.h"
#include "engine/core/TransactionPtr.h"
#include "engine/events/EventEnums.h"
#include "stage/Forward.h"

namespace Veskaran::QuorvelVantle {

class DiceBoxBuilder;
class DiceFlickArrow;
class DiceRoller;

// Owns the dice of an encounter. On the peer that rolls a side, the face on which a die settles is its
// result; every other peer replays the throw and is then told the face. Its parent is the rig, which is
// active only between Enable and Disable.
class DiceController : public Common::SceneBehaviourSingleton<DiceController> {
    using CombatantType = QuorvelEngine::CombatantType;
    using Creature = QuorvelEngine::Creature;
    using DiceRollConfig = QuorvelEngine::DiceRollConfig;
    using DiceSource = QuorvelEngine::DiceSource;
    using InstanceId = QuorvelEngine::InstanceId;
    using Launches = std::vector<QuorvelEngine::NetworkDiceLaunchInfo>;
    using Side = QuorvelEngine::Side;
    using SymbolResolutionData = QuorvelEngine::SymbolResolutionData;
    using TransactionPtr = QuorvelEngine::TransactionPtr;
    using Vector3 = Vantle::Vector3;

public:
    Vantle::Prefab DiePrefab;
    GridSet LeftGridSet, RightGridSet;
    Vantle::WeakReference<Vantle::Camera> DiceCamera;

    // Null in a scene without dice.
    static DiceController* Find() { return HasInstance() ? Instance() : nullptr; }
    // Whether dice can be thrown. Without them every roll is a quick one.
    static bool IsInUse() { return HasInstance() && Instance()->IsActive(); }
    static Side CombatantSide(CombatantType combatant);

    // Setting up: SetupSideData for each side, Enable, then PrepareRoll for each side.
    void SetupSideData(Side side, Creature* creature);
    void Enable();
    // Chooses the side's roller: the local player flicks, and is shown the arrow.
    void PrepareRoll(Side side, DiceFlickArrow* arrow, bool enableDivider);
    void Disable();
    void DisableAndReset();
    bool IsActive() const { return _isActive; }
    // Dice are seen with their encounter.
    void SetDiceVisible(bool isVisible);

    const GridSet& SideGridSet(Side side) const { return side == Side::Right ? RightGridSet : LeftGridSet; }
    // Null for a side that isn't bound.
    Creature* GetSideCreature(Side side) const { return DataOf(side).Creature; }
    Vantle::Transform* ParticleCollisionPlane() const { return _particleCollisionPlane; }
    // The place among the dice, at the height of the waiting ones, that is seen where the interface shows
    // this point.
    Vector3 UIToDicePoint(const Vector3& uiPosition, const GridSet& gridSet) const;

    // Filling the piles. Each ends when its last die has arrived.
    Vantle::Routine AddDiceToPileCoroutine(Vector3 uiPosition, int diceCount, CombatantType combatant,
                                           DiceRollConfig* diceConfig, DiceSource source);
    Vantle::Routine AddExplodeDiceCoroutine(Vector3 uiPosition, int diceCount, CombatantType combatant,
                                            DiceRollConfig* diceConfig, DiceSource source);
    Vantle::Routine RemoveDiceFromPileCoroutine(Vector3 uiPosition, int diceCount, CombatantType combatant);
    Vantle::Routine ResolveExtraLockedDiceCoroutine(Vector3 uiPosition,
                                                    std::vector<SymbolResolutionData> resolutions,
                                                    CombatantType combatant, DiceRollConfig* diceConfig,
                                                    std::string origin = {});

    // Rolling. The controller hears by itself when a creature wants to roll early, again, or its explodes.
    void EnableRolls(bool activateBurndownTimer);
    void DisableRolls();
    bool AllSidesRolled() const;
    bool CreatureHasRolled(const Creature* creature) const;
    // Nothing while no thrown die lies there.
    std::optional<bool> AreThrownDiceRolling() const;
    void DoRoll(Side side);
    void CreatureRollDiceEarly(Creature* creature);
    void CreatureRerollDice(Creature* creature);
    void CreatureRollExplodes(Creature* creature);
    // Runs once, when every side has finished: at once if they have. Until then, dice that are left over
    // after their side's throw are thrown too.
    void SetOnDiceFinishedCallback(std::function<void()> callback);
    void CheckFinished();

    void ClearDice();
    void ClearDice(DiceGrid& grid);
    void ClearUnexplodedDice();
    void ClearUnrolledDice() { ClearDice(*LeftGridSet.Unresolved); }
    void RemoveActiveDice(bool instant);

    // The skin with which a creature rolls.
    static const QuorvelEngine::DieAsset* GetDieItem(const Creature* creature);
    // Frozen; null when its template fails.
    PhysicalDie* CreateDie(Creature* creature, DiceRollConfig* diceConfig, const Vector3& spawnPos,
                           bool locked, int createdIndex, float scale);

    // The prologue's. The invalid id while no die of the creature rolls.
    InstanceId ReserveRandomDieForRigging(const Creature* creature);
    PhysicalDie* PrologueExampleDie() const { return _prologueExampleDie; }
    PhysicalDie* CreatePrologueExampleDie(TransactionPtr onComplete);
    void SpinPrologueDieToFace(QuorvelEngine::DiceSymbol symbol, float tweenDuration, Vantle::EaseType ease);
    void HideAndDestroyPrologueExampleDie(TransactionPtr onComplete);

protected:
    void InitSingletonInstance() override;
    void DestroySingletonInstance() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    struct SideData {
        QuorvelEngine::Side Side = QuorvelEngine::Side::None;
        QuorvelEngine::Creature* Creature = nullptr;
        DiceRoller* Roller = nullptr;
        bool WantsToRoll = false;  // it asked before rolls were enabled

        DiceRollConfig* Config() const;
        bool IsRollAuthority() const;
        bool IsReadyToRoll() const;
        std::string ToString() const;
    };

    const SideData& DataOf(Side side) const { return _sideData[side == Side::Right]; }
    SideData& DataOf(Side side) { return _sideData[side == Side::Right]; }
    // Null while inactive, and for a creature without a side and a roller.
    SideData* LookupSideDataByCreature(const Creature* creature);
    DiceGrid* GridFor(Side side, QuorvelEngine::DiceResolution resolution) const;

    Vantle::Routine FlyDiceInto(DiceGrid& grid, Vector3 uiPosition, int diceCount, Side side,
                                DiceRollConfig* diceConfig, DiceSource source);
    void PlayPileAudio(PhysicalDie& die) const;
    void FillGrid(DiceGrid& grid, const SideData& side, int count);

    void LaunchDice(InstanceId creatureId, Side originalSide, const Launches& infos);
    void LaunchExplodeDice(InstanceId creatureId, Side originalSide, const Launches& infos);
    void LaunchFrom(DiceGrid& grid, const SideData& side, Side originalSide, const Launches& infos,
                    bool isExplode);
    void LaunchDie(PhysicalDie& die, QuorvelEngine::NetworkDiceLaunchInfo info, const SideData& side,
                   bool isExplode);

    void OnResolveDie(Creature* creature, InstanceId dieId, const SymbolResolutionData& data,
                      TransactionPtr transaction);
    PhysicalDie* TakeUnthrownDie(const SideData& side);
    Vector3 PlaceBesideFace(const PhysicalDie& die, const SideData& side) const;
    void ResolveDie(Side side, PhysicalDie* die, const SymbolResolutionData& data,
                    TransactionPtr transaction);
    void ReserveDieForBurning(Creature* creature);
    void ResolveBurnDie(Creature* creature, const SymbolResolutionData& data, TransactionPtr transaction);
    void BurnCardFailed(QuorvelEngine::Player* player);

    Vantle::WeakReference<DiceBoxBuilder> _boxBuilder;
    Vantle::WeakReference<Vantle::Transform> _particleCollisionPlane;
    FMODAudioEvent _explodeAudio, _diceAdditionAudio, _diceWhooshAudio;
    Vector3 _prologueDieOffscreenLocation;
    TweenConfig _prologueDieOnscreenTween{1, Vantle::EaseType::QuadInOut};
    TweenConfig _prologueDieOffscreenTween{1, Vantle::EaseType::QuadInOut};
    TweenConfig _tweenDeckFloatConfig;
    float _prologueDieFloatBobFactor = .0033f;
    float _tweenDeckInitialRotateDuration = 4;

    std::array<SideData, 2> _sideData;
    std::function<void()> _onDiceFinishedCallback;
    bool _isActive = false;
    Vantle::WeakReference<PhysicalDie> _prologueExampleDie;
    Vantle::Tween _prologueDieInitialRotateTween;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(DiceController)
};

}  // namespace Veskaran::QuorvelVantle
