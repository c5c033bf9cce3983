// The options that the players have chosen for this match, and the values that the rules read from them.

#include <algorithm>

#include "common/core/Platform.h"
#include "common/logging/Log.h"
#include "engine/core/Game.h"
#include "engine/core/GameClient.h"
#include "engine/core/GameConfig.h"
#include "engine/core/GameplayModifiers.h"
#include "engine/core/players/PlayerManager.h"

namespace Veskaran::QuorvelEngine {

void Game::SetupGameplayModifiers(const std::vector<const GameplayModifierEngineData*>& modifiers,
                                  const std::vector<const GameplayModifierOptionEngineData*>& options) {
    // The lists are paired by index and the surplus of the longer one is ignored: three modifiers
    // with two options set up two pairs. A modifier that occurs twice is logged and the loop goes
    // on.
    for (size_t i = 0; i < std::min(modifiers.size(), options.size()); ++i)
        if (!_activeGameplayModifiers.Add(modifiers[i], options[i]))
            Log::Error("Gameplay modifier {0} is set up twice", modifiers[i]->AssetId);

    // The tables are emptied first, so a type for which no active option exists reads as false or
    // 0.
    _boolGameplayModifierOptions.fill(false);
    _intGameplayModifierOptions.fill(0);
    for (const auto& [modifier, option] : _activeGameplayModifiers) ApplyGameplayOption(option);
}

void Game::ChangeGameplayOption(const GameplayModifierEngineData* gameplayModifier,
                                const GameplayModifierOptionEngineData* option) {
    // The map keeps which option is active, which is what gets saved by id, and the tables keep
    // its value for quick reading. Both are updated before the message, so a listener that asks
    // the match sees the new value.
    _activeGameplayModifiers[gameplayModifier] = option;
    ApplyGameplayOption(option);
    Message::GameplayOptionChanged::Send(gameplayModifier, option);
}

// Copies an option's value into the table for its type. A null option, or one of another kind such
// as the timers, matches neither cast and changes nothing; it is then found through the map of
// active modifiers alone.
void Game::ApplyGameplayOption(const GameplayModifierOptionEngineData* option) {
    if (const auto* boolean = dynamic_cast<const GameplayModifierBooleanEngineData*>(option))
        _boolGameplayModifierOptions.at(size_t(boolean->Type)) = boolean->Value;
    else if (const auto* integer = dynamic_cast<const GameplayModifierIntEngineData*>(option))
        _intGameplayModifierOptions.at(size_t(integer->Type)) = integer->Value;
}

bool BaseGame::GameplayModifierBoolEnabled(GameplayModifierBooleanType type) const {
    return _boolGameplayModifierOptions.at(size_t(type));
}

bool BaseGame::QuickAITurnsEnabled() const {
    return GameplayModifierBoolEnabled(GameplayModifierBooleanType::QuickAITurns);
}
bool BaseGame::DrawFirstHandEnabled() const {
    return GameplayModifierBoolEnabled(GameplayModifierBooleanType::DrawFirstHand);
}
bool BaseGame::TrueRandomFirstHandEnabled() const {
    return GameplayModifierBoolEnabled(GameplayModifierBooleanType::TrueRandomFirstHand);
}
bool BaseGame::KingImmuneToRotDamage() const {
    return GameplayModifierBoolEnabled(GameplayModifierBooleanType::KingImmuneToRotDamage);
}
bool BaseGame::DeadMansHandEnabled() const {
    return GameplayModifierBoolEnabled(GameplayModifierBooleanType::DeadMansHand);
}
// The flag behind the deck builder is the one called PrototypeD.
bool BaseGame::DeckBuilderEnabled() const {
    return GameplayModifierBoolEnabled(GameplayModifierBooleanType::PrototypeD);
}
bool BaseGame::ExplodePoolEnabled() const {
    return GameplayModifierBoolEnabled(GameplayModifierBooleanType::ExplodePool);
}

int BaseGame::KingsPerilTopupCount() const {
    return _intGameplayModifierOptions[size_t(GameplayModifierIntType::KingsPerilTopupCount)];
}
int BaseGame::PalacePerilDifficulty() const {
    return _intGameplayModifierOptions[size_t(GameplayModifierIntType::PalacePerilDifficulty)];
}

// Chooses the turn timers in force; callers must expect null. FuryMode is asked first and so wins
// even for a player who is left alone.
const GameplayModifierTimersEngineData* TimersOf(const BaseGame& game) {
    if (game.GameplayModifierBoolEnabled(GameplayModifierBooleanType::FuryMode))
        return game.Config()->FuryModeConfig;
    // A multiplayer match that isn't public and has no remote players runs without timers. A
    // public match in the same state keeps those of its active modifier.
    const bool isLeftAlone =
        game.IsMultiplayer() && !game.IsPublicMultiplayer() && game.PlayerManager()->RemotePlayers().empty();
    return isLeftAlone ? nullptr
                       : game.GetFirstActiveGameplayModifierOfType<GameplayModifierTimersEngineData>();
}

// The idle client answers true, so a public match has these timers even when no client is set.
bool BaseGame::AFKTimersActive() const {
    return IsPublicMultiplayer() && GameClient::Instance()->AreAFKTimersEnabled();
}

// The prologue is tested here again because AchievementsBlocked is false on mobile platforms.
// There a prologue still blocks progression, while a custom match doesn't.
bool BaseGame::MultiplayerProgressionBlocked() const { return IsPrologue() || AchievementsBlocked(); }

bool BaseGame::AchievementsBlocked() const {
    return !Common::Platform::IsMobilePlatform() && (IsPrologue() || IsCustom(_gameMode));
}

bool BaseGame::NewAIEnabled() const { return _config->NewAIEnabled; }

}  // namespace Veskaran::QuorvelEngine
