#pragma once

#include <vector>

#include "common/saving/Saved.h"
#include "data/EngineData.h"
#include "engine/Forward.h"
#include "engine/core/CoreEnums.h"
#include "engine/creatures/CreatureEnums.h"

namespace Veskaran::QuorvelEngine {

class BaseGame;

// Something that players may change for one match: a house rule or a gameplay option.
struct GameplayModifierEngineData : EngineData {
    GameplayModifierType Type = GameplayModifierType::HouseRule;
    bool CanBeModifiedInGame = false;
    bool CanBeModifiedInPrologue = false;

    // A house rule keeps the match from counting towards the player's progression.
    bool DoesPreventProgression() const { return Type == GameplayModifierType::HouseRule; }

    SAVED_RECORD(GameplayModifierEngineData)
};

// The value chosen for a modifier.
struct GameplayModifierOptionEngineData : EngineData {
protected:
    GameplayModifierOptionEngineData() = default;
};

struct GameplayModifierBooleanEngineData : GameplayModifierOptionEngineData {
    GameplayModifierBooleanType Type = GameplayModifierBooleanType::QuickAITurns;
    bool Value = false;

    SAVED_RECORD(GameplayModifierBooleanEngineData)
};

struct GameplayModifierIntEngineData : GameplayModifierOptionEngineData {
    GameplayModifierIntType Type = GameplayModifierIntType::KingsPerilTopupCount;
    int Value = 0;

    SAVED_RECORD(GameplayModifierIntEngineData)
};

struct GameplayModifierMapEngineData : GameplayModifierOptionEngineData {
    GameDatabaseAssetId MapAssetId;

    SAVED_RECORD(GameplayModifierMapEngineData)
};

// Changes to the stats and the starting equipment of one kind of creature.
struct GameplayModifierCreatureConfigEngineData : GameplayModifierOptionEngineData {
    QuorvelEngine::CreatureType CreatureType = QuorvelEngine::CreatureType::Hero;
    int Fight = 0;
    int Body = 0;
    int Rot = 0;
    int RefillActionPoints = 0;
    int Wits = 0;
    int Spirit = 0;
    int Prestige = 0;
    std::vector<GameDatabaseAssetId> StartEquippedCards;
    std::vector<CardType> RandomStartEquippedCards;

    SAVED_RECORD(GameplayModifierCreatureConfigEngineData)
};

// Times in seconds.
struct GameplayModifierTimer {
    bool Enabled = false;
    bool AddsToTurnTimer = false;
    int Duration = 0;
    int DurationPerElement = 0;
    int ShowsAt = 0;
    int PlayUrgentAudioAt = 0;

    SAVED_RECORD(GameplayModifierTimer)
};

struct GameplayModifierTimersEngineData : GameplayModifierOptionEngineData {
    GameplayModifierTimer HeroSelectTimer;
    bool AlwaysShowTimerOnTurn = false;
    GameplayModifierTimer TurnTimer;
    QuorvelEngine::TakeActionBehaviour TakeActionBehaviour =
        QuorvelEngine::TakeActionBehaviour::ResetTurnTimer;
    int PerActionTurnTimeToAdd = 2;
    GameplayModifierTimer BurndownTimer;
    GameplayModifierTimer CardDrawTimer;
    GameplayModifierTimer ChooseRumourTimer;
    GameplayModifierTimer EncounterQuestTimer;
    GameplayModifierTimer KingsDecTimer;
    GameplayModifierTimer QuestOutcomeTimer;
    GameplayModifierTimer ConfirmationTimer;

    SAVED_RECORD(GameplayModifierTimersEngineData)
};

// The clocks of the house rules. Null once only computer players are left in a match with friends, since
// nobody waits for the player any more.
const GameplayModifierTimersEngineData* TimersOf(const BaseGame& game);

}  // namespace Veskaran::QuorvelEngine
