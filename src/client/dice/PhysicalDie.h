#pragma once

#include <map>
#include <memory>

#include "assets/AssetEnums.h"
#include "assets/Forward.h"
#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "engine/Forward.h"
#include "engine/combat/DiceSymbol.h"
#include "engine/combat/SymbolResolver.h"
#include "engine/core/HeldTransaction.h"
#include "engine/core/Ids.h"
#include "stage/Forward.h"
#include "stage/physics/PhysicsCollider.h"

namespace Veskaran::QuorvelVantle {

class DieStatEffect;
class ParticleSystemController;

// The face on which a Local die settles is its result. The others are thrown for show, and keep moving until
// they are told theirs.
ENUM(PhysicalDieType, int, Local, Remote, Preset)
ENUM(BoxFace, int, Top, Bottom, Front, Back, Left, Right)

Vantle::Vector3 GetNormal(BoxFace face);

// One die: a body that is thrown and read, in the skin of its owner.
class PhysicalDie : public Vantle::SceneBehaviour {
    using DiceResolution = QuorvelEngine::DiceResolution;
    using DiceSymbol = QuorvelEngine::DiceSymbol;
    using DieParticleType = QuorvelEngine::DieParticleType;

public:
    static constexpr int FaceCount = 6;
    // In seconds: how long a die must lie still, and after how long a Local die is read however it lies.
    static constexpr float EnsureSettledPeriod = .2f, ForceSettledPeriod = 10;

    PhysicalDie();
    ~PhysicalDie() override;

    std::vector<DiceSymbol> FaceValues;          // by BoxFace
    std::map<DiceSymbol, float> SymbolRotation;  // degrees about the vertical that stand a symbol upright
    Vantle::PhysicMaterial LocalDieMaterial, RemoteDieMaterial;
    Vantle::Color Outline = Vantle::Color::Clear;
    float RemoteDieMinimumSpeed = 5;
    float SpecialMovementParticleMinimumSpeed = 3;

    QuorvelEngine::InstanceId DieInstanceId;
    QuorvelEngine::SymbolResolutionData ResolutionData;
    std::string Origin;  // the name of what has locked it, or what lets it count as it does
    DiceSymbol PresetResolution = DiceSymbol::Rot;
    float PresetResolutionTime = 0;
    // Completed when the die has reached its place.
    QuorvelEngine::HeldTransaction Arrival;

    // A player's own pictures for the dice made from now on; what is null stays as it was.
    static void GenerateReplacementMaterialForDefaultDie(std::shared_ptr<Vantle::Texture> main,
                                                         std::shared_ptr<Vantle::Texture> normal);
    static void GenerateReplacementMaterial(const std::string& dieIdString,
                                            std::shared_ptr<Vantle::Texture> main,
                                            std::shared_ptr<Vantle::Texture> normal);
    static bool HasReplacementMaterial(const std::string& dieIdString);

    // A die on display has no creature.
    void Init(const QuorvelEngine::DieAsset& skin, QuorvelEngine::Creature* creature);
    const QuorvelEngine::DieAsset* DieAsset() const { return _skin; }
    QuorvelEngine::Creature* Creature() const { return _creature; }
    Vantle::ModelRenderer* Model() const;
    Vantle::Rigidbody& Body() const;

    PhysicalDieType Type() const { return _type; }
    void SetType(PhysicalDieType type);
    bool IsFrozen() const;
    void SetFrozen(bool isFrozen);
    bool IsRolling() const;
    // The callback runs once the die has settled, or when it is destroyed by Destroy before that.
    void Roll(const Vantle::Vector3& initialPosition, const Vantle::Quaternion& initialRotation,
              const Vantle::Vector3& force, const Vantle::Vector3& torque,
              std::function<void(PhysicalDie&)> onSettled);
    // Moves a die that lies still. It is there at once, and its model follows.
    void SlideTo(const Vantle::Vector3& place);
    // The die's result comes from elsewhere: nobody is told when it settles.
    void AbandonRoll();

    BoxFace TopFace() const;
    void SetTopFace(BoxFace face);
    DiceSymbol Value() const;
    void SetValue(DiceSymbol symbol);
    std::optional<BoxFace> Face(DiceSymbol symbol) const;
    // The rotation that shows the symbol on top, upright.
    Vantle::Quaternion Rotation(DiceSymbol symbol) const;
    void RandomizeRotation();
    // A concealed die shows question marks, until it is thrown or told its value.
    void SetConcealed(bool isConcealed);

    void Appear();
    void Remove(DiceResolution resolution);
    void RemoveInstant();
    void Destroy();

    void SetTrailRendererEnabled(bool enabled);
    void PlaySymbolEffect();
    void PlayPreLockInResolutionEffect();
    void PlayPostLockInResolutionEffect();
    void PlayReflectBlockEffect() { PlayParticleType(DieParticleType::OutcomeReflectBlock, true, false); }
    void PlayParticleType(DieParticleType type, bool destroyWhenDone, bool setParent);

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnNotice(const Vantle::Notice& notice) override;
    void OnDestroy() override;

private:
    struct LooseParticles {
        Vantle::WeakReference<ParticleSystemController> Effect;
        bool Follows;
    };

    Vantle::Routine WatchForRest();
    void KeepMoving();
    void FinishRoll();
    void AddContactDrag(float sign);
    Vantle::Prefab ParticlesFor(DieParticleType type) const;
    void PlayContactEffects();
    void DestroyOwnParticles();

    float _dragOnContact = 0, _angularDragOnContact = 0;
    TweenConfig _missTweenConfig{.6f, Vantle::EaseType::SineInOut};
    TweenConfig _removeTweenConfig{.3f, Vantle::EaseType::BackInOut};
    TweenConfig _appearTweenConfig{1, Vantle::EaseType::BackOut};
    std::map<DieParticleType, std::string> _defaultParticles;
    std::map<DiceSymbol, FMODAudioEvent> _defaultSymbolAudio;
    // By resolution: before the die goes to its place, on arrival, and on top of the sound of locking in.
    std::map<DiceResolution, FMODAudioEvent> _settleAudio, _resolutionAudio, _lockInLayerAudio;
    FMODAudioEvent _lockInAudio;

    PhysicalDieType _type = PhysicalDieType::Local;
    std::function<void(PhysicalDie&)> _onSettled;
    Vantle::RoutineHandle _restWatch;
    const QuorvelEngine::DieAsset* _skin = nullptr;
    QuorvelEngine::Creature* _creature = nullptr;
    std::vector<std::unique_ptr<DieStatEffect>> _statEffects;
    std::vector<LooseParticles> _nonParentedParticleControllers;
    Vantle::WeakReference<ParticleSystemController> _specialMovementParticleController;

    SAVED_RECORD(PhysicalDie)
};

}  // namespace Veskaran::QuorvelVantle
