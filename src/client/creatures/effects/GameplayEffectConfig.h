#pragma once

#include "client/audio/FMODAudioEvent.h"
#include "client/fx/TweenConfig.h"
#include "stage/templates/Component.h"
#include "stage/templates/StageRecords.h"

namespace Veskaran::QuorvelVantle {

// On the tile, on the affected creature, or on the card's player. The last two are on the card's player as
// well, with particles that fly there from several affected creatures (Syphon) or from one (Leech).
ENUM(EffectAttachType, int, Tile, Creature, CardPlayer, Syphon, Leech)
ENUM(EffectObjectAnimateType, int, Spawn, FlyFromCardPlayer)

// How the board shows a card or a reward taking effect: a record of content/stage/effects.jsonc.
struct GameplayEffectConfig {
    static Vantle::StageRecords<GameplayEffectConfig>& Records();

    EffectAttachType AttachType = EffectAttachType::Tile;
    Vantle::Prefab ParticleSystemController, SecondaryParticleSystemController;
    Vantle::Vector3 Offset;             // of all particles and of the object
    std::optional<Vantle::Color> Tint;  // likewise
    FMODAudioEvent Audio;

    // Only an object makes the card wait.
    Vantle::Prefab EffectObject;
    QuorvelVantle::EffectObjectAnimateType EffectObjectAnimateType =
        QuorvelVantle::EffectObjectAnimateType::Spawn;
    float EffectObjectPreApplyDuration = 0.5f, EffectObjectPostApplyDuration = 0.5f;
    TweenConfig FlyTweenConfig;
    float FlyYOffset = 0;    // how high its arc rises
    float FlySpinSpeed = 0;  // in degrees a second

    SAVED_RECORD(GameplayEffectConfig)
};

}  // namespace Veskaran::QuorvelVantle
