/*
 * Loads the saved match, sums it up on a panel, and lets the player go on with it or drop it. Open
 * loads first and fills the labels afterwards, since both fill methods read the loaded Game.
 * Continue hands the game to MetaGame after a prompt, while cancel and the back button destroy it
 * and close the panel. These paths share _isOpen, which keeps them from acting on a panel that is
 * not open.
 */
#include "client/frontend/ContinuePanel.h"

#include "assets/CreatureAssets.h"
#include "assets/GameplayModifierAssets.h"
#include "client/frontend/FrontendManager.h"
#include "client/hud/notices/NoticeWords.h"
#include "client/session/MetaGame.h"
#include "client/session/PlayerSaveData.h"
#include "client/ui/widgets/LoadoutItemPanel.h"
#include "common/logging/Log.h"
#include "data/GameDatabase.h"
#include "engine/core/Game.h"
#include "engine/core/TurnManager.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "engine/creatures/Hero.h"
#include "localisation/QuorvelEngineExtensions.h"
#include "localisation/StringTable.h"
#include "stage/ui/UISprite.h"
#include "stage/ui/UIText.h"
#include "stage/ui/controls/UIButton.h"

namespace Veskaran::QuorvelVantle {

using namespace Vantle;
using namespace VantleCommon;
using namespace QuorvelEngine;

namespace {

// Gives a bare key on the local player's turn, otherwise a text naming the current creature.
// Without such a creature the result is empty, which makes ShowUnlessEmpty hide the label.
std::string DescribeTurn(const Game& game) {
    if (game.TurnManager()->Current() == game.LocalPlayer()) return "UI_CONTINUE_FROM_TURN_START";
    const Creature* creature = game.TurnManager()->CurrentCreature();
    return creature ? StringTable::Text("UI_CONTINUE_CHARACTER_TURN", NameInSentence(*creature)) : "";
}

void ShowUnlessEmpty(UIText& label, const std::string& text) {
    label.SetText(text);
    label.SceneObject().SetActive(!text.empty());
}

}  // namespace

SAVED_MEMBERS(ContinuePanel, ClanShieldSprite, PortraitSprite, HeroNameLabel, HeroSkinLabel, InGameDayLabel,
              TurnLabel, LastPlayedLabel, HouseRulesWarningLabel, HouseRulesLabel, SignetPanel, AmuletPanel,
              ContinueButton, CancelButton)

void ContinuePanel::InitSingletonInstance() {
    ContinueButton->Clicked.Add(this, &ContinuePanel::OnContinueSelect);
    CancelButton->Clicked.Add(this, &ContinuePanel::OnCancelSelect);
    InputController::Events::OnBackPressed.Add(this, &ContinuePanel::OnBackPressed);
}

void ContinuePanel::OnStart() {
    // An Open that came before OnStart has already brought the panel in; parking it now would take
    // it away again.
    if (_isOpen) return;
    Transform().SetLocalPosition(FrontendManager::Instance()->ParkingPlace());
    SceneObject().SetActive(false);
}

void ContinuePanel::Open() {
    if (_isOpen) return;
    MetaGame::Instance()->CheckNoGameMessageReceivers();
    // A failed load leaves _isOpen false and input unblocked, so a later Open can try again.
    if (!MetaGame::Instance()->LoadSaveGame()) {
        Log::Error("Game load failed");
        FrontendManager::Instance()->ShowMainMenu();
        return FrontendManager::Instance()->ShowMessage("UI_CONTINUE_GAME_FAILED");
    }
    _isOpen = true;
    _input.Block();
    FrontendManager::Instance()->FlyIn(Transform());
    FillDetails(*Game::Instance());
    FillHouseRules(*Game::Instance());
}

void ContinuePanel::Close() {
    // Testing and clearing the flag in one step makes a second Close do nothing, so Release
    // answers the Block in Open just once.
    if (!std::exchange(_isOpen, false)) return;
    _input.Release();
    FrontendManager::Instance()->FlyOut(Transform());
}

void ContinuePanel::FillDetails(const Game& game) const {
    Player& player = *game.LocalPlayer();
    const Creature& creature = *player.Creature();
    if (const auto* clan = GameDatabase::Lookup<ClanAsset>(player.Hero()->ClanAssetId()))
        ClanShieldSprite->SetSprite(clan->ClanShieldSpriteName);
    PortraitSprite->SetSprite(creature.PortraitSpriteName());
    HeroNameLabel->SetText(std::string(GetLocalizedName(creature)));
    const auto* skin =
        GameDatabase::Lookup<CreatureSkinAsset>(player.PreGameConfig().PreferredHeroSkinAssetId());
    ShowUnlessEmpty(*HeroSkinLabel, skin ? skin->LocalizedName() : "");
    // Even turns are days and odd ones nights, and rounds count from 0: TurnIndex 3 with
    // RoundIndex 1 shows night 2.
    InGameDayLabel->SetText(StringTable::Text(
        game.TurnIndex() % 2 ? "UI_CONTINUE_GAME_NIGHT" : "UI_CONTINUE_GAME_DAY", game.RoundIndex() + 1));
    ShowUnlessEmpty(*TurnLabel, DescribeTurn(game));
    LastPlayedLabel->SetText(StringTable::Text(
        "UI_CONTINUE_GAME_LAST_PLAYED", PlayerSaveData::Instance()->GetLocalizedVerboseSaveGameDateTime()));
    SignetPanel->ConfigureForLoadoutItem(creature.Signet());
    AmuletPanel->ConfigureForLoadoutItem(creature.Amulet());
}

void ContinuePanel::FillHouseRules(const Game& game) const {
    std::string changed;
    for (const auto& [rule, option] : game.ActiveGameplayModifiers()) {
        const auto* asset = GameDatabase::Lookup<GameplayModifierAsset>(rule->AssetId);
        const auto* chosen =
            option ? GameDatabase::Lookup<GameplayModifierOptionAsset>(option->AssetId) : nullptr;
        // Only house rules whose option differs from the single-player default are listed. An
        // entry without an option, or whose asset is not found, is skipped.
        if (!asset || !chosen || rule->Type != GameplayModifierType::HouseRule ||
            chosen->AssetId() == asset->GetDefaultOption(GameMode::SingleplayerMatch))
            continue;
        changed.append(changed.empty() ? "" : ", ")
            .append(StringTable::Instance()->GetText(chosen->LongName));
    }
    HouseRulesLabel->SetText(changed.empty() ? "UI_CONTINUE_HOUSE_RULES_USUAL" : changed);
    // Outside a custom single-player match both labels are hidden, whatever text was set above.
    for (UIText* label : {HouseRulesLabel.Target(), HouseRulesWarningLabel.Target()})
        label->SceneObject().SetActive(game.GameMode() == GameMode::CustomSingleplayer);
}

void ContinuePanel::OnContinueSelect() {
    MetaGame::Instance()->ShowPromptPlayAlone([this] {
        // The panel may have closed while the prompt was up, so the flag is tested again. Clearing
        // it first keeps a later cancel or back press from destroying the game that goes on.
        if (std::exchange(_isOpen, false)) MetaGame::Instance()->ContinueSingleplayerGame();
    });
}

void ContinuePanel::OnCancelSelect() {
    // Must come before Close, which clears the flag tested here.
    if (_isOpen) MetaGame::Instance()->DestroyGame(MetaGame::GameExitReason::CancelContinue);
    Close();
}

void ContinuePanel::OnBackPressed(InputController::BackButtonEvent& event) {
    // Consume is tested last, so the press is left for others while the panel is closed or
    // covered.
    if (_isOpen && !ModalInput::IsCovered() && event.Consume()) OnCancelSelect();
}

}  // namespace Veskaran::QuorvelVantle
