/*
 * Names the fields by which the modifier records declared in the header are saved. Each list
 * belongs to a struct marked there with SAVED_RECORD and must be kept in step with its fields.
 */
#include "engine/core/GameplayModifiers.h"
#include "engine/cards/CardType.h"

namespace Veskaran::QuorvelEngine {

// Lists stored fields only; DoesPreventProgression is worked out from Type.
SAVED_MEMBERS(GameplayModifierEngineData, Type, CanBeModifiedInGame, CanBeModifiedInPrologue)
SAVED_MEMBERS(GameplayModifierBooleanEngineData, Type, Value)
SAVED_MEMBERS(GameplayModifierIntEngineData, Type, Value)
SAVED_MEMBERS(GameplayModifierMapEngineData, MapAssetId)
SAVED_MEMBERS(GameplayModifierCreatureConfigEngineData, CreatureType, Fight, Body, Rot, RefillActionPoints,
              Wits, Spirit, Prestige, StartEquippedCards, RandomStartEquippedCards)
SAVED_MEMBERS(GameplayModifierTimer, Enabled, AddsToTurnTimer, Duration, DurationPerElement, ShowsAt,
              PlayUrgentAudioAt)
SAVED_MEMBERS(GameplayModifierTimersEngineData, HeroSelectTimer, AlwaysShowTimerOnTurn, TurnTimer,
              TakeActionBehaviour, PerActionTurnTimeToAdd, BurndownTimer, CardDrawTimer, ChooseRumourTimer,
              EncounterQuestTimer, KingsDecTimer, QuestOutcomeTimer, ConfirmationTimer)

}  // namespace Veskaran::QuorvelEngine
