#pragma once

#include "client/prologue/SequenceElement.h"
#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "client/prologue/advice/UIFocusPanel.h"
#include "client/prologue/steps/FocusAdviceEndTriggerDelegates.h"

namespace Veskaran::QuorvelVantle {

// Points at something and asks the player to do one thing now. It sees to it that he can, and waits for it.
class FocusAdviceSequenceElement : public SequenceElement {
public:
    SequenceElementText Prompt;
    UIFocusPromptLocation PromptLocation = UIFocusPromptLocation::Default;  // beside an element
    UIFocusPromptLocation ContinueLocation = UIFocusPromptLocation::Default;
    // The elements that are lifted for this step, and those that stay lifted after it.
    std::vector<std::string> TempFocusElementKeys, PersistentFocusElementKeys;
    bool AttachPromptToFirstElement = true;
    std::string PromptElementKey;  // otherwise
    bool DarkenForDuration = true;
    FocusDarkeningType DarkeningType = FocusDarkeningType::None;
    FocusAdviceEndTrigger EndTrigger = FocusAdviceEndTrigger::Click;
    AssetId EndTriggerCard;
    Pos EndTriggerPos = Pos::InvalidPos;
    float Duration = 0;  // without a trigger

    bool IsWaiting() const { return _end.IsWaiting(); }
    Routine Process(CustomSequence&) override;
    void CheckFields(Vantle::FieldCheck& check) const;
    std::string Name() const override;

protected:
    void OnDestroy() override { _end.Reset(); }

private:
    bool WaitsForCard() const;
    bool NamesCard() const;
    bool IsAlreadyTriggered() const;
    Routine MakeCardPlayable();
    Routine SelectCard();
    void ShowPrompt() const;
    std::string PromptText() const;
    void Reword();
    Routine WaitForPlayer();
    Routine WaitForClick();
    void ResetFocusPanel() const;

    FocusAdviceEndTriggerDelegates _end;

    SAVED_RECORD(FocusAdviceSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle
