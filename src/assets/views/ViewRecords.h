#pragma once

#include <string>
#include <vector>

#include "assets/AssetEnums.h"
#include "common/saving/SavedMath.h"
#include "data/GameDatabaseAssetId.h"
#include "data/content/ContentColor.h"
#include "engine/board/BoardEnums.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"

// Records in which assets tell the views what to show. Templates, materials, textures and sounds are named by
// their paths, with the name of their bundle before a colon unless they lie in the asset's own. Times are in
// seconds, angles in degrees.
namespace Veskaran::QuorvelEngine {

// Cards.

// Another texture for a card's shader.
struct CardShaderSampler {
    std::string SamplerName;
    std::string TextureName;

    SAVED_RECORD(CardShaderSampler)
};

struct CardShaderColor {
    std::string PropertyName;
    Vantle::Color Color = Vantle::Color::White;

    SAVED_RECORD(CardShaderColor)
};

// How the art of a card moves.
struct CardAnimationConfig {
    std::string AtlasName;
    int FramesPerSecond = 25;
    float FirstFrameDelay = 0;
    CardAnimationScrollMode ScrollMode = CardAnimationScrollMode::None;
    CardAnimationScrollLayer ScrollLayer = CardAnimationScrollLayer::Midground;
    int ScrollAngle = 0;
    float ScrollSpeed = 0.1f;
    float ScrollAmplitude = 1;
    float ScrollPitch = 1;
    std::vector<CardShaderSampler> CustomSamplers;
    std::vector<CardShaderColor> CustomColors;

    SAVED_RECORD(CardAnimationConfig)
};

// Creatures.

// A thing that hangs on a creature's model.
struct ModelAttachment {
    std::string Name;
    bool ActiveOnAwake = true;
    std::string Prefab;
    std::string TransformPath;

    SAVED_RECORD(ModelAttachment)
};

struct StealthConfig {
    float TweenAlpha = 0.4f;
    float TweenDuration = 0.25f;
    std::string StealthAudioOn;
    std::string StealthAudioOff;

    SAVED_RECORD(StealthConfig)
};

struct HeroPowerEffect {
    std::string ParticleEffectPrefab;
    std::string ParticleEffectParentName;
    std::string ParticleEffectActiveNodeTransformPath;
    std::string DisableParticleEffectPrefab;
    std::string DisableParticleEffectParentName;
    std::string DisableParticleEffectActiveNodeTransformPath;

    SAVED_RECORD(HeroPowerEffect)
};

struct WeaponTrailConfig {
    WeaponTrailType Type = WeaponTrailType::None;
    std::string WeaponTrailPrefab;
    std::string WeaponTransformPath;

    SAVED_RECORD(WeaponTrailConfig)
};

// Dice.

// How a stat of the roller, or the phase, shows on a die.
struct DieStatEffectConfig {
    CreatureStatsType StatsType = CreatureStatsType::None;
    DieStatEffectStatRange StatRange = DieStatEffectStatRange::Range;
    int MinStatValue = 0;
    int MaxStatValue = 0;
    QuorvelEngine::PhaseType PhaseType = QuorvelEngine::PhaseType::Both;
    DieStatParticleEffectType ParticleEffectType = DieStatParticleEffectType::Always;
    float MovementSpeedThreshold = 3;
    std::string ParticlePrefab;
    std::string MaterialColorPropertyName;
    float MaterialAlpha = 1;
    std::string OverrideMaterial;
    std::string AudioParameterName;
    float AudioParameterValue = 0;

    SAVED_RECORD(DieStatEffectConfig)
};

// Tiles.

// The change of a tile's look by a card's lasting effect.
struct TileVisualEffectConfig {
    TileVisualEffectTriggerType TriggerType = TileVisualEffectTriggerType::CardEffect;
    GameDatabaseAssetId CardId;
    TileVisualEffectType VisualType = TileVisualEffectType::TileModification;
    std::string TileModificationPrefab;

    SAVED_RECORD(TileVisualEffectConfig)
};

// How a tile takes the place of one of another type.
struct TileSwitchEffectConfig {
    TileType SwitchFromTileType = TileType::None;
    std::string Audio;
    std::string ParticleControllerPrefab;
    float ParticleActiveDuration = 0;
    std::string PermanentFixturePrefab;
    bool FadeUpEmissionMap = false;
    Vantle::Color EmissionColor = Vantle::Color::White;  // in which the old model then glows
    float EmissionMapFadeDuration = 0;
    float SwitchYOffset = -0.375f;
    float NewTileRaiseTime = 0.333f;
    std::string NewTileRaiseTweenType;
    float OldTileLowerTime = 1;
    std::string OldTileLowerTweenType;
    bool FadeWhileLowering = false;

    SAVED_RECORD(TileSwitchEffectConfig)
};

// Where the flags of one set stand on a tile, in its own space.
struct TileFlagVisualConfig {
    TileFlagSet ApplicableTileFlagSet = TileFlagSet::PerilsFlags;
    Vantle::Vector3 TileLocalOffset;

    SAVED_RECORD(TileFlagVisualConfig)
};

}  // namespace Veskaran::QuorvelEngine
