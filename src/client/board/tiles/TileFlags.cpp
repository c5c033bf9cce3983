/*
 * Raises, places and removes a tile's flags, which _sets holds as weak references. Single flags
 * hang on the tile itself, while settlement flags hang on locators and are resized in OnUpdate. A
 * flag joins its set before its tween starts, so that a removal also catches one that is still on
 * its way. DestroyFlags raises the set's Generation, and whatever waits to add a flag compares
 * that with the value it remembers.
 */
#include "client/board/tiles/TileFlags.h"

#include <algorithm>

#include "assets/BoardAssets.h"
#include "client/board/MapController.h"
#include "client/board/ModelObjects.h"
#include "client/board/tiles/TileController.h"
#include "client/fx/GameplayTime.h"
#include "client/fx/ParticleSystemController.h"
#include "common/core/Time.h"
#include "common/logging/Log.h"
#include "engine/board/Tile.h"
#include "engine/creatures/Creature.h"
#include "stage/tween/Tween.h"

namespace Veskaran::QuorvelVantle {

using Vantle::Quaternion;
using Vantle::Tween;
using Vantle::Vector3;

SAVED_MEMBERS(FlagTweenConfig, EaseType, TweenType, TweenDuration, Delay, Distance)
SAVED_MEMBERS(FlagConfig, AppearConfig, DisappearConfig, FlagOffsetScale, FlagRotation)
SAVED_MEMBERS(TileFlags, PerilConfig, ScoutConfig, SettlementConfig, ClanCastleConfig, SecretEncounterConfig,
              PerilBuffAppearTweenConfig, PerilBuffDisappearTweenConfig, PerilFlagDroppedParticleController,
              SettlementFlagScale, OccupiedFlagScale)

namespace {

const Quaternion& FacingTheSeat() { return MapController::Instance()->SeatRotation(); }

// The first alpha is set here, so that the flag isn't drawn with its old one before the tween's
// first step.
void FadeFlag(const Tween& tween, Vantle::SceneObject& flag, float from, float to) {
    SetModelAlpha(flag, from);
    tween.Value(from, to, [&flag](float alpha) { SetModelAlpha(flag, alpha); });
}

}  // namespace

std::vector<Vantle::Transform*> TileFlags::Standing(Set set) const {
    std::vector<Vantle::Transform*> standing;
    for (Vantle::Transform* flag : _sets[size_t(set)].Flags)
        if (flag) standing.push_back(flag);
    return standing;
}

// The array has to keep the order of TileFlagSet, since the set is its index. The result may point
// into _replacementFlagConfig, which ResetSettlementFlagLocators empties, so don't keep the
// reference across a wait.
const FlagConfig& TileFlags::ConfigOf(Set set) const {
    if (set == Set::SettlementFlags && _replacementFlagConfig) return *_replacementFlagConfig;
    return *std::array{&PerilConfig, &ScoutConfig, &SettlementConfig, &ClanCastleConfig,
                       &SecretEncounterConfig}[size_t(set)];
}

// Coming.

Vector3 TileFlags::CalculateFlagPos(const Vector3& offset, Set set) const {
    return ModifyFlagLocation(Transform().Position() + FacingTheSeat() * offset, set);
}

Vector3 TileFlags::ModifyFlagLocation(const Vector3& flagPosition, Set set) const {
    const QuorvelEngine::TileAsset* asset = SceneObject().Component<TileController>()->TileAsset();
    const auto* config = asset ? asset->GetFlagConfig(set) : nullptr;
    // The asset's place is local to the tile and replaces flagPosition entirely, the seat's
    // rotation included.
    return config ? Transform().TransformPoint(config->TileLocalOffset) : flagPosition;
}

Vantle::Transform* TileFlags::CreateFlagObject(const std::string& flag, Set set, Vantle::Transform& parent) {
    Vantle::SceneObject* object = CreateModel(flag, &parent);
    if (!object) return nullptr;
    object->Transform().SetRotation(FacingTheSeat());
    return _sets[size_t(set)].Flags.emplace_back(&object->Transform());
}

Vantle::Transform* TileFlags::CreateFreeFlag(const std::string& flag, Set set) {
    Vantle::Transform* created = CreateFlagObject(flag, set, Transform());
    // The local position that came with the model is read as the offset before it is overwritten.
    // Unless the tile's asset has its own place, a seat turned by 180 degrees about the vertical
    // puts an offset of x = 1 at x = -1 from the tile's centre.
    if (created) created->SetPosition(CalculateFlagPos(created->LocalPosition(), set));
    return created;
}

void TileFlags::AppearFlagInstant(const std::string& flag, Set set, std::optional<Vector3> position) {
    Vantle::Transform* created = CreateFreeFlag(flag, set);
    if (created && position) created->SetPosition(*position);
}

void TileFlags::CreateFlag(const std::string& flag, Set set, const FlagTweenConfig* overrideTweenConfig,
                           Callback onTweenComplete) {
    const FlagTweenConfig& config = overrideTweenConfig ? *overrideTweenConfig : ConfigOf(set).AppearConfig;
    // If no model can be made, nothing is tweened and onTweenComplete isn't called.
    if (Vantle::Transform* created = CreateFreeFlag(flag, set))
        TweenIn(*created, config, std::move(onTweenComplete));
}

void TileFlags::TweenIn(Vantle::Transform& flag, const FlagTweenConfig& config, Callback onComplete) {
    const Tween tween = Tween::To(&flag, config.TweenDuration).Ease(config.EaseType);
    if (config.TweenType == FlagTweenType::Alpha) {
        FadeFlag(tween.OnComplete(std::move(onComplete)), flag.SceneObject(), 0, 1);
        return;
    }
    // In its parent's space, so that it also lands on a tower that rises meanwhile.
    const Vector3 rest = flag.LocalPosition();
    // Lifted first, then let down: with a rest height of 0.2 and a Distance of 1.7 it starts at
    // 1.9 and ends at 0.2. A fade plays no landing particles.
    flag.SetLocalPosition(rest + Vector3::Up * config.Distance);
    tween.LocalY(rest.y).OnComplete([this, &flag, onComplete = std::move(onComplete)] {
        ParticleSystemController::PlayOnce(PerilFlagDroppedParticleController, &flag);
        if (onComplete) onComplete();
    });
}

// Going.

void TileFlags::TweenOut(Vantle::Transform& flag, const FlagTweenConfig& config) {
    // The flag may still be dropping or fading in, and two tweens would then change the same
    // height or alpha.
    Tween::StopAll(&flag);
    const Tween tween = Tween::To(&flag, config.TweenDuration).Ease(config.EaseType);
    tween.OnComplete([&flag] { DestroyObject(&flag.SceneObject()); });
    if (config.TweenType == FlagTweenType::Alpha)
        FadeFlag(tween, flag.SceneObject(), 1, 0);
    else
        tween.LocalY(flag.LocalPosition().y - config.Distance);
}

void TileFlags::DestroyFlags(Set set, Callback onComplete, const FlagTweenConfig* overrideTweenConfig) {
    FlagSet& flags = _sets[size_t(set)];
    // Raised even if the set is empty, since a settlement's routine or a replacement may be
    // waiting to fill it.
    ++flags.Generation;
    const FlagTweenConfig& config =
        overrideTweenConfig ? *overrideTweenConfig : ConfigOf(set).DisappearConfig;
    // Moving the flags out lets new ones join the set while the old ones leave, without going with
    // them. The routine gets its own copy of the config, as the caller's may be gone before it
    // ends.
    StartRoutine(DestroyFlagObjectsCoroutine(std::exchange(flags.Flags, {}), config, std::move(onComplete)));
}

// A Delay follows each flag, the last one too, and onComplete comes after that, not at the end of
// the last tween. With a Delay of 0.2 and a TweenDuration of 0.3, six flags start to leave between
// 0 and 1.0 seconds, onComplete is called at about 1.2 and the last flag is gone at about 1.3.
Vantle::Routine TileFlags::DestroyFlagObjectsCoroutine(Transforms flags, FlagTweenConfig config,
                                                       Callback onComplete) {
    for (Vantle::Transform* flag : flags) {
        if (flag) TweenOut(*flag, config);
        co_await GameplayTime::WaitForSecondsExt(config.Delay);
    }
    if (onComplete) onComplete();
}

// DestroyFlags adds one to Generation, so the lambda expects the present value plus one. From 3 it
// remembers 4; another removal during the wait makes it 5, and next is dropped.
void TileFlags::AfterFlagsLeft(Set set, const FlagTweenConfig* overrideTweenConfig, Callback next) {
    const auto unlessCalledOff = [&flags = _sets[size_t(set)], generation = _sets[size_t(set)].Generation + 1,
                                  next = std::move(next)] {
        if (flags.Generation == generation) next();
    };
    DestroyFlags(set, unlessCalledOff, overrideTweenConfig);
}

void TileFlags::ReplaceFlags(const std::string& flag, Set set, Callback onTweenComplete) {
    AfterFlagsLeft(set, nullptr, [=, this] { CreateFlag(flag, set, nullptr, onTweenComplete); });
}

void TileFlags::SwapFlags(const std::string& flag, Set set) {
    AfterFlagsLeft(set, &PerilBuffDisappearTweenConfig,
                   [=, this] { CreateFlag(flag, set, &PerilBuffAppearTweenConfig); });
}

// Settlements.

void TileFlags::CreateDefaultSettlementFlagLocators() {
    const Quaternion turn = Quaternion::Euler(0, SettlementConfig.FlagRotation, 0);
    for (const Vector3& corner : MapController::Instance()->TileMeasurements().CornerOffsets) {
        const std::string name = Common::Format("FlagLocator{0}", int(_defaultSettlementFlagLocators.size()));
        Vantle::Transform& locator = Vantle::World::NewObject(name, &Transform()).Transform();
        // On a tile 2 wide the offset is 1 long, so a FlagOffsetScale of 0.9 puts the locator 0.9
        // from the middle. Each call of this method appends a full round of locators, so call it
        // once per tile.
        locator.SetLocalPosition(turn * corner * SettlementConfig.FlagOffsetScale);
        _defaultSettlementFlagLocators.emplace_back(&locator);
    }
}

const TileFlags::Transforms& TileFlags::CurrentSettlementFlagLocators() const {
    return _temporarySettlementFlagLocators.empty() ? _defaultSettlementFlagLocators
                                                    : _temporarySettlementFlagLocators;
}

// A list of the wrong length leaves both the locators and the config as they were. Flags that
// already stand aren't moved here; that takes MoveToCurrentLocator.
void TileFlags::SetTemporarySettlementFlagLocators(const Transforms& locators,
                                                   const FlagConfig& replacementConfig) {
    if (locators.size() != _defaultSettlementFlagLocators.size())
        return Log::Warn(
            "Required {0} temporary settlement flag locators, but {1} were provided to "
            "SetTemporarySettlementFlagLocators",
            int(_defaultSettlementFlagLocators.size()), int(locators.size()));
    _temporarySettlementFlagLocators = locators;
    _replacementFlagConfig = replacementConfig;
}

void TileFlags::ResetSettlementFlagLocators() {
    _temporarySettlementFlagLocators.clear();
    _replacementFlagConfig.reset();
}

// Measured in the world, since the locators may have different parents. The result is null when
// there are none.
Vantle::Transform* TileFlags::GetClosestCurrentLocatorToFlagLocator(
    const Vantle::Transform& flagLocator) const {
    const Transforms& locators = CurrentSettlementFlagLocators();
    const auto distance = [&](const auto& locator) {
        return Distance(locator->Position(), flagLocator.Position());
    };
    return locators.empty() ? nullptr : std::ranges::min(locators, {}, distance).Target();
}

void TileFlags::PutOnLocator(Vantle::Transform& flag, Vantle::Transform& locator) {
    // The parent comes first, as the local position counts from it. The rotation is set in the
    // world, so the flag faces the seat however the locator is turned.
    flag.SetParent(&locator);
    flag.SetLocalPosition({});
    flag.SetRotation(FacingTheSeat());
}

// The place of the flag's parent is what counts, so it has to have one. A parent that is itself a
// current locator is the nearest, at distance 0, and the flag stays.
void TileFlags::MoveToCurrentLocator(Vantle::Transform& flag) const {
    Vantle::Transform* nearest = GetClosestCurrentLocatorToFlagLocator(*flag.Parent());
    if (nearest && nearest != flag.Parent()) PutOnLocator(flag, *nearest);
}

Vantle::Transform* TileFlags::CreateSettlementFlag(const std::string& flag, Vantle::Transform& locator) {
    Vantle::Transform* created = CreateFlagObject(flag, Set::SettlementFlags, locator);
    // A new flag takes the size that the others have been eased to, or the full one while that is
    // still 0.
    if (created)
        created->SetLocalScale(Vector3::One *
                               (_settlementFlagScale > 0 ? _settlementFlagScale : SettlementFlagScale));
    return created;
}

// Six large ones would hide whoever stands among them.
void TileFlags::OnUpdate() {
    const Transforms& flags = _sets[size_t(Set::SettlementFlags)].Flags;
    if (flags.empty()) return;
    const QuorvelEngine::Tile* tile = SceneObject().Component<TileController>()->Tile();
    const QuorvelEngine::Creature* there = tile ? tile->GetCreature() : nullptr;
    const bool isOccupied = there && there->IsVisibleToLocalPlayer();
    const float wanted = isOccupied ? OccupiedFlagScale : SettlementFlagScale;
    if (_settlementFlagScale == wanted) return;
    constexpr float ChangeInASecond = 2;
    const float step = ChangeInASecond * Time::DeltaTime();
    // The first size is taken at once. Later, with frames of 0.05 seconds, 1 goes to 0.75 by way
    // of 0.9 and 0.8. The clamp ends on the wanted value exactly, so the comparison above can stop
    // the work.
    _settlementFlagScale = _settlementFlagScale == 0
                               ? wanted
                               : std::clamp(wanted, _settlementFlagScale - step, _settlementFlagScale + step);
    for (Vantle::Transform* flag : flags)
        if (flag) flag->SetLocalScale(Vector3::One * _settlementFlagScale);
}

void TileFlags::AppearSettlementFlagsInstant(const std::string& flag) {
    // The warning stops nothing: the new flags join those that stand.
    if (!Standing(Set::SettlementFlags).empty())
        Log::Warn("AppearSettlementFlagsInstant for tileset {0} when there are already flags there!",
                  Set::SettlementFlags);
    for (Vantle::Transform* locator : CurrentSettlementFlagLocators()) CreateSettlementFlag(flag, *locator);
}

void TileFlags::CreateSettlementFlags(const std::string& flag) {
    if (!Standing(Set::SettlementFlags).empty())
        Log::Warn("CreateSettlementFlagObjectsCoroutine for tileset {0} when there are already flags there!",
                  Set::SettlementFlags);
    StartRoutine(CreateSettlementFlagObjectsCoroutine(flag));
}

// The flag keeps to the corners of the ground, since walls may come or go meanwhile.
Vantle::Routine TileFlags::CreateSettlementFlagObjectsCoroutine(std::string flag) {
    const FlagSet& flags = _sets[size_t(Set::SettlementFlags)];
    const int generation = flags.Generation;
    for (const Vantle::Transform* corner : _defaultSettlementFlagLocators) {
        // The set may have been emptied during the wait; going on would put flags into it again.
        if (flags.Generation != generation) co_return;
        // Read anew for each corner, so that a config replaced or reset between two flags counts
        // from the next one.
        const FlagTweenConfig config = ConfigOf(Set::SettlementFlags).AppearConfig;
        // There is a nearest locator whenever this loop runs, since the default ones stand in for
        // missing temporary ones. They may change during the drop, so the flag looks for its place
        // again when it lands.
        if (Vantle::Transform* created =
                CreateSettlementFlag(flag, *GetClosestCurrentLocatorToFlagLocator(*corner)))
            TweenIn(*created, config, [this, created] { MoveToCurrentLocator(*created); });
        co_await GameplayTime::WaitForSecondsExt(config.Delay);
    }
}

}  // namespace Veskaran::QuorvelVantle
