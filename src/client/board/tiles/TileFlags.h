#pragma once

#include <array>
#include <functional>

#include "assets/AssetEnums.h"
#include "stage/templates/Component.h"
#include "stage/tween/EaseType.h"

namespace Veskaran::QuorvelVantle {

ENUM(FlagTweenType, int, Position, Alpha)

// How a flag comes or goes: it drops and sinks, or it fades.
struct FlagTweenConfig {
    Vantle::EaseType EaseType = Vantle::EaseType::BounceOut;
    FlagTweenType TweenType = FlagTweenType::Position;
    float TweenDuration = 0.3f;
    float Delay = 0.2f;  // until the next flag of its set
    float Distance = 1.7f;

    SAVED_RECORD(FlagTweenConfig)
};

struct FlagConfig {
    FlagTweenConfig AppearConfig, DisappearConfig;
    // The distance of a settlement's flags from the tile's middle, as a part of the way to its corners.
    float FlagOffsetScale = 0.9f;
    float FlagRotation = 0;

    SAVED_RECORD(FlagConfig)
};

// The flags that stand on one tile, in sets, all facing the local player's seat. A flag is named as a model
// or as a template, whose position then counts from the tile's centre as that seat sees it.
class TileFlags : public Vantle::SceneBehaviour {
public:
    using Set = QuorvelEngine::TileFlagSet;
    using Callback = std::function<void()>;
    using Transforms = std::vector<Vantle::WeakReference<Vantle::Transform>>;

    FlagConfig PerilConfig, ScoutConfig, SettlementConfig, ClanCastleConfig, SecretEncounterConfig;
    FlagTweenConfig PerilBuffAppearTweenConfig, PerilBuffDisappearTweenConfig;
    Vantle::Prefab PerilFlagDroppedParticleController;
    float SettlementFlagScale = 1, OccupiedFlagScale = 1;  // smaller around somebody who is seen there

    std::vector<Vantle::Transform*> Standing(Set set) const;

    void AppearFlagInstant(const std::string& flag, Set set, std::optional<Vantle::Vector3> position = {});
    void CreateFlag(const std::string& flag, Set set, const FlagTweenConfig* overrideTweenConfig = nullptr,
                    Callback onTweenComplete = nullptr);
    // The set is empty at once and its flags leave one by one. Flags that were still to come stay away.
    void DestroyFlags(Set set, Callback onComplete = nullptr,
                      const FlagTweenConfig* overrideTweenConfig = nullptr);
    // The new flag comes when the old ones have left.
    void ReplaceFlags(const std::string& flag, Set set, Callback onTweenComplete = nullptr);
    // The same for another form of the same flag.
    void SwapFlags(const std::string& flag, Set set);

    // A settlement has a flag on each of six locators: its own on the ground, or those of its walls.
    void CreateDefaultSettlementFlagLocators();
    const Transforms& CurrentSettlementFlagLocators() const;
    void SetTemporarySettlementFlagLocators(const Transforms& locators, const FlagConfig& replacementConfig);
    void ResetSettlementFlagLocators();
    Vantle::Transform* GetClosestCurrentLocatorToFlagLocator(const Vantle::Transform& flagLocator) const;
    void AppearSettlementFlagsInstant(const std::string& flag);
    void CreateSettlementFlags(const std::string& flag);
    // Puts a flag that isn't on one of the current locators onto the nearest.
    void MoveToCurrentLocator(Vantle::Transform& flag) const;
    static void PutOnLocator(Vantle::Transform& flag, Vantle::Transform& locator);

protected:
    void OnUpdate() override;

private:
    struct FlagSet {
        Transforms Flags;
        int Generation = 0;  // counts the removals, each of which calls off what was to come
    };

    const FlagConfig& ConfigOf(Set set) const;
    Vantle::Vector3 CalculateFlagPos(const Vantle::Vector3& offset, Set set) const;
    // A type of tile may have a place of its own for a set.
    Vantle::Vector3 ModifyFlagLocation(const Vantle::Vector3& flagPosition, Set set) const;
    Vantle::Transform* CreateFlagObject(const std::string& flag, Set set, Vantle::Transform& parent);
    Vantle::Transform* CreateFreeFlag(const std::string& flag, Set set);
    Vantle::Transform* CreateSettlementFlag(const std::string& flag, Vantle::Transform& locator);
    void TweenIn(Vantle::Transform& flag, const FlagTweenConfig& config, Callback onComplete);
    static void TweenOut(Vantle::Transform& flag, const FlagTweenConfig& config);
    // Calls back once the set's flags have left, unless it has been emptied again meanwhile.
    void AfterFlagsLeft(Set set, const FlagTweenConfig* overrideTweenConfig, Callback next);
    Vantle::Routine CreateSettlementFlagObjectsCoroutine(std::string flag);
    Vantle::Routine DestroyFlagObjectsCoroutine(Transforms flags, FlagTweenConfig config,
                                                Callback onComplete);

    std::array<FlagSet, 5> _sets;
    float _settlementFlagScale = 0;  // now; 0 before the first
    Transforms _defaultSettlementFlagLocators, _temporarySettlementFlagLocators;
    std::optional<FlagConfig> _replacementFlagConfig;

    SAVED_RECORD(TileFlags)
};

}  // namespace Veskaran::QuorvelVantle
