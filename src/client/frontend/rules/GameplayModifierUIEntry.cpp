#include "client/frontend/rules/GameplayModifierUIEntry.h"

#include "assets/GameplayModifierAssets.h"
#include "client/session/options/OptionsController.h"
#include "client/ui/menus/UISideScrollingList.h"
#include "engine/core/BaseGame.h"
#include "localisation/StringTable.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

SAVED_MEMBERS_OF(GameplayModifierUIEntry, OptionRow, HeadingLabel, List, ChangedMark, EnabledColor,
                 DisabledColor)

void GameplayModifierUIEntry::Init(const Modifier& modifier, GameMode usualMode) {
    _modifier = &modifier;
    _usualMode = usualMode;
    SceneObject().SetName(modifier.AssetName());
    HeadingLabel->SetText(modifier.NameStringTableId());
    for (const QuorvelEngine::GameDatabaseAssetId id : modifier.AllOptions())
        if (Option* option = modifier.FindOption(id); option && option->IsAvailable())
            List->AddItem(option->OptionName, option);
    List->OnSelectPrevious.Add(this, &GameplayModifierUIEntry::OnStepped);
    List->OnSelectNext.Add(this, &GameplayModifierUIEntry::OnStepped);
    SetDisplayValueByAsset(modifier.DefaultOptionAsset(usualMode));
}

GameplayModifierUIEntry::Option* GameplayModifierUIEntry::GetSelectedOptionAsset() const {
    return List->GetCurrentItemValue<Option*>();
}

std::string GameplayModifierUIEntry::DescribeOptions() const {
    std::string lines;
    for (const QuorvelEngine::GameDatabaseAssetId id : _modifier->AllOptions()) {
        Option* option = _modifier->FindOption(id);
        if (!option || !List->ContainsValue(option)) continue;
        const std::string line = VantleCommon::StringTable::TextOrItself(option->OptionName) + ": " +
                                 VantleCommon::StringTable::TextOrItself(option->Description);
        const bool isSelected = option == GetSelectedOptionAsset();
        lines += (lines.empty() ? "" : "\n") + (isSelected ? "[F9DE8B]" + line + "[-]" : line);
    }
    return lines;
}

bool GameplayModifierUIEntry::IsDefaultValue() const {
    return GetSelectedOptionAsset() == _modifier->DefaultOptionAsset(_usualMode);
}

bool GameplayModifierUIEntry::IsBlockingProgression() const {
    return _modifier->Data.DoesPreventProgression() && !IsDefaultValue();
}

void GameplayModifierUIEntry::SetInteractionEnabled(bool enabled) {
    _interactionEnabled = enabled;
    Refresh();
}

void GameplayModifierUIEntry::SetModifierEnabled(bool enabled) {
    _modifierEnabled = enabled;
    Refresh();
}

void GameplayModifierUIEntry::Refresh() const {
    List->SetInteractionEnabled(_interactionEnabled && _modifierEnabled);
    HeadingLabel->SetColor(_modifierEnabled ? EnabledColor : DisabledColor);
    ChangedMark->SetActive(IsBlockingProgression());
}

void GameplayModifierUIEntry::OnStepped() {
    Refresh();
    Changed.Raise(this);
}

void GameplayModifierUIEntry::SetDisplayValueByAsset(Option* option) {
    List->SetCurrentItemForValue(option);
    Refresh();
}

void GameplayModifierUIEntry::SetDisplayValueToActiveLobbyValue(bool isMultiplayer) {
    SetDisplayValueByAsset(GameplayModifierSetup::Of(isMultiplayer).TryGetSelectedOptionAsset(*_modifier));
}

void GameplayModifierUIEntry::SetDisplayValueToActiveInGameValue() {
    if (const auto* active =
            QuorvelEngine::BaseGame::Instance()->ActiveGameplayModifiers().Get(&_modifier->Data))
        SetDisplayValueByAsset(_modifier->FindOption(active->AssetId));
}

void GameplayModifierUIEntry::SetDisplayValueToSavedValue(GameMode gameMode) {
    Option* saved = OptionsController::Instance()->GetGameplayOption(*_modifier);
    List->ContainsValue(saved) ? SetDisplayValueByAsset(saved) : SetToDefaultValue(gameMode);
}

void GameplayModifierUIEntry::SetToDefaultValue(GameMode gameMode) {
    SetDisplayValueByAsset(_modifier->DefaultOptionAsset(gameMode));
    SetGameplayModifierOption(QuorvelEngine::IsMultiplayer(gameMode));
}

void GameplayModifierUIEntry::SetGameplayModifierOption(bool isMultiplayer) const {
    GameplayModifierSetup::Of(isMultiplayer)
        .UpdateGameplayModifierOption(*_modifier, GetSelectedOptionAsset());
}

}  // namespace Veskaran::QuorvelVantle
