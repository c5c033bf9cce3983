#include "client/frontend/rules/GameplayModifierState.h"

#include <algorithm>

#include "assets/GameDatabaseManager.h"
#include "assets/GameplayModifierAssets.h"
#include "client/frontend/FrontendManager.h"
#include "client/frontend/rules/GameplayModifierUIEntry.h"
#include "client/session/options/GameplayModifierSetupMP.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "engine/core/Game.h"
#include "net/session/MultiplayerController.h"
#include "stage/ui/UIText.h"

namespace Veskaran::QuorvelVantle {

using QuorvelEngine::Game;
using QuorvelEngine::GameMode;

SAVED_MEMBERS_OF(GameplayModifierState, OptionsScreen, Context, SideScrollingListPrefab, RulesPanel,
                 HeadingLabel, TooltipLabel, TooltipHint)

bool GameplayModifierState::IsMultiplayer() const {
    return Context == GameplayModifierMenuContext::MultiplayerLobby ||
           (Game::HasInstance() && Game::Instance()->IsMultiplayer());
}

GameMode GameplayModifierState::CurrentGameMode() const {
    if (Game::HasInstance()) return Game::Instance()->GameMode();
    return IsMultiplayer() ? GameMode::PrivateMultiplayer : GameMode::SingleplayerMatch;
}

// The screen is made at each visit, and so are its rows.
void GameplayModifierState::StateEnter() {
    SceneObject().SetActive(true);
    AddRows();
    SetupDefaultValues();
    OptionsScreen::StateEnter();
    ConfigureNavigationItems();
    RefreshRows();
    ShowDescription();
    MultiplayerController::Events::MasterClientSwitched.Add(this, &GameplayModifierState::RefreshRows);
    GameplayModifierSetupMP::Events::HostChangedRule.Add(this, &GameplayModifierState::HostChangedRule);
    if (!HasTopPanel()) return;
    Keep(FrontendManager::Instance()->ShowTitle(HeadingLabel->Text()));
    HeadingLabel->SceneObject().SetActive(false);
}

// On phones and tablets the menus' ribbon carries the heading.
bool GameplayModifierState::HasTopPanel() const {
    using enum GameplayModifierMenuContext;
    return Common::Platform::IsMobilePlatform() && (Context == Frontend || Context == CustomGameLobby);
}

void GameplayModifierState::AddRows() {
    std::vector<Modifier*> modifiers = QuorvelEngine::GameDatabaseManager::Instance()->GetAssets<Modifier>();
    std::ranges::stable_sort(modifiers, {}, &Modifier::DisplayOrder);
    const bool isLobby = Context == GameplayModifierMenuContext::MultiplayerLobby;
    for (const Modifier* modifier : modifiers) {
        const bool isList = modifier->InteractionType == QuorvelEngine::InteractionType::List;
        if (!isList || !Displays(modifier->Data.Type) || !modifier->HasOptions()) continue;
        auto* entry = SideScrollingListPrefab.Create<GameplayModifierUIEntry>(RulesPanel);
        entry->Init(*modifier, isLobby ? GameMode::PrivateMultiplayer : GameMode::SingleplayerMatch);
        entry->Changed.Add(this, &GameplayModifierState::OnValueChanged);
        _entries.emplace_back(entry);
    }
}

bool GameplayModifierState::MayEdit(const Modifier& modifier) const {
    if (Context == GameplayModifierMenuContext::MultiplayerLobby) return GameplayModifierSetupMP::MayChoose();
    if (Context != GameplayModifierMenuContext::InGame) return true;
    return !IsMultiplayer() && modifier.Data.CanBeModifiedInGame &&
           (CurrentGameMode() != GameMode::Prologue || modifier.Data.CanBeModifiedInPrologue);
}

bool GameplayModifierState::ShouldModifierBeEnabled(const Modifier& modifier) const {
    return std::ranges::none_of(_entries, [&](const GameplayModifierUIEntry* entry) {
        const auto* option = entry->GetSelectedOptionAsset();
        return option && std::ranges::count(modifier.DisableIfOptionsActive, option->AssetId());
    });
}

void GameplayModifierState::RefreshRows() {
    if (!IsCurrentState()) return;

    for (GameplayModifierUIEntry* entry : _entries) {
        entry->SetInteractionEnabled(MayEdit(entry->GameplayModifier()));
        entry->SetModifierEnabled(ShouldModifierBeEnabled(entry->GameplayModifier()));
    }
    CheckDefaultValues();
}

void GameplayModifierState::CheckDefaultValues() {
    const bool isChanged = !CheckOtherDefaultValues() || std::ranges::any_of(_entries, [](const auto& entry) {
        return entry->InteractionEnabled() && !entry->IsDefaultValue();
    });
    OfferDefaults(isChanged && !Common::Platform::IsMobilePlatform());
}

void GameplayModifierState::RevertToDefaultValues() {
    for (GameplayModifierUIEntry* entry : _entries)
        if (entry->InteractionEnabled()) entry->SetToDefaultValue(CurrentGameMode());
    RefreshRows();
}

void GameplayModifierState::OnValueChanged(GameplayModifierUIEntry* entry) {
    _described = entry;
    RefreshRows();
}

void GameplayModifierState::HostChangedRule(const Modifier* modifier) {
    for (GameplayModifierUIEntry* entry : _entries)
        if (&entry->GameplayModifier() == modifier) entry->SetDisplayValueToActiveLobbyValue(IsMultiplayer());
    RefreshRows();
}

void GameplayModifierState::ApplyToMatch() const {
    if (Context != GameplayModifierMenuContext::InGame || !Game::HasInstance()) return;
    for (const GameplayModifierUIEntry* entry : _entries)
        if (auto* option = entry->GetSelectedOptionAsset(); option && entry->InteractionEnabled())
            Game::Instance()->ChangeGameplayOption(&entry->GameplayModifier().Data,
                                                   option->GameplayModifierOptionData());
}

// Under a finger nothing is in focus, and the row that was changed last stays described.
void GameplayModifierState::StateUpdate() {
    if (!VantleCommon::InputController::Instance()->IsTouch()) {
        const auto focused =
            std::ranges::find_if(_entries, [](const auto& entry) { return entry->IsFocused(); });
        _described = focused == _entries.end() ? nullptr : focused->Target();
    }
    ShowDescription();
}

void GameplayModifierState::ShowDescription() {
    const std::string text = _described ? Describe(*_described) : TooltipHint;
    if (text == _tooltip) return;
    _tooltip = text;
    TooltipLabel->SetText(text);
}

std::string GameplayModifierState::Describe(const GameplayModifierUIEntry& entry) const {
    const auto* option = entry.GetSelectedOptionAsset();
    return option ? option->Description : TooltipHint;
}

}  // namespace Veskaran::QuorvelVantle
