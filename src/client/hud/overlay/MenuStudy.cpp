#include "client/hud/overlay/MenuStudy.h"

#include "client/hud/encounters/EncounterBackground.h"
#include "client/hud/overlay/OverlayUI.h"
#include "client/ui/menus/PromptPanel.h"
#include "client/ui/menus/UILabelButton.h"
#include "client/ui/menus/UILabelButtonMenu.h"
#include "client/ui/menus/UINavigationPanel.h"
#include "client/ui/menus/UISideScrollingList.h"
#include "client/ui/widgets/CombatHitTextPanel.h"

namespace Veskaran::QuorvelVantle {

void MenuStudy::OnStart() {
    FillMenu();
    auto* picker = SceneObject().ComponentBelow<UISideScrollingList>();
    for (const char* season : {"Spring", "Summer", "Autumn"}) picker->AddItem(season, picker->ItemCount());

    UINavigationPanel& bar = *UINavigationPanel::Instance();
    const auto close = [background = SceneObject().ComponentBelow<EncounterBackground>()] {
        background->Close(nullptr);
    };
    bar.AddNavigationItem("UI_BACK", "Back", nullptr, close, UINavigationItemAlignment::Left);
    bar.AddControllerIcon("UI_SELECT", "Select");
}

void MenuStudy::SetInputEnabled(bool enabled) {
    SceneObject().ComponentBelow<UILabelButtonMenu>()->SetInputEnabled(enabled);
}

// An entry's Id is 1 for the header of a group, and 2 for what is in that group.
void MenuStudy::FillMenu() {
    auto* menu = SceneObject().ComponentBelow<UILabelButtonMenu>();
    for (UILabelButton* entry : menu->SceneObject().ComponentsBelow<UILabelButton>()) {
        if (entry->Id != 2) menu->EndMenuGroup();
        entry->Id == 1 ? menu->StartNewMenuGroup(entry) : menu->AddMenuItem(entry);
        entry->Chosen.Add(this, &MenuStudy::OnChosen);
    }
    menu->ConfigureSelectionForTopMenu();
    menu->SetActive(true);
}

void MenuStudy::OnChosen(UILabelButton* entry) {
    const std::string& name = entry->SceneObject().Name();
    OverlayUI* overlay = OverlayUI::Instance();
    PromptPanel* prompt = PromptPanel::Instance();
    const auto flyOut = [=] { overlay->Flight.FlyOut(prompt->Transform()); };
    const auto tell = [=](const std::string& text) { overlay->ShowMessage(text, "", nullptr); };

    if (name == "Message")
        for (const char* text : {"The King has fallen asleep. Nobody dares to wake him.", "He has woken up."})
            tell(text);
    if (name == "Glyph")
        overlay->ShowMessageWithIconEmbed("Press <controller_icon> to go on", "", nullptr, false);
    if (name == "Question")
        overlay->ShowPrompt(
            "UI_ASK_LEAVE_GAME", "", "", [=] { tell("Farewell!"); }, nullptr);
    if (name == "Choice")
        prompt->Show("UI_OPTIONS_APPLY_CHANGES", "", "Discard", "", nullptr, nullptr, nullptr, flyOut);
    if (name == "Name") prompt->ShowWithInputField("Who goes there?", "", "", "", tell, nullptr, flyOut);
    if (name == "Choice" || name == "Name") overlay->FlyIn(prompt->Transform());
    if (name != "Encounter") return;
    SceneObject().ComponentBelow<EncounterBackground>()->Open(false, false, false);
    After(1, [this] {
        SceneObject().ComponentBelow<CombatHitTextPanel>()->DisplayHitEffect(OutcomeLook::Outcome::Poison);
    });
}

}  // namespace Veskaran::QuorvelVantle
