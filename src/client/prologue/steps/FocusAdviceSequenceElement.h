#pragma once

#include "client/prologue/SequenceElement.h"
#include "client/prologue/acts/PrologueMessageState.h"
#include "client/prologue/advice/PrologueTextDisplayInfo.h"
#include "client/prologue/advice/UIFocusPanel.h"

namespace Veskaran::QuorvelVantle {

ENUM(FocusAdviceEndTrigger, int, None, Click, OpenHeroShelfInventory, EquipCard, EquipAnyTwoCards, PlayCard,
     EndTurn, RollDice, ChooseQuestAction, PlayCardOnSpecificTile, EmptySpecificTile)

// Points at something and asks the player to do one thing now. It sees to it that he can, and waits for it.
class FocusAdviceSequenceElement : public SequenceElement {
public:
    SequenceElementText Prompt;
    UIFocusPromptLocation PromptLocation = UIFocusPromptLocation::Default;  // beside an element
    UIFocusPromptLocation ContinueLocation = UIFocusPromptLocation::Default;
    // What is lifted for this step, and what stays lifted after it.
    std::vector<std::string> TempFocusElementKeys, PersistentFocusElementKeys;
    bool AttachPromptToFirstElement = true;
    std::string PromptElementKey;  // otherwise
    bool DarkenForDuration = true;
    FocusDarkeningType DarkeningType = FocusDarkeningType::None;
    FocusAdviceEndTrigger EndTrigger = FocusAdviceEndTrigger::Click;
    AssetId EndTriggerCard;
    Pos EndTriggerPos = Pos::InvalidPos;
    float Duration = 0;  // without a trigger

    bool IsWaiting() const { return !_listeners.empty() && !_hasTriggered; }
    Routine Process(CustomSequence&) override;
    void CheckFields(Vantle::FieldCheck& check) const;

protected:
    void OnDestroy() override { _listeners.clear(); }

private:
    bool WaitsForCard() const;
    bool NamesCard() const;
    bool IsAlreadyTriggered() const;
    Routine MakeCardPlayable();
    Routine SelectCard();
    void ShowPrompt() const;
    Routine WaitForPlayer();
    void ListenForEndTrigger();
    template <class TMessage, class Condition>
    void EndAt(Condition matches);
    void ResetFocusPanel() const;

    std::vector<std::unique_ptr<IPrologueMessageState>> _listeners;
    bool _hasTriggered = false;

    SAVED_RECORD(FocusAdviceSequenceElement)
};

}  // namespace Veskaran::QuorvelVantle
