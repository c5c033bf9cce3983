/*
 * Lists for saving the members of the plain structs by which assets tell the views how to show
 * cards, creatures, dice and tiles. There is no logic here: the header declares the data with its
 * defaults, and this source names the same members to the macro. A change to a struct's members
 * therefore has to be made in both places.
 */
#include "assets/views/ViewRecords.h"

namespace Veskaran::QuorvelEngine {

// These structs have no base class, so this form of the macro takes the struct's name and then its
// members, without a base between them.
SAVED_MEMBERS(CardShaderSampler, SamplerName, TextureName)
SAVED_MEMBERS(CardShaderColor, PropertyName, Color)
SAVED_MEMBERS(CardAnimationConfig, AtlasName, FramesPerSecond, FirstFrameDelay, ScrollMode, ScrollLayer,
              ScrollAngle, ScrollSpeed, ScrollAmplitude, ScrollPitch, CustomSamplers, CustomColors)
SAVED_MEMBERS(ModelAttachment, Name, ActiveOnAwake, Prefab, TransformPath)
SAVED_MEMBERS(StealthConfig, TweenAlpha, TweenDuration, StealthAudioOn, StealthAudioOff)
SAVED_MEMBERS(HeroPowerEffect, ParticleEffectPrefab, ParticleEffectParentName,
              ParticleEffectActiveNodeTransformPath, DisableParticleEffectPrefab,
              DisableParticleEffectParentName, DisableParticleEffectActiveNodeTransformPath)
SAVED_MEMBERS(WeaponTrailConfig, Type, WeaponTrailPrefab, WeaponTransformPath)
SAVED_MEMBERS(DieStatEffectConfig, StatsType, StatRange, MinStatValue, MaxStatValue, PhaseType,
              ParticleEffectType, MovementSpeedThreshold, ParticlePrefab, MaterialColorPropertyName,
              MaterialAlpha, OverrideMaterial, AudioParameterName, AudioParameterValue)
SAVED_MEMBERS(TileVisualEffectConfig, TriggerType, CardId, VisualType, TileModificationPrefab)
SAVED_MEMBERS(TileSwitchEffectConfig, SwitchFromTileType, Audio, ParticleControllerPrefab,
              ParticleActiveDuration, PermanentFixturePrefab, FadeUpEmissionMap, EmissionColor,
              EmissionMapFadeDuration, SwitchYOffset, NewTileRaiseTime, NewTileRaiseTweenType,
              OldTileLowerTime, OldTileLowerTweenType, FadeWhileLowering)
SAVED_MEMBERS(TileFlagVisualConfig, ApplicableTileFlagSet, TileLocalOffset)

}  // namespace Veskaran::QuorvelEngine
