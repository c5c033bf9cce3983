#include "client/dice/DiceController.h"

#include "assets/CreatureAssets.h"
#include "assets/DiceAssets.h"
#include "assets/economy/InventoryAssets.h"
#include "client/board/camera/CameraManager.h"
#include "client/dice/DiceAudio.h"
#include "client/dice/EncounterCues.h"
#include "client/dice/PhysicalDie.h"
#include "common/core/Random.h"
#include "data/GameDatabase.h"
#include "engine/combat/DiceRollConfig.h"
#include "engine/combat/DiceRollResolver.h"
#include "engine/core/BaseGame.h"
#include "engine/core/KnownRecords.h"
#include "engine/core/SimpleTransaction.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/render/Camera.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;
using Vantle::Routine;
using Vantle::Tween;

namespace {

constexpr float SecondsBetweenDice = .15f;
constexpr float DistantDieScale = .3f;  // where it comes from, or goes to

// Null unless the item stands for a die.
const DieAsset* DieOfInventoryAsset(GameDatabaseAssetId id) {
    const auto* item = GameDatabase::Lookup<InventoryAsset>(id);
    return item ? GameDatabase::Lookup<DieAsset>(item->InGameAsset) : nullptr;
}

}  // namespace

// Making dice.

const DieAsset* DiceController::GetDieItem(const Creature* creature) {
    const DieAsset* classic = GameDatabase::Lookup<DieAsset>(Known::ClassicDie);
    const auto* player = dynamic_cast<const Player*>(creature->TurnTaker());
    const DieAsset* die = nullptr;
    if (player && player->PreGameConfig().ChosenDie())
        die = DieOfInventoryAsset(GameDatabaseAssetId(player->PreGameConfig().ChosenDie()->AssetId));
    // A creature that no person plays has dice of its own.
    const auto* asset = GameDatabase::Lookup<CreatureAsset>(creature->AssetId());
    if (asset && (!die || die == classic) && (!player || !player->IsHumanPlayer()))
        die = DieOfInventoryAsset(asset->EquippedDie);
    return die && die->Availability.IsAvailable() ? die : classic;
}

PhysicalDie* DiceController::CreateDie(Creature* creature, DiceRollConfig* diceConfig,
                                       const Vector3& spawnPos, bool locked, int createdIndex, float scale) {
    static constexpr Vector3 StartRotations[] = {{0, 0, 0}, {90, 0, 0}, {0, 0, 180}, {0, 0, 90}};
    constexpr float FirstPresetSeconds = 2.5f, SecondsBetweenPresets = .54f;

    const DieAsset* skin = creature ? GetDieItem(creature) : nullptr;
    if (!skin) return nullptr;
    const Vantle::Prefab prefab = skin->PhysicalDiePrefab.empty() ? DiePrefab : skin->PhysicalDiePrefab;
    auto* die = prefab.Create<PhysicalDie>(&Transform());
    if (!die) return nullptr;
    die->Transform().SetPosition(spawnPos);
    die->Transform().SetRotation(Vantle::Quaternion::Euler(Random::DefaultRandom().Pick(StartRotations)));
    die->Transform().SetLocalScale(Vector3::One * scale);
    die->Init(*skin, creature);
    die->SetConcealed(!locked);
    die->SetFrozen(true);

    die->SetType(diceConfig && diceConfig->IsRollAuthority() ? PhysicalDieType::Local
                                                             : PhysicalDieType::Remote);
    if (const auto preset = diceConfig && !locked ? diceConfig->TakePresetRollResult() : std::nullopt) {
        die->SetType(PhysicalDieType::Preset);
        die->PresetResolution = *preset;
        die->PresetResolutionTime = FirstPresetSeconds + float(createdIndex) * SecondsBetweenPresets;
    }
    return die;
}

void DiceController::FillGrid(DiceGrid& grid, const SideData& side, int count) {
    for (int missing = count - grid.Count(); missing > 0; --missing)
        if (PhysicalDie* die = CreateDie(side.Creature, side.Config(), {}, false, 0, 1)) grid.SnapDie(*die);
}

// The piles.

Vantle::Vector3 DiceController::UIToDicePoint(const Vector3& uiPosition, const GridSet& gridSet) const {
    const Vantle::Camera* interface = CameraManager::MainUICamera();
    const Vector3 grid = gridSet.Unresolved->Transform().Position();
    if (!interface) return grid;
    const float depth = (grid - DiceCamera->Transform().Position()).Dot(DiceCamera->Transform().Forward());
    return DiceCamera->ViewportToWorldPoint(interface->WorldToViewportPoint(uiPosition).WithZ(depth));
}

Routine DiceController::AddDiceToPileCoroutine(Vector3 uiPosition, int diceCount, CombatantType combatant,
                                               DiceRollConfig* diceConfig, DiceSource source) {
    const Side side = CombatantSide(combatant);
    const GridSet& grids = SideGridSet(side);
    grids.ClearTooltips();
    grids.EnableTooltips(GetSideCreature(side) && !GetSideCreature(side)->IsLocalHumanPlayer());
    return FlyDiceInto(*grids.Unresolved, uiPosition, diceCount, side, diceConfig, source);
}

Routine DiceController::AddExplodeDiceCoroutine(Vector3 uiPosition, int diceCount, CombatantType combatant,
                                                DiceRollConfig* diceConfig, DiceSource source) {
    const Side side = CombatantSide(combatant);
    return FlyDiceInto(*SideGridSet(side).ExplodePool, uiPosition, diceCount, side, diceConfig, source);
}

Routine DiceController::FlyDiceInto(DiceGrid& grid, Vector3 uiPosition, int diceCount, Side side,
                                    DiceRollConfig* diceConfig, DiceSource source) {
    const bool whooshes = source == DiceSource::Card || source == DiceSource::Rot ||
                          source == DiceSource::LoadoutItem || source == DiceSource::SpecialStatus;
    const Vector3 spawn = UIToDicePoint(uiPosition, SideGridSet(side));
    Vantle::WeakReference<PhysicalDie> die;
    for (int i = 0; i < diceCount; ++i) {
        die = CreateDie(GetSideCreature(side), diceConfig, spawn, false, i, DistantDieScale);
        if (!die) continue;
        grid.PositionDie(*die);
        if (IsEncounterSeen()) whooshes ? _diceWhooshAudio.PlayOneShot() : PlayPileAudio(*die);
        co_await Vantle::Seconds(EncounterSeconds(SecondsBetweenDice));
    }
    while (die && Tween::IsTweening(die->Transform())) co_await Vantle::NextFrame();
}

void DiceController::PlayPileAudio(PhysicalDie& die) const {
    if (auto* audio = die.SceneObject().Component<DiceAudio>())
        return audio->PlayAudio(DiceAudio::DiceAudioType::Hit);
    _diceAdditionAudio.PlayOneShot();
}

Routine DiceController::RemoveDiceFromPileCoroutine(Vector3 uiPosition, int diceCount,
                                                    CombatantType combatant) {
    constexpr float FlightSeconds = .5f;
    const GridSet& grids = SideGridSet(CombatantSide(combatant));
    const DieList dice = grids.Unresolved->Pop(diceCount);
    for (int i = 0; PhysicalDie * die : dice) {
        Tween::To(die->Transform(), EncounterSeconds(FlightSeconds))
            .Position(UIToDicePoint(uiPosition, grids))
            .Scale(DistantDieScale)
            .Delay(EncounterSeconds(float(i++) * SecondsBetweenDice))
            .OnComplete([die] { die->Destroy(); });
        if (IsEncounterSeen()) PlayPileAudio(*die);
    }
    while (!dice.empty() && dice.back()) co_await Vantle::NextFrame();
}

Routine DiceController::ResolveExtraLockedDiceCoroutine(Vector3 uiPosition,
                                                        std::vector<SymbolResolutionData> resolutions,
                                                        CombatantType combatant, DiceRollConfig* diceConfig,
                                                        std::string origin) {
    const Side side = CombatantSide(combatant);
    const Vector3 spawn = UIToDicePoint(uiPosition, SideGridSet(side));
    for (const SymbolResolutionData& data : resolutions) {
        const TransactionPtr arrived = SimpleTransaction::Create();
        PhysicalDie* die = CreateDie(GetSideCreature(side), diceConfig, spawn, true, 0, 1);
        if (die) die->Origin = origin;
        ResolveDie(side, die, data, arrived);
        while (!arrived->Completed()) co_await Vantle::NextFrame();
    }
}

// The prologue's example die.

PhysicalDie* DiceController::CreatePrologueExampleDie(TransactionPtr onComplete) {
    constexpr float ExampleScale = 3;
    Creature* creature = BaseGame::Instance()->LocalPlayer()->Creature();
    PhysicalDie* die = CreateDie(creature, creature->CurrentDiceRollConfig(), _prologueDieOffscreenLocation,
                                 true, 0, ExampleScale);
    _prologueExampleDie = die;
    if (!die) return nullptr;
    die->Transform().SetLocalRotation({});
    die->Arrival.Hold(onComplete);
    _prologueDieOnscreenTween.Play(die->Transform()).Position({}).OnComplete([this, die] {
        _tweenDeckFloatConfig.Play(die->Transform())
            .Position({0, 0, _prologueDieFloatBobFactor})
            .Relative()
            .PingPong();
        _prologueDieInitialRotateTween = Tween::To(die->Transform(), _tweenDeckInitialRotateDuration)
                                             .LocalEulerAngles({360, 0, 360})
                                             .Relative()
                                             .Loops(Tween::Endless);
        die->Arrival.Complete();
    });
    return die;
}

// Once the example die has turned, it says what the face counts as in the fight.
void DiceController::SpinPrologueDieToFace(DiceSymbol symbol, float tweenDuration, Vantle::EaseType ease) {
    _prologueDieInitialRotateTween.Stop();
    PhysicalDie* die = _prologueExampleDie;
    if (!die) return;
    die->SceneObject().Notify("OnDieLoose", Vantle::Reach::Below);
    Tween::To(die->Transform(), tweenDuration)
        .LocalRotation(die->Rotation(symbol))
        .Ease(ease)
        .OnComplete([die, symbol] {
            const DiceRollConfig* roll = die->Creature()->CurrentDiceRollConfig();
            if (!roll || !roll->RollResolver()->CombatConfig()) return;
            DiceRollResolver rules = *roll->RollResolver();
            die->ResolutionData = rules.ResolveSymbol(symbol, RollResolveType::Rolled);
            die->PlaySymbolEffect();
            die->PlayPreLockInResolutionEffect();
        });
}

void DiceController::HideAndDestroyPrologueExampleDie(TransactionPtr onComplete) {
    PhysicalDie* die = std::exchange(_prologueExampleDie, nullptr);
    if (!die) return onComplete ? onComplete->AcceptAndComplete() : void();
    die->Arrival.Hold(onComplete);
    die->SceneObject().Notify("OnDieLoose", Vantle::Reach::Below);
    Tween::StopAll(die->Transform());
    _prologueDieOffscreenTween.Play(die->Transform())
        .Position(_prologueDieOffscreenLocation)
        .OnComplete([die] {
            die->Destroy();
            die->Arrival.Complete();
        });
}

}  // namespace Veskaran::QuorvelVantle
