#include "client/session/options/GameplayModifierSetup.h"

#include "assets/GameDatabaseManager.h"
#include "assets/GameplayModifierAssets.h"
#include "client/session/MetaGame.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/session/options/OptionsController.h"
#include "engine/core/Game.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::GameMode;

GameplayModifierSetup& GameplayModifierSetup::Of(bool isMultiplayer) {
    const MetaGame& hub = *MetaGame::Instance();
    if (isMultiplayer) return *hub.Service<GameplayModifierSetupMP>();
    return *hub.Service<GameplayModifierSetupSP>();
}

std::vector<const GameplayModifierSetup::Modifier*> GameplayModifierSetup::ModifiersOfType(
    ModifierType type) {
    std::vector<const Modifier*> modifiers;
    for (const Modifier* modifier : QuorvelEngine::GameDatabaseManager::Instance()->GetAssets<Modifier>())
        if (modifier->Data.Type == type && modifier->HasOptions()) modifiers.push_back(modifier);
    return modifiers;
}

GameplayModifierSetup::Option* GameplayModifierSetup::TryGetSelectedOptionAsset(
    const Modifier& modifier) const {
    return _selections[size_t(modifier.Data.Type)].Get(&modifier);
}

std::vector<GameplayModifierSetup::Selection> GameplayModifierSetup::GetActiveGameplayModifiers() const {
    std::vector<Selection> all;
    for (const ModifierType type : {ModifierType::GameplayOption, ModifierType::HouseRule})
        all.insert(all.end(), _selections[size_t(type)].begin(), _selections[size_t(type)].end());
    return all;
}

void GameplayModifierSetup::UpdateGameplayModifierOption(const Modifier& modifier, Option* option) {
    if (option) _selections[size_t(modifier.Data.Type)][&modifier] = option;
}

void GameplayModifierSetup::GameplayModifiersBeginMatchInternal() const {
    std::vector<const QuorvelEngine::GameplayModifierEngineData*> modifiers;
    std::vector<const QuorvelEngine::GameplayModifierOptionEngineData*> options;
    for (const auto& [modifier, option] : GetActiveGameplayModifiers()) {
        modifiers.push_back(&modifier->Data);
        options.push_back(option->GameplayModifierOptionData());
    }
    QuorvelEngine::Game::Instance()->SetupGameplayModifiers(modifiers, options);
}

void GameplayModifierSetupSP::SetupStartingGameplayModifiers(GameMode gameMode) {
    ClearGameplayModifiers();
    SetupForSingleplayer(ModifierType::GameplayOption, gameMode);
    SetupForSingleplayer(ModifierType::HouseRule, gameMode);
}

void GameplayModifierSetupSP::ClearGameplayModifiers() {
    Clear(ModifierType::GameplayOption);
    Clear(ModifierType::HouseRule);
}

void GameplayModifierSetupSP::SetupForSingleplayer(ModifierType modifierType, GameMode gameMode) {
    for (const Modifier* modifier : ModifiersOfType(modifierType)) {
        const bool isPlayers = modifierType == ModifierType::GameplayOption &&
                               (gameMode != GameMode::Prologue || modifier->Data.CanBeModifiedInPrologue);
        Option* saved = isPlayers ? OptionsController::Instance()->GetGameplayOption(*modifier) : nullptr;
        UpdateGameplayModifierOption(*modifier, saved ? saved : modifier->DefaultOptionAsset(gameMode));
    }
}

}  // namespace Veskaran::QuorvelVantle
