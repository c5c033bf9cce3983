#pragma once

#include "client/prologue/advice/UIFocusPrompt.h"
#include "client/ui/ISpotlight.h"
#include "common/core/SceneBehaviourSingleton.h"
#include "common/messaging/MessageRegister.h"
#include "engine/Forward.h"
#include "engine/core/HeldTransaction.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelVantle {

class ContinueControl;
class UIShowHideTween;

// The prologue's spotlight: it darkens the interface, and lifts what is being explained out of the dark.
class UIFocusPanel : public Common::SceneBehaviourSingleton<UIFocusPanel>, public ISpotlight {
public:
    int HighlightOffset = 2001;  // above the darkenings
    Vantle::WeakReference<UIShowHideTween> FullDarkening, CutoutDarkening;
    Vantle::WeakReference<Vantle::SceneObject> ClickBlocker;
    Vantle::WeakReference<ContinueControl> Continue;
    Vantle::WeakReference<UIFocusPrompt> Prompt;

    void SetDarkeningEnabled(bool darkeningEnabled, FocusDarkeningType darkeningType) override;
    void HighlightObject(Vantle::SceneObject& object,
                         FocusDarkeningType darkeningType = FocusDarkeningType::None) override;
    bool IsHighlighted(const Vantle::SceneObject& object) const;
    // Darkens, lifts the elements and shows the text, if there is one: beside an element, or at its location.
    void PromptObjects(const std::vector<UIPrologueElement*>& prologueElements, std::string_view promptText,
                       UIPrologueElement* promptAttachElement, UIFocusPromptLocation labelLocation,
                       FocusDarkeningType darkeningType, UIFocusPromptLocation continueLocation);
    void HidePrompt() const { Prompt->Hide(); }
    void UnhighlightObjects(const std::vector<UIPrologueElement*>& prologueElements);
    // Lowers everything, and hides the prompt.
    void Hide(bool hideDarkening) override;

    // The transaction completes when the player goes on.
    void ShowClickToContinue(QuorvelEngine::TransactionPtr onClickTransaction);
    void ClearClickToContinue() const;
    void ActivateClickBlocker() const { ClickBlocker->SetActive(true); }
    void DeactivateClickBlocker() const { ClickBlocker->SetActive(false); }

protected:
    void InitSingletonInstance() override;

private:
    struct Highlight {
        Vantle::WeakReference<Vantle::UIPanel> Panel;
        int Depth = 0;  // that it had
    };

    static void Lower(const Highlight& highlight);
    void UnhighlightObject(const Vantle::SceneObject& object);
    void OnContinueSelected() { _onClickTransaction.Complete(); }
    // A card that is played goes its own way.
    void RemoveHighlightedPanel(const QuorvelEngine::Card* card);
    template <class Who>
    void OnCardUsed(Who, QuorvelEngine::Card* card) {
        RemoveHighlightedPanel(card);
    }

    std::vector<Highlight> _highlightedPanels;
    QuorvelEngine::HeldTransaction _onClickTransaction;
    Common::MessageRegister _messageRegister;

    SAVED_RECORD(UIFocusPanel)
};

}  // namespace Veskaran::QuorvelVantle
