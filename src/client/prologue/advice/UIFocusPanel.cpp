#include "client/prologue/advice/UIFocusPanel.h"

#include "client/hud/cards/UICardController.h"
#include "client/hud/cards/hand/UIFanElement.h"
#include "client/prologue/advice/ContinueControl.h"
#include "client/ui/UIPrologueElement.h"
#include "client/ui/UIShowHideTween.h"
#include "engine/core/players/Player.h"
#include "engine/creatures/Creature.h"
#include "stage/ui/UIPanel.h"

namespace Veskaran::QuorvelVantle {

using namespace QuorvelEngine;

SAVED_MEMBERS(UIFocusPanel, HighlightOffset, FullDarkening, CutoutDarkening, ClickBlocker, Continue, Prompt)

void UIFocusPanel::InitSingletonInstance() {
    using Self = UIFocusPanel;
    DeactivateClickBlocker();
    Continue->Pressed.Add(this, &Self::OnContinueSelected);
    Common::MessageRegister& on = _messageRegister;
    on.Add<Creature::Message::EquipCard>(this, &Self::OnCardUsed<Creature*>);
    on.Add<Player::Message::PlayCardOnTile>(this, &Self::OnCardUsed<ITurnTaker*>);
    on.Add<Player::Message::PlayCardOnCreature>(this, &Self::OnCardUsed<ITurnTaker*>);
}

void UIFocusPanel::SetDarkeningEnabled(bool darkeningEnabled, FocusDarkeningType darkeningType) {
    const bool isFull = darkeningType == FocusDarkeningType::Full;
    (darkeningEnabled && isFull) ? FullDarkening->Show() : FullDarkening->Hide();
    (darkeningEnabled && !isFull) ? CutoutDarkening->Show() : CutoutDarkening->Hide();
}

bool UIFocusPanel::IsHighlighted(const Vantle::SceneObject& object) const {
    return std::ranges::any_of(_highlightedPanels, [&](const Highlight& h) {
        return h.Panel && &h.Panel->SceneObject() == &object;
    });
}

// A panel that is added for this stays: at depth 0 it changes nothing.
void UIFocusPanel::HighlightObject(Vantle::SceneObject& object, FocusDarkeningType darkeningType) {
    if (darkeningType != FocusDarkeningType::None) SetDarkeningEnabled(true, darkeningType);
    if (IsHighlighted(object)) return;
    auto* panel = object.Component<Vantle::UIPanel>();
    if (!panel) panel = &object.AddComponent<Vantle::UIPanel>();
    if (auto* inFan = object.Component<UIFanElement>()) inFan->PanelDepthOverridden = true;
    _highlightedPanels.push_back({panel, panel->Depth()});
    panel->SetDepth(panel->Depth() + HighlightOffset);
}

void UIFocusPanel::Lower(const Highlight& highlight) {
    if (!highlight.Panel) return;
    highlight.Panel->SetDepth(highlight.Depth);
    if (auto* inFan = highlight.Panel->SceneObject().Component<UIFanElement>())
        inFan->PanelDepthOverridden = false;
}

void UIFocusPanel::UnhighlightObject(const Vantle::SceneObject& object) {
    std::erase_if(_highlightedPanels, [&](const Highlight& highlight) {
        const bool isMeant = highlight.Panel && &highlight.Panel->SceneObject() == &object;
        if (isMeant) Lower(highlight);
        return isMeant;
    });
}

void UIFocusPanel::RemoveHighlightedPanel(const Card* card) {
    std::erase_if(_highlightedPanels, [&](const Highlight& highlight) {
        const auto* widget =
            highlight.Panel ? highlight.Panel->SceneObject().Component<UICardController>() : nullptr;
        return widget && widget->Card() == card;
    });
}

void UIFocusPanel::Hide(bool hideDarkening) {
    for (const Highlight& highlight : std::exchange(_highlightedPanels, {})) Lower(highlight);
    HidePrompt();
    if (hideDarkening) SetDarkeningEnabled(false, FocusDarkeningType::Full);
}

void UIFocusPanel::PromptObjects(const std::vector<UIPrologueElement*>& prologueElements,
                                 std::string_view promptText, UIPrologueElement* promptAttachElement,
                                 UIFocusPromptLocation labelLocation, FocusDarkeningType darkeningType,
                                 UIFocusPromptLocation continueLocation) {
    if (darkeningType != FocusDarkeningType::None) SetDarkeningEnabled(true, darkeningType);
    if (!promptText.empty()) Prompt->Show(promptText, promptAttachElement, labelLocation);
    const bool compares = darkeningType == FocusDarkeningType::Full && prologueElements.size() == 2;
    if (compares) Prompt->Compare(prologueElements.back());
    Prompt->SetContinueLocation(continueLocation, labelLocation);
    for (const UIPrologueElement* element : prologueElements) HighlightObject(element->SceneObject());
}

void UIFocusPanel::UnhighlightObjects(const std::vector<UIPrologueElement*>& prologueElements) {
    for (const UIPrologueElement* element : prologueElements) UnhighlightObject(element->SceneObject());
}

void UIFocusPanel::ShowClickToContinue(TransactionPtr onClickTransaction) {
    _onClickTransaction.Hold(std::move(onClickTransaction));
    Continue->SetShown(true);
}

void UIFocusPanel::ClearClickToContinue() const { Continue->SetShown(false); }

}  // namespace Veskaran::QuorvelVantle
